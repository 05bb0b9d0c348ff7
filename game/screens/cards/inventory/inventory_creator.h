#pragma once
// The creator builds a fixed number of equal slots, and puts a view into each whenever it is enabled.
#include "engine/space/math.h"
#include "game/services/assets/asset_contract.h"
#include "game/ui/framework/data_view.h"

namespace engine {
class RectTransform;
}

namespace game {

class AssetsManager;

class DataContainerSlot : public UiElement {
    REFLECTED(DataContainerSlot, UiElement)
public:
    BaseDataContainer* ContainedView() const { return _containedView.Get(); }
    void SetContainedView(BaseDataContainer* view) { _containedView = view; }

private:
    Ref<BaseDataContainer> _containedView;
};

class InventoryCreator : public Component {
    REFLECTED(InventoryCreator, Component)
    static void Describe(Fields<InventoryCreator>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_assetsManager); }
    void CreateSlots();
    Task<> CreateViews(CancelToken untilDisabled);

    int32_t _inventoryCount = 0;
    vec2 _slotSize{100};
    Ref<RectTransform> _inventoryContainer;  // Its layout arranges the slots.
    // The views must release themselves when they are disabled, because each enable requests new ones.
    AddressableInstantiateContract<BaseDataContainer> _viewContract;

    std::vector<Ref<DataContainerSlot>> _slots;

    AssetsManager* _assetsManager = nullptr;
};

}  // namespace game
