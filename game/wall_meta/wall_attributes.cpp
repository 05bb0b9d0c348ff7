/*
 * Registers the attributes of the wall's items and defines how they take over values from another
 * attribute. SetInstance ignores an attribute of an unsuitable type. For a wall part it goes
 * through FromStats, so that both ways of changing the balance raise the change notice.
 */
#include "game/wall_meta/wall_attributes.h"

#include "engine/base/register.h"
#include "engine/ui/sprite.h"

namespace game {

REGISTER(WallItemTypeAttribute)
REGISTER(WallLevelAttribute)
REGISTER(WallHitPlaqueAttribute)
REGISTER(WallDamageReductionAttribute)
REGISTER(WallPartAttribute)
REGISTER(WallLowerPartAttribute)
REGISTER(WallUpperPartAttribute)

void WallHitPlaqueAttribute::SetInstance(const Attribute& other) {
    if (Cast<WallHitPlaqueAttribute>(&other)) SpriteAttribute::SetInstance(other);
}

void WallPartAttribute::Describe(Fields<WallPartAttribute>& fields) {
    FIELDS(Material, Hp, NeighbourDamage, RifleMultiplier, ShotgunMultiplier, RocketMultiplier, BotBlindLuckCap);
}

// The multipliers start at 1, which leaves a product unchanged. Material and NeighbourDamage are
// not named here and get their defaults.
WallPartAttribute::WallPartAttribute()
    : WallPartStats{
          .Hp = 1, .RifleMultiplier = 1, .ShotgunMultiplier = 1, .RocketMultiplier = 1, .BotBlindLuckCap = 50} {}

void WallPartAttribute::FromStats(const WallPartStats& stats) {
    // The cast limits the assignment to the balance values, so the Attribute side of the object
    // stays untouched.
    static_cast<WallPartStats&>(*this) = stats;
    TriggerChanges();
}

void WallPartAttribute::SetInstance(const Attribute& other) {
    if (const auto* part = Cast<WallPartAttribute>(&other)) FromStats(part->ToStats());
}

}  // namespace game
