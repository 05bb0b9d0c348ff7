/*
 * Ties the members of cases, pools and case rewards to their names in the data. It also finds the
 * pool that holds a card and works out how many cases a reward brings. The quoted names belong to
 * the data format, so they must stay when a member is renamed.
 */
#include "game/progression/cases/cases_config.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/register.h"

namespace game {
REGISTER(CaseDropData)
REGISTER(CaseData)
REGISTER(CasesConfig)
REGISTER(CaseReward)
REGISTER(CaseRewardStatus)

void WeightedItemDrop::Describe(Fields<WeightedItemDrop>& fields) {
    fields("_id", &WeightedItemDrop::Id);
    DescribeWeight(fields);
}

void CaseDropData::Describe(Fields<CaseDropData>& fields) {
    fields("_rarity", &CaseDropData::Id);
    DescribeWeight(fields);
    fields("_minQuantity", &CaseDropData::_minQuantity)("_maxQuantity", &CaseDropData::_maxQuantity);
    fields("_itemsToDrop", &CaseDropData::ItemsToDrop);
}

void CaseData::Describe(Fields<CaseData>& fields) {
    FIELDS(DropDatas, GuaranteedDropDatas, SoftCurrencyReward, HardCurrencyReward, ExpCurrencyReward, TokenReward);
    FIELDS(IgnoreTutorial);
}

// The case keeps ownership of the pool that is returned.
CaseDropData* CaseData::GetDropDataByItemId(int32_t itemId) const {
    const auto isCard = [&](const WeightedItemDrop& drop) { return drop.Id.Id() == itemId; };
    for (const auto& pool : DropDatas)
        if (std::ranges::any_of(pool->ItemsToDrop, isCard)) return pool.get();
    return nullptr;
}

void CasesConfig::Describe(Fields<CasesConfig>& fields) { FIELDS(CurrencyDeviationMultiplier, QueuedCasesSaveKey); }

void CaseReward::Describe(Fields<CaseReward>& fields) {
    fields("_caseId", &CaseReward::_caseId)("_amountFormula", &CaseReward::_amountFormula);
}

int32_t CaseReward::GetValueWithContext(const FormulaContext& context) const {
    const float amount = _amountFormula.GetValueWithContext(context);
    // Infinity and NaN have no integer value. The smallest integer fails the lower bound of 1 in
    // CaseRewardHandler::CanReceive, so such a reward queues nothing.
    return std::isfinite(amount) ? ToInteger(amount) : std::numeric_limits<int32_t>::min();
}

}  // namespace game
