#pragma once
// Loot cases: what is in them and how likely it is.
#include <string>

#include "game/core/formulas/formula_value.h"
#include "game/core/ids/base_config_with_ids.h"
#include "game/core/utilities/weighted_random.h"
#include "game/items/rewards/rewards.h"

namespace game {

class CasesConfig;
using CaseRef = UIDRef<CasesConfig>;

// A card in a pool.
struct WeightedItemDrop : WeightedItem {
    static void Describe(Fields<WeightedItemDrop>& fields);

    WeightedItemDrop() = default;
    WeightedItemDrop(int32_t itemId, int32_t dropsAmount, float weight, float amountWeightMultiplier)
        : WeightedItem{weight, amountWeightMultiplier, dropsAmount}, Id(itemId) {}

    UIDRef<ItemsConfig> Id;
};

// The cards of one rarity. A draw picks a pool, then a card of it.
class CaseDropData : public Object, public WeightedItem {
    REFLECTED(CaseDropData, Object)
    static void Describe(Fields<CaseDropData>& fields);

public:
    CaseDropData() = default;
    // A copy takes the weights of the pool and of its cards, but not the quantities.
    CaseDropData(const CaseDropData& other)
        : Object(), WeightedItem(other), Id(other.Id), ItemsToDrop(other.ItemsToDrop) {}

    const Type* Id = nullptr;  // the class of the pool's RarityAttribute
    std::vector<WeightedItemDrop> ItemsToDrop;

    // How many of a card one draw brings, both included.
    int32_t MinQuantity() const { return ToInteger(_minQuantity.Value()); }
    int32_t MaxQuantity() const { return ToInteger(_maxQuantity.Value()); }

private:
    FormulaValue _minQuantity;
    FormulaValue _maxQuantity;
};
using CaseDropDatas = std::vector<std::shared_ptr<CaseDropData>>;

class CaseData : public AttributableScriptableData {
    REFLECTED(CaseData, AttributableScriptableData)
    static void Describe(Fields<CaseData>& fields);

public:
    // A template refers to a case by its name: "_caseData": "IronCase".
    static CaseData* FindByName(std::string_view name) {
        return Cast<CaseData>(&FromReference("configs/cases#" + std::string(name)));
    }

    CaseDropDatas DropDatas;
    CaseDropDatas GuaranteedDropDatas;  // one draw from each comes first
    std::shared_ptr<ItemReward> SoftCurrencyReward;
    std::shared_ptr<ItemReward> HardCurrencyReward;
    // Whoever shows the opening grants these.
    std::shared_ptr<ItemReward> ExpCurrencyReward;
    std::shared_ptr<game::TokenReward> TokenReward;
    bool IgnoreTutorial = false;  // holds weapons that the player hasn't been shown yet

    // The first pool of DropDatas that holds the card, or none. The guaranteed pools are not searched.
    CaseDropData* GetDropDataByItemId(int32_t itemId) const;
};

class CasesConfig : public BaseConfigWithIds<CaseData> {
    REFLECTED(CasesConfig, BaseConfigWithIds<CaseData>)
    static void Describe(Fields<CasesConfig>& fields);

public:
    float CurrencyDeviationMultiplier = 0.5f;  // currencies come out so much higher or lower at the most
    std::string QueuedCasesSaveKey = "QueuedCasesSave";
};

// Puts cases into the queue of those to be opened.
class CaseReward : public IReward {
    REFLECTED(CaseReward, IReward)
    static void Describe(Fields<CaseReward>& fields);

public:
    CaseReward() = default;
    CaseReward(CaseRef caseId, int32_t amount)
        : _caseId(std::move(caseId)), _amountFormula(static_cast<float>(amount)) {}

    const CaseRef& CaseId() const { return _caseId; }
    // A formula that gives no finite number counts as the smallest amount, which nobody grants.
    int32_t Amount() const { return GetValueWithContext({}); }
    int32_t GetValueWithContext(const FormulaContext& context) const;

private:
    CaseRef _caseId;
    FormulaValue _amountFormula;
};

// An opened case, as the menu hands it to the screen that shows the opening and that screen to its steps.
class CaseRewardStatus : public IRewardStatus {
    REFLECTED(CaseRewardStatus, IRewardStatus)
public:
    int32_t CaseId = 0;
    std::vector<std::shared_ptr<IReward>> Rewards;
    bool FirstCaseInQueue = false;
    bool NoOpenCase = false;  // the screen shows the rewards without opening a case first
};

}  // namespace game
