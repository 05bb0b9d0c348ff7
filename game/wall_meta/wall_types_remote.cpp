// Remote settings give the balance of the wall's levels as lists of numbers. A list with one bad value changes nothing.
#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/strings.h"
#include "game/wall_meta/wall_settings.h"
#include "game/wall_meta/wall_types.h"

namespace game {

namespace {

constexpr size_t MaterialCount = 3, WeaponCount = 3;
constexpr float Largest = std::numeric_limits<float>::max();

// What isn't a number becomes NaN, which lies in no range.
std::vector<float> SplitNumbers(std::string_view text) {
    std::vector<float> values;
    for (const std::string_view piece : Split(text, ',')) {
        const std::optional<double> value = ParseNumber(piece);
        // A value that can't be held as a float is marked as NaN instead of being left out. So
        // "1,1e39,3" still has three entries, and the range check then refuses it as a whole.
        values.push_back(value && std::abs(*value) <= Largest ? static_cast<float>(*value) : NAN);
    }
    return values;
}

bool AreWithin(const std::vector<float>& values, float least, float most) {
    // The test is written so that NaN fails it. Turned round, as "no value lies below or above",
    // it would let NaN through.
    return std::ranges::all_of(values, [&](float value) { return value >= least && value <= most; });
}

size_t GetMaterialIndex(const WallPartStats& part) { return static_cast<size_t>(part.Material); }

}  // namespace

// Each setting is judged by itself: a bad hp list is logged and skipped while the reductions after
// it still apply. Blank hp, reduction and weapon lists count as not set and cause no warning.
void WallTypes::ApplyRemote(const WallSettings& settings) {
    EnsureBalance();
    for (WallPartStats* part : GetRemoteParts()) {
        if (part->Material == WallMaterial::Brick)
            TakeIfWithin(part->NeighbourDamage, settings.neighbourDamageBrick, 0, 1);
        if (part->Material == WallMaterial::Metal)
            TakeIfWithin(part->NeighbourDamage, settings.neighbourDamageMetal, 0, 1);
    }
    if (!IsBlank(settings.hp)) ApplyRemoteHp(settings.hp);
    if (!IsBlank(settings.damageReduction)) ApplyRemoteReductions(settings.damageReduction);
    if (!IsBlank(settings.weaponVsMaterial)) ApplyRemoteWeapons(settings.weaponVsMaterial);
    if (!settings.botBlindLuckCap.empty()) ApplyRemoteLuckCaps(settings.botBlindLuckCap);
}

std::vector<WallPartStats*> WallTypes::GetRemoteParts() {
    std::vector<WallPartStats*> parts;
    // Only levels whose preset allows it are listed, and always with both parts. When the two
    // share a material they get the same remote values.
    for (Level& level : Current()._levels)
        if (level.remoteBalance) parts.insert(parts.end(), {&level.lower, &level.upper});
    return parts;
}

// The whole list is checked before the first part is written, so no wall is left half changed.
// With "1,1.5,3", wood gets 1, brick 1.5 and metal 3.
void WallTypes::ApplyRemoteHp(const std::string& text) {
    const std::vector<float> values = SplitNumbers(text);
    if (values.size() != MaterialCount)
        return Log::Warning("[Wall] remote hp needs 3 values (wood, brick, metal): " + text);
    if (!AreWithin(values, std::numeric_limits<float>::denorm_min(), Largest))
        return Log::Warning("[Wall] bad remote hp: " + text);
    for (WallPartStats* part : GetRemoteParts()) part->Hp = values[GetMaterialIndex(*part)];
}

void WallTypes::ApplyRemoteReductions(const std::string& text) {
    const std::vector<float> percents = SplitNumbers(text);
    if (std::ssize(percents) > Count())
        return Log::Warning("[Wall] remote damageReduction has more entries than the preset catalog: " + text);
    if (!AreWithin(percents, 0, 100)) return Log::Warning("[Wall] bad remote damageReduction: " + text);
    // Entries match levels by position, starting at level 1, so "8,11,12,22,25" gives level 4 a
    // share of 0.22. A level that doesn't take remote balance still uses up its place in the list.
    for (int level = 1; level <= std::ssize(percents); ++level)
        if (Level& entry = GetLevel(level); entry.remoteBalance) entry.reduction = percents[level - 1] / 100;
}

void WallTypes::ApplyRemoteWeapons(const std::string& text) {
    const std::vector<float> values = SplitNumbers(text);
    if (values.size() != WeaponCount * MaterialCount || !AreWithin(values, 0, Largest))
        return Log::Warning("[Wall] bad weaponVsMaterial: " + text);
    // With "1,1,1,1,0.8,0.7,1.5,1.2,1", brick has index 1 and reads places 1, 4 and 7: 1 for the
    // rifle, 0.8 for the shotgun and 1.2 for the rocket.
    for (WallPartStats* part : GetRemoteParts()) {
        const size_t material = GetMaterialIndex(*part);
        part->RifleMultiplier = values[material];
        part->ShotgunMultiplier = values[MaterialCount + material];
        part->RocketMultiplier = values[2 * MaterialCount + material];
    }
}

// The caps stay in percent, from 0 to 100, and aren't divided as the reductions are. Sanitize
// keeps the authored ones in the same range.
void WallTypes::ApplyRemoteLuckCaps(const std::string& text) {
    const std::vector<float> values = SplitNumbers(text);
    if (values.size() != MaterialCount || !AreWithin(values, 0, 100))
        return Log::Warning("[Wall] remote botBlindLuckCap rejected: " + text);
    for (WallPartStats* part : GetRemoteParts()) part->BotBlindLuckCap = values[GetMaterialIndex(*part)];
}

}  // namespace game
