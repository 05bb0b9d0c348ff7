#pragma once
#include "game/core/attribute_handler.h"
#include "game/units/wardrobe/equipment_readiness.h"

namespace game {

class EquipmentAttribute;
class ItemData;
class ItemsManager;

// Shows what one slot of a character holds, now and after every change.
class EquipmentAttributeHandler : public AttributeHandler, public IEquipmentReadiness {
    REFLECTED(EquipmentAttributeHandler, AttributeHandler, IEquipmentReadiness)
public:
    bool IsReady() const override { return !_isEquipmentSpawning; }

protected:
    explicit EquipmentAttributeHandler(const Type& slot) : _slot(slot) {}

    void OnEnable() override;
    void OnDisable() override;
    // From the last item to the current one, each or both of which may be none or the same. It may take some frames;
    // what changes meanwhile is shown afterwards.
    virtual Task<> UpdateEquipment() = 0;

    const ItemsManager& GetItems() const { return *_itemsManager; }

    const ItemData* _lastItemData = nullptr;
    const ItemData* _currentItemData = nullptr;

private:
    void Construct(ItemsManager& itemsManager) { _itemsManager = &itemsManager; }
    Task<> Follow(bool atOnce);

    const Type& _slot;
    const ItemsManager* _itemsManager = nullptr;
    Ref<EquipmentAttribute> _equipmentAttribute;
    bool _hasChanged = false;
    bool _isEquipmentSpawning = false;  // an update runs, or is about to
};

}  // namespace game
