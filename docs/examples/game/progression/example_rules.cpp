// The formula node and the condition of docs/data_model.md.
#include "engine/base/register.h"
#include "game/core/conditions/condition.h"
#include "game/core/formulas/formula.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/cases/cases_manager.h"

namespace game {

class OwnedCups : public FormulaNode {
    REFLECTED(OwnedCups, FormulaNode)
public:
    float GetValue(const FormulaScope&, std::span<const float>) const override {
        return static_cast<float>(_inventoriesManager->GetItemAmount(Constants::TrophiesCurrencyId));
    }

private:
    void Construct(Needs needs) { needs(_inventoriesManager); }
    const InventoriesManager* _inventoriesManager = nullptr;
};
REGISTER(OwnedCups)

// The condition holds once the player has opened enough cases, counted from the moment it begins to listen.
class OpenCasesCondition : public ValueCondition {
    REFLECTED(OpenCasesCondition, ValueCondition)
protected:
    void Listen() override {
        Keep(_casesManager->OnCaseOpened.Subscribe([this](int32_t) { Count(1); }));
    }

private:
    void Construct(Needs needs) { needs(_casesManager); }
    CasesManager* _casesManager = nullptr;
};
REGISTER(OpenCasesCondition)

}  // namespace game
