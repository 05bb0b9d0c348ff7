#pragma once
#include "game/units/wardrobe/equipment_attribute_handler.h"

namespace game {

class AssetsManager;
class SceneObjectInstance;

// Puts onto a figure what the item of a slot looks like: below its own object, which is a part of the figure.
class LookAttributeHandler : public EquipmentAttributeHandler {
    REFLECTED(LookAttributeHandler, EquipmentAttributeHandler)
protected:
    using EquipmentAttributeHandler::EquipmentAttributeHandler;

    Task<> UpdateEquipment() override;
    // Which item is seen: another one where the slot is empty.
    virtual const ItemData* GetShownItem() const { return _currentItemData; }
    virtual void TakeOff();
    // After another look was put on; it may be none.
    virtual void PutOn() {}

    Ref<SceneObjectInstance> _look;

private:
    void Construct(AssetsManager& assetsManager) { _assetsManager = &assetsManager; }

    AssetsManager* _assetsManager = nullptr;
    const ItemData* _shownItem = nullptr;
};

}  // namespace game
