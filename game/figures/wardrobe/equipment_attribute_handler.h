#pragma once
#include "game/core/attributes/attribute_handler.h"
#include "game/ui/loading/equipment_readiness.h"

namespace game {

class EquipmentAttribute;
class ItemData;
class ItemsManager;

// Shows what one slot of a character holds, now and after every change.
class EquipmentAttributeHandler : public AttributeHandler, public IEquipmentReadiness {
    REFLECTED(EquipmentAttributeHandler, AttributeHandler, IEquipmentReadiness)
public:
    // False while an update runs or waits, and after one that failed until another one succeeds.
    bool IsReady() const override { return !_isEquipmentSpawning && !_hasFailed; }
    bool IsEquipmentSpawning() const { return _isEquipmentSpawning; }

protected:
    explicit EquipmentAttributeHandler(const Type& slot) : _slot(slot) {}

    void OnEnable() override;
    void OnDisable() override;
    // Makes the current item the last one and reads the slot; either item may be none, and both may be the same. An
    // override awaits this first and then shows the change, which may take some frames.
    virtual Task<> UpdateEquipment();
    // The update comes a frame later, or after the one that runs. Several changes make one update.
    virtual void OnEquipmentAttributeChanged(const Attribute& attribute);

    const ItemsManager& GetItems() const { return *_itemsManager; }
    // The component of the character itself, or none.
    template <class T>
    T* GetCharacterComponent() const {
        const auto* store = Cast<Component>(_attributable.GetObject());
        return store ? store->GetComponent<T>() : nullptr;
    }

    const ItemData* _lastItemData = nullptr;
    const ItemData* _currentItemData = nullptr;

private:
    void Construct(Needs needs) { needs(_itemsManager); }
    Task<> Follow(bool atOnce);

    const Type& _slot;
    const ItemsManager* _itemsManager = nullptr;
    Ref<EquipmentAttribute> _equipmentAttribute;
    bool _hasChanged = false;
    bool _isEquipmentSpawning = false;  // an update runs, or is about to
    bool _hasFailed = false;
};

}  // namespace game
