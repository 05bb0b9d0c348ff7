/*
 * Maps a kind of cartridge to the ammo type it fires and to the weapon attribute that serves as
 * its slot.
 */
#include "game/duel/cartridges.h"

#include "game/items/equipment_attributes.h"

namespace game::Legacy {

AmmoType GetAmmoType(CollectableType cartridge) {
    switch (cartridge) {
        case CollectableType::Shell:
            return AmmoType::ShotgunRounds;
        case CollectableType::Missile:
            return AmmoType::Missile;
        // Bullet has no case of its own and lands here, as do None and the pickups that are no
        // cartridges.
        default:
            return AmmoType::SniperBullet;
    }
}

const Type& GetWeaponSlot(CollectableType cartridge) {
    switch (cartridge) {
        case CollectableType::Shell:
            return TypeOf<ShotgunWeaponAttribute>();
        case CollectableType::Missile:
            return TypeOf<RocketWeaponAttribute>();
        default:
            return TypeOf<MainWeaponAttribute>();
    }
}

}  // namespace game::Legacy
