#pragma once
// A formula of content: arithmetic over parameters and over what the game knows.
//
//     base * (1 + growth * SelfUpgradeLevel)
//
// Names that begin with a small letter are parameters: each number that uses the formula gives them values. Names that
// begin with a capital are formula nodes, classes that read a service or the formula's owner; some take arguments, and
// some the name of an entry in brackets: GetUpgradeLevel[Sparrow].
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/map.h"
#include "engine/base/type.h"
#include "game/names.h"

namespace game {

class IAttributable;

// A context overrides the values of formula nodes for one evaluation:
//
//     damage->GetValueWithContext(FormulaContext().Set<SelfUpgradeLevel>(enemyLevel));
class FormulaContext {
public:
    template <class TNode>
    FormulaContext& Set(float value) {
        _overrides[&TypeOf<TNode>()] = {0, value};
        return *this;
    }
    // Adds to the node's own value, for example to preview the next level.
    template <class TNode>
    FormulaContext& Add(float offset) {
        _overrides[&TypeOf<TNode>()] = {1, offset};
        return *this;
    }

    float Apply(const Type& node, float value) const {
        if (_overrides.empty()) return value;
        const Override* given = _overrides.Find(&node);
        return given ? given->share * value + given->offset : value;
    }

private:
    struct Override {
        float share;  // of the node's own value
        float offset;
    };
    Map<const Type*, Override> _overrides;
};

// The inputs of one evaluation.
struct FormulaScope {
    const FormulaContext& context;
    std::span<const float> parameters;  // in the order of Formula::GetParameters
    const IAttributable* owner;         // the entry that the number belongs to, or none
};

class FormulaNode : public Object {
    REFLECTED(FormulaNode, Object)
public:
    virtual float GetValue(const FormulaScope& scope, std::span<const float> arguments) const = 0;
    // A node that reads a fixed entry is given its name when the formula is read.
    virtual bool NeedsEntry() const { return false; }
    virtual void SetEntry(std::string_view /*name*/) {}
};

class Formula {
public:
    Formula() = default;
    // Throws a FormatError that shows the place.
    explicit Formula(std::string_view text);

    float Evaluate(const FormulaScope& scope) const;

    const std::vector<std::string>& GetParameters() const { return _parameters; }
    // The caller gives the nodes their services with Container::Inject.
    const std::vector<std::shared_ptr<FormulaNode>>& GetNodes() const { return _nodes; }

private:
    friend class FormulaParser;
    static constexpr int MaxDepth = 32;

    enum class Operation : uint8_t { Number, Parameter, Node, Negate, Add, Subtract, Multiply, Divide };
    struct Step {
        Operation operation;
        uint8_t count = 0;   // Node: of its arguments
        uint16_t index = 0;  // Parameter, Node
        float number = 0;
    };
    std::vector<Step> _steps;  // each works on the top of a stack of numbers
    std::vector<std::string> _parameters;
    std::vector<std::shared_ptr<FormulaNode>> _nodes;
};

}  // namespace game
