#pragma once
// An item that lies in the scene as loot. The LootFactory makes it and gives it the item's model and its reward.
#include "engine/tasks/task.h"
#include "game/core/scene_object_instance.h"

namespace game {

class ItemInstance : public AttributableSceneObjectInstance {
    REFLECTED(ItemInstance, AttributableSceneObjectInstance)
    static void Describe(Fields<ItemInstance>& fields);

public:
    Event<> OnCollected;  // It is raised just before the reward is handed over.

    float ReleaseTime() const { return _releaseTime; }

    // Hands the model back first, and then the instance itself. A second call does nothing.
    void Release() override;

protected:
    void OnEnable() override;
    void OnDisable() override { Release(); }

private:
    Task<> ReleaseDelayed(CancelToken untilDisabled);
    void ReleaseModel();

    float _releaseTime = 0;  // The seconds after which it releases itself; with 0 it stays.
    bool _isReleased = false;
};

// The controller gives its loot a receiver: the first one that touches its trigger.
class ItemInstanceReceiverController : public Component {
    REFLECTED(ItemInstanceReceiverController, Component)
    static void Describe(Fields<ItemInstanceReceiverController>& fields);

protected:
    void OnDisable() override;
    void OnTriggerEnter(Collider& other) override;

private:
    Ref<ItemInstance> _itemInstance;
    uint32_t _interractionMask = 0;  // The layers of those who may collect it.
};

}  // namespace game
