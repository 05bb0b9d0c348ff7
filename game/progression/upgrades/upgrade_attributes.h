#pragma once
// What items that can be upgraded carry in StaticsTag.
#include "engine/base/numbers.h"
#include "game/core/attributes/attribute.h"
#include "game/core/formulas/formula_value.h"
#include "game/core/ids/uid.h"

namespace game {

class UpgradeConfig;

// The entry of the upgrade config under which the item's level is kept.
class UpgradeKeyAttribute : public AbstractValueAttribute<UpgradeKeyAttribute, UIDRef<UpgradeConfig>> {
    REFLECTED(UpgradeKeyAttribute, Attribute)
    static void Describe(Fields<UpgradeKeyAttribute>& fields);

public:
    void SetInstance(const Attribute& other) override;  // tells OnChanged with the other attribute
};

// How many of its own cards the next level takes.
class UpgradeSelfRequirementAttribute : public Attribute {
    REFLECTED(UpgradeSelfRequirementAttribute, Attribute)
    static void Describe(Fields<UpgradeSelfRequirementAttribute>& fields);

public:
    int32_t Amount() const { return ToInteger(_amountFormula.Value()); }
    int32_t GetValueWithContext(const FormulaContext& context) const {
        return ToInteger(_amountFormula.GetValueWithContext(context));
    }
    void SetInstance(const Attribute& other) override;
    bool IsOverridable() const override { return true; }

private:
    FormulaValue _amountFormula;
};

ATTRIBUTE(TempUpgradeAttribute, SignalAttribute)  // of an upgrade that doesn't last

}  // namespace game
