/*
 * Builds the row of slots at the first enable, and at each enable loads views into them, one after
 * another.
 */
#include "game/screens/cards/inventory/inventory_creator.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"
#include "game/services/assets/assets_manager.h"

namespace game {

REGISTER(DataContainerSlot)
REGISTER(InventoryCreator)
void InventoryCreator::Describe(Fields<InventoryCreator>& fields) {
    FIELDS(_inventoryCount, _slotSize, _inventoryContainer, _viewContract);
}

void InventoryCreator::OnEnable() {
    // The slots outlive a disable, so later enables find the full count and don't append a second
    // set.
    if (std::ssize(_slots) != _inventoryCount) CreateSlots();
    CreateViews(UntilDisabled()).Forget();
}

void InventoryCreator::CreateSlots() {
    for (int32_t number = 1; number <= _inventoryCount; ++number) {
        RectTransform& rect = RectTransform::Create(Format("Slot {0}", number), _inventoryContainer->GetObject());
        rect.SetSizeDelta(_slotSize);
        _slots.emplace_back(&rect.GetObject().AddComponent<DataContainerSlot>());
    }
}

Task<> InventoryCreator::CreateViews(CancelToken untilDisabled) {
    for (const auto& slot : _slots) {
        BaseDataContainer* view = co_await _assetsManager->GetAsset(_viewContract, &slot->GetObject());
        // The load can finish after the disable. Such a view is released at once instead of
        // staying in a slot that is no longer in use, and the remaining slots request none.
        if (untilDisabled.IsCancelled()) co_return view->Release();
        view->GetTransform().SetLocalPosition(vec3(0));
        slot->SetContainedView(view);
    }
}

}  // namespace game
