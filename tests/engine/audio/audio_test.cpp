#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/audio/audio_source.h"
#include "engine/audio/sound.h"
#include "engine/base/serializer.h"
#include "engine/content/content.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

std::unique_ptr<Sound> Read(std::string_view text) {
    auto sound = std::make_unique<Sound>();
    ReadJson(text, *sound);
    return sound;
}

// ---- what plays, without a device

struct Playing : testing::Test {
    // A tenth of a second each.
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) application.Frame(0.1);
    }

    Application application{{}};
    std::unique_ptr<Sound> second = Read(R"({ "voices": [ { "attack": 0, "decay": 1 } ] })");
    AudioSource& source = SceneObject::Create("Source").AddComponent<AudioSource>();
};

TEST_F(Playing, TakesAsLongAsTheClip) {
    source.Play();
    EXPECT_FALSE(source.IsPlaying()) << "without a clip";
    source.SetClip(second.get());
    struct {
        const char* what;
        float pitch;
        bool loops;
        int frames;
        bool isPlaying;
    } const cases[] = {{"nearly over", 1, false, 9, true},
                       {"over", 1, false, 11, false},
                       {"twice as fast", 2, false, 6, false},
                       {"half as fast", 0.5f, false, 19, true},
                       {"again and again", 1, true, 50, true}};
    for (const auto& c : cases) {
        source.pitch = c.pitch;
        source.loops = c.loops;
        source.Play();
        Run(c.frames);
        EXPECT_EQ(source.IsPlaying(), c.isPlaying) << c.what;
    }
}

TEST_F(Playing, GoesOnWhereItWasPausedAndEndsWithItsObject) {
    source.SetClip(second.get());
    source.Play();
    Run(6);
    source.Pause();
    EXPECT_FALSE(source.IsPlaying());
    Run(20);
    source.Play();
    Run(3);
    EXPECT_TRUE(source.IsPlaying());
    Run(2);
    EXPECT_FALSE(source.IsPlaying());

    source.Play();
    source.GetObject().SetActive(false);
    source.GetObject().SetActive(true);
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    source.GetObject().DestroyNow();
    Run(1);
}

// ---- what is played

TEST(SoundTest, ArrangesNotes) {
    // Each strike: seconds, Hz, seconds that it is held longer.
    const auto play = [](const char* notes) {
        const auto sound = Read(R"({ "bar": 2, "chords": "C Am", "voices": [ { "pitch": [110], "notes": ")" +
                                std::string(notes) + "\" } ] }");
        std::string text;
        for (const SoundStrike& strike : sound->Arrange())
            text += std::to_string(int(strike.at * 100)) + ":" + std::to_string(int(std::round(110 * strike.tuning))) +
                    (strike.hold > 0 ? "+" + std::to_string(int(strike.hold * 100)) : "") + " ";
        return text;
    };
    EXPECT_EQ(play("A4 . C5 -"), "0:440 100:523+50 200:440 300:523+50 ");
    EXPECT_EQ(play("1 | 13 8"), "0:131 200:110 200:131 300:220 ") << "each in the octave from the voice's pitch on";
    EXPECT_EQ(play(". | x x! . ."), "200:110 250:110 ");
    EXPECT_EQ(play("F#4 Bb3"), "0:370 100:233 200:370 300:233 ");
    for (const char* wrong : {"H4", "C", "10", "C44", "?"}) EXPECT_ANY_THROW(play(wrong)) << wrong;
    EXPECT_ANY_THROW(Read(R"({ "chords": "Csus" })"));
}

// Whatever content describes comes out as long as it says, without silence, and about as loud as all others.
TEST(SoundTest, ContentIsHeard) {
    Application application({.data = {}, .content = "content"});
    for (const char* folder :
         {"sounds/hits", "sounds/pickups", "sounds/ui", "sounds/voices", "sounds/wall", "sounds/weapons"})
        for (const Sound* sound : Content::LoadAll<Sound>(folder)) {
            const AudioSamples samples = sound->Make();
            EXPECT_NEAR(samples.size() / 2.0 / SampleRate, sound->GetLength(), 0.001);
            const auto [least, most] = std::ranges::minmax(samples);
            EXPECT_GT(most - least, 12000) << folder;
            EXPECT_LE(std::abs(samples.back()), sound->loops ? 32767 : 40) << folder;
        }
}

}  // namespace
}  // namespace engine
