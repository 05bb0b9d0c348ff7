/*
 * Binds the fields of the case content to the keys under which the engine finds them, and
 * registers four of the five types described here. Several keys differ from the C++ names, such as
 * _rarity for Rarity, so a member can be renamed in C++ while its key has to stay in step with the
 * content.
 */
#include "game/progression/cases_config.h"

#include "engine/base/register.h"

namespace game {
REGISTER(CaseDropData)
REGISTER(CaseData)
REGISTER(CasesConfig)
REGISTER(CaseReward)

void WeightedItemDrop::Describe(Fields<WeightedItemDrop>& fields) {
    fields("_id", &WeightedItemDrop::Id);
    // CaseDropData describes its weight through the same helper, so a change there reaches both
    // kinds of drop.
    DescribeWeight(fields);
}

void CaseDropData::Describe(Fields<CaseDropData>& fields) {
    fields("_rarity", &CaseDropData::Rarity);
    DescribeWeight(fields);
    fields("_minQuantity", &CaseDropData::_minQuantity)("_maxQuantity", &CaseDropData::_maxQuantity);
    fields("_itemsToDrop", &CaseDropData::ItemsToDrop);
}

void CaseData::Describe(Fields<CaseData>& fields) {
    fields("DropDatas", &CaseData::DropDatas)("GuaranteedDropDatas", &CaseData::GuaranteedDropDatas);
    fields("SoftCurrencyReward", &CaseData::SoftCurrencyReward);
    fields("HardCurrencyReward", &CaseData::HardCurrencyReward);
    fields("ExpCurrencyReward", &CaseData::ExpCurrencyReward)("TokenReward", &CaseData::TokenReward);
    fields("IgnoreTutorial", &CaseData::IgnoreTutorial);
}

void CasesConfig::Describe(Fields<CasesConfig>& fields) {
    fields("CurrencyDeviationMultiplier", &CasesConfig::CurrencyDeviationMultiplier);
    fields("QueuedCasesSaveKey", &CasesConfig::QueuedCasesSaveKey);
}

void CaseReward::Describe(Fields<CaseReward>& fields) {
    fields("_caseId", &CaseReward::_caseId)("_amountFormula", &CaseReward::_amountFormula);
}

}  // namespace game
