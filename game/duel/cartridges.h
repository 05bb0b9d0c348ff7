#pragma once
#include "engine/base/type.h"
#include "game/combat/attack.h"
#include "game/duel/collectable_type.h"

namespace game::Legacy {

AmmoType GetAmmoType(CollectableType cartridge);
// Of the weapon that fires it.
const Type& GetWeaponSlot(CollectableType cartridge);

}  // namespace game::Legacy
