/*
 * Binds a number of content to a formula and works out its value. A stored binding isn't changed
 * afterwards: SetFormula and SetOwner each build a new one and swap it in, so copies of the number
 * that share the old one keep it.
 */
#include "game/config/formula_value.h"

#include "engine/base/json.h"
#include "engine/base/register.h"
#include "game/core/attributable.h"

namespace game {
REGISTER(AttributeFormulaObject)

void FormulaValue::SetFormula(AttributeFormulaObject& formula, const Map<std::string, float>& parameters) {
    auto use = std::make_shared<Use>();
    use->asset = &formula;
    // The values follow the order of the formula's own list, not of the map: if it lists growth
    // before base, then base 25 and growth 0.1 are stored as 0.1, 25. A missing name throws before
    // anything is replaced.
    for (const std::string& name : formula.GetFormula().GetParameters()) {
        const float* value = parameters.Find(name);
        if (!value) throw FormatError("the formula needs a parameter \"" + name + "\"");
        use->parameters.push_back(*value);
    }
    _formula = std::move(use);
}

void FormulaValue::SetOwner(Ref<IAttributable> owner) {
    if (!_formula) return;
    auto use = std::make_shared<Use>(*_formula);
    use->owner = std::move(owner);
    _formula = std::move(use);
}

Json FormulaValue::ToJson() const {
    return Json::Map{{"_value", _number},
                     {"_attributableReference", nullptr},
                     {"_formulaReference", nullptr},
                     {"_parameters", Json::Map()}};
}

void FormulaValue::FromJson(const Json& json) {
    if (!json.IsMap()) return SetRawValue(static_cast<float>(json.GetNumber()));
    if (const Json* number = json.Find("_value")) _number = static_cast<float>(number->GetNumber());
}

// Needs a bound formula, which both callers test for. If its asset is gone, the plain number is
// the value.
float FormulaValue::Evaluate(const FormulaContext& context) const {
    const AttributeFormulaObject* asset = _formula->asset.Get();
    if (!asset) return _number;
    return asset->GetFormula().Evaluate({context, _formula->parameters, _formula->owner.Get()});
}

}  // namespace game
