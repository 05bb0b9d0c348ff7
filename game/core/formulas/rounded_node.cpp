#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "game/core/formulas/formula.h"

namespace game {

// In formulas: Rounded(x) is the whole number that is nearest to x.
class Rounded : public FormulaNode {
    REFLECTED(Rounded, FormulaNode)
public:
    float GetValue(const FormulaScope&, std::span<const float> arguments) const override {
        return arguments.empty() ? 0 : static_cast<float>(Round(arguments.front()));
    }
};
REGISTER(Rounded)

}  // namespace game
