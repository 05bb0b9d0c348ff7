/*
 * Checks how AudioManager hands out its players, fades sounds, outlives scenes and obeys the
 * player's settings. The manager comes with the scene that Begin loads; before that, Play has
 * nobody to play a sound. Play returns a handle that turns false when its sound is over, and the
 * tests follow the sounds by these handles and by the sources below the manager. The last two
 * tests play nothing and search the code and the content instead.
 */
#include "game/presentation/audio/audio_manager.h"

#include <gmock/gmock.h>

#include "engine/base/settings_store.h"
#include "engine/content/content.h"
#include "engine/scene/scenes.h"
#include "game/presentation/audio/audio_config.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/services/settings_data.h"
#include "game/services/touch/input_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "tests/game/game_test.h"
#include "tests/game/sources.h"

namespace game {
namespace {

using Legacy::AudioManager;

struct AudioManagerTest : GameTest {
    AudioManagerTest() { Start<GameManager, DatabaseManager, DataManager, AssetsManager, InputManager, UiManager>(); }

    // With the scene that brings the sounds in the game.
    void Begin() {
        Scenes::Current().Load(Content::Load<SceneObject>("scenes/basics"));
        Pass(0.25);
    }
    // Of the players in use.
    std::vector<AudioSource*> GetSources() {
        return AudioManager::Instance()->GetObject().GetComponentsInChildren<AudioSource>();
    }
    // The manager sets the volume on the loaded group itself, so it can be read there: 0 is on and
    // -80 is off.
    float GetVolume(const char* group) {
        return Content::Load<AudioGroup>(std::string("sounds/groups/") + group).volume;
    }
};

TEST_F(AudioManagerTest, UsesPlayersAgainAndLeavesNewSoundsAlone) {
    // Announces the error that the last Play of this test causes.
    ExpectError("Audio event Nothing not found");
    EXPECT_FALSE(AudioManager::Play("UI_Win")) << "nobody is there to play it";
    Begin();
    const PlayedSound first = AudioManager::Play("Weapon_AfterShot"), second = AudioManager::Play("Weapon_AfterShot");
    EXPECT_EQ(GetSources().size(), 2u);
    first.FadeOut();
    Pass(1.5);
    EXPECT_FALSE(first);
    EXPECT_FALSE(second);
    EXPECT_EQ(GetSources().size(), 0u);

    const PlayedSound music = AudioManager::Play("Ambient_Menu");
    EXPECT_EQ(GetSources().size(), 1u);
    // This handle's sound is long over, and its player may have been given to the music, so
    // neither call may touch what plays now.
    first.FadeOut();
    first.Stop();
    Pass(2);
    EXPECT_TRUE(music);
    EXPECT_TRUE(GetSources()[0]->IsPlaying());
    music.FadeOut();
    Pass(0.5);
    EXPECT_GT(GetSources()[0]->volume, 0);
    // 0.5 s of the fade are over, and 0.7 s later the music must have ended. A fade begun anew
    // here would still be running.
    music.FadeOut();
    Pass(0.7);
    EXPECT_FALSE(music) << "a second fade-out doesn't make the first one longer";

    // The same player again: nothing of the last fade is left.
    const PlayedSound rising = AudioManager::Play("Ambient_Menu", true);
    EXPECT_EQ(GetSources()[0]->volume, 0);
    Pass(2);
    const float risen = GetSources()[0]->volume;
    // Fades out what was just faded in. Half a second later less than half of the volume may be
    // left, so the rise must not work against the fall.
    rising.FadeOut();
    Pass(0.5);
    EXPECT_LT(GetSources()[0]->volume, risen / 2);
    // Switches the player off in the middle of its fade. The next sound must then hold its volume
    // for 1.5 s, so no rest of that fade may act on it.
    GetSources()[0]->GetObject().SetActive(false);
    EXPECT_TRUE(AudioManager::Play("UI_Lose"));
    const float volume = GetSources()[0]->volume;
    Pass(1.5);
    EXPECT_EQ(GetSources()[0]->volume, volume);

    EXPECT_FALSE(AudioManager::Play("Nothing"));
    EXPECT_THAT(log, testing::HasSubstr("Audio event Nothing not found"));
}

TEST_F(AudioManagerTest, PlaysFromItsCreationOnAndEachSoundAtTheVolumeOfItsEvent) {
    // Unlike Begin, this lets no time pass, so the manager has to work as soon as it is created.
    Scenes::Current().Load(Content::Load<SceneObject>("scenes/basics"));
    for (int i = 0; i < 3; ++i) ASSERT_TRUE(AudioManager::Play("Hit_WallHit"));
    ASSERT_EQ(GetSources().size(), 3u);
    for (const AudioSource* source : GetSources())
        EXPECT_EQ(source->volume, Content::Load<AudioConfig>("configs/audio").Find("Hit_WallHit")->Volume());
}

TEST_F(AudioManagerTest, ThereIsOneThatStaysAcrossScenes) {
    Begin();
    const AudioManager* const manager = AudioManager::Instance();
    // The scene brings a second manager, which must give way to the first. Unloading the scene
    // then shows that the first one doesn't go with it.
    Begin();
    Scenes::Current().Unload(Scenes::Current().GetActive());
    EXPECT_EQ(AudioManager::Instance(), manager);
    EXPECT_EQ(Scenes::Current().FindComponents<AudioManager>().size(), 1u);
}

TEST_F(AudioManagerTest, TurnsOffWhatThePlayerHasTurnedOff) {
    // No settings have been saved yet, so the value in the store is taken over into them.
    application->settingsStore->SetInt("MusicEnabled", 0);
    Begin();
    EXPECT_EQ(GetVolume("sounds"), 0);
    EXPECT_EQ(GetVolume("music"), -80);
    // What was taken over must be written before it can be received.
    Get<DatabaseManager>().FlushPendingWrites();
    const auto settings = Get<DatabaseManager>().Receive<SettingsData>("Settings");
    EXPECT_EQ(settings->SoundEnabled, 1);
    EXPECT_EQ(settings->MusicEnabled, 0);
    // Turns the saved settings against the store, which still says 0 for the music. After the
    // restart the saved ones must win.
    settings->SoundEnabled = 0;
    settings->MusicEnabled = 2;
    Get<DatabaseManager>().ProvideImmediatly("Settings", settings);

    Restart();
    Begin();
    EXPECT_EQ(GetVolume("sounds"), -80);
    EXPECT_EQ(GetVolume("music"), 0) << "what older installs said counts no more";
    // Turns the group up by hand, to see that OnVideoShow goes by the setting again.
    Content::Load<AudioGroup>("sounds/groups/sounds").volume = 0;
    AudioManager::Instance()->OnVideoShow();
    EXPECT_EQ(GetVolume("sounds"), -80);
}

// A source without a group would be heard although the player has turned the sounds off. The players of AudioManager get
// theirs with each sound.
TEST_F(AudioManagerTest, EverySourceBelongsToAGroup) {
    // The lookahead searches up to the next closing brace and drops each source that names a
    // group. Only the player that AudioManager copies may be left.
    for (const auto& [file, source] : FindMentions("content", R"re((\{ "type": "AudioSource"(?![^}]*"group")))re"))
        EXPECT_EQ(file, "content/sounds/player.json");
}

// An id is a text that is given to Play, that stands in a field for a sound, or that begins as other ids do ("UI_").
TEST_F(AudioManagerTest, HasASoundForEveryId) {
    const auto& config = Content::Load<AudioConfig>("configs/audio");
    std::set<std::string> families;
    for (const auto& audioEvent : config.AudioEvents()) {
        const std::string& id = audioEvent->SoundID();
        EXPECT_TRUE(audioEvent->GetRandomClip()) << id;
        // The family is what stands before the first underscore: UI_Win gives UI. An id without
        // one adds no family.
        if (const size_t end = id.find('_'); end != id.npos) families.insert(id.substr(0, end));
    }
    std::string anyFamily;
    for (const std::string& family : families) anyFamily += (anyFamily.empty() ? "" : "|") + family;

    // The second pattern wants a letter or digit at the end, so a beginning such as "UI_", to
    // which code adds the rest, isn't taken for an id.
    const std::pair<const char*, std::string> searches[] = {
        {"game", R"re(AudioManager::Play\([^";]*"([^"]+)")re"},
        {"game", "\"((?:" + anyFamily + ")_\\w*[A-Za-z0-9])\""},
        {"content", R"re("_(?:\w*[sS]ound(?:Key|ID|Id)?|audio|ambient|spawnItem)": *"(\w+)")re"},
    };
    for (const auto& [folder, pattern] : searches) {
        const std::vector<Mention> mentions = FindMentions(folder, pattern);
        // A pattern that finds nothing would let the check below pass without having looked at a
        // single id.
        EXPECT_FALSE(mentions.empty()) << pattern;
        for (const auto& [file, id] : mentions) EXPECT_TRUE(config.Find(id)) << file << " names the sound " << id;
    }
}

}  // namespace
}  // namespace game
