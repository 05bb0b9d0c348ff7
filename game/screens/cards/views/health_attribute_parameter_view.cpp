/*
 * Writes one parameter of a unit's health formula to a label, as in "+5 HP", each time the
 * component is enabled.
 */
#include "game/screens/cards/views/health_attribute_parameter_view.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/ui/label.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/units_manager.h"

namespace game {

REGISTER(HealthAttributeParameterView)
void HealthAttributeParameterView::Describe(Fields<HealthAttributeParameterView>& fields) {
    FIELDS(_unitData, _parameterKey, _text);
}

void HealthAttributeParameterView::OnEnable() {
    // A unit without a health characteristic leaves the label's text as it is.
    if (const auto* health = _unitData->GetAttribute<CharacteristicsTag, HealthAttribute>())
        _text->SetText(Format("+{0} HP", health->ValueFormula().GetParameter(_parameterKey)));
}

}  // namespace game
