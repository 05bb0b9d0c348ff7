#pragma once
#include <span>

#include "engine/scene/component.h"
#include "game/core/attributes/attributable.h"

namespace game {

class EquipmentsManager;
class UnitsManager;

// Gives a character the characteristics of its kind, and into its slots what somebody wears. Content leaves the slots
// empty: the characteristics overwrite what a garment has added before the character starts.
class EquipmentController : public Component {
    REFLECTED(EquipmentController, Component)
    static void Describe(Fields<EquipmentController>& fields);

protected:
    void OnStart() override;
    virtual void SetStartStats();
    // Slots that the character hasn't are left out.
    void SetEquipment();
    virtual int32_t GetEquippedItemId(const Type& slot) const = 0;  // of whom it shows; 0: none
    virtual const Type& GetWeaponSlot() const;

    void SetSlot(const Type& slot, int32_t itemId);
    IAttributable& GetUnit() const { return *_unit; }
    EquipmentsManager& GetEquipments() const { return *_equipmentsManager; }

private:
    void Construct(Needs needs) { needs(_equipmentsManager, _unitsManager); }

    EquipmentsManager* _equipmentsManager = nullptr;
    const UnitsManager* _unitsManager = nullptr;
    Ref<IAttributable> _unit;
};

}  // namespace game
