/*
 * Reads a formula's text by recursive descent into steps in postfix order, and evaluates them on a
 * small stack of floats. ReadSum, ReadProduct and ReadOperand give the precedence, while the
 * parser follows how deep the stack will get, so that Evaluate can use an array of fixed size. For
 * "2 + 3 * x" the steps are 2, 3, x, Multiply, Add; with x = 4 the stack goes from 2, 3, 4 to 2,
 * 12 and then 14.
 */
#include "game/core/formulas/formula.h"

#include <algorithm>
#include <array>
#include <cctype>

#include "engine/base/json.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"

namespace game {
REGISTER(FormulaNode)

// Turns the text into steps while it reads: first the operands, then what is done with them.
class FormulaParser {
    using Operation = Formula::Operation;

public:
    FormulaParser(std::string_view text, Formula& formula) : _text(text), _formula(formula) {}

    void Parse() {
        ReadSum();
        if (Peek()) Fail("expected an operator");
    }

private:
    // Each operator is applied as soon as its right side is read, so 10 - 4 - 3 is (10 - 4) - 3 =
    // 3.
    void ReadSum() {
        ReadProduct();
        while (true) {
            if (Take('+'))
                ReadProduct(), Combine(Operation::Add);
            else if (Take('-'))
                ReadProduct(), Combine(Operation::Subtract);
            else
                return;
        }
    }

    void ReadProduct() {
        ReadOperand();
        while (true) {
            if (Take('*'))
                ReadOperand(), Combine(Operation::Multiply);
            else if (Take('/'))
                ReadOperand(), Combine(Operation::Divide);
            else
                return;
        }
    }

    void ReadOperand() {
        const char next = Peek();
        if (Take('-')) {
            ReadOperand();
            // Changes the top number in place, so it needs no Push and the depth stays.
            _formula._steps.push_back({Operation::Negate});
        } else if (Take('(')) {
            ReadSum();
            Expect(')');
        } else if (std::isdigit(next) || next == '.') {
            ReadNumber();
        } else if (std::isupper(next)) {
            ReadNode();
        } else if (std::islower(next)) {
            Push({Operation::Parameter, 0, FindParameter(ReadName())});
        } else {
            Fail("expected a number, a parameter or a formula node");
        }
    }

    void ReadNumber() {
        std::string_view rest = _text.substr(_at);
        const auto number = TakeNumber(rest);
        if (!number) Fail("not a number");
        // TakeNumber cuts what it read off the front of rest: of "12.5*x", 6 long, "*x" is left,
        // so _at becomes 6 - 2 = 4.
        _at = _text.size() - rest.size();
        Push({Operation::Number, 0, 0, static_cast<float>(*number)});
    }

    uint16_t FindParameter(std::string_view name) {
        auto& names = _formula._parameters;
        const auto found = std::ranges::find(names, name);
        // A repeated name keeps its first index: a * b + a uses 0, 1, 0. Evaluate expects the
        // values in this order.
        if (found == names.end()) return names.emplace_back(name), names.size() - 1;
        return found - names.begin();
    }

    void ReadNode() {
        const size_t begin = _at;
        const Type* type = Type::Find(ReadName());
        if (!type || !type->IsA(FormulaNode::type) || !type->create) {
            // Goes back so that the message shows the name that was refused.
            _at = begin;
            Fail("no such formula node");
        }
        std::shared_ptr<FormulaNode> node(static_cast<FormulaNode*>(type->create()), Retirer{});
        if (node->NeedsEntry()) {
            Expect('[');
            node->SetEntry(ReadName());
            Expect(']');
        }
        // Each argument leaves one number on the stack, so the depth limit of 32 ends the reading
        // long before this count could overflow.
        uint8_t count = 0;
        if (Take('(')) {
            do ReadSum(), ++count;
            while (Take(','));
            Expect(')');
        }
        auto& nodes = _formula._nodes;
        nodes.push_back(std::move(node));
        // The node takes its arguments off the stack and Push counts its single result: with two
        // arguments the depth falls by one.
        _depth -= count;
        Push({Operation::Node, count, static_cast<uint16_t>(nodes.size() - 1)});
    }

    void Push(Formula::Step step) {
        if (++_depth > Formula::MaxDepth) Fail("nested too deeply");
        _formula._steps.push_back(step);
    }
    void Combine(Operation operation) {
        --_depth;
        _formula._steps.push_back({operation});
    }

    std::string_view ReadName() {
        const size_t begin = _at;
        while (_at < _text.size() && (std::isalnum(_text[_at]) || _text[_at] == '_')) ++_at;
        return _text.substr(begin, _at - begin);
    }
    char Peek() {  // 0 at the end
        while (_at < _text.size() && std::isspace(_text[_at])) ++_at;
        return _at < _text.size() ? _text[_at] : 0;
    }
    bool Take(char character) {
        if (Peek() != character) return false;
        ++_at;
        return true;
    }
    void Expect(char character) {
        if (!Take(character)) Fail(std::string("expected ") + character);
    }
    [[noreturn]] void Fail(const std::string& what) const {
        throw FormatError("formula: " + what + " at \"" + std::string(_text.substr(_at)) + "\" in \"" +
                          std::string(_text) + "\"");
    }

    std::string_view _text;
    size_t _at = 0;
    int _depth = 0;  // of the stack after the steps so far
    Formula& _formula;
};

Formula::Formula(std::string_view text) { FormulaParser(text, *this).Parse(); }

float Formula::Evaluate(const FormulaScope& scope) const {
    std::array<float, MaxDepth> stack;
    float* top = stack.data();  // the next free place
    for (const Step& step : _steps) {
        switch (step.operation) {
            case Operation::Number:
                *top++ = step.number;
                break;
            case Operation::Parameter:
                *top++ = scope.parameters[step.index];
                break;
            case Operation::Node: {
                const FormulaNode& node = *_nodes[step.index];
                top -= step.count;
                // The arguments lie in the stack places that the result will overwrite, so the
                // value is computed before it is stored.
                const float value = node.GetValue(scope, {top, step.count});
                *top++ = scope.context.Apply(node.GetType(), value);
                break;
            }
            case Operation::Negate:
                top[-1] = -top[-1];
                break;
            case Operation::Add:
                --top, top[-1] += *top;
                break;
            case Operation::Subtract:
                --top, top[-1] -= *top;
                break;
            case Operation::Multiply:
                --top, top[-1] *= *top;
                break;
            case Operation::Divide:
                --top, top[-1] /= *top;
                break;
        }
    }
    // A default-made Formula has no steps and gives 0; an empty text doesn't get this far, since
    // parsing it throws.
    return _steps.empty() ? 0 : stack[0];
}

}  // namespace game
