/*
 * Runs sound players through game time and judges them by whether their audio source plays and how
 * loud it is. The fixture writes sounds, an audio config, a scope and player objects as JSON into
 * a content folder of its own, then starts the services that read them. A test makes a player,
 * starts it, lets frames pass with Run() and reads `source`. Since time moves through Run(), the
 * frame counts decide which moment of a fade, a load or a list is looked at.
 */
#include "game/presentation/audio/audio_player.h"

#include "engine/base/files.h"
#include "engine/scene/scene_object.h"
#include "game/services/assets/assets_manager.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

// Players of sounds that last a second each; frames last a tenth.
struct AudioPlayerTest : GameTest {
    AudioPlayerTest() {
        settings.content = folder.path / "content";
        Write("second", R"({ "type": "Sound", "voices": [ { "attack": 0, "decay": 1 } ] })");
        Write("other", R"({ "type": "Sound", "voices": [ { "attack": 0, "decay": 1 } ] })");
        // The volumes tell the tests which key is heard: 0.5 for "one", 0.8 for "two". The clip
        // "other" belongs to "two" alone, so its loading shows that this key was taken up.
        Write("configs/audio", R"({ "type": "AudioConfig", "_audioDatas": {
            "one": { "type": "SingleAudioData", "_audioClipContract": { "_assetReference": "second" }, "_volume": 0.5 },
            "two": { "type": "SingleAudioData", "_audioClipContract": { "_assetReference": "other" }, "_volume": 0.8 },
            "soft": { "type": "SingleAudioData", "_audioClipContract": { "_assetReference": "second" }, "_volume": 0.5, "_loop": true,
                      "_fadeInTime": 1, "_fadeOutTime": 1 },
            "list": { "type": "PlaylistAudioData", "_keys": ["one", "two"], "_autoPlayNext": true },
            "steps": { "type": "PlaylistAudioData", "_keys": ["one", "two"] } } })");
        Write("game_scope", R"({ "components": [ { "type": "GameScope", "_servicesInstallers": [
            { "service": "AssetsManager" }, { "service": "AudioDataManager", "with": ["configs/audio"] } ] } ] })");
        for (const char* key : {"one", "soft"}) WritePlayer("SingleAudioPlayer", key);
        for (const char* key : {"list", "steps"}) WritePlayer("PlaylistAudioPlayer", key);
        Restart();
        Start<AssetsManager, AudioDataManager>();
    }
    void Write(const std::string& name, const std::string& text) {
        ReplaceFile(settings.content / (name + ".json"), text);
    }
    void WritePlayer(const std::string& type, const std::string& key) {
        Write("player_" + key, R"({ "components": [ { "type": "AudioSource" }, { "type": ")" + type +
                                   R"(", "_audioSource": "#", "_key": ")" + key + "\" } ] }");
    }
    // Moves `source` to the new object, so checks after a second Make() no longer look at the
    // earlier player.
    template <class T>
    T& Make(const std::string& key) {
        SceneObject& made = SceneObject::Instantiate(Content::Load<SceneObject>("player_" + key));
        source = made.GetComponent<AudioSource>();
        return *made.GetComponent<T>();
    }
    void Run(int frames) { Pass(frames * 0.1, 0.1); }

    AudioSource* source = nullptr;
};

TEST_F(AudioPlayerTest, FadesInAndOut) {
    auto& player = Make<SingleAudioPlayer>("soft");
    player.Play().Forget();
    Run(1);
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_LT(source->volume, 0.2f);
    Run(12);
    EXPECT_EQ(source->volume, 0.5f);
    player.Stop().Forget();
    // Five of the ten frames of the fade-out leave half of 0.5. The tolerance of 0.06 covers one
    // frame's step of 0.05.
    Run(5);
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_NEAR(source->volume, 0.25f, 0.06f);

    // The end of the last one doesn't end the next one.
    player.Play().Forget();
    // Fifteen frames outlast what was left of the fade-out, so a stop still pending from it would
    // show here.
    Run(15);
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_EQ(source->volume, 0.5f);
    player.Stop().Forget();
    Run(12);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioPlayerTest, FadesOutAndStopsHoweverItIsEnded) {
    const std::function<void(SingleAudioPlayer&)> endings[] = {
        [](SingleAudioPlayer& player) {
            player.Stop().Forget();
            player.Stop().Forget();
        },
        [](SingleAudioPlayer& player) { player.SetEnabled(false); }};
    for (const auto& end : endings) {
        auto& player = Make<SingleAudioPlayer>("soft");
        player.Play().Forget();
        Run(3);
        end(player);
        // The end came three frames into the fade-in, yet 0.25 is expected: the fade-out goes down
        // from the full 0.5 and not from the level reached.
        Run(5);
        EXPECT_TRUE(source->IsPlaying());
        EXPECT_NEAR(source->volume, 0.25f, 0.06f);
        Run(7);
        EXPECT_FALSE(source->IsPlaying());
        EXPECT_EQ(source->volume, 0);
    }
}

TEST_F(AudioPlayerTest, StaysSilentWhenItIsEndedBeforeItsClipIsRead) {
    // A load now takes five frames, so an end after two falls into it, and the eight frames that
    // follow outlast it.
    application->content->framesForEachLoad = 5;
    const std::function<void(SingleAudioPlayer&)> endings[] = {
        [](SingleAudioPlayer& player) { player.Stop().Forget(); },
        [](SingleAudioPlayer& player) {
            // The object is active again before the clip arrives, so checking its state at that
            // moment would not keep it silent.
            player.GetObject().SetActive(false);
            player.GetObject().SetActive(true);
        }};
    for (const auto& end : endings) {
        auto& player = Make<SingleAudioPlayer>("one");
        player.Play().Forget();
        Run(2);
        end(player);
        Run(8);
        EXPECT_FALSE(source->IsPlaying());

        // The next one is heard, also when it begins in the frame of the end.
        player.SetKey("two");
        player.Play().Forget();
        player.Stop().Forget();
        player.Play().Forget();
        Run(8);
        EXPECT_TRUE(source->IsPlaying());
        // Lets the clips go, so that the second ending has a load to wait for as well.
        player.GetObject().DestroyNow();
        Run(1);
        Get<AssetsManager>().RevokeQueuedContracts();
    }
}

TEST_F(AudioPlayerTest, LoadsTheClipOfANewKeyAndLetsItGoWithTheScene) {
    auto& player = Make<SingleAudioPlayer>("one");
    player.SetKey("two");
    // Nothing was played: setting the key is enough to load its clip.
    EXPECT_TRUE(Content::IsLoaded("other"));
    player.GetObject().DestroyNow();
    Run(1);
    Get<AssetsManager>().RevokeQueuedContracts();
    EXPECT_FALSE(Content::IsLoaded("other"));
}

TEST_F(AudioPlayerTest, ChangesItsKey) {
    auto& player = Make<SingleAudioPlayer>("one");
    player.Play().Forget();
    Run(2);
    player.SetKey("two");
    player.Play().Forget();
    Run(2);
    EXPECT_EQ(source->volume, 0.8f);
    player.SetKey("nothing");
    player.Play().Forget();
    EXPECT_NE(log.find("no sound with the key \"nothing\""), log.npos);
}

TEST_F(AudioPlayerTest, PausesAndGoesOn) {
    auto& player = Make<SingleAudioPlayer>("one");
    // The task is kept to see when the sound ends. It plays 0.5 s, the pause of 2 s doesn't count,
    // 0.3 s more makes 0.8 of 1 s, and the last five frames pass the end.
    const Task<> playing = player.Play();
    Run(5);
    player.Pause();
    Run(20);
    EXPECT_FALSE(playing.IsDone());
    player.Resume();
    Run(3);
    EXPECT_TRUE(source->IsPlaying());
    Run(5);
    EXPECT_TRUE(playing.IsDone());
    player.Resume();
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioPlayerTest, PlaysAListToItsEndUnlessItIsStopped) {
    auto& player = Make<PlaylistAudioPlayer>("list");
    player.Play().Forget();
    // The first sound is heard at 0.5 s, the second at 1.5 s, and at 2.7 s the two seconds of the
    // list are over.
    Run(5);
    EXPECT_EQ(source->volume, 0.5f);
    Run(10);
    EXPECT_EQ(source->volume, 0.8f);
    Run(12);
    EXPECT_FALSE(source->IsPlaying());

    auto& steps = Make<PlaylistAudioPlayer>("steps");
    // Without _autoPlayNext one Play() is one step. The place in the list outlives Stop(), so the
    // second call gives the second sound and a third finds nothing left.
    for (const float volume : {0.5f, 0.8f}) {
        steps.Play().Forget();
        Run(3);
        EXPECT_EQ(source->volume, volume);
        steps.Stop().Forget();
        Run(3);
        EXPECT_FALSE(source->IsPlaying()) << "stopped, it doesn't go on to the next one";
    }
    steps.Play().Forget();
    Run(3);
    EXPECT_FALSE(source->IsPlaying()) << "the list is over";

    auto& stopped = Make<PlaylistAudioPlayer>("list");
    stopped.Play().Forget();
    Run(3);
    stopped.GetObject().SetActive(false);
    stopped.GetObject().SetActive(true);
    // Eight frames in all are less than the first sound lasts, so the silence comes from the
    // deactivation.
    Run(5);
    EXPECT_FALSE(source->IsPlaying());
}

}  // namespace
}  // namespace game
