/*
 * Maps impacts and screen events to sound ids and plays them. Impact and Ui both end in Play,
 * which checks the feature switch.
 */
#include "game/walls/match/wall_sounds.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/wall_meta/wall_feature.h"

namespace game {

namespace {
// The first two lists are indexed by the material.
constexpr std::string_view HitIds[] = {"Wall_Impact_Wood", "Wall_Impact_Brick", "Wall_Impact_Metal"};
constexpr std::string_view BreakIds[] = {"Wall_Break_Wood", "Wall_Break_Brick", "Wall_Break_Metal"};
constexpr std::string_view RocketBreakId = "Wall_Collapse";
// In the order of WallUiSound, whose value is the index.
constexpr std::string_view UiIds[] = {"Wall_UI_Build", "Wall_UI_Upgrade", "Wall_UI_Claim"};
}  // namespace

REGISTER(WallSounds)

void WallSounds::Prewarm() {
    if (!WallFeature::IsEnabled()) return;
    Legacy::AudioManager::Preload(
        {HitIds[0], HitIds[1], HitIds[2], BreakIds[0], BreakIds[1], BreakIds[2], RocketBreakId});
}

void WallSounds::Impact(WallMaterial material, WallWeapon weapon, int32_t brokenCount) {
    auto& sounds = Application::Current().container->GetOrRegister<WallSounds>();
    const int64_t frame = Clock::Current().GetFrame();
    // The frame is stored and compared in one step. If eight pellets hit in frame 100, the first
    // finds an older number and plays, and the other seven find 100 and return.
    if (std::exchange(sounds._lastHitFrame, frame) == frame) return;

    // The material is used as an index without a check, so it must be 0, 1 or 2.
    const auto index = static_cast<size_t>(material);
    // A rocket that breaks nothing sounds like any other hit; one that breaks a block has the same
    // sound for all materials.
    Play(brokenCount <= 0 ? HitIds[index] : weapon == WallWeapon::Rocket ? RocketBreakId : BreakIds[index]);
}

void WallSounds::Ui(WallUiSound sound) { Play(UiIds[static_cast<size_t>(sound)]); }

void WallSounds::Play(std::string_view id) {
    if (WallFeature::IsEnabled()) Legacy::AudioManager::Play(id);
}

}  // namespace game
