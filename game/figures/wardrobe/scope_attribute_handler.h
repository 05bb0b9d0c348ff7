#pragma once
#include "game/figures/wardrobe/garment_attribute_handler.h"

namespace game {

class Device;
class EquipmentsManager;

// Puts the scope of a weapon onto it, which then aims as steadily as the scope says.
class ScopeAttributeHandler : public GarmentAttributeHandler {
    REFLECTED(ScopeAttributeHandler, GarmentAttributeHandler)
public:
    ScopeAttributeHandler();

protected:
    Task<> UpdateEquipment() override;
    void OnDisable() override;
};

// Gives a weapon the player's scope.
class WeaponEquipmentController : public Component {
    REFLECTED(WeaponEquipmentController, Component)
    static void Describe(Fields<WeaponEquipmentController>& fields);

protected:
    void OnStart() override;

private:
    void Construct(Needs needs) { needs(_equipmentsManager); }

    const EquipmentsManager* _equipmentsManager = nullptr;
    Ref<Device> _device;
};

}  // namespace game
