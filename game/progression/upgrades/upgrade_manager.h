#pragma once
// The manager keeps the levels of the player's cards. Formulas read them through the node SelfUpgradeLevel.
#include "engine/scene/container.h"
#include "engine/tasks/task.h"
#include "game/core/attributes/attributes_set.h"
#include "game/progression/upgrades/upgrade_config.h"

namespace game {

class DatabaseManager;
class PriceAttribute;
class PurchasesManager;

class UpgradeManager : public Object, public IInitializable {
    REFLECTED(UpgradeManager, Object, IInitializable)
public:
    Event<const UIDRef<UpgradeConfig>&> OnUpgraded{Failures::Logged};  // after the new level is saved

    void Initialize() override;

    int32_t GetUpgradeLevel(int32_t upgradeId) const;     // 0 at first
    int32_t GetMaxUpgradeLevel(int32_t upgradeId) const;  // 0 when the content names none
    // Whether a card is at its last level, so that nothing more can be done with its kind.
    bool IsComplete(const IAttributable& card) const;
    std::string GetUpgradeName(int32_t upgradeId) const;
    // What the level after this one costs, or none.
    const PriceAttribute* GetUpgradePrice(int32_t upgradeId, int32_t currentLevel) const;

    // Returns what the entry's set for this level holds, or none for level 0. The last set counts for later levels too.
    template <class T>
    T* GetAttributeByLevel(int32_t upgradeId, int32_t level) const {
        const AttributesSet* set = GetSetByLevel(upgradeId, level);
        return set ? set->GetAttribute<T>() : nullptr;
    }

    // Adds one level, up to the last one; an entry without a maximum keeps its level. With payment, it returns false
    // and takes nothing when there is no further level, the entry names no price or the price can't be paid. The
    // payment and the level are saved together.
    Task<bool> TryUpgrade(UIDRef<UpgradeConfig> upgrade, bool isPaying);
    // Adds the levels without a limit.
    void AddUpgradeLevel(const UIDRef<UpgradeConfig>& upgrade, int32_t levels);

private:
    using Levels = Map<int32_t, int32_t>;

    void Construct(Needs needs) { needs(_config, _databaseManager, _purchasesManager); }
    const AttributesSet* GetSetByLevel(int32_t upgradeId, int32_t level) const;
    int32_t GetNextLevel(int32_t upgradeId) const;  // the same one behind the last
    Task<bool> TryBuyLevel(int32_t upgradeId);
    void SetLevel(int32_t upgradeId, int32_t level);  // and saves it
    void Save();

    const UpgradeConfig* _config = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    PurchasesManager* _purchasesManager = nullptr;
    std::shared_ptr<Levels> _levels = std::make_shared<Levels>();
};

}  // namespace game
