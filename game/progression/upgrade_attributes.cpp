/*
 * Registers the upgrade attributes and lets a self requirement take over the formula of another
 * instance.
 */
#include "engine/base/register.h"

// Defined ahead of the include so that it is in force while the header is read.
#define REGISTER_FAMILY REGISTER
#include "game/progression/upgrade_attributes.h"

namespace game {
REGISTER(UpgradeKeyAttribute)
REGISTER(UpgradeSelfRequirementAttribute)

void UpgradeSelfRequirementAttribute::Describe(Fields<UpgradeSelfRequirementAttribute>& fields) {
    fields("_amountFormula", &UpgradeSelfRequirementAttribute::_amountFormula);
}

void UpgradeSelfRequirementAttribute::SetInstance(const Attribute& other) {
    const auto* same = Cast<UpgradeSelfRequirementAttribute>(&other);
    // Another kind of attribute is ignored without telling OnChanged.
    if (!same) return;
    _amountFormula = same->_amountFormula;
    OnChanged.Raise(*this);
}

}  // namespace game
