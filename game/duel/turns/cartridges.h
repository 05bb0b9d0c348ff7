#pragma once
// What the kinds of cartridges differ in.
#include "engine/base/type.h"
#include "game/combat/attack.h"
#include "game/duel/collectable_type.h"

namespace game::Legacy {

struct Cartridge {
    AmmoType ammo;
    const Type& weaponSlot;  // of the weapon that fires it
    int32_t weaponToken;     // who holds it has had such a weapon; 0: everybody has
    int32_t damageToken;     // counts the damage that it does
};

bool IsCartridge(CollectableType type);
// That of a bullet for what is none.
const Cartridge& GetCartridge(CollectableType type);

}  // namespace game::Legacy
