// Duels in their real scene, with the player's fingers.
#include <gmock/gmock.h>

#include <memory>
#include <thread>

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/content/content.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/scene/scenes.h"
#include "engine/space/rotation.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/damage.h"
#include "game/connection/connection_manager.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/game_manager.h"
#include "game/duel/opponents/hiding_bot.h"
#include "game/duel/turns/aim_input.h"
#include "game/duel/turns/magazine.h"
#include "game/duel/turns/player_shooting.h"
#include "game/duel/view/camera_controller.h"
#include "game/duel/view/xray_controller.h"
#include "game/figures/devices/device.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/presentation/audio/audio_config.h"
#include "game/presentation/markers/marker.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/progression/opponent_profiles/icon_hub.h"
#include "game/services/saves/database_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/loading/loading_manager.h"
#include "tests/game/game_test.h"

namespace game::Legacy {
namespace {

using testing::ElementsAre;

// The first coordinate stays at 270, so the scope isn't turned sideways. The end of the drag
// fires, which costs one cartridge once the scope is up.
constexpr const char* ShootIntoTheSky = "drag 270 800 270 400 0.2";
constexpr const char* AimAtChest = "aim Opponent/Figure/Hips/Spine/Chest 3";

// Runs the whole game up to a duel and writes down each phase with the time it began. Begin comes
// first, as the pointers are null until then; after it a test plays gestures, waits for phases and
// reads the record.
struct DuelRunTest : GameTest {
    struct Begun {
        GamePhase phase;
        double time;
    };

    // The first duel, or one of a player who has won and lost so often.
    void Begin(int wins = 0, int losses = 0) {
        AddAll();
        Start();
        // The first calls count as wins and the rest as losses: Begin(0, 1) makes one call, with
        // false. It happens before the duel exists, so the duel is set up for a player with this
        // past.
        for (int i = 0; i < wins + losses; ++i) Get<ArenaManager>().IncreasePlaysAmount(i < wins);
        // The duel registers itself some frames after the start. An exception ends the test here,
        // whereas FAIL would merely leave this method and let the test go on with a null duel.
        while (!(duel = Get<DataManager>().GetData<GameManager>(GameManager::Id))) {
            if (application->clock->GetTime() > 60) throw std::runtime_error("no duel begins:\n" + log);
            application->Frame();
        }
        // Phases are recorded from here on. Begin returns before the first of them, so phases[0]
        // is the first turn.
        _onPhase = duel->OnPhaseChanged.Subscribe(
            [this](GamePhase phase) { phases.push_back({phase, application->clock->GetTime()}); });
        player = Get<DataManager>().GetData<Unit>(Constants::PlayerId);
        enemy = Get<DataManager>().GetData<Unit>(Constants::EnemyId);
    }
    void WaitFor(GamePhase phase) {
        // A phase that has already begun doesn't count; a new one must come after the call. Just
        // the latest is compared, so a phase that is followed by another within the same frame is
        // missed. The limit is 3600 frames, and a failure leaves this method but not the test.
        const size_t before = phases.size();
        for (int i = 0; i < 60 * 60; ++i) {
            if (phases.size() > before && phases.back().phase == phase) return;
            application->Frame();
        }
        FAIL() << "phase " << static_cast<int>(phase) << " doesn't come";
    }
    // Until the player looks through his scope.
    void WaitForScope() {
        WaitFor(GamePhase::PlayerShooting);
        // The phase begins before the scope is up, and a shot played too early would not be aimed
        // through it.
        Pass(5);
    }
    // So long did the last phase but one last.
    double GetLastLength() const { return phases.back().time - phases[phases.size() - 2].time; }

    size_t Count(GamePhase phase) const { return std::ranges::count(phases, phase, &Begun::phase); }

    GameManager* duel = nullptr;
    Unit* player = nullptr;
    Unit* enemy = nullptr;
    std::vector<Begun> phases;

private:
    // Declared last and so destroyed first: the handler writes into phases and must be gone before
    // them.
    Subscription _onPhase;
};

TEST_F(DuelRunTest, AMissGivesTheTurnToTheOther) {
    Begin();
    WaitForScope();
    Play(ShootIntoTheSky);
    WaitFor(GamePhase::PlayerOutOfAmmo);
    WaitFor(GamePhase::PlayerHiding);
    // The record is now PlayerShooting, PlayerOutOfAmmo, PlayerHiding, so this is the time between
    // the last two beginnings, the length of PlayerOutOfAmmo.
    EXPECT_NEAR(GetLastLength(), 1, 0.05);
    Pass(0.5);
    EXPECT_TRUE(Get<TutorialManager>().IsTutorialStepCompleted("Game Tutorial", "First Shot"));
    player->GetTransform().SetPosition({30, 0, 0});  // where nobody looks for him
    WaitFor(GamePhase::EnemyOutOfAmmo);
    WaitFor(GamePhase::PlayerShooting);
    EXPECT_NEAR(GetLastLength(), 2, 0.05);
}

TEST_F(DuelRunTest, AMarkerPointsToTheTrainingBotBesideTheScope) {
    Begin();
    WaitForScope();
    // Puts the opponent 200 m away and so far to the side, then returns where each marker stands
    // across the screen.
    const auto getMarkers = [&](float side) {
        enemy->GetTransform().SetPosition({side, 0, 200});
        Pass(0.1);
        std::vector<float> pixels;
        for (const Marker* marker : application->scenes->FindComponents<Marker>())
            pixels.push_back(Cast<RectTransform>(&marker->GetTransform())->LocalToScreen({0, 0}).x);
        return pixels;
    };
    // ElementsAre also checks the number: exactly one marker at either side, and none while he
    // stands straight ahead.
    EXPECT_THAT(getMarkers(-9), ElementsAre(testing::Lt(100)));
    EXPECT_THAT(getMarkers(0), ElementsAre());
    EXPECT_THAT(getMarkers(9), ElementsAre(testing::Gt(440)));
}

TEST_F(DuelRunTest, WhoLostHisFirstDuelMeetsAnOpponentWithAFaceOfHisOwn) {
    // One loss is enough to get an opponent with a profile, but the marker is still there; after a
    // win, as in the next test, it is not.
    Begin(0, 1);
    WaitForScope();
    enemy->GetTransform().SetPosition({9, 0, 200});
    const Sprite* face = IconHub::GetAvatar(Get<EnemyProfileManager>().EnemyProfile().Avatar);
    Pass(0.1);
    for (const char* picture : {"Enemy health/Frame/Avatar", "Marker/Icon"})
        EXPECT_EQ(application->scenes->FindObject(picture)->GetComponent<Image>()->GetSprite(), face) << picture;
}

TEST_F(DuelRunTest, NoMarkerGivesALaterOpponentAway) {
    // The opponent stands at 9 m, where the first duel does show a marker, so its absence comes
    // from the win and not from his place.
    Begin(1);
    WaitForScope();
    enemy->GetTransform().SetPosition({9, 0, 200});
    Pass(0.1);
    EXPECT_EQ(application->scenes->FindComponents<Marker>().size(), 0u);
}

TEST_F(DuelRunTest, ANearMissShowsTheOpponentUntilTheNextTurn) {
    Begin();
    WaitForScope();
    const XrayController& xray = *enemy->GetComponent<XrayController>();
    // Reports a hit on a wall so far beside his centre and 2.2 m in front of him, then the end of
    // the shots, and tells whether his outline has begun to show. Both calls are needed: the first
    // gives the place, the second says whose turn it was and whether he was hit.
    const auto isShownAfter = [&](float metresBesideHim, bool isPlayer, bool isEnemyHitted) {
        duel->RegisterWallShot(enemy->GetComponent<CombatTarget>()->CenterPosition() + vec3(metresBesideHim, 0, -2.2f));
        duel->OnOutOfAmmo.Raise(isPlayer, isEnemyHitted);
        Pass(0.3);
        return xray.CurrentAura() > 0;
    };
    // Each of the three calls breaks one condition: 1.8 m is too far away, then he was hit, then
    // the shot wasn't the player's.
    EXPECT_FALSE(isShownAfter(1.8f, true, false));
    EXPECT_FALSE(isShownAfter(0.3f, true, true)) << "he was hit";
    EXPECT_FALSE(isShownAfter(0.3f, false, false)) << "it was the opponent's turn";

    // A script aims at objects by their name, so the point of the near miss needs an object of its
    // own.
    SceneObject::Create("Spot").GetTransform().SetPosition(enemy->GetTransform().GetPosition() + vec3(0.8f, 0.6f, -2));
    Play("aim Spot 3");
    WaitFor(GamePhase::PlayerOutOfAmmo);
    EXPECT_GT(xray.CurrentAura(), 0);
    WaitFor(GamePhase::PlayerHiding);
    Pass(2);
    // The outline has grown to its full strength and lasts through the opponent's turn, until the
    // player's next one takes it away.
    EXPECT_EQ(xray.CurrentAura(), 1);
    WaitFor(GamePhase::PlayerShooting);
    EXPECT_EQ(xray.CurrentAura(), 0);
}

TEST_F(DuelRunTest, AHitFellsTheOpponentAndTheLastOneWins) {
    Begin();
    WaitForScope();
    HealthAttribute& health = *enemy->GetAttribute<CharacteristicsTag, HealthAttribute>();
    const float before = health.Value();
    Play(AimAtChest);
    WaitFor(GamePhase::EnemyHitted);
    EXPECT_LT(health.Value(), before);
    EXPECT_EQ(enemy->Phase(), UnitPhase::GotHit);
    WaitFor(GamePhase::PlayerHiding);
    // The phase before the last is EnemyHitted, which gives him four seconds on the ground.
    EXPECT_NEAR(GetLastLength(), 4, 0.05);

    // Whoever lies on the ground may still lose the rest.
    health.SetValue(before);
    // This lasts through the opponent's whole turn, as the next PlayerShooting comes after it.
    WaitForScope();
    Play(AimAtChest);
    WaitFor(GamePhase::EnemyHitted);
    Pass(1);
    health.SetValue(0);
    // No frame runs in between: the duel answers the change of health at once, though the phase of
    // the hit hasn't ended.
    EXPECT_EQ(phases.back().phase, GamePhase::Win);
    Pass(8);
    Play("expect Victory");
    EXPECT_EQ(Get<ArenaManager>().GetTotalGames(GameResult::Win), 1);
    // Eight seconds are more than the four after which a hit leads to PlayerHiding; the victory
    // must have cancelled that step.
    EXPECT_EQ(phases.back().phase, GamePhase::Win);
}

TEST_F(DuelRunTest, TheFirstDuelIsNoTutorialAgainWhenOneShotWinsIt) {
    Begin();
    WaitForScope();
    // With 2 points left one shot to the chest is deadly, so the duel goes from the first turn
    // straight to Win and the later steps of the tutorial never get their turn.
    enemy->GetAttribute<CharacteristicsTag, HealthAttribute>()->SetValue(2);
    Play(AimAtChest);
    WaitFor(GamePhase::Win);
    Pass(8);
    EXPECT_TRUE(Get<TutorialManager>().IsTutorialSequenceCompleted(Constants::GameTutorialSequenceId));
}

TEST_F(DuelRunTest, TheSoundsOfTheFirstShotAreMadeBeforeIt) {
    // A sound device that nobody hears.
    setenv("PULSE_SERVER", "none", 1);
    setenv("ALSOFT_DRIVERS", "null", 1);
    // The sound library reads these variables when it opens a device, so they are set before the
    // audio is built again. It is rebuilt at the same address: the unique_ptr goes on owning it,
    // and pointers held elsewhere still lead to it.
    std::destroy_at(application->audio.get());
    std::construct_at(application->audio.get(), *application->clock, false);
    Begin();
    Pass(1);

    std::vector<std::pair<std::string, const AudioClip*>> clips{
        {"Thunder", &Content::Load<AudioClip>("sounds/weather/thunder")}};
    // Takes the sounds whose names begin with one of these families, as these may be heard with
    // the first shot.
    for (const auto& audioEvent : Content::Load<AudioConfig>("configs/audio").AudioEvents())
        for (const char* family : {"Weapon_", "Hit_", "Collectables_", "Coins", "SlowMo", "Voice_Hitted"})
            if (audioEvent->SoundID().starts_with(family))
                for (const auto& clip : audioEvent->Clips()) clips.emplace_back(audioEvent->SoundID(), clip.Get());
    // Without this an empty list would pass the loop below unnoticed.
    EXPECT_GT(clips.size(), 20u);
    // One deadline in real time for the whole list, not for each clip. No frame runs while the
    // test sleeps, so the clips have to be finished without the help of the game's loop.
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    for (const auto& [id, clip] : clips) {
        while (!clip->IsLoaded() && std::chrono::steady_clock::now() < deadline)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        EXPECT_TRUE(clip->IsLoaded()) << id;
    }
}

TEST_F(DuelRunTest, TheNextCartridgeSaysWhichWeaponIsHeld) {
    Begin();
    auto& magazine = *application->scenes->FindObject("Player magazine")->GetComponent<Magazine>();
    // Gives the id of the item in the player's hand, or 0 for an empty hand.
    const auto getHeld = [&] {
        const Device* device = player->GetValue<VariablesTag, DeviceAttribute>().Get();
        return device ? device->GetValue<ParametersTag, ItemAttribute>().Id() : 0;
    };
    const auto& equipments = Get<EquipmentsManager>();
    const int32_t rifle = equipments.GetEquippedItemId(TypeOf<MainWeaponAttribute>());
    // The rest makes sense just without a launcher, so the test stops here if he has one.
    ASSERT_EQ(equipments.GetEquippedItemId(TypeOf<RocketWeaponAttribute>()), 0);
    WaitFor(GamePhase::PlayerShooting);
    // The two join the cartridge he starts with. That makes three, and the shots leave 2, 1 and 0.
    magazine.SetBullet(CollectableType::Missile);
    magazine.SetBullet(CollectableType::Bullet);
    Pass(5);
    for (const int left : {2, 1, 0}) {
        EXPECT_EQ(getHeld(), rifle) << "who has no launcher fires its missile with the rifle";
        Play(ShootIntoTheSky);
        // Long enough for the next cartridge to be taken up, so the following round sees the
        // weapon that belongs to it.
        Pass(0.7);
        EXPECT_EQ(magazine.Count(), left);
    }
    WaitFor(GamePhase::PlayerOutOfAmmo);
}

TEST_F(DuelRunTest, AChangeOfWeaponsThatFailsLeavesThePlayerAbleToShoot) {
    // The text is that of the exception thrown below.
    ExpectError("the hand is stuck");
    Begin();
    auto& equipments = Get<EquipmentsManager>();
    const int32_t launcher = UID::Hash("Thunderjug");
    Get<InventoriesManager>().AddItem(launcher, 1, {});
    equipments.EquipItem(TypeOf<RocketWeaponAttribute>(), launcher);
    WaitForScope();
    auto& magazine = *application->scenes->FindObject("Player magazine")->GetComponent<Magazine>();
    magazine.SetBullet(CollectableType::Missile);
    Item& item = *equipments.GetEquippedItem(TypeOf<RocketWeaponAttribute>());
    // Taking the status away makes the game add it again when it selects the launcher. That raises
    // OnAttributeAdded, and the handler below throws in the middle of the change.
    item.RemoveAttribute<DynamicsTag, SelectedStatusAttribute>();
    const Subscription onChange =
        item.OnAttributeAdded.Subscribe([](const Type&, Attribute&) { throw std::runtime_error("the hand is stuck"); });
    // His first cartridge and the missile make two. Each drag must still use one up, though the
    // change between them fails.
    for (const int left : {1, 0}) {
        Play(ShootIntoTheSky);
        Pass(1);
        EXPECT_EQ(magazine.Count(), left);
    }
}

TEST_F(DuelRunTest, TheDuelGoesOnWhenAWeaponCantBeMade) {
    ExpectError("nobody shoots without a weapon");
    Begin();
    auto& equipments = Get<EquipmentsManager>();
    // The item on his chest has a valid id but is no weapon, so equipping it as a launcher
    // succeeds and making the weapon from it fails later.
    const int32_t noWeapon = equipments.GetEquippedItemId(TypeOf<ChestAttribute>());
    equipments.EquipItem(TypeOf<RocketWeaponAttribute>(), noWeapon);
    equipments.EnemyEquipItem(RocketTypeAttribute(), noWeapon);
    // Both fighters get a missile, as it is the missile that asks for the launcher.
    for (const char* name : {"Player magazine", "Enemy magazine"})
        application->scenes->FindObject(name)->GetComponent<Magazine>()->SetBullet(CollectableType::Missile);
    WaitForScope();
    Play(ShootIntoTheSky);
    Pass(3);
    // The second drag is for the second cartridge. The turn has to end even though one of the two
    // has no weapon to leave from.
    Play(ShootIntoTheSky);
    WaitFor(GamePhase::PlayerHiding);
    Pass(0.5);
    // Away from his place he isn't hit, so the opponent's turn ends with an empty magazine.
    player->GetTransform().SetPosition({30, 0, 0});
    WaitFor(GamePhase::EnemyOutOfAmmo);
}

TEST_F(DuelRunTest, AMissileMayDecideTheTurnOfAnEmptyMagazine) {
    Begin();
    const int32_t launcher = UID::Hash("Thunderjug");
    Get<InventoriesManager>().AddItem(launcher, 1, {});
    Get<EquipmentsManager>().EquipItem(TypeOf<RocketWeaponAttribute>(), launcher);
    HealthAttribute& health = *enemy->GetAttribute<CharacteristicsTag, HealthAttribute>();
    WaitFor(GamePhase::PlayerShooting);
    // With 1000 points he survives the missile; otherwise the turn would end with Win instead of
    // EnemyHitted.
    health.SetMaxValue(1000);
    health.SetValue(1000);
    Pass(1);
    auto& magazine = *application->scenes->FindObject("Player magazine")->GetComponent<Magazine>();
    magazine.SetBullet(CollectableType::Missile);
    // One in and one out leaves a single cartridge, the missile, so the same shot empties the
    // magazine and hits.
    magazine.RemoveBullet();
    Pass(4);
    Play(AimAtChest);
    EXPECT_EQ(magazine.Count(), 0);
    WaitFor(GamePhase::PlayerHiding);
    // PlayerShooting, EnemyHitted and PlayerHiding, nothing else: a PlayerOutOfAmmo in between
    // would mean that the empty magazine had decided the turn before the missile arrived.
    ASSERT_EQ(phases.size(), 3u);
    EXPECT_EQ(phases[1].phase, GamePhase::EnemyHitted);
}

TEST_F(DuelRunTest, EveryTurnBeginsBehindThePlayerAndWithTheScopeSlightlyDown) {
    Begin();
    WaitForScope();
    auto& camera = *Get<DataManager>().GetData<CameraController>("CameraController");
    const Transform& eye = camera.GameCamera()->GetTransform();
    // Turns the view away first, so that the phases below have something to set right.
    camera.Swipe({1, 1});
    Pass(0.1);

    camera.SetPhase(CameraPhase::FollowPlayer);
    // These are copies and keep the view of this moment, while eye goes on moving with the camera.
    const vec3 behind = eye.GetPosition(), ahead = eye.GetForward();
    camera.SetPhase(CameraPhase::Aim);
    Pass(0.4);
    // The arcsine of the direction's height is its angle to the horizon: a y of about -0.026 makes
    // -1.5 degrees.
    EXPECT_NEAR(glm::degrees(std::asin(eye.GetForward().y)), -1.5f, 0.01f);
    EXPECT_NEAR(eye.GetForward().x, 0, 1e-4f);

    camera.SetPhase(CameraPhase::BeforeAim);
    EXPECT_LT(glm::distance(eye.GetPosition(), behind), 0.1f);
    EXPECT_LT(AngleBetween(eye.GetForward(), ahead), 0.1f);
}

TEST_F(DuelRunTest, TheScopeTurnsWithTheFingerHoweverOftenItIsTold) {
    Begin();
    WaitForScope();
    const vec2 screen(application->screen.size);
    vec2 finger = screen / 2.f;
    // Moves the finger a tenth of the screen's width within one second, cut into so many frames,
    // and returns how far the view has turned. Three calls lead from 0.5 to 0.8 of the width, so
    // the finger stays on the screen.
    const auto creep = [&](int pictures) {
        const vec3 before = Camera::GetMain()->GetTransform().GetForward();
        for (int i = 0; i < pictures; ++i) {
            finger.x += 0.1f * screen.x / static_cast<float>(pictures);
            application->input->Feed(FingerSample{.touching = true, .position = finger});
            application->Frame(1.0 / pictures);
        }
        return AngleBetween(before, Camera::GetMain()->GetTransform().GetForward());
    };
    // The first result is dropped, as it contains the beginning of the touch. The two that are
    // compared both start from a finger already moving.
    creep(60);
    const float smooth = creep(60);
    EXPECT_GT(smooth, 0.4f);
    // Twelve steps of 1/12 s must turn the view about as far as sixty of 1/60 s; a speed applied
    // per frame instead of per second would fail here.
    EXPECT_NEAR(creep(12), smooth, 0.1f);
}

TEST_F(DuelRunTest, WaitsForALostConnectionAndEndsWithoutIt) {
    Begin(5);
    const double start = application->clock->GetTime();
    WaitForScope();
    EXPECT_LT(phases[0].time - start, 1) << "nothing has told yet that the connection is lost";
    EXPECT_TRUE(Get<ConnectionManager>().IsConnected(true).GetResult());
    const auto& isOnline = Get<ConnectionManager>().OnConnectionResult;
    isOnline.Raise(false);
    // The loss is taken back before a frame has run, so the screen must close again although it
    // hasn't finished opening.
    isOnline.Raise(true);  // while the screen is still opening
    Pass(0.5);
    Play("expect-not LoseConnectionScreen");

    isOnline.Raise(false);
    Pass(5);
    // The countdown is running now, and this drag must not fire.
    Play(ShootIntoTheSky);
    Pass(5);
    EXPECT_EQ(phases.back().phase, GamePhase::PlayerShooting) << "nobody shoots meanwhile";
    Pass(3);
    Play("expect Defeat");
    isOnline.Raise(true);
    Pass(5);
    // Still the first turn alone: neither the drag nor the connection that came back after the
    // defeat has started another phase.
    EXPECT_EQ(phases.size(), 1u);
}

TEST_F(DuelRunTest, ACountdownThatFailedToOpenComesWithTheNextLoss) {
    ExpectError("no room for a screen");
    Begin(5);
    WaitForScope();
    EXPECT_TRUE(Get<ConnectionManager>().IsConnected(true).GetResult());
    const auto& isOnline = Get<ConnectionManager>().OnConnectionResult;
    {
        // Throws whenever a screen is shown. The subscription ends with this block, so the next
        // loss can open its screen.
        const Subscription onShowed = Get<UiManager>().OnScreenShowed.Subscribe(
            [](AbstractScreen*) { throw std::runtime_error("no room for a screen"); });
        isOnline.Raise(false);
        Pass(1);
    }
    isOnline.Raise(false);
    // The second loss gets a countdown of its own, still visible after 8 seconds and over by 13.
    Play("wait 8\nexpect LoseConnectionScreen\nwait 5\nexpect Defeat");
}

TEST_F(DuelRunTest, TwoReportsOfAnEmptyMagazineEndOneTurn) {
    Begin();
    WaitForScope();
    const auto& outOfAmmo = player->GetComponent<PlayerShooting>()->OutOfAmmo;
    outOfAmmo.Raise(true);
    Pass(1.2);
    // The same report again, 1.2 seconds later, while the turn is already ending.
    outOfAmmo.Raise(true);
    Pass(6);
    // Counted over the whole record, since a second PlayerHiding would not show in the last phase
    // alone.
    EXPECT_EQ(Count(GamePhase::PlayerOutOfAmmo), 1u);
    EXPECT_EQ(Count(GamePhase::PlayerHiding), 1u);
}

TEST_F(DuelRunTest, AKnockOutDropsEveryEarlierReportOfAnEmptyMagazine) {
    Begin();
    WaitForScope();
    const auto& outOfAmmo = player->GetComponent<PlayerShooting>()->OutOfAmmo;
    // The reports come at 0 and 0.3 s and the knock-out at 0.6 s, before either of them has led to
    // a phase.
    for (int report = 0; report < 2; ++report) {
        outOfAmmo.Raise(true);
        Pass(0.3);
    }
    HealthAttribute& health = *enemy->GetAttribute<CharacteristicsTag, HealthAttribute>();
    health.SetValue(0);
    enemy->GetComponent<GuideBotHiding>()->GotHit.Raise(false, 0, &health);
    Pass(12);
    // PlayerShooting and one phase after it. Had a report outlived the knock-out, PlayerOutOfAmmo
    // or PlayerHiding would have followed within these 12 seconds.
    EXPECT_EQ(phases.size(), 2u);
    EXPECT_EQ(Get<TokensManager>().GetTokenAmount(Constants::WinWithoutHit), 1);
}

TEST_F(DuelRunTest, TwoQuickMissilesThatKillWinOnce) {
    Begin();
    const int32_t launcher = UID::Hash("Thunderjug");
    Get<InventoriesManager>().AddItem(launcher, 1, {});
    Get<EquipmentsManager>().EquipItem(TypeOf<RocketWeaponAttribute>(), launcher);
    WaitFor(GamePhase::PlayerShooting);
    Pass(1);
    auto& magazine = *application->scenes->FindObject("Player magazine")->GetComponent<Magazine>();
    magazine.SetBullet(CollectableType::Missile);
    magazine.SetBullet(CollectableType::Missile);
    // One cartridge at the start, two missiles more and one taken out: two missiles remain.
    magazine.RemoveBullet();
    Pass(4);
    // So little health that either missile kills; the second one meets an opponent who has already
    // lost.
    enemy->GetAttribute<CharacteristicsTag, HealthAttribute>()->SetValue(2);
    int reports = 0;
    const Subscription onReport = player->GetComponent<PlayerShooting>()->OutOfAmmo.Subscribe([&](bool) { ++reports; });

    Play(AimAtChest);
    // The script fired the first missile. Ending a swipe in every frame sends the second as soon
    // as the game allows it, within 30 frames at most.
    for (int frame = 0; frame < 30 && magazine.Count() > 0; ++frame) {
        duel->GetComponent<AimInput>()->OnSwipeEnd.Raise();
        application->Frame();
    }
    Pass(15);
    // Both missiles must have been reported, or the checks below would prove nothing about a
    // double victory.
    ASSERT_EQ(reports, 2);
    EXPECT_EQ(phases.size(), 2u);
    EXPECT_EQ(Get<TokensManager>().GetTokenAmount(Constants::WinWithRocket), 1);
    EXPECT_EQ(Get<TokensManager>().GetTokenAmount(Constants::WinWithoutHit), 1);
}

TEST_F(DuelRunTest, WhoLeavesForLongAfterHisLastShotLosesAndNoTurnFollows) {
    Begin(5);
    WaitForScope();
    Play(ShootIntoTheSky);
    Pass(0.1);
    // The last cartridge is gone, but a tenth of a second after the shot the turn isn't decided
    // yet.
    ASSERT_EQ(application->scenes->FindObject("Player magazine")->GetComponent<Magazine>()->Count(), 0);
    application->OnPause.Raise(true);
    // The date jumps by a minute while no frame runs, so the duel can learn of the absence just
    // from the clock when the pause ends.
    application->clock->SetUtcNow(application->clock->GetUtcNow() + TimeSpan::FromSeconds(60));
    application->OnPause.Raise(false);
    Play("wait 20\nexpect Defeat");
    // The shot was a miss, yet the defeat has kept it from starting PlayerOutOfAmmo.
    EXPECT_EQ(phases.size(), 1u);
    EXPECT_EQ(*Get<DatabaseManager>().Find<std::string>(Get<ArenaManager>().MatchStatusKey()), "Finished");
}

// The parameter tells how many seconds before the end the connection goes.
struct ConnectionAtTheEnd : DuelRunTest, testing::WithParamInterface<double> {};

TEST_P(ConnectionAtTheEnd, NoCountdownCoversTheResult) {
    Begin(5);
    WaitForScope();
    const auto& isOnline = Get<ConnectionManager>().OnConnectionResult;
    const double lead = GetParam();
    // With 2 the countdown is already open when the duel ends, with 0 the loss comes just before
    // the end and has no frame to open it, and with -2 it comes two seconds after the end.
    if (lead >= 0) isOnline.Raise(false);
    if (lead > 0) Play(Format("wait {0}\nexpect LoseConnectionScreen", lead));
    duel->ForceFinishGame(true);
    if (lead < 0) {
        Pass(-lead);
        isOnline.Raise(false);
    }
    Play("wait 1\nexpect-not LoseConnectionScreen\nwait 12\nexpect Victory");
    EXPECT_FALSE(duel->LostConnection());
}
INSTANTIATE_TEST_SUITE_P(BeforeAtAndAfter, ConnectionAtTheEnd, testing::Values(2, 0, -2));

TEST_F(DuelRunTest, AConnectionThatReturnsAfterAPauseLetsTheDuelGoOn) {
    ConnectionConfig& connection = Content::Load<ConnectionConfig>("configs/connection");
    connection.CheckInterval = 4;
    // In this mode the field Internet answers the checks, and the game reads the same loaded
    // object, so the test can cut the connection at will.
    connection.DebugMode = connection.Internet = true;
    Begin(5);
    WaitForScope();
    connection.Internet = false;
    // Coming back from a pause starts a check, which finds the connection gone well before the
    // interval of 4 seconds is over.
    application->OnPause.Raise(true);
    application->OnPause.Raise(false);
    Play("wait 1.7\nexpect LoseConnectionScreen");
    connection.Internet = true;
    // Five seconds contain the next check. Eight more go past the point where the countdown would
    // have ended in a defeat.
    Play("wait 5\nexpect-not LoseConnectionScreen\nwait 8\nexpect-not Defeat");
    EXPECT_FALSE(duel->LostConnection());
}

TEST_F(DuelRunTest, ACountdownThatIsNearlyOverAfterAPauseWaitsForTheCheck) {
    ConnectionConfig& connection = Content::Load<ConnectionConfig>("configs/connection");
    connection.DebugMode = connection.Internet = true;
    Begin(5);
    WaitForScope();
    // A pause of 8.5 seconds by the date alone, which uses up most of a countdown.
    const auto leaveForLong = [this] {
        application->OnPause.Raise(true);
        application->clock->SetUtcNow(application->clock->GetUtcNow() + TimeSpan::FromSeconds(8.5));
        application->OnPause.Raise(false);
    };
    leaveForLong();
    // The countdown shows up but must not run out before the check has answered; the answer is
    // good and closes it.
    Play("wait 1.3\nexpect LoseConnectionScreen\nwait 1\nexpect-not LoseConnectionScreen");
    EXPECT_FALSE(duel->LostConnection());
    connection.Internet = false;
    leaveForLong();
    // Now the check fails, and the defeat comes within 3 seconds, sooner than a fresh countdown
    // would end.
    Play("wait 3\nexpect-text Defeat/Text The duel couldn't wait any longer.");
    EXPECT_TRUE(duel->LostConnection());
}

TEST_F(DuelRunTest, AFailedCheckAfterAPauseDoesNotReachIntoTheNextDuel) {
    Begin(5);
    ConnectionConfig& connection = Content::Load<ConnectionConfig>("configs/connection");
    EXPECT_TRUE(Get<ConnectionManager>().IsConnected(true).GetResult());
    WaitFor(GamePhase::PlayerShooting);
    connection.DebugMode = true;
    application->OnPause.Raise(true);
    application->OnPause.Raise(false);
    Play("wait 12\nexpect Defeat");
    EXPECT_TRUE(duel->LostConnection());
    connection.Internet = true;
    // One second more than the interval, so a check has found the connection again before the next
    // duel is loaded.
    Pass(connection.CheckInterval + 1);

    LoadingManager& loading = Get<LoadingManager>();
    // Nobody waits for the loading itself; the 7 seconds below cover it and the start of the turn.
    // The pointers set by Begin still belong to the first duel, so the magazine is looked up anew.
    loading.Load(loading.GameplayLoadingData(), 0).Forget();
    Pass(7);
    const Magazine& magazine = *application->scenes->FindObject("Player magazine")->GetComponent<Magazine>();
    EXPECT_EQ(magazine.Count(), 1);
    // A shot that uses the cartridge shows that the old loss doesn't hold up the new duel.
    Play(ShootIntoTheSky);
    Pass(0.1);
    EXPECT_EQ(magazine.Count(), 0);
}

TEST_F(DuelRunTest, ADevelopersButtonEndsTheDuelAndItsTutorial) {
    // Must come before Begin, which starts the loading that reads this setting.
    Content::Load<LoadingConfig>("configs/loading")._gameplayLoadingData =
        &Content::Load<LoadingData>("loading/duel_for_developers");
    Begin();
    WaitForScope();
    Play(ShootIntoTheSky);
    Play(R"(
        tap "Win now/Button"
        wait 10
        expect Victory
    )");
    // The shot fired just before the button would have ended the turn; the victory comes first and
    // no phase follows.
    EXPECT_EQ(phases.size(), 1u);
    EXPECT_TRUE(Get<TutorialManager>().IsTutorialSequenceCompleted(Constants::GameTutorialSequenceId));
}

TEST_F(DuelRunTest, ADuelThatEndsWhileItIsSetUpNeverBegins) {
    Begin();
    // Begin returns as soon as the duel is registered, when no phase has begun, so this ends it
    // during its preparation.
    duel->ForceFinishGame(true);
    Pass(10);
    Play("expect Victory");
    EXPECT_TRUE(phases.empty());
    // The victory is rewarded although no turn was played.
    EXPECT_EQ(Get<InventoriesManager>().GetItemAmount(Constants::TrophiesCurrencyId), 15);
}

TEST_F(DuelRunTest, NothingOfATurnGoesOnAfterItsEnd) {
    Begin();
    WaitFor(GamePhase::PlayerShooting);
    // A tenth of a second into the turn he is still raising his rifle, so steps of the turn are
    // waiting to go on when the duel ends.
    Pass(0.1);
    duel->ForceFinishGame(false);
    Pass(8);
    Play("expect Defeat");
    EXPECT_EQ(*Get<DatabaseManager>().Find<std::string>(Get<ArenaManager>().MatchStatusKey()), "Finished");
    EXPECT_EQ(player->Phase(), UnitPhase::Idle) << "he doesn't raise his rifle any more";
}

}  // namespace
}  // namespace game::Legacy
