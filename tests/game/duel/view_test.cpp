// What the player's fingers do and what he sees, in the scene of a duel that nobody leads.
#include <gmock/gmock.h>

#include "engine/base/random.h"
#include "engine/base/settings_store.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/scene/scenes.h"
#include "engine/ui/controls.h"
#include "engine/ui/groups.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "game/combat/combat_attributes.h"
#include "game/core/ids/constants.h"
#include "game/duel/fighters/win_animation.h"
#include "game/duel/gameplay_event_controller.h"
#include "game/duel/turns/aim_input.h"
#include "game/duel/turns/square_joystick.h"
#include "game/duel/view/camera_shaking.h"
#include "game/duel/view/hit_particle.h"
#include "game/duel/view/screen_capture.h"
#include "game/figures/ragdolls/dismemberment_controller.h"
#include "game/presentation/audio/audio_data.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/presentation/storm/lightning_controller.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/samples/older_menu/barricade_screen.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/wall_meta/wall_feature.h"
#include "game/walls/wall_shot.h"
#include "tests/game/authored.h"
#include "tests/game/duel/duel_test.h"

namespace game::Legacy {
namespace {

using DuelView = DuelTest;

TEST_F(DuelView, WhatIsOnlySeenOrHeardTakesNoChanceFromTheDuel) {
    Scenes::Current().Load(Content::Load<SceneObject>("scenes/basics"));
    Get<ArenaManager>().IncreasePlaysAmount(true);  // From now on opponents send emojis.
    Pass(0.25);
    const auto hum = Authored<SingleAudioData>(R"({ "_randomPitch": true, "_pitchAmplitude": 0.1 })");
    auto& dummy = *Create("samples/ballistics/figures/dummy").GetComponent<DismembermentController>();
    auto& winner = *Create("duel/player").GetComponentInChildren<WinAnimation>();
    const std::pair<const char*, std::function<void()>> looks[] = {
        {"sound", [] { AudioManager::Play("Weapon_AfterShot"); }},
        {"pitch", [&] { hum->GetPitch(); }},
        {"pieces", [&] { dummy.Execute(); }},
        {"pose", [&] { winner.Play(); }},
        {"emojis", [&] { Get<EnemyProfileManager>().GetEmojiPattern(); }},
    };
    for (const auto& [name, show] : looks) {
        // A copy of the stream as it is before the look. If show drew even one number from the
        // duel's stream, the next bits of the two would differ; otherwise both move on by one draw
        // and stay in step.
        RandomStream expected = Random::Current();
        show();
        EXPECT_EQ(Random::Current().Bits(), expected.Bits()) << name;
    }
}

TEST_F(DuelView, LightningKeepsAwayFromThePlayer) {
    auto& preset = Content::Load<LightningPreset>("duel/lightning_preset");
    // Both ends of the range are 0.5, so each strike aims at the middle of the view, and without a
    // fallback point a rejected strike leaves nothing behind.
    preset.viewportRangeX = preset.viewportRangeY = vec2(0.5f);
    preset.minDistanceFromCamera = 0;
    preset.useFallbackPoint = false;
    SceneObject& ground = SceneObject::Create("Ground");
    ground.SetLayer(2);
    // The box is 2 m high around y = -1, so the top of the ground is at 0, and a camera 10 m up
    // that looks down at 45 degrees meets it 10 m ahead.
    ground.AddComponent<BoxCollider>().SetBox({0, -1, 0}, {200, 2, 200});
    SceneObject& camera = SceneObject::Create("Camera");
    camera.AddComponent<Camera>();
    camera.GetTransform().SetPositionAndRotation({0, 10, 0}, Euler(45, 0, 0));  // looks at {0, 0, 10}
    auto& lightning = *Create("duel/lightning").GetComponent<LightningController>();
    Transform& player = Create("duel/player").GetTransform();
    // The player stands just within and just beyond 5 m of the point. The near case comes first,
    // so that no earlier strike can be found there.
    for (const float distance : {4.9f, 5.1f}) {
        player.SetPosition({distance, 0, 10});
        lightning.Strike();
        Pass(0.2);
        EXPECT_EQ(Scenes::Current().FindObject("Lightning strike") != nullptr, distance > 5);
    }
}

TEST_F(DuelView, EachShakeOfTheCameraIsWeakerThanTheLastAndLeavesItStill) {
    const Transform& shaking = Create("duel/camera").GetComponentInChildren<CameraShaking>()->GetTransform();
    // The limit for the first shake; after that, the largest angle of each shake is the limit for
    // the next.
    float before = 5;  // degrees
    for (const int shake : {0, 1, 2}) {
        CameraShaking::Shake(shake);
        float most = 0;
        for (int i = 0; i < 10; ++i) {
            application->Frame();
            // Keeps the largest angle of ten frames, since a single frame could catch the camera
            // on its way through the middle.
            most = std::max(most, AngleBetween(shaking.GetForward(), WorldForward));
        }
        EXPECT_GT(most, 0.1f) << shake;
        EXPECT_LT(most, before) << shake;
        before = most;
        Pass(0.5);
        // The comparison is exact: a shake must not leave even a small turn behind, or the aim
        // would drift from shot to shot.
        EXPECT_EQ(shaking.GetForward(), WorldForward) << shake;
    }
}

TEST_F(DuelView, ASwipeCountsByTheScreensWidthAndHeightAtAnyPace) {
    auto& input = SceneObject::Create("Input").AddComponent<AimInput>();
    vec2 turned(0);
    const Subscription onMove = input.OnSwipeMove.Subscribe([&](vec2 move) { turned += move; });
    const vec2 screen(application->screen.size);
    // The same way is covered in 6 frames and in 60, and must turn the view equally far.
    for (const int frames : {6, 60}) {
        turned = vec2(0);
        for (int i = 0; i <= frames; ++i) {
            // The finger goes from 0.4 to 0.5 of the screen in both directions: frame 3 of 6 is at
            // 0.45. This tenth of the screen must turn the view by about 1.2.
            application->input->Feed(FingerSample{.touching = true, .position = screen * (0.4f + 0.1f * i / frames)});
            application->Frame();
        }
        // The finger rests before it is lifted, so that what is left of the movement can still
        // arrive.
        Pass(0.4);
        application->input->Feed(FingerSample{.position = screen * 0.5f});
        Pass(0.1);
        EXPECT_NEAR(turned.x, 1.2f, 0.2f) << frames;  // The sway adds a little.
        EXPECT_NEAR(turned.y, 1.2f, 0.2f) << frames;
    }
}

TEST_F(DuelView, TheJoystickKeepsItsDirectionAndTellsHowMuchThePlayerMovesIt) {
    SceneObject& object = Create("duel/hud/joystick");
    auto& joystick = *object.GetComponent<SquareJoystick>();
    const auto& pad = static_cast<const RectTransform&>(object.GetTransform());
    PointerEvent finger;
    joystick.OnPress(finger);
    EXPECT_FALSE(joystick.FingerOnScreen) << "it is hidden";

    joystick.Activate(true);
    // On a pad of 200 by 200 this is the point (200, -50). Measured in halves of the pad that is
    // (2, -0.5), and x is cut to 1.
    finger.position = pad.LocalToScreen({pad.GetSize().x, pad.GetSize().y / -4});
    joystick.OnPress(finger);
    EXPECT_EQ(joystick.Direction(), vec2(1, -0.5f));
    Pass(0.5);
    // The value nears 1 gradually: after 0.5 s it is about 1 - 1/e = 0.63. Released for as long
    // again, it falls to 0.63 / e = 0.23.
    EXPECT_NEAR(joystick.JoystickActivity, 0.63f, 0.02f);

    PointerEvent other;
    other.finger = 1;
    // A second finger must neither take over the stick nor let go of it for the first.
    joystick.OnPress(other);
    joystick.OnRelease(other);
    EXPECT_TRUE(joystick.FingerOnScreen);
    EXPECT_EQ(joystick.Direction(), vec2(1, -0.5f));

    joystick.OnRelease(finger);
    Pass(0.5);
    EXPECT_NEAR(joystick.JoystickActivity, 0.23f, 0.02f);
    // Letting go keeps the direction; only switching the joystick off sets it to zero.
    EXPECT_EQ(joystick.Direction(), vec2(1, -0.5f));
    joystick.Activate(false);
    EXPECT_EQ(joystick.Direction(), vec2(0));
}

TEST_F(DuelView, PlaquesStayThreeSecondsAndBlindOnesNameTorsoOrLimb) {
    SceneObject& object = Create("duel/plaques");
    HitParticle& plaques = *HitParticle::Instance();
    const Label& multiplier = *object.Find("Blind/Multiplier/Value")->GetComponent<Label>();
    // Follows one plaque: fully visible after 2 s, faded out after 2.6 s, still active after 3.4 s
    // and inactive after 3.6 s. Each call waits to the end, so the next plaque starts with none on
    // display.
    const auto expectShown = [&](const char* plaque) {
        const AlphaGroup& look = *object.Find(plaque)->GetComponent<AlphaGroup>();
        Pass(2);
        EXPECT_EQ(look.GetAlpha(), 1) << plaque;
        Pass(0.6);
        EXPECT_EQ(look.GetAlpha(), 0) << plaque << " would hang over the winner";
        Pass(0.8);
        EXPECT_TRUE(object.Find(plaque)->IsActive()) << plaque;
        Pass(0.2);
        EXPECT_FALSE(object.Find(plaque)->IsActive()) << plaque;
    };
    // While the opponent is hidden, hits of bullets and shells share the plaque "Blind", which
    // tells torso from limb by its multiplier, x1 or x0.5. A missile shows "Rocket" even so.
    plaques.SetVisible(VisibleLevel::Hidden);
    plaques.ChestShot({}, AmmoType::SniperBullet);
    expectShown("Blind");
    EXPECT_EQ(multiplier.GetText(), "x1");
    plaques.LimbShot(false, AmmoType::ShotgunRounds);
    expectShown("Blind");
    EXPECT_EQ(multiplier.GetText(), "x0.5");
    plaques.LimbShot(true, AmmoType::Missile);
    expectShown("Rocket");
    plaques.MissShot();
    expectShown("Miss");
}

TEST_F(DuelView, AWinKnowsOfMissilesAndOfALimbWhosePlaqueIsStillThere) {
    SceneObject& object = SceneObject::Create("Statistics");
    Get<DataManager>().SetData(GameplayEventController::Id, &object.AddComponent<GameplayEventController>());
    Create("duel/plaques");
    for (const AmmoType ammo : {AmmoType::SniperBullet, AmmoType::Missile}) {
        object.SetActive(false);
        object.SetActive(true);
        // Tokens add up over both rounds, so the test compares the amounts before and after a win
        // instead of fixed numbers.
        const auto count = [&](int32_t token) { return Get<TokensManager>().GetTokenAmount(token); };
        const int cleanWins = count(Constants::WinWithoutMiss), headWins = count(Constants::WinWithAllHeadShot);
        auto& statistics = *object.GetComponent<GameplayEventController>();
        statistics.RegisterShot(CollectableType::Bullet);
        HitParticle::Instance()->LimbShot(false, ammo);
        // The win comes 0.3 s after the hit, while the plaque is still on display.
        Pass(0.3);
        statistics.Win(HealthAttribute(100, 0, 100));
        // A hit on a limb is no miss, so the win without a miss counts; it is no head shot either,
        // so the other token stays as it was.
        EXPECT_EQ(count(Constants::WinWithoutMiss), cleanWins + 1);
        EXPECT_EQ(count(Constants::WinWithAllHeadShot), headWins);
        // Outlasts the plaque, so that the next round begins without it.
        Pass(4);
    }
}

TEST_F(DuelView, APlaqueShowsTheWallThatAShotCrossedAndThenItsOwnLookAgain) {
    WallFeatureData::Current().wallEnabled = true;
    SceneObject& object = Create("duel/plaques");
    const Image& badge = *object.Find("Rocket/Multiplier")->GetComponent<Image>();
    SceneObject& value = *object.Find("Rocket/Multiplier/Value");
    // The copy has to exist before the first shot, so that the plaque meets both labels when it
    // changes its look.
    SceneObject::Instantiate(value, value.GetParent());  // Two labels share the badge.
    const Label& label = *value.GetComponent<Label>();
    const auto describe = [&] {
        return std::tuple(badge.GetSprite(), badge.GetRect().GetSize(), label.GetFontSize(), label.HasAutomaticSize());
    };
    // The look before any shot, to be compared with the one after the wall's look has been shown.
    const auto authored = describe();

    // A reduction of 0.22 at level 4 becomes the text "-22%" and the sprite "hits/wall_4".
    WallShot::MarkReduction(0.22f, 4);
    HitParticle::Instance()->RocketShot();
    Pass(4);
    EXPECT_THAT(label.GetPlainText(), testing::EndsWith("\n-22%"));
    EXPECT_EQ(badge.GetSprite(), Sprites::Find("hits/wall_4"));

    // Nothing was marked before this shot, so the mark of the last one must be used up: the text
    // is x1, and sprite, sizes and font are as authored.
    HitParticle::Instance()->RocketShot();
    Pass(4);
    EXPECT_EQ(label.GetText(), "x1");
    EXPECT_EQ(describe(), authored);
}

TEST_F(DuelView, ThePlayersWallPlaqueStaysTwoSecondsAfterTheLastHit) {
    WallFeatureData::Current().wallEnabled = true;
    const SceneObject& object = Create("duel/plaques");
    HitParticle::Instance()->PlayerWallHit(0.08f);
    Pass(1);
    WallShot::MarkReduction(0.25f, 5);
    HitParticle::Instance()->PlayerWallHit(0.25f);
    // By now 2.9 s have passed since the first hit, but only 1.9 s since the second. The plaque is
    // still there because each hit starts its two seconds anew, and it shows the newer 25%.
    Pass(1.9);
    const SceneObject& plaque = *object.Find("PlayerWallHit");
    EXPECT_TRUE(plaque.IsActive());
    EXPECT_THAT(plaque.Find("Value")->GetComponent<Label>()->GetPlainText(), testing::EndsWith("\n-25%"));
    EXPECT_EQ(plaque.GetComponent<Image>()->GetSprite(), Sprites::Find("hits/wall_5"));
    Pass(0.2);
    EXPECT_FALSE(plaque.IsActive());
}

TEST_F(DuelView, APlaqueThatIsCutShortDoesNotBlockTheNext) {
    SceneObject& object = Create("duel/plaques");
    HitParticle& plaques = *HitParticle::Instance();
    plaques.MissShot();
    Pass(1);
    // Switching the parent off cuts the plaque short after 1 s, well before its own end. The next
    // one must still appear, and the old one must not come back.
    object.SetActive(false);
    object.SetActive(true);
    plaques.RocketShot();
    Pass(1);
    EXPECT_FALSE(object.Find("Miss")->IsActive());
    EXPECT_TRUE(object.Find("Rocket")->IsActive());
}

TEST_F(DuelView, TheScreenIsCapturedAsPng) {
    Create("duel/camera");
    ScreenCapture::Capture()->SaveScreenshot();
    // The picture isn't ready at once, so a few frames pass before its bytes are read.
    Pass(0.1);
    const std::vector<uint8_t>& image = ScreenCapture::Capture()->Image;
    // These four bytes open every PNG file.
    EXPECT_THAT(std::string(image.begin(), image.end()), testing::StartsWith("\x89PNG"));
}

TEST_F(DuelView, OnlyUnlockedBarricadesCanBeChosen) {
    SceneObject& object = Create("samples/older_menu/barricade_screen");
    BarricadeScreen& screen = *object.GetComponent<BarricadeScreen>();
    // The first two are free, the third needs three wins and the fourth a level. Levels count from
    // 0, so a required 1 is shown as 2.
    screen.Open({{._id = 5}, {._id = 6}, {._id = 7, ._winsRequired = 3}, {._id = 8, ._levelRequired = 1}});
    int starts = 0;
    screen.SetUpPlayButton([&] { ++starts; });
    const auto& buttons = object.FindBelow("Buttons")->GetChildren();
    EXPECT_EQ(buttons[2]->Find("Requirement")->GetComponent<Label>()->GetText(), "Required 3 more wins");
    EXPECT_EQ(buttons[3]->Find("Requirement")->GetComponent<Label>()->GetText(), "Upgrade 2 level");
    // Pushes all four in turn. The locked 7 and 8 come last and must leave the choice at 6, the
    // last free one.
    for (const auto& button : buttons) button->GetComponent<PushButton>()->Push();
    object.FindBelow("Start")->GetComponent<PushButton>()->Push();
    EXPECT_EQ(application->settingsStore->GetInt("Barricade"), 6);
    // Choosing a barricade doesn't start anything; only the push on "Start" calls back, and just
    // once.
    EXPECT_EQ(starts, 1);
}

}  // namespace
}  // namespace game::Legacy
