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
    float GetVolume(const char* group) {
        return Content::Load<AudioGroup>(std::string("sounds/groups/") + group).volume;
    }
};

TEST_F(AudioManagerTest, UsesPlayersAgainAndLeavesNewSoundsAlone) {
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
    first.FadeOut();
    first.Stop();
    Pass(2);
    EXPECT_TRUE(music);
    EXPECT_TRUE(GetSources()[0]->IsPlaying());
    music.FadeOut();
    Pass(0.5);
    EXPECT_GT(GetSources()[0]->volume, 0);
    music.FadeOut();
    Pass(0.7);
    EXPECT_FALSE(music) << "a second fade-out doesn't make the first one longer";

    // The same player again: nothing of the last fade is left.
    const PlayedSound rising = AudioManager::Play("Ambient_Menu", true);
    EXPECT_EQ(GetSources()[0]->volume, 0);
    Pass(2);
    const float risen = GetSources()[0]->volume;
    rising.FadeOut();
    Pass(0.5);
    EXPECT_LT(GetSources()[0]->volume, risen / 2);
    GetSources()[0]->GetObject().SetActive(false);
    EXPECT_TRUE(AudioManager::Play("UI_Lose"));
    const float volume = GetSources()[0]->volume;
    Pass(1.5);
    EXPECT_EQ(GetSources()[0]->volume, volume);

    EXPECT_FALSE(AudioManager::Play("Nothing"));
    EXPECT_THAT(log, testing::HasSubstr("Audio event Nothing not found"));
}

TEST_F(AudioManagerTest, PlaysFromItsCreationOnAndEachSoundAtTheVolumeOfItsEvent) {
    Scenes::Current().Load(Content::Load<SceneObject>("scenes/basics"));
    for (int i = 0; i < 3; ++i) ASSERT_TRUE(AudioManager::Play("Hit_WallHit"));
    ASSERT_EQ(GetSources().size(), 3u);
    for (const AudioSource* source : GetSources())
        EXPECT_EQ(source->volume, Content::Load<AudioConfig>("configs/audio").Find("Hit_WallHit")->Volume());
}

TEST_F(AudioManagerTest, ThereIsOneThatStaysAcrossScenes) {
    Begin();
    const AudioManager* const manager = AudioManager::Instance();
    Begin();
    Scenes::Current().Unload(Scenes::Current().GetActive());
    EXPECT_EQ(AudioManager::Instance(), manager);
    EXPECT_EQ(Scenes::Current().FindComponents<AudioManager>().size(), 1u);
}

TEST_F(AudioManagerTest, TurnsOffWhatThePlayerHasTurnedOff) {
    application->settingsStore->SetInt("MusicEnabled", 0);
    Begin();
    EXPECT_EQ(GetVolume("sounds"), 0);
    EXPECT_EQ(GetVolume("music"), -80);
    Get<DatabaseManager>().FlushPendingWrites();
    const auto settings = Get<DatabaseManager>().Receive<SettingsData>("Settings");
    EXPECT_EQ(settings->SoundEnabled, 1);
    EXPECT_EQ(settings->MusicEnabled, 0);
    settings->SoundEnabled = 0;
    settings->MusicEnabled = 2;
    Get<DatabaseManager>().ProvideImmediatly("Settings", settings);

    Restart();
    Begin();
    EXPECT_EQ(GetVolume("sounds"), -80);
    EXPECT_EQ(GetVolume("music"), 0) << "what older installs said counts no more";
    Content::Load<AudioGroup>("sounds/groups/sounds").volume = 0;
    AudioManager::Instance()->OnVideoShow();
    EXPECT_EQ(GetVolume("sounds"), -80);
}

// Every id that game code names has a sound.
TEST_F(AudioManagerTest, HasASoundForEveryId) {
    const auto& config = Content::Load<AudioConfig>("configs/audio");
    for (const char* id : {"Ambient_Menu",
                           "UI_ButtonClick",
                           "UI_ItemCount",
                           "UI_SpawnTooltip",
                           "UI_LevelReward",
                           "UI_SpawnItem",
                           "UI_Win",
                           "UI_Lose",
                           "UI_SpawnCurrency",
                           "UI_SpawnCase",
                           "UI_OpenCase",
                           "UI_CaseRotate",
                           "UI_CaseCut",
                           "UI_CaseOpenFull",
                           "Weapon_StartZoom",
                           "Weapon_AfterShot",
                           "Weapon_SniperShot",
                           "Weapon_SniperBulletFly",
                           "Weapon_ShotgunShot",
                           "Weapon_ShotgunBulletFly",
                           "Hit_HeadHit",
                           "Hit_BodyHit",
                           "Hit_WallHit",
                           "Hit_BarrelHit",
                           "Hit_WoodHit",
                           "Hit_HeadShotVoice",
                           "Coins",
                           "SlowMo",
                           "Voice_Hitted",
                           "Collectables_Ammo",
                           "Collectables_Skin",
                           "Collectables_Money",
                           "Collectables_Hill",
                           "Collectables_Hill_Activate",
                           "Wall_Impact_Wood",
                           "Wall_Impact_Brick",
                           "Wall_Impact_Metal",
                           "Wall_Break_Wood",
                           "Wall_Break_Brick",
                           "Wall_Break_Metal",
                           "Wall_Collapse",
                           "Wall_UI_Build",
                           "Wall_UI_Upgrade",
                           "Wall_UI_Claim"}) {
        const AudioEvent* const audioEvent = config.Find(id);
        ASSERT_TRUE(audioEvent) << id;
        EXPECT_TRUE(audioEvent->GetRandomClip()) << id;
    }
}

}  // namespace
}  // namespace game
