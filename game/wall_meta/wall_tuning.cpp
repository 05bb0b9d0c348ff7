/*
 * Keeps the one WallTuning object of the application and guards how its values change. The static
 * methods reach it through Current, which registers it in the application's container on first
 * use. Widths come from a cheat key if one can be read, and otherwise from the stored scale.
 * ApplyRemote checks each remote value by itself, so a refused one leaves its old value in place
 * and doesn't stop the others.
 */
#include "game/wall_meta/wall_tuning.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "game/wall_meta/wall_prefs.h"
#include "game/wall_meta/wall_settings.h"

namespace game {

namespace {
constexpr float NarrowestScale = 1, WidestScale = 1.4f;
constexpr std::string_view StarterPercentKey = "Cheat_WallStarterWidthPct";
constexpr std::string_view StarterScaleKey = "Cheat_WallStarterWidth";
constexpr std::string_view OtherPercentKey = "Cheat_WallOtherWidthPct";
}  // namespace

REGISTER(WallTuning)

WallTuning& WallTuning::Current() { return Application::Current().container->GetOrRegister<WallTuning>(); }

// The percent key wins over the scale key, and both win over the stored scale. A stored percent of
// 115 gives 1.15. HasKey is asked first because a fallback value alone couldn't tell an absent key
// from a stored 0.
float WallTuning::StarterWidthScale() {
    if (WallPrefs::HasKey(StarterPercentKey)) return WallPrefs::GetInt(StarterPercentKey, 0) / 100.f;
    if (WallPrefs::HasKey(StarterScaleKey)) return WallPrefs::GetFloat(StarterScaleKey, 0);
    return Current()._starterWidthScale;
}

float WallTuning::OtherWidthScale() {
    if (WallPrefs::HasKey(OtherPercentKey)) return WallPrefs::GetInt(OtherPercentKey, 0) / 100.f;
    return Current()._otherWidthScale;
}

// Only the stored scale is clamped: 2 becomes 1.4 and 0.5 becomes 1.
void WallTuning::SetStarterWidthScale(float scale) {
    Current()._starterWidthScale = std::clamp(scale, NarrowestScale, WidestScale);
}

void WallTuning::SetOtherWidthScale(float scale) {
    Current()._otherWidthScale = std::clamp(scale, NarrowestScale, WidestScale);
}

int WallTuning::GetDamageStage(WallMaterial material, float lostShare) {
    const auto& thresholds = Current().StageThresholds[static_cast<size_t>(material)];
    int stage = 0;
    for (int index = 0; index < std::ssize(thresholds); ++index)
        if (lostShare >= thresholds[index]) stage = index + 1;
    return stage;
}

// Members that are not set hold -1, which lies below the least value of every range here, so they
// change nothing.
void WallTuning::ApplyRemote(const WallSettings& settings) {
    // The smallest positive float as an inclusive lower bound means "greater than 0", so a remote
    // 0 is refused where this is used.
    constexpr float AboveZero = std::numeric_limits<float>::denorm_min();
    WallTuning& tuning = Current();
    TakeIfWithin(tuning.RifleDamage, settings.rifleDamage, AboveZero);
    TakeIfWithin(tuning.ShotgunPelletDamage, settings.shotgunPelletDamage, AboveZero);
    TakeIfWithin(tuning.ShotgunSplashRadius, settings.shotgunSplashRadius, 0);
    TakeIfWithin(tuning.RocketDamage, settings.rocketDamage, AboveZero);
    TakeIfWithin(tuning.RocketRadius, settings.rocketRadius, AboveZero);
    // For both switches, -1 keeps the current state, 1 turns it on, and 0 or any number above 1
    // turns it off.
    if (settings.reductionEnabled >= 0) tuning.ReductionEnabled = settings.reductionEnabled == 1;
    if (settings.collapseEnabled >= 0) tuning.CollapseEnabled = settings.collapseEnabled == 1;
    // The range is checked before the cast, so that Feel only ever takes a named variant, from 0
    // to 2.
    if (settings.feelVariant >= 0 && settings.feelVariant <= static_cast<int>(WallFeelVariant::DustLight))
        tuning.Feel = static_cast<WallFeelVariant>(settings.feelVariant);
    TakeIfWithin(tuning.RocketMinFalloff, settings.rocketMinFalloff, 0, 1);
    TakeIfWithin(tuning.PushPerHit, settings.pushPerHit, 0, 1);
    TakeIfWithin(tuning.NeighbourPush, settings.neighbourPush, 0, 1);
    TakeIfWithin(tuning.RecessDarken, settings.recessDarken, 0, 1);
    TakeIfWithin(tuning.TiltPerHit, settings.tiltPerHit, 0, 20);
    TakeIfWithin(tuning.SingleHitPushFloor, settings.singleHitPushFloor, 0, 1);
    TakeIfWithin(tuning.MaxPushDepth, settings.maxPushDepth, AboveZero, 1);
    TakeIfWithin(tuning.MaxTilt, settings.maxTilt, 0, 30);
    TakeIfWithin(tuning.ShotgunSplashFactor, settings.shotgunSplashFactor, 0, 1);
    TakeIfWithin(tuning.BrickChunkChance[0], settings.brickChunkChanceRifle, 0, 1);
    TakeIfWithin(tuning.BrickChunkChance[1], settings.brickChunkChanceShotgun, 0, 1);
    TakeIfWithin(tuning.BrickChunkExtraMin, settings.brickChunkExtraMin, 0, 6);
    TakeIfWithin(tuning.BrickChunkExtraMax, settings.brickChunkExtraMax, 0, 6);
    TakeIfWithin(tuning.MetalCourseSpan, settings.metalCourseSpan, 1, 2);
}

}  // namespace game
