#pragma once
// A number of content: a plain one, or a formula with the values of its parameters.
//
//     "_amountFormula": 25
//     "_amountFormula": { "_formulaReference": "formulas/weapon_damage", "_parameters": { "base": 25, "growth": 0.1 } }
//
// Reading a formula evaluates it anew each time.
#include <memory>

#include "engine/base/json.h"
#include "game/config/formula.h"

namespace game {

// The asset that holds a formula.
class AttributeFormulaObject : public Object {
    REFLECTED(AttributeFormulaObject, Object)
public:
    AttributeFormulaObject() = default;
    explicit AttributeFormulaObject(Formula formula) : _formula(std::move(formula)) {}

    const Formula& GetFormula() const { return _formula; }

private:
    Formula _formula;
};

class FormulaValue {
public:
    FormulaValue() = default;
    FormulaValue(float number) : _number(number) {}

    float Value() const { return _formula ? Evaluate(FormulaContext()) : _number; }
    float GetValueWithContext(const FormulaContext& context) const { return _formula ? Evaluate(context) : _number; }
    // Whether a formula decides the value.
    bool IsValid() const { return _formula && _formula->asset; }

    // The plain number alone: a formula stays and goes on deciding the value.
    void SetValue(float number) { _number = number; }
    // From now on a plain number.
    void SetRawValue(float number) {
        _formula.reset();
        _number = number;
    }
    // Fails when a parameter of the formula has no value.
    void SetFormula(AttributeFormulaObject& formula, const Map<std::string, float>& parameters);

    // {"_value", "_attributableReference", "_formulaReference", "_parameters"}, or a number alone.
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

    float _number = 0;
    std::shared_ptr<const Use> _formula;
};

}  // namespace game
