/*
 * The player's unit is turned and made to fight without any input for aiming. OnEnable fills the
 * equipment slots and subscribes to later changes and to the death effect, whose flag stops
 * OnUpdate. In each frame OnUpdate chooses a direction, turns the transform, and calls Fight if
 * there are both a device and a target. Fight does not operate the device itself, but adds effects
 * to the unit as requests.
 */
#include "game/samples/framework/movement/player_controller.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"
#include "game/core/utilities/movement_math.h"
#include "game/figures/devices/device.h"
#include "game/figures/effects.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/samples/framework/movement/steering.h"
#include "game/samples/framework/movement/transform_extensions.h"
#include "game/samples/framework/unit.h"

namespace game {

REGISTER(PlayerController)
void PlayerController::Describe(Fields<PlayerController>& fields) { FIELDS(_unit, _transform); }

void PlayerController::OnEnable() {
    // The events report only changes, so the present equipment has to be read once here.
    for (const auto& slot : _unit->GetAttributes<EquipmentsTag, EquipmentAttribute>())
        slot->SetValue(_equipmentsManager->GetEquippedItemId(slot->GetType()));
    WhileEnabled(_equipmentsManager->OnEquipmentChanged.Subscribe(
        [this](const EquipmentAttribute& slot, bool) { HandleEquipmentChange(slot); }));
    WhileEnabled(_unit->OnAttributeAdded.Subscribe([this](const Type& tag, Attribute& attribute) {
        if (IsEffect<DeathAttribute>(tag, attribute)) _isDead = true;
    }));
    WhileEnabled(_unit->OnAttributeRemoved.Subscribe([this](const Type& tag, Attribute& attribute) {
        if (IsEffect<DeathAttribute>(tag, attribute)) _isDead = false;
    }));
}

void PlayerController::HandleEquipmentChange(const EquipmentAttribute& slot) {
    // The unit's own slot is found by the type of the reported one, and a slot that the unit lacks
    // is ignored.
    if (Attribute* own = _unit->GetAttribute(TypeOf<EquipmentsTag>(), slot.GetType())) own->SetInstance(slot);
}

void PlayerController::OnUpdate() {
    if (_isDead) return;
    const Ref<ICombatTarget> target = _unit->GetValue<VariablesTag, CombatTargetAttribute>();
    // A target takes precedence over the walking direction, so the unit can walk one way and face
    // another. With neither, the direction is zero and the unit keeps its facing.
    const vec3 direction = target ? target->GetTransform().GetPosition() - _transform->GetPosition()
                                  : _unit->GetValue<VariablesTag, MoveDirectionAttribute>();
    const float share = _unit->GetValue<CharacteristicsTag, RotationSpeedAttribute>() * Clock::Current().GetDelta();
    // Without ExcludeY, a target higher or lower than the unit would tilt it.
    TransformExtensions::LookInDirectionSmooth(*_transform, ExcludeY(direction), WorldUp, share);

    if (const Ref<Device> device = _unit->GetValue<VariablesTag, DeviceAttribute>(); device && target)
        Fight(*device, *target);
}

void PlayerController::Fight(const Device& device, const ICombatTarget& target) {
    if (HasAnyEffect<ReloadRequiredAttribute>(device)) _unit->AddAttribute<EffectsTag, RefreshEffectAttribute>();
    // The gap is measured to the target's edge: at a distance of 6 and a radius of 1 it is 5,
    // which an attack distance of 5 still reaches.
    if (device.GetValue<CharacteristicsTag, AttackDistanceAttribute>() >= GetGap(_transform->GetPosition(), target))
        _unit->AddAttribute<EffectsTag, UseEffectAttribute>();
}

}  // namespace game
