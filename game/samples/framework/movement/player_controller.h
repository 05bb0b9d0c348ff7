#pragma once

#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

class Device;
class EquipmentAttribute;
class EquipmentsManager;
class ICombatTarget;
class Unit;

// The controller turns the player's unit toward its target, or else the way it walks, and uses and reloads its device
// whenever the target is in range. The unit's equipment slots follow what the player wears.
class PlayerController : public Component {
    REFLECTED(PlayerController, Component)
    static void Describe(Fields<PlayerController>& fields);

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override { _isDead = false; }

private:
    void Construct(Needs needs) { needs(_equipmentsManager); }
    void HandleEquipmentChange(const EquipmentAttribute& slot);
    void Fight(const Device& device, const ICombatTarget& target);

    Ref<Unit> _unit;
    Ref<Transform> _transform;  // the one that is turned
    const EquipmentsManager* _equipmentsManager = nullptr;
    bool _isDead = false;
};

}  // namespace game
