/*
 * Tells the kind of a weapon by which type attribute its statics contain.
 */
#include "game/items/weapon_kind.h"

#include "game/core/attributes/attributable.h"
#include "game/core/attributes/tags.h"
#include "game/items/item_attributes.h"

namespace game {

std::optional<WeaponKind> GetWeaponKind(const IAttributable& item) {
    // The order decides: with both WeaponTypeAttribute and ShotgunTypeAttribute, an item is a
    // Rifle.
    if (item.ContainAttribute<StaticsTag, WeaponTypeAttribute>()) return WeaponKind::Rifle;
    if (item.ContainAttribute<StaticsTag, ShotgunTypeAttribute>()) return WeaponKind::Shotgun;
    if (item.ContainAttribute<StaticsTag, RocketTypeAttribute>()) return WeaponKind::Rocket;
    return std::nullopt;
}

}  // namespace game
