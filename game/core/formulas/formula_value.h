#pragma once
// A number of content: a plain one, or a formula with the values of its parameters.
//
//     "_amountFormula": 25
//     "_amountFormula": { "formula": "formulas/weapon_damage", "base": 25, "growth": 0.1 }
//
// Reading a formula evaluates it anew each time.
#include <memory>
#include <optional>

#include "engine/base/json.h"
#include "engine/content/asset.h"
#include "game/core/formulas/formula.h"

namespace game {

// A formula in a file of its own:
//
//     { "type": "AttributeFormulaObject", "formula": "base * (1 + growth * SelfUpgradeLevel)" }
class AttributeFormulaObject : public Asset {
    REFLECTED(AttributeFormulaObject, Asset)
    static void Describe(Fields<AttributeFormulaObject>& fields);

public:
    AttributeFormulaObject() = default;
    explicit AttributeFormulaObject(Formula formula) : _formula(std::move(formula)) {}

    const Formula& GetFormula() const { return _formula; }
    float Evaluate(const FormulaScope& scope) const {
        if (!_isInjected) Inject();
        return _formula.Evaluate(scope);
    }

private:
    void AfterRead();
    void Inject() const;

    std::string _text;
    Formula _formula;
    mutable bool _isInjected = false;  // the nodes have their services
};

class FormulaValue {
public:
    FormulaValue() = default;
    FormulaValue(float number) : _number(number) {}

    float Value() const { return _formula ? Evaluate(FormulaContext()) : _number; }
    float GetValueWithContext(const FormulaContext& context) const { return _formula ? Evaluate(context) : _number; }
    // Whether a formula decides the value.
    bool IsValid() const { return _formula && _formula->asset; }

    // Sets only the plain number. A formula stays and still decides the value.
    void SetValue(float number) { _number = number; }
    // Drops the formula, so that the value is a plain number from now on.
    void SetRawValue(float number) {
        _formula.reset();
        _number = number;
    }
    // Throws when a parameter of the formula has no value.
    void SetFormula(AttributeFormulaObject& formula, const Map<std::string, float>& parameters);
    // Returns the value of the formula's parameter of this name, and throws when there is none.
    float GetParameter(std::string_view name) const;

    // {"_value", "_attributableReference", "_formulaReference", "_parameters"}. What isn't named stays as it is.
    Json ToJson() const;
    void FromJson(const Json& json);

    // The entry that the number belongs to: formula nodes read its level and rarity.
    void SetOwner(Ref<IAttributable> owner);

private:
    struct Use {
        Ref<AttributeFormulaObject> asset;
        std::vector<float> parameters;
        Ref<IAttributable> owner;
    };
    float Evaluate(const FormulaContext& context) const;
    Map<std::string, float> GetParameters() const;
    void ReadFormula(const std::optional<std::string>& reference, const Json& given);
    void ReadOwner(const std::string& reference);

    float _number = 0;
    std::shared_ptr<const Use> _formula;
};

}  // namespace game
