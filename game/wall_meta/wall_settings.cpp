/*
 * Turns a JSON object of remote values into a WallSettings through the reflected list of its
 * members. Convert first renames the keys to the exact member names and then parses the result.
 * Unset goes through Convert too, and OnlyPresent starts from Unset, so that the default of an
 * absent member never passes for a remote value.
 */
#include "game/wall_meta/wall_settings.h"

#include <algorithm>
#include <cctype>

#include "engine/base/serializer.h"

namespace game {

namespace {

const std::vector<Field>& GetFields() { return ValueTypeOf<WallSettings>()->fields().fields; }

// When several keys differ only in their letter case, the last one counts.
const Json* FindInAnyCase(const Json::Map& object, std::string_view name) {
    // The parameter is unsigned because std::tolower is undefined for most negative values, which
    // a plain char can hold.
    const auto lower = [](unsigned char letter) { return std::tolower(letter); };
    const Json* found = nullptr;
    for (const auto& [key, value] : object)
        if (std::ranges::equal(key, name, {}, lower, lower)) found = &value;
    return found;
}

}  // namespace

// Convert, Unset and OnlyPresent walk this list, so a member that is left out here is neither
// read, reset nor copied.
void WallSettings::Describe(Fields<WallSettings>& fields) {
    FIELDS(damageReduction, reductionEnabled, collapseEnabled, hp, rifleDamage, shotgunPelletDamage,
           shotgunSplashRadius, shotgunSplashFactor, rocketDamage, rocketRadius, rocketMinFalloff, weaponVsMaterial,
           neighbourDamageBrick, neighbourDamageMetal, brickChunkChanceRifle, brickChunkChanceShotgun,
           brickChunkExtraMin, brickChunkExtraMax, feelVariant, pushPerHit, neighbourPush, recessDarken, tiltPerHit,
           singleHitPushFloor, maxPushDepth, maxTilt, metalCourseSpan, adjacencyNeedState, unlockLeagueWindow,
           unlockLeagueOuterBottom, unlockLeagueOuterTop, botBlindLuckCap);
}

WallSettings WallSettings::Convert(const Json::Map& object) {
    Json::Map members;
    // Looping over the members rather than the keys drops every key that matches no member.
    for (const Field& field : GetFields())
        if (const Json* value = FindInAnyCase(object, field.name)) members[field.name] = *value;
    return FromJson<WallSettings>(ToText(Json(std::move(members))));
}

WallSettings WallSettings::Unset() {
    Json::Map members;
    for (const Field& field : GetFields()) members[field.name] = field.type->shape == Shape::Text ? Json("") : Json(-1);
    return Convert(members);
}

// If the object holds only "HP", then hp is copied from `parsed` while rifleDamage stays at -1,
// although `parsed` may hold its default of 1.
WallSettings WallSettings::OnlyPresent(const Json::Map& object, const WallSettings& parsed) {
    WallSettings present = Unset();
    for (const Field& field : GetFields())
        if (FindInAnyCase(object, field.name)) field.type->copy(field.In(&parsed), field.In(&present));
    return present;
}

}  // namespace game
