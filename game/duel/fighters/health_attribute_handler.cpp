#include "game/duel/fighters/health_attribute_handler.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/duel/fighters/hp_panel.h"
#include "game/figures/effects.h"
#include "game/figures/wardrobe/equipment_attribute_handler.h"

namespace game {

REGISTER(HealthAttributeHandler)
void HealthAttributeHandler::Describe(Fields<HealthAttributeHandler>& fields) { FIELDS(_hPPanel); }

void HealthAttributeHandler::OnEnable() {
    AttributeHandler::OnEnable();
    Follow(UntilDisabled()).Forget();
}

HealthAttribute& HealthAttributeHandler::GetHealth() const {
    return *RequireAttribute<CharacteristicsTag, HealthAttribute>(*_attributable);
}

// The fighter has his own health and that of his clothes. A look that failed to load must not make him immortal, so
// this waits for the end of the updates rather than for their success.
bool HealthAttributeHandler::IsHealthKnown() const {
    return GetHealth().MaxValue() != 0 &&
           std::ranges::none_of(GetObject().GetComponentsInChildren<EquipmentAttributeHandler>(Inactive::Include),
                                &EquipmentAttributeHandler::IsEquipmentSpawning);
}

Task<> HealthAttributeHandler::Follow(CancelToken untilDisabled) {
    if (!IsHealthKnown()) co_await Until([this] { return IsHealthKnown(); }, untilDisabled);
    const HealthAttribute& health = GetHealth();
    if (_hPPanel) _hPPanel->SetMaxHP(ToInteger(health.MaxValue()));
    WhileEnabled(health.OnValueChanged.Subscribe([this](float) { OnHealthValueChanged(); }));
}

void HealthAttributeHandler::OnHealthValueChanged() {
    HealthAttribute& health = GetHealth();
    if (health.Value() < 1) health.SetValue(0);  // which tells again
    if (_hPPanel) _hPPanel->Change(ToInteger(health.Value()));
    if (health.Value() <= 0) _attributable->AddAttribute<EffectsTag, DeathAttribute>();
}

}  // namespace game
