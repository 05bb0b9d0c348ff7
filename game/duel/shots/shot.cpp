/*
 * Takes the numbers of a weapon into the record of one shot when the record is made, so that all
 * rounds of the shot fly and hit by the same values. A missing weapon or a speed of 0 or less
 * throws before the record can be used.
 */
#include "game/duel/shots/shot.h"

#include <stdexcept>

#include "game/combat/combat_attributes.h"
#include "game/combat/unit_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/figures/devices/device.h"

namespace game::Legacy {

// Kind refers to a row of the static table in GetCartridge, so it stays valid as long as any shot.
Shot::Shot(CollectableType type, game::Device* device) : Type(type), Kind(GetCartridge(type)), Device(device) {
    if (!device) throw std::invalid_argument("nobody shoots without a weapon");
    SetProjectileCharacteristics(*device);
    if (ProjectileSpeed <= 0)
        throw std::runtime_error("the rounds of a weapon without MovementSpeedAttribute never arrive");
    // A weapon without an owner counts as the opponent's.
    IsPlayers = device->Owner() && device->Owner()->ContainAttribute<ParametersTag, PlayerTypeAttribute>();
}

void Shot::SetProjectileCharacteristics(const game::Device& device) {
    constexpr float UsualAOERadius = 5;
    ProjectileSpeed = device.GetValue<CharacteristicsTag, MovementSpeedAttribute>();
    ImpactForce = device.GetValue<CharacteristicsTag, ImpactForceAttribute>();
    ImpactRadius = device.GetValue<CharacteristicsTag, ImpactRadiusAttribute>();
    SpreadRadius = device.GetValue<CharacteristicsTag, SpreadRadiusAttribute>();
    // The explosion radius brings its own fallback of 5 metres.
    AOERadius = device.GetValue<CharacteristicsTag, AOERadiusAttribute>(UsualAOERadius);
    BulletsPerShot = device.GetValue<CharacteristicsTag, BulletsPerShotAttribute>();
    DamagingHitsLimit = device.GetValue<CharacteristicsTag, DamagingBulletsLimitAttribute>();
}

}  // namespace game::Legacy
