/*
 * Registers the attributes of items that can be upgraded, describes their fields for content and
 * copies key or formula between instances. The key leads to the item's upgrade level, and the
 * formula gives the number of cards for the next one.
 */
#include "engine/base/register.h"

// Has to precede the include, so that the header is read with it defined.
#define REGISTER_FAMILY REGISTER
#include "game/progression/upgrades/upgrade_attributes.h"

namespace game {
REGISTER(UpgradeKeyAttribute)
REGISTER(UpgradeSelfRequirementAttribute)

void UpgradeKeyAttribute::Describe(Fields<UpgradeKeyAttribute>& fields) { fields("_id", &UpgradeKeyAttribute::_value); }

void UpgradeKeyAttribute::SetInstance(const Attribute& other) {
    const auto* same = Cast<UpgradeKeyAttribute>(&other);
    // A different kind of attribute leaves the key as it is, and no event is raised.
    if (!same) return;
    _value = same->_value;
    OnChanged.Raise(other);
}

void UpgradeSelfRequirementAttribute::Describe(Fields<UpgradeSelfRequirementAttribute>& fields) {
    fields("_amountFormula", &UpgradeSelfRequirementAttribute::_amountFormula);
}

void UpgradeSelfRequirementAttribute::SetInstance(const Attribute& other) {
    const auto* same = Cast<UpgradeSelfRequirementAttribute>(&other);
    if (!same) return;
    _amountFormula = same->_amountFormula;
    // Told even if the formula is the same as before, since the two aren't compared.
    OnChanged.Raise(*this);
}

}  // namespace game
