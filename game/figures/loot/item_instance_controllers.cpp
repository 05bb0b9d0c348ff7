/*
 * Brings loot to its receiver and pays out its reward. The base class listens to the
 * ItemsReceiverAttribute and passes each change to the derived controller, which grants the reward
 * at once, follows the receive point frame by frame, or flies there on a tween. These ways meet in
 * ReceiveReward, which pays, marks the loot as claimed and releases it. Disabling resets the
 * shared state, so that a pooled instance starts afresh.
 */
#include "game/figures/loot/item_instance_controllers.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/physics/rigidbody.h"
#include "engine/scene/transform.h"
#include "engine/space/path.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/utilities/movement_math.h"
#include "game/items/rewards/reward_attributes.h"
#include "game/shop/offers/offers_manager.h"

namespace game {
REGISTER(LootFlightController)
REGISTER(ItemInstanceController)
REGISTER(TradebleInstanceController)

void LootFlightController::Describe(Fields<LootFlightController>& fields) {
    FIELDS(_itemInstance, _transform, _rigidbody, _placementInfo);
}

void LootFlightController::OnEnable() {
    const auto& receiver = _itemInstance->GetOrAddAttribute<VariablesTag, ItemsReceiverAttribute>();
    WhileEnabled(
        receiver.OnValueChanged.Subscribe([this](const Ref<IItemsReceiver>& value) { HandleReceiverChanges(value); }));
}

void LootFlightController::OnDisable() {
    // The next use must begin without a target, unclaimed and moved by physics again.
    _receivePoint = nullptr;
    _isClaimed = false;
    _rigidbody->SetKinematic(false);
}

bool LootFlightController::TakeReceivePoint(const Ref<IItemsReceiver>& receiver) {
    const auto* store = Cast<IAttributable>(receiver.GetObject());
    // A receiver that is no store leaves the earlier point as it was.
    if (store) _receivePoint = store->GetValue<ParametersTag, TransformAttribute>();
    return store;
}

float LootFlightController::GetMovementSpeed() const {
    return _itemInstance->GetValue<CharacteristicsTag, MovementSpeedAttribute>();
}

void LootFlightController::ReceiveReward() {
    // Going back to the pool clears the claim, so loot that waits there must not grant either.
    if (_isClaimed || _itemInstance->isPooled) return;
    // This copy of the shared pointer keeps the reward alive while listeners run, and `items`
    // points into it.
    const auto reward = _itemInstance->GetValue<VariablesTag, RewardAttribute>();
    const auto* items = Cast<ItemReward>(reward.get());
    _itemInstance->OnCollected.Raise();
    if (!items)
        _offersManager->TryReceive(reward, InventoryRewardSource()).Forget();
    else if (const auto receiver = _itemInstance->GetValue<VariablesTag, ItemsReceiverAttribute>())
        receiver->Receive(items->ItemId(), items->Amount(), _placementInfo);
    // The claim comes before the release, because disabling clears it. In the other order a pooled
    // instance could start its next use already claimed.
    _isClaimed = true;
    _itemInstance->Release();
}

// ---- ItemInstanceController

void ItemInstanceController::Describe(Fields<ItemInstanceController>& fields) {
    FIELDS(_isFollow, _followAcceleration);
}

void ItemInstanceController::OnEnable() {
    LootFlightController::OnEnable();
    // A receiver that was set before the subscription raises no change, so the present value is
    // handled here.
    HandleReceiverChanges(_itemInstance->GetValue<VariablesTag, ItemsReceiverAttribute>());
}

void ItemInstanceController::OnDisable() {
    LootFlightController::OnDisable();
    _acceleration = 1;
    _rigidbody->SetCollides(true);
}

void ItemInstanceController::HandleReceiverChanges(const Ref<IItemsReceiver>& receiver) {
    TakeReceivePoint(receiver);
    if (receiver && !_isFollow) ReceiveReward();
}

void ItemInstanceController::OnUpdate() {
    constexpr float Reach = 0.1f;  // metres
    if (!_isFollow || _isClaimed || !_receivePoint) return;
    // From here on the position is set directly, so physics must neither move the loot nor let it
    // push others.
    _rigidbody->SetKinematic(true);
    _rigidbody->SetCollides(false);
    const float seconds = Clock::Current().GetDelta();
    // With a gain of 2 the factor is 2 after half a second and 3 after a whole one, so loot with a
    // speed of 4 m/s then moves at 12 m/s.
    _acceleration += seconds * _followAcceleration;
    const vec3 target = _receivePoint->GetPosition();
    // The step ends at the target at the latest, so even very fast loot doesn't shoot past it.
    _transform->SetPosition(
        MoveToward(_transform->GetPosition(), target, GetMovementSpeed() * _acceleration * seconds));
    if (glm::distance(GetTransform().GetPosition(), target) <= Reach) ReceiveReward();
}

// ---- TradebleInstanceController

void TradebleInstanceController::Describe(Fields<TradebleInstanceController>& fields) { FIELDS(_flyHeight, _ease); }

void TradebleInstanceController::OnDisable() {
    LootFlightController::OnDisable();
    // A tween left running would go on moving the pooled loot and ask for the reward at its end.
    _flight.Kill();
}

void TradebleInstanceController::HandleReceiverChanges(const Ref<IItemsReceiver>& receiver) {
    if (TakeReceivePoint(receiver)) Trade(*_transform, *_receivePoint);
}

std::array<vec3, 5> TradebleInstanceController::GetPathFly(const vec3& from, const vec3& to) const {
    constexpr float ApexToShoulder = 1.5f;  // The apex is so many times as high as the points beside it.
    const vec3 way = to - from, middle = (from + to) / 2.f;
    // The level vector to the side, crossed with the way, gives the upward direction at right
    // angles to the flight. On a slope the arc therefore leans with the path.
    const vec3 side = Euler(0, -90, 0) * ExcludeY(way);
    const vec3 apex = Normalize(glm::cross(side, way)) * _flyHeight, shoulder = apex / ApexToShoulder;
    // From (0, 0, 0) to (4, 0, 0) with a height of 3, the points are (0, 0, 0), (1, 2, 0), (2, 3,
    // 0), (3, 2, 0) and (4, 0, 0).
    return {from, (from + middle) / 2.f + shoulder, middle + apex, (to + middle) / 2.f + shoulder, to};
}

void TradebleInstanceController::Trade(const Transform& from, const Transform& to) {
    constexpr int Subdivisions = 4;
    _rigidbody->SetKinematic(true);
    // Both ends are read once, and the tween keeps its own copy of the path. The flight doesn't
    // follow a receiver that moves on.
    const auto points = GetPathFly(from.GetPosition(), to.GetPosition());
    const Path path({points.begin(), points.end()}, Subdivisions);
    // A change of receiver during a flight replaces that flight; otherwise two tweens would set
    // the position in turn.
    _flight.Kill();
    _flight = Tween::Between(*this, 0.f, 1, GetMovementSpeed(),
                             [this, path](float part) { _transform->SetPosition(path.At(part)); })
                  .With(_ease)
                  .OnComplete([this] { ReceiveReward(); });
}

}  // namespace game
