#include "game/wall_meta/wall_types.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/space/math.h"
#include "engine/ui/sprite.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/localization/localization.h"
#include "game/items/items_manager.h"
#include "game/wall_meta/wall_attributes.h"
#include "game/wall_meta/wall_config.h"
#include "game/walls/blocks/wall_block_preset.h"

namespace game {

REGISTER(WallTypePreset)
void WallTypePreset::Describe(Fields<WallTypePreset>& fields) {
    FIELDS(displayName, icon, lowerBlock, upperBlock, lowerSectionHeight, damageReductionPercent, useLegacyItemBalance,
           useRemoteBalance);
}

bool WallTypePreset::IsLowerCourse(int course) const {
    return !upperBlock || course < std::clamp(lowerSectionHeight, 0, WallLayout::Rows * WallLayout::CoursesPerRow);
}

const WallBlockPreset* WallTypePreset::BlockAt(int course) const {
    return IsLowerCourse(course) ? lowerBlock.Get() : upperBlock.Get();
}

REGISTER(WallPresetCatalog)
void WallPresetCatalog::Describe(Fields<WallPresetCatalog>& fields) { FIELDS(presets); }

const WallTypePreset* WallPresetCatalog::AtLevel(int level) const {
    return level >= 1 && level <= Count() ? presets[level - 1].Get() : nullptr;
}

REGISTER(WallTypes)

WallTypes& WallTypes::Current() { return Application::Current().container->GetOrRegister<WallTypes>(); }

const WallPresetCatalog* WallTypes::Catalog() {
    WallTypes& types = Current();
    if (types._catalog) return types._catalog;
    const WallConfig* config = WallConfig::Active();
    if (!config) return nullptr;
    types._catalog = config->presetCatalog.Get();
    if (!types._catalog && !std::exchange(types._catalogLoaded, true))
        Log::Error("[Wall] WallConfig.presetCatalog is not assigned.");
    return types._catalog;
}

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

WallTypes::Level& WallTypes::GetLevel(int level) {
    std::vector<Level>& levels = Current()._levels;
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

std::string WallTypes::PreviewName(int level) {
    if (level == 0) return std::string(EmptyName);
    const WallTypePreset* preset = Preset(level);
    return preset && !preset->displayName.empty() ? preset->displayName : Format("Wall {0}", level);
}

Sprite* WallTypes::Icon(int level) { return GetLevel(level).icon.Get(); }
Sprite* WallTypes::HitPlaque(int level) { return level == Clamp(level) ? GetLevel(level).hitPlaque.Get() : nullptr; }

// ---- Loading.

void WallTypes::EnsureBalance() {
    const int count = Count();
    std::vector<Level>& levels = Current()._levels;
    for (int level = std::ssize(levels); level <= count; ++level) levels.push_back(MakeLevel(level));
}

WallTypes::Level WallTypes::MakeLevel(int level) {
    Level entry;
    entry.name = PreviewName(level);
    entry.lower = entry.upper = Neutral;
    const WallTypePreset* preset = Preset(level);
    if (!preset) return entry;
    entry.lower = BasePart(preset->lowerBlock.Get());
    entry.upper = preset->upperBlock ? BasePart(preset->upperBlock.Get()) : entry.lower;
    entry.icon = preset->icon;
    entry.remoteBalance = preset->useRemoteBalance;
    entry.reduction = Clamp01(preset->damageReductionPercent / 100);
    return entry;
}

WallPartStats WallTypes::BasePart(const WallBlockPreset* block) { return block ? Sanitize(block->ToStats()) : Neutral; }

WallPartStats WallTypes::Sanitize(WallPartStats stats) {
    if (!(stats.Hp > 0)) stats.Hp = Neutral.Hp;
    stats.NeighbourDamage = Clamp01(stats.NeighbourDamage);
    for (float* multiplier : {&stats.RifleMultiplier, &stats.ShotgunMultiplier, &stats.RocketMultiplier})
        *multiplier = std::max(*multiplier, 0.f);
    stats.BotBlindLuckCap = std::clamp(stats.BotBlindLuckCap, 0.f, 100.f);
    return stats;
}

static bool AsksForItemBalance(int level) {
    const WallTypePreset* preset = WallTypes::Preset(level);
    return preset && preset->useLegacyItemBalance;
}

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
        if (level->Value() > 0 && level->Value() <= Count()) TakeItemLook(*item, level->Value());
        if (AsksForItemBalance(level->Value())) TakeItemBalance(*item, level->Value());
    }
    types._loadedFromItems = true;
    for (int level = 1; level <= Count(); ++level)
        if (AsksForItemBalance(level) && !GetLevel(level).hasItemBalance) types._loadedFromItems = false;
}

void WallTypes::TakeItemLook(const ItemData& item, int level) {
    Level& entry = GetLevel(level);
    if (const auto* plaque = item.GetAttribute<StaticsTag, WallHitPlaqueAttribute>(); plaque && plaque->Value())
        entry.hitPlaque = plaque->Value();
    if (const auto* name = item.GetAttribute<StaticsTag, NameAttribute>()) entry.itemName = name;
}

void WallTypes::TakeItemBalance(const ItemData& item, int level) {
    Level& entry = GetLevel(level);
    if (std::exchange(entry.hasItemBalance, true))
        Log::Error(Format("[Wall] wall level {0} is set by two legacy items", level));

    const auto takePart = [](WallPartStats& part, const WallPartAttribute* attribute) {
        if (!attribute) return;
        const WallMaterial material = part.Material;
        part = Sanitize(attribute->ToStats());
        part.Material = material;
    };
    takePart(entry.lower, item.GetAttribute<CharacteristicsTag, WallLowerPartAttribute>());
    takePart(entry.upper, item.GetAttribute<CharacteristicsTag, WallUpperPartAttribute>());
    if (const auto* reduction = item.GetAttribute<CharacteristicsTag, WallDamageReductionAttribute>())
        entry.reduction = Clamp01(reduction->Value() / 100);
    if (const auto* icon = item.GetAttribute<StaticsTag, SpriteAttribute>(); icon && icon->Value())
        entry.icon = icon->Value();
}

}  // namespace game
