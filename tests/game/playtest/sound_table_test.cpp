/*
 * Measures sounds twice: those of the game, where no fault may turn up, and a handful written here
 * with faults planted in them. For the second run the test points settings.content at a folder of
 * its own, fills it with clips and an audio config, and restarts the game so that MeasureSounds
 * works on these.
 */
#include "playtest/game/sound_table.h"

#include <gmock/gmock.h>

#include "engine/base/files.h"
#include "engine/base/numbers.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

using SoundTableTest = GameTest;

TEST_F(SoundTableTest, NothingInTheGameClicksOrIsTooLoud) {
    EXPECT_THAT(playtest::MeasureSounds().faults, ElementsAre());
}

TEST_F(SoundTableTest, NamesWhatClicksAndWhatIsTooLoud) {
    settings.content = folder.path / "content";
    const auto write = [this](const std::string& name, const std::string& text) {
        ReplaceFile(settings.content / (name + ".json"), text);
    };
    std::string events;
    // Appends one entry to the JSON array in events, with a comma before each entry but the first.
    const auto add = [&](const char* id, float volume, const char* clip, bool loops = false) {
        events += std::string(events.empty() ? "" : ", ") + R"({ "_soundID": ")" + id + R"(", "_volume": )" +
                  ToText(volume) + R"(, "clips": ["sounds/)" + clip + R"("], "_loop": )" +
                  (loops ? "true }" : "false }");
    };
    write("sounds/tone", R"({ "type": "Sound", "voices": [ { "decay": 0.1 } ] })");
    write("sounds/noise", R"({ "type": "Sound", "loops": true, "bar": 0.5,
                               "voices": [ { "wave": "Noise", "hold": 1, "notes": "x" } ] })");
    write("sounds/beat", R"({ "type": "Sound", "loops": true, "bar": 0.5,
                              "voices": [ { "wave": "Triangle", "pitch": [20], "attack": 0, "notes": "x" } ] })");
    // No event names this clip, and that is its fault.
    write("sounds/unheard", R"({ "type": "Sound", "voices": [ {} ] })");
    for (const char* id : {"UI_CardCount", "UI_RoadTick", "UI_SpawnCurrency", "Weapon_RocketShot", "Wall_Collapse"})
        add(id, 0.01f, "tone");
    add("Weapon_SniperShot", 0.5f, "tone");
    add("UI_ItemCount", 0.5f, "tone");
    add("Hit_Explosion", 0.1f, "noise");
    // The same noise that is a fault in Hit_Explosion must pass here, where it loops.
    add("Ambient_Wind", 0.1f, "noise", true);
    add("Ambient_Storm", 0.1f, "beat", true);
    write("configs/audio", R"({ "type": "AudioConfig", "_audioEvents": [)" + events + R"(], "_audioDatas": {
        "Thunder": { "type": "SingleAudioData", "_audioClipContract": { "_assetReference": "sounds/tone" } } } })");
    Restart();

    // ElementsAre fixes the number and the order of the faults too, so a complaint about a sound
    // not named here, such as Weapon_SniperShot, fails the test.
    EXPECT_THAT(playtest::MeasureSounds().faults,
                ElementsAre(HasSubstr("Hit_Explosion begins with a step"), HasSubstr("Ambient_Storm starts over with"),
                            "nothing plays sounds/unheard", HasSubstr("two counters"), HasSubstr("Thunder is")));
}

}  // namespace
}  // namespace game
