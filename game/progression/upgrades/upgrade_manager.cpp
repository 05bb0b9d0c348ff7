/*
 * Keeps one level for each upgrade id in a shared map and hands that map to the database after
 * each change. Initialize fills it from the save or from the configured starting levels, so it has
 * to run before levels are read. A paid upgrade checks the maximum and the price, collects the
 * payment and then sets the level together with taking the items; a free one goes straight to
 * SetLevel. Listeners hear of it last.
 */
#include "game/progression/upgrades/upgrade_manager.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/items/prices/price_attribute.h"
#include "game/items/prices/purchases_manager.h"
#include "game/progression/upgrades/upgrade_attributes.h"
#include "game/services/saves/database_manager.h"

namespace game {
REGISTER(UpgradeData)
REGISTER(UpgradeConfig)
REGISTER(UpgradeManager)

void UpgradeConfig::Describe(Fields<UpgradeConfig>& fields) { FIELDS(UpgradeDatabaseKey, StartingUpgradeLevel); }

std::set<int32_t> UpgradeConfig::GetTempUpgrades() const {
    std::set<int32_t> ids;
    for (const auto& data : Datas())
        if (data->ContainAttribute<StaticsTag, TempUpgradeAttribute>()) ids.insert(data->Id());
    return ids;
}

void UpgradeManager::Initialize() {
    constexpr int32_t MaxSavedLevel = 20;
    if (const auto saved = _databaseManager->Find<Levels>(_config->UpgradeDatabaseKey)) {
        for (const auto& [id, level] : *saved) (*_levels)[id] = std::clamp(level, 0, MaxSavedLevel);
    } else {
        // Starting levels count only when the database holds no map at all. The save below stores
        // them, so a later run takes the first branch, and a starting level added to the content
        // afterwards doesn't reach that player.
        for (const auto& [upgrade, level] : _config->StartingUpgradeLevel) (*_levels)[upgrade] = level;
    }
    Save();
}

void UpgradeManager::Save() { _databaseManager->ProvideImmediatly(_config->UpgradeDatabaseKey, _levels); }

int32_t UpgradeManager::GetUpgradeLevel(int32_t upgradeId) const {
    const int32_t* level = _levels->Find(upgradeId);
    return level ? *level : 0;
}

int32_t UpgradeManager::GetMaxUpgradeLevel(int32_t upgradeId) const {
    const UpgradeData* data = _config->GetUpgradeData(upgradeId);
    const auto* max = data ? data->GetAttribute<StaticsTag, MaxLevelAttribute>() : nullptr;
    return max ? max->Value() : 0;
}

bool UpgradeManager::IsComplete(const IAttributable& card) const {
    const auto* key = card.GetAttribute<StaticsTag, UpgradeKeyAttribute>();
    // Without a maximum the comparison is with 0, so such a card is complete from level 0 on. A
    // card without an upgrade key never is.
    return key && GetUpgradeLevel(key->Value()) >= GetMaxUpgradeLevel(key->Value());
}

std::string UpgradeManager::GetUpgradeName(int32_t upgradeId) const {
    const UpgradeData* data = _config->GetUpgradeData(upgradeId);
    return data ? data->Id().Name() : "";
}

const PriceAttribute* UpgradeManager::GetUpgradePrice(int32_t upgradeId, int32_t currentLevel) const {
    // The set of the next level comes first: at level 2 that is the one for level 3. The entry's
    // own price serves only when that set holds none.
    const auto* price = GetAttributeByLevel<PriceAttribute>(upgradeId, currentLevel + 1);
    if (const UpgradeData* data = _config->GetUpgradeData(upgradeId); data && !price)
        price = data->GetAttribute<StaticsTag, PriceAttribute>();
    return price;
}

const AttributesSet* UpgradeManager::GetSetByLevel(int32_t upgradeId, int32_t level) const {
    if (level == 0) return nullptr;
    const UpgradeData* data = _config->GetUpgradeData(upgradeId);
    if (!data) {
        Log::Info(Format("{0} no data", upgradeId));
        return nullptr;
    }
    const auto* sets = data->GetAttribute<StaticsTag, AttributesSetAttribute>();
    // Level 1 is index 0. With three sets, level 5 is clamped to 3 and takes index 2. The inner
    // maximum keeps the upper bound at 1 when there are no sets, because std::clamp is undefined
    // when its bounds are reversed.
    return sets ? sets->GetIndexSet(std::clamp(level, 1, std::max(sets->Count(), 1)) - 1) : nullptr;
}

// The id is taken by value because the coroutine still needs it after its awaits, when a caller's
// reference could be gone.
Task<bool> UpgradeManager::TryUpgrade(UIDRef<UpgradeConfig> upgrade, bool isPaying) {
    Log::Info(Format("Trying to upgrade {0} with pay {1}", upgrade.ToText(), isPaying));
    if (!isPaying)
        SetLevel(upgrade, GetNextLevel(upgrade));
    else if (!co_await TryBuyLevel(upgrade))
        co_return false;
    OnUpgraded.Raise(upgrade);
    co_return true;
}

Task<bool> UpgradeManager::TryBuyLevel(int32_t upgradeId) {
    const int32_t level = GetUpgradeLevel(upgradeId);
    if (level >= GetMaxUpgradeLevel(upgradeId)) co_return false;
    const PriceAttribute* attribute = GetUpgradePrice(upgradeId, level);
    const std::shared_ptr<IPrice> price = attribute ? attribute->Value() : nullptr;
    if (!price) {
        Log::Error(Format("The upgrade {0} can't be paid for: its entry has no price.", GetUpgradeName(upgradeId)));
        co_return false;
    }
    // The whole price is checked before any part of it is taken.
    if (!co_await _purchasesManager->CanPurchase(price)) co_return false;
    // Videos and the store take their time; items are taken in one step with the level.
    std::vector<std::shared_ptr<IPrice>> items;
    for (const auto& part : GetParts(price)) {
        if (Is<ItemPrice>(part.get()))
            items.push_back(part);
        else if (!co_await _purchasesManager->TryPurchase(part))
            co_return false;
    }
    bool isPaid = false;
    _databaseManager->ProvideTogether([&] {
        // The callback can't await, so it reads the result at once. That is why only item parts
        // may be left in this price.
        isPaid = _purchasesManager->TryPurchase(Make<ComplexPrice>(std::move(items))).GetResult();
        // The next level is worked out anew, since the level may have changed during the awaits
        // above.
        if (isPaid) SetLevel(upgradeId, GetNextLevel(upgradeId));
    });
    co_return isPaid;
}

int32_t UpgradeManager::GetNextLevel(int32_t upgradeId) const {
    const int32_t level = GetUpgradeLevel(upgradeId);
    const int32_t max = GetMaxUpgradeLevel(upgradeId);
    return max > 0 ? std::min(level + 1, max) : level;
}

void UpgradeManager::AddUpgradeLevel(const UIDRef<UpgradeConfig>& upgrade, int32_t levels) {
    SetLevel(upgrade, GetUpgradeLevel(upgrade) + levels);
    OnUpgraded.Raise(upgrade);
}

// Changes after Initialize all go through here, so none of them misses the save.
void UpgradeManager::SetLevel(int32_t upgradeId, int32_t level) {
    (*_levels)[upgradeId] = level;
    Log::Info(Format("upgrade {0} ", level));
    Save();
}

}  // namespace game
