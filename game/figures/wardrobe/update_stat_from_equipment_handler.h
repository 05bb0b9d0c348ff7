#pragma once
#include "game/core/attributes/attribute_handler.h"

namespace game {

class EquipmentsManager;
class ItemsManager;
class UpgradeManager;

// Keeps the characteristics of its store equal to what the player's items add up to, in the slots that the store has.
// While that is being found out, the store has no InitializedEffectAttribute.
class UpdateStatFromEquipmentHandler : public AttributeHandler {
    REFLECTED(UpdateStatFromEquipmentHandler, AttributeHandler)
protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_itemsManager, _equipmentsManager, _upgradeManager); }
    void Recompute();
    void UpdateStat();

    const ItemsManager* _itemsManager = nullptr;
    const EquipmentsManager* _equipmentsManager = nullptr;
    const UpgradeManager* _upgradeManager = nullptr;
};

}  // namespace game
