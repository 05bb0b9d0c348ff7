/*
 * Finds the common traits of a cartridge in a fixed table, with the value of its type as the
 * index.
 */
#include "game/duel/turns/cartridges.h"

#include "game/core/ids/constants.h"
#include "game/items/equipment/equipment_attributes.h"

namespace game::Legacy {

// Holds only while the cartridges come first in the enum and Shell is the last of them.
bool IsCartridge(CollectableType type) { return type <= CollectableType::Shell; }

const Cartridge& GetCartridge(CollectableType type) {
    // The rows must keep the order of the enum's values. The table is static, so callers may keep
    // the reference.
    static const Cartridge cartridges[] = {
        {AmmoType::SniperBullet, WallWeapon::Rifle, TypeOf<MainWeaponAttribute>(), 0, Constants::DealDamageRifle},
        {AmmoType::Missile, WallWeapon::Rocket, TypeOf<RocketWeaponAttribute>(), Constants::GetRocketTokenId,
         Constants::DealDamageRocket},
        {AmmoType::ShotgunRounds, WallWeapon::Shotgun, TypeOf<ShotgunWeaponAttribute>(), Constants::GetShotgunTokenId,
         Constants::DealDamageShotgun},
    };
    return cartridges[IsCartridge(type) ? static_cast<size_t>(type) : 0];
}

}  // namespace game::Legacy
