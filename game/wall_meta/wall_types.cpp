/*
 * Builds a table with one entry for each wall level and answers the questions about levels from
 * it. GetLevel builds the table on demand from the presets of the active WallConfig. LoadFromItems
 * throws it away, builds it anew and lays the values of the wall items over it, and ApplyRemote
 * then writes into the same entries, so it has to run after LoadFromItems. Blocks and courses are
 * looked up in the presets directly, while stats, icons and reductions come from the table.
 */
#include "game/wall_meta/wall_types.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/base/strings.h"
#include "engine/space/math.h"
#include "engine/ui/sprite.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/localization/localization.h"
#include "game/items/items_manager.h"
#include "game/wall_meta/wall_attributes.h"
#include "game/wall_meta/wall_config.h"
#include "game/wall_meta/wall_settings.h"
#include "game/walls/blocks/wall_block_preset.h"

namespace game {

namespace {

constexpr size_t MaterialCount = 3, WeaponCount = 3;
constexpr float Largest = std::numeric_limits<float>::max();

// What isn't a number becomes NaN, which lies in no range.
std::vector<float> SplitNumbers(std::string_view text) {
    std::vector<float> values;
    for (const std::string_view piece : Split(text, ',')) {
        const std::optional<double> value = ParseNumber(piece);
        // The size is compared as a double, before the cast, because a number such as 1e39 doesn't
        // fit in a float. A bad piece still takes its place in the list, so the count stays right
        // and the later values don't shift to another material.
        values.push_back(value && std::abs(*value) <= Largest ? static_cast<float>(*value) : NAN);
    }
    return values;
}

// Each comparison with NaN is false, so a single NaN makes the whole list fail. An empty list
// passes, so callers that need a certain count check the size themselves.
bool AreWithin(const std::vector<float>& values, float least, float most) {
    return std::ranges::all_of(values, [&](float value) { return value >= least && value <= most; });
}

bool AsksForItemBalance(int level) {
    const WallTypePreset* preset = WallTypes::Preset(level);
    return preset && preset->useLegacyItemBalance;
}

size_t GetMaterialIndex(const WallPartStats& part) { return static_cast<size_t>(part.Material); }

}  // namespace

REGISTER(WallTypePreset)
void WallTypePreset::Describe(Fields<WallTypePreset>& fields) {
    FIELDS(displayName, icon, lowerBlock, upperBlock, lowerSectionHeight, damageReductionPercent, useLegacyItemBalance,
           useRemoteBalance);
}

// With a lowerSectionHeight of 6, courses 0 to 5 are lower and course 6 is the first upper one. A
// negative height counts as 0, which makes the whole wall upper, unless there is no upper block.
bool WallTypePreset::IsLowerCourse(int course) const {
    return !upperBlock || course < std::clamp(lowerSectionHeight, 0, WallLayout::Rows * WallLayout::CoursesPerRow);
}

const WallBlockPreset* WallTypePreset::BlockAt(int course) const {
    return IsLowerCourse(course) ? lowerBlock.Get() : upperBlock.Get();
}

REGISTER(WallPresetCatalog)
void WallPresetCatalog::Describe(Fields<WallPresetCatalog>& fields) { FIELDS(presets); }

// Levels count from 1 and the vector from 0, so level 1 reads presets[0]. Level 0, the empty slot,
// has no preset and gives null.
const WallTypePreset* WallPresetCatalog::AtLevel(int level) const {
    return level >= 1 && level <= Count() ? presets[level - 1].Get() : nullptr;
}

REGISTER(WallTypes)

WallTypes& WallTypes::Current() { return Application::Current().container->GetOrRegister<WallTypes>(); }

// The catalog is remembered once it is found. While there is no active config the result is null
// and nothing is logged, so a later call can still succeed.
const WallPresetCatalog* WallTypes::Catalog() {
    WallTypes& types = Current();
    if (types._catalog) return types._catalog;
    const WallConfig* config = WallConfig::Active();
    if (!config) return nullptr;
    types._catalog = config->presetCatalog.Get();
    // The exchange runs only when the catalog is missing, and it lets the error through just once,
    // however often this is called.
    if (!types._catalog && !std::exchange(types._catalogLoaded, true))
        Log::Error("[Wall] WallConfig.presetCatalog is not assigned.");
    return types._catalog;
}

// Once levels are built, the table itself gives the count, so that it agrees with the valid
// indices. Six entries mean a highest level of 5, because entry 0 is the empty slot.
int WallTypes::Count() {
    // Levels that were built before there was a catalog don't count: remote settings may arrive before the config.
    if (const auto& levels = Current()._levels; levels.size() > 1) return static_cast<int>(levels.size()) - 1;
    const WallPresetCatalog* catalog = Catalog();
    return catalog ? catalog->Count() : 0;
}

int WallTypes::Clamp(int level) { return std::clamp(level, 0, Count()); }

const WallTypePreset* WallTypes::Preset(int level) {
    const WallPresetCatalog* catalog = Catalog();
    return catalog ? catalog->AtLevel(level) : nullptr;
}

// The reference points into the vector, so it must not be kept across LoadFromItems, which clears
// it.
WallTypes::Level& WallTypes::GetLevel(int level) {
    std::vector<Level>& levels = Current()._levels;
    // A size of 1 means that only the empty slot was built, perhaps before there was a catalog, so
    // the build is tried again. Afterwards entry 0 exists in any case, which keeps the upper bound
    // of the clamp from being negative.
    if (levels.size() <= 1) EnsureBalance();
    return levels[std::clamp<int>(level, 0, std::ssize(levels) - 1)];
}

// ---- Blocks.

bool WallTypes::IsLowerCourse(int level, int course) {
    const WallTypePreset* preset = Preset(level);
    return preset ? preset->IsLowerCourse(course) : course < WallBuildState::LowerBandCourses;
}

const WallBlockPreset* WallTypes::BlockPresetAt(int level, int course) {
    const WallTypePreset* preset = Preset(Clamp(level));
    return preset ? preset->BlockAt(course) : nullptr;
}

WallPartStats WallTypes::Lower(int level) { return GetLevel(level).lower; }
WallPartStats WallTypes::Upper(int level) { return GetLevel(level).upper; }
// The level is clamped for the course test because IsLowerCourse looks for the preset of exactly
// the level it gets. Lower and Upper clamp by themselves in GetLevel.
WallPartStats WallTypes::Part(int level, int course) {
    return IsLowerCourse(Clamp(level), course) ? Lower(level) : Upper(level);
}

float WallTypes::Reduction(int level) {
    const WallTuning& tuning = WallTuning::Current();
    return tuning.ReductionEnabled && !tuning.CheatNoReduction ? DamageReduction(level) : 0;
}

// ---- What the player sees.

std::string WallTypes::Name(int level) {
    if (Clamp(level) == 0) return Localization::GetTranslation(EmptyNameKey);
    const Level& entry = GetLevel(level);
    const std::string itemName = entry.itemName ? entry.itemName->Value() : "";
    return itemName.empty() ? entry.name : itemName;
}

// This reads only the preset, so it works before the table exists, and MakeLevel relies on that.
// The level isn't clamped: one beyond the catalog, such as 9, is called "Wall 9".
std::string WallTypes::PreviewName(int level) {
    if (level == 0) return std::string(EmptyName);
    const WallTypePreset* preset = Preset(level);
    return preset && !preset->displayName.empty() ? preset->displayName : Format("Wall {0}", level);
}

Sprite* WallTypes::Icon(int level) { return GetLevel(level).icon.Get(); }
// Unlike Icon, this gives null for a level that doesn't exist instead of the sprite of the nearest
// one.
Sprite* WallTypes::HitPlaque(int level) { return level == Clamp(level) ? GetLevel(level).hitPlaque.Get() : nullptr; }

// ---- Loading.

void WallTypes::EnsureBalance() {
    const int count = Count();
    std::vector<Level>& levels = Current()._levels;
    for (int level = std::ssize(levels); level <= count; ++level) levels.push_back(MakeLevel(level));
}

// Without a preset, as for level 0, the entry keeps neutral stats, no reduction and remoteBalance
// at false, so remote settings never touch the empty slot.
WallTypes::Level WallTypes::MakeLevel(int level) {
    Level entry;
    entry.name = PreviewName(level);
    entry.lower = entry.upper = Neutral;
    const WallTypePreset* preset = Preset(level);
    if (!preset) return entry;
    entry.lower = BasePart(preset->lowerBlock.Get());
    // Without an upper block, the upper part gets a copy of the lower stats, so that Upper and
    // Part agree with the block that is built.
    entry.upper = preset->upperBlock ? BasePart(preset->upperBlock.Get()) : entry.lower;
    entry.icon = preset->icon;
    entry.remoteBalance = preset->useRemoteBalance;
    entry.reduction = Clamp01(preset->damageReductionPercent / 100);
    return entry;
}

WallPartStats WallTypes::BasePart(const WallBlockPreset* block) { return block ? Sanitize(block->ToStats()) : Neutral; }

// Works on its own copy and returns it, so the caller's stats stay as they were.
WallPartStats WallTypes::Sanitize(WallPartStats stats) {
    // The negated test also catches NaN, for which "Hp <= 0" would be false.
    if (!(stats.Hp > 0)) stats.Hp = Neutral.Hp;
    stats.NeighbourDamage = Clamp01(stats.NeighbourDamage);
    for (float* multiplier : {&stats.RifleMultiplier, &stats.ShotgunMultiplier, &stats.RocketMultiplier})
        *multiplier = std::max(*multiplier, 0.f);
    stats.BotBlindLuckCap = std::clamp(stats.BotBlindLuckCap, 0.f, 100.f);
    return stats;
}

// The flag is lowered first, so a call without items leaves the bare preset values and
// LoadedFromItems at false.
void WallTypes::LoadFromItems(const ItemsManager* items) {
    WallTypes& types = Current();
    types._loadedFromItems = false;
    types._levels.clear();
    EnsureBalance();
    if (!items) return;

    for (const auto& item : items->GetAllItemData()) {
        if (!item || !item->GetAttribute<StaticsTag, WallItemTypeAttribute>()) continue;
        const auto* level = item->GetAttribute<StaticsTag, WallLevelAttribute>();
        if (!level) continue;
        // The range is checked here because GetLevel clamps: in a catalog of five levels, an item
        // for level 7 would otherwise change the look of level 5. The look is taken whether or not
        // the preset asks for item balance.
        if (level->Value() > 0 && level->Value() <= Count()) TakeItemLook(*item, level->Value());
        if (AsksForItemBalance(level->Value())) TakeItemBalance(*item, level->Value());
    }
    // The flag ends up true only if every level that asks for an item got one. If no level asks,
    // it is true as well.
    types._loadedFromItems = true;
    for (int level = 1; level <= Count(); ++level)
        if (AsksForItemBalance(level) && !GetLevel(level).hasItemBalance) types._loadedFromItems = false;
}

// The entry borrows the name attribute from the item, so the item has to live as long as the entry
// uses it. When several items share a level, the last one with a plaque or a name wins.
void WallTypes::TakeItemLook(const ItemData& item, int level) {
    Level& entry = GetLevel(level);
    if (const auto* plaque = item.GetAttribute<StaticsTag, WallHitPlaqueAttribute>(); plaque && plaque->Value())
        entry.hitPlaque = plaque->Value();
    if (const auto* name = item.GetAttribute<StaticsTag, NameAttribute>()) entry.itemName = name;
}

void WallTypes::TakeItemBalance(const ItemData& item, int level) {
    Level& entry = GetLevel(level);
    // A second item for the same level is logged but still applied, over the values of the first.
    if (std::exchange(entry.hasItemBalance, true))
        Log::Error(Format("[Wall] wall level {0} is set by two legacy items", level));

    // The material stays that of the preset, because the remote lists are matched to a part by its
    // material. A part without an attribute keeps its preset stats.
    const auto takePart = [](WallPartStats& part, const WallPartAttribute* attribute) {
        if (!attribute) return;
        const WallMaterial material = part.Material;
        part = Sanitize(attribute->ToStats());
        part.Material = material;
    };
    takePart(entry.lower, item.GetAttribute<CharacteristicsTag, WallLowerPartAttribute>());
    takePart(entry.upper, item.GetAttribute<CharacteristicsTag, WallUpperPartAttribute>());
    // Items give the reduction in percent and the table holds a share, so 25 becomes 0.25.
    if (const auto* reduction = item.GetAttribute<CharacteristicsTag, WallDamageReductionAttribute>())
        entry.reduction = Clamp01(reduction->Value() / 100);
    if (const auto* icon = item.GetAttribute<StaticsTag, SpriteAttribute>(); icon && icon->Value())
        entry.icon = icon->Value();
}

// ---- Remote settings. A list of numbers with one bad value changes nothing.

void WallTypes::ApplyRemote(const WallSettings& settings) {
    // GetRemoteParts reads the table without building it, so the levels must exist before it is
    // called.
    EnsureBalance();
    for (WallPartStats* part : GetRemoteParts()) {
        // Wood has no remote value for neighbour damage, so its parts keep theirs.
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
    // The pointers lead into the table, so they hold only until it is rebuilt. Callers fetch them
    // anew and use them at once.
    for (Level& level : Current()._levels)
        if (level.remoteBalance) parts.insert(parts.end(), {&level.lower, &level.upper});
    return parts;
}

void WallTypes::ApplyRemoteHp(const std::string& text) {
    const std::vector<float> values = SplitNumbers(text);
    if (values.size() != MaterialCount)
        return Log::Warning("[Wall] remote hp needs 3 values (wood, brick, metal): " + text);
    // Zero is refused too, since the lower bound is the smallest positive float.
    if (!AreWithin(values, std::numeric_limits<float>::denorm_min(), Largest))
        return Log::Warning("[Wall] bad remote hp: " + text);
    for (WallPartStats* part : GetRemoteParts()) part->Hp = values[GetMaterialIndex(*part)];
}

void WallTypes::ApplyRemoteReductions(const std::string& text) {
    const std::vector<float> percents = SplitNumbers(text);
    // More entries than levels must be refused, because GetLevel would clamp the surplus ones onto
    // the highest level. Fewer are fine: the levels after the last entry keep their reduction.
    if (std::ssize(percents) > Count())
        return Log::Warning("[Wall] remote damageReduction has more entries than the preset catalog: " + text);
    if (!AreWithin(percents, 0, 100)) return Log::Warning("[Wall] bad remote damageReduction: " + text);
    for (int level = 1; level <= std::ssize(percents); ++level)
        if (Level& entry = GetLevel(level); entry.remoteBalance) entry.reduction = percents[level - 1] / 100;
}

void WallTypes::ApplyRemoteWeapons(const std::string& text) {
    const std::vector<float> values = SplitNumbers(text);
    if (values.size() != WeaponCount * MaterialCount || !AreWithin(values, 0, Largest))
        return Log::Warning("[Wall] bad weaponVsMaterial: " + text);
    // The list holds three values for each weapon, so a material's index is shifted by 3 for the
    // shotgun and by 6 for the rocket.
    for (WallPartStats* part : GetRemoteParts()) {
        const size_t material = GetMaterialIndex(*part);
        part->RifleMultiplier = values[material];
        part->ShotgunMultiplier = values[MaterialCount + material];
        part->RocketMultiplier = values[2 * MaterialCount + material];
    }
}

void WallTypes::ApplyRemoteLuckCaps(const std::string& text) {
    const std::vector<float> values = SplitNumbers(text);
    if (values.size() != MaterialCount || !AreWithin(values, 0, 100))
        return Log::Warning("[Wall] remote botBlindLuckCap rejected: " + text);
    // Both parts of a level are visited separately, so each gets the cap for its own material.
    for (WallPartStats* part : GetRemoteParts()) part->BotBlindLuckCap = values[GetMaterialIndex(*part)];
}

}  // namespace game
