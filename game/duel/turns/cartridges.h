#pragma once
// What the kinds of cartridges differ in, and what other parts of the game call each kind.
#include "engine/base/type.h"
#include "game/combat/attack.h"
#include "game/duel/collectable_type.h"
#include "game/wall_meta/wall_materials.h"

namespace game::Legacy {

struct Cartridge {
    AmmoType ammo;           // for sights and plaques
    WallWeapon wallWeapon;   // for walls
    const Type& weaponSlot;  // of the weapon that fires it; marks its attacks, too
    int32_t weaponToken;     // who holds it has had such a weapon; 0: everybody has
    int32_t damageToken;     // counts the damage that it does
};

bool IsCartridge(CollectableType type);
// Returns the cartridge of a bullet for a type that is no cartridge.
const Cartridge& GetCartridge(CollectableType type);

}  // namespace game::Legacy
