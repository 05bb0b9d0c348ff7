#include <cmath>

#include "engine/base/register.h"
#include "game/core/formulas/formula.h"

namespace game {

// In formulas, IsMultipleOf(level, 5) is 1 for every fifth level and 0 for the others.
class IsMultipleOf : public FormulaNode {
    REFLECTED(IsMultipleOf, FormulaNode)
public:
    float GetValue(const FormulaScope&, std::span<const float> arguments) const override {
        return arguments.size() == 2 && arguments[1] != 0 && std::fmod(arguments[0], arguments[1]) == 0 ? 1 : 0;
    }
};
REGISTER(IsMultipleOf)

}  // namespace game
