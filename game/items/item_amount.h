#pragma once
// An amount of one item, given as a number or a formula. Rewards and prices are made of these.
#include "engine/base/numbers.h"
#include "game/core/formulas/formula_value.h"
#include "game/core/ids/uid.h"
#include "game/items/inventories/placement_info.h"

namespace game {

class ItemsConfig;

class ItemAmount {
public:
    ItemAmount() = default;
    ItemAmount(int32_t itemId, int32_t amount, game::PlacementInfo placement = {})
        : _itemId(itemId), _amountFormula(static_cast<float>(amount)), _placementInfo(std::move(placement)) {}

    const UIDRef<ItemsConfig>& ItemId() const { return _itemId; }
    const game::PlacementInfo& PlacementInfo() const { return _placementInfo; }

    // What the formula gives now, without its fraction.
    int32_t Amount() const { return GetValueWithContext({}); }
    int32_t GetValueWithContext(const FormulaContext& context) const { return ToInteger(GetExactValue(context)); }
    void SetAmount(int32_t amount) { _amountFormula.SetRawValue(static_cast<float>(amount)); }

protected:
    float GetExactValue(const FormulaContext& context) const { return _amountFormula.GetValueWithContext(context); }

    template <class TOwner>
    static void DescribeAmount(Fields<TOwner>& fields) {
        fields("_itemId", &ItemAmount::_itemId)("_amountFormula", &ItemAmount::_amountFormula);
        fields("_placementInfo", &ItemAmount::_placementInfo);
    }

private:
    UIDRef<ItemsConfig> _itemId;
    FormulaValue _amountFormula;
    game::PlacementInfo _placementInfo;
};

}  // namespace game
