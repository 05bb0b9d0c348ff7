/*
 * Keeps the player's level for each upgrade id, prices the next level and raises it, for payment
 * or for free. Levels come from the save or, without one, from the config. Changes made through
 * SetLevel are saved first and then announced by OnUpgraded. A paid upgrade settles the parts that
 * take time first, then takes the items and raises the level in one protected step.
 */
#include "game/progression/upgrade_manager.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/serializer.h"
#include "game/core/common_attributes.h"
#include "game/core/tags.h"
#include "game/services/saves/database_manager.h"
#include "game/shop/price_attribute.h"
#include "game/shop/purchase_protection.h"
#include "game/shop/purchases_manager.h"

namespace game {
REGISTER(UpgradeData)
REGISTER(UpgradeConfig)
REGISTER(UpgradeManager)

void UpgradeConfig::Describe(Fields<UpgradeConfig>& fields) {
    fields("UpgradeDatabaseKey", &UpgradeConfig::UpgradeDatabaseKey);
    fields("StartingUpgradeLevel", &UpgradeConfig::StartingUpgradeLevel);
}

void UpgradeManager::Construct(UpgradeConfig& config, DatabaseManager& saves, PurchasesManager& purchases,
                               PurchaseProtection& protection) {
    _config = &config;
    _saves = &saves;
    _purchases = &purchases;
    _protection = &protection;
}

void UpgradeManager::Initialize() {
    constexpr int32_t MaxSavedLevel = 20;
    const std::string& key = _config->UpgradeDatabaseKey;
    // Saved levels are brought into 0 to 20, so 25 becomes 20 and -1 becomes 0. The starting
    // levels count only when there is no save, and they aren't clamped.
    if (const auto saved = _saves->Find<Levels>(key))
        for (const auto& [id, level] : *saved) (*_levels)[id] = std::clamp(level, 0, MaxSavedLevel);
    else
        for (const auto& [upgrade, level] : _config->StartingUpgradeLevel) (*_levels)[upgrade] = level;
    Save();
}

void UpgradeManager::Save() { _saves->ProvideImmediatly(_config->UpgradeDatabaseKey, _levels); }

int32_t UpgradeManager::GetUpgradeLevel(int32_t upgradeId) const {
    const int32_t* level = _levels->Find(upgradeId);
    // An upgrade that was never raised has no entry and counts as level 0.
    return level ? *level : 0;
}

int32_t UpgradeManager::GetMaxUpgradeLevel(int32_t upgradeId) const {
    const UpgradeData* data = _config->GetData(upgradeId);
    const auto* max = data ? data->GetAttribute<StaticsTag, MaxLevelAttribute>() : nullptr;
    // 0 stands for no maximum, which GetNextLevel takes as unbounded.
    return max ? max->Value() : 0;
}

std::string UpgradeManager::GetUpgradeName(int32_t upgradeId) const {
    const UpgradeData* data = _config->GetData(upgradeId);
    return data ? data->Id().Name() : "";
}

std::shared_ptr<IPrice> UpgradeManager::GetUpgradePrice(int32_t upgradeId, int32_t currentLevel) const {
    // Looks for a price belonging to the level to be reached, so at level 2 it asks for level 3.
    // An entry without one falls back to its general price below.
    const auto* price = GetAttributeByLevel<PriceAttribute>(upgradeId, currentLevel + 1);
    if (const UpgradeData* data = _config->GetData(upgradeId); data && !price)
        price = data->GetAttribute<StaticsTag, PriceAttribute>();
    return price ? price->Value() : nullptr;
}

const AttributesSet* UpgradeManager::GetSetByLevel(int32_t upgradeId, int32_t level) const {
    // Level 0 is the state before the first upgrade and has no set.
    if (level == 0) return nullptr;
    const UpgradeData* data = _config->GetData(upgradeId);
    if (!data) {
        Log::Info(Format("{0} no data", upgradeId));
        return nullptr;
    }
    const auto* sets = data->GetAttribute<StaticsTag, AttributesSetAttribute>();
    // Level 1 reads index 0, and levels past the end use the last set: with 3 sets, level 5
    // becomes 3 and reads index 2. The inner max keeps the bounds of clamp valid when there are no
    // sets.
    return sets ? sets->GetIndexSet(std::clamp(level, 1, std::max(sets->Count(), 1)) - 1) : nullptr;
}

Task<bool> UpgradeManager::TryUpgrade(UIDRef<UpgradeConfig> upgrade, bool isPaying) {
    Log::Info(Format("Trying to upgrade {0} with pay {1}", upgrade.ToText(), isPaying));
    if (!isPaying) {
        RaiseLevel(upgrade);
        co_return true;
    }
    const int32_t level = GetUpgradeLevel(upgrade);
    const std::shared_ptr<IPrice> price = GetUpgradePrice(upgrade, level);
    // The next level equals the present one only at the maximum: at 5 of 5 it is min(6, 5) = 5.
    // Nothing has been paid at this point.
    if (level == GetNextLevel(upgrade) || !co_await _purchases->CanPurchase(price)) co_return false;
    // Videos and the store take their time; items are taken in one step with the level.
    std::vector<std::shared_ptr<IPrice>> items;
    // Parts that aren't items are paid here one by one. If one fails, the call ends before any
    // item is taken or the level raised.
    for (const auto& part : GetParts(price)) {
        if (Is<ItemPrice>(part.get()))
            items.push_back(part);
        else if (!co_await _purchases->TryPurchase(part))
            co_return false;
    }
    co_return _protection->TryTogether([&] {
        // The level rises only if all the items could be paid. The move empties the list, so this
        // function is good for one run.
        if (!_purchases->TryPurchase(Make<ComplexPrice>(std::move(items))).GetResult()) return false;
        RaiseLevel(upgrade);
        return true;
    });
}

int32_t UpgradeManager::GetNextLevel(int32_t upgradeId) const {
    const int32_t next = GetUpgradeLevel(upgradeId) + 1;
    const int32_t max = GetMaxUpgradeLevel(upgradeId);
    // Without the check, a missing maximum of 0 would pull each next level down to 0.
    return max > 0 ? std::min(next, max) : next;
}

void UpgradeManager::RaiseLevel(const UIDRef<UpgradeConfig>& upgrade) { SetLevel(upgrade, GetNextLevel(upgrade)); }

void UpgradeManager::AddUpgradeLevel(const UIDRef<UpgradeConfig>& upgrade, int32_t levels) {
    // Doesn't go through GetNextLevel, so the maximum isn't applied here.
    SetLevel(upgrade, GetUpgradeLevel(upgrade) + levels);
}

void UpgradeManager::SetLevel(const UIDRef<UpgradeConfig>& upgrade, int32_t level) {
    (*_levels)[upgrade] = level;
    Log::Info(Format("upgrade {0} ", level));
    // Saved before the event, so listeners run when the new level is already in the map and handed
    // to the save.
    Save();
    OnUpgraded.Raise(upgrade);
}

std::string UpgradeManager::CapturePurchaseState() const { return ToJson(*_levels); }
// Replaces the whole map with the captured levels. It neither saves nor raises OnUpgraded.
void UpgradeManager::RestorePurchaseState(std::string_view state) { *_levels = FromJson<Levels>(state); }

}  // namespace game
