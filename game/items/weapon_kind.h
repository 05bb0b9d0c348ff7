#pragma once
// Tells weapons from other items.
#include <optional>

#include "game/names.h"

namespace game {

class IAttributable;

enum class WeaponKind { Rifle, Shotgun, Rocket };

// Returns none for a definition that is no weapon.
std::optional<WeaponKind> GetWeaponKind(const IAttributable& item);
inline bool IsWeapon(const IAttributable& item) { return GetWeaponKind(item).has_value(); }

}  // namespace game
