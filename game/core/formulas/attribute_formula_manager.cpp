/*
 * Loads the formula assets in one go and sets the ready flag last, so an exception leaves it
 * false.
 */
#include "game/core/formulas/attribute_formula_manager.h"

#include "engine/base/register.h"
#include "engine/content/content.h"
#include "game/core/formulas/formula_value.h"

namespace game {
REGISTER(AttributeFormulaManager)

void AttributeFormulaManager::Initialize() {
    Content::LoadAll<AttributeFormulaObject>("formulas");
    _formulasReady = true;
}

}  // namespace game
