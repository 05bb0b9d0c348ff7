#pragma once
// These controllers carry loot to the receiver that its ItemsReceiverAttribute names, and grant its reward there.
#include <array>

#include "engine/space/math.h"
#include "engine/tween/tween.h"
#include "game/figures/loot/item_instance.h"
#include "game/items/inventories/items_exchange.h"

namespace engine {
class Rigidbody;
}

namespace game {

class OffersManager;

class LootFlightController : public Component {
    REFLECTED(LootFlightController, Component)
    static void Describe(Fields<LootFlightController>& fields);

public:
    // Grants the reward once and releases the loot. Items go to the receiver, anything else to the default inventory.
    void ReceiveReward();

protected:
    void OnEnable() override;
    void OnDisable() override;
    virtual void HandleReceiverChanges(const Ref<IItemsReceiver>& receiver) = 0;
    // Takes the point that the receiver names. The result is false for a receiver that is no attribute store.
    bool TakeReceivePoint(const Ref<IItemsReceiver>& receiver);
    float GetMovementSpeed() const;

    Ref<ItemInstance> _itemInstance;
    Ref<Transform> _transform;
    Ref<Rigidbody> _rigidbody;
    Ref<Transform> _receivePoint;  // or none
    bool _isClaimed = false;

private:
    void Construct(Needs needs) { needs(_offersManager); }

    PlacementInfo _placementInfo;
    OffersManager* _offersManager = nullptr;
};

// The loot homes in on its receiver, faster and faster.
class ItemInstanceController : public LootFlightController {
    REFLECTED(ItemInstanceController, LootFlightController)
    static void Describe(Fields<ItemInstanceController>& fields);

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;
    void HandleReceiverChanges(const Ref<IItemsReceiver>& receiver) override;

private:
    bool _isFollow = false;         // Without it the reward is granted as soon as there is a receiver.
    float _followAcceleration = 2;  // What `_acceleration` gains in a second.
    float _acceleration = 1;        // The factor on the loot's MovementSpeedAttribute.
};

// The loot flies to its receiver in an arc. Its MovementSpeedAttribute holds the seconds of the flight.
class TradebleInstanceController : public LootFlightController {
    REFLECTED(TradebleInstanceController, LootFlightController)
    static void Describe(Fields<TradebleInstanceController>& fields);

public:
    void Trade(const Transform& from, const Transform& to);
    std::array<vec3, 5> GetPathFly(const vec3& from, const vec3& to) const;

protected:
    void OnDisable() override;
    void HandleReceiverChanges(const Ref<IItemsReceiver>& receiver) override;

private:
    float _flyHeight = 0;  // metres above the straight line
    Ease _ease = Ease::Linear;
    Tween _flight;
};

}  // namespace game
