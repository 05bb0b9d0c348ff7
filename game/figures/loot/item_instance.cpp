/*
 * Ends a piece of loot and finds its receiver. The timer, the disabling of the object and outside
 * callers all go through Release, which hands back the model and then the holder. The controller
 * writes the first suitable collider's receiver into the ItemsReceiverAttribute of the loot, and
 * takes it out again when it is disabled.
 */
#include "game/figures/loot/item_instance.h"

#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/utilities/movement_math.h"
#include "game/items/inventories/items_exchange.h"

namespace game {
REGISTER(ItemInstance)
REGISTER(ItemInstanceReceiverController)

void ItemInstance::Describe(Fields<ItemInstance>& fields) { FIELDS(_releaseTime); }

void ItemInstance::OnEnable() {
    _isReleased = false;
    // The token ends the wait with this period of activity, so an old timer can't release an
    // instance that is in use again.
    if (_releaseTime > 0) ReleaseDelayed(UntilDisabled()).Forget();
}

Task<> ItemInstance::ReleaseDelayed(CancelToken untilDisabled) {
    co_await Seconds(_releaseTime, untilDisabled);
    Release();
}

void ItemInstance::Release() {
    if (isPooled || _isReleased) return;
    // The flag must be set before the steps below, because disabling the object calls Release
    // again from OnDisable.
    _isReleased = true;
    ReleaseModel();
    AttributableSceneObjectInstance::Release();
    // The pool may hand the instance to a factory that releases it again before it was ever enabled.
    if (isPooled) _isReleased = false;
}

void ItemInstance::ReleaseModel() {
    const Ref<SceneObjectInstance> model = GetValue<VariablesTag, SceneObjectInstanceAttribute>();
    if (!model) return;
    // The model leaves the holder first, so that the two can be pooled and reused separately.
    model->GetObject().SetParent(nullptr, Keep::Local);
    model->Release();
    SetValue<VariablesTag, SceneObjectInstanceAttribute>(nullptr);
}

// ---- ItemInstanceReceiverController

void ItemInstanceReceiverController::Describe(Fields<ItemInstanceReceiverController>& fields) {
    FIELDS(_itemInstance, _interractionMask);
}

void ItemInstanceReceiverController::OnDisable() {
    _itemInstance->SetValue<VariablesTag, ItemsReceiverAttribute>(nullptr);
}

void ItemInstanceReceiverController::OnTriggerEnter(Collider& other) {
    // The first receiver keeps the loot. Later ones that touch the trigger change nothing.
    if (_itemInstance->GetValue<VariablesTag, ItemsReceiverAttribute>()) return;
    if (!ContainsLayer(_interractionMask, other.GetObject().GetLayer())) return;
    if (auto* receiver = other.GetComponent<IItemsReceiver>())
        _itemInstance->SetValue<VariablesTag, ItemsReceiverAttribute>(receiver);
}

}  // namespace game
