/*
 * Moves items from a unit to a zone over time. One payment starts a trade for each accepted item,
 * staggered, and a trade pays in steps. A step takes the items from the provider first, books them
 * as a flight at the zone and then spawns the loot that carries them. As the zone may vanish or
 * the payment end during any wait, the coroutines check again after waiting.
 */
#include "game/samples/framework/interplay/discovery_space_behaviour.h"

#include "engine/base/register.h"
#include "engine/scene/transform.h"
#include "engine/tasks/waits.h"
#include "game/core/attributes/tags.h"
#include "game/figures/loot/loot_factory.h"
#include "game/items/rewards/rewards.h"
#include "game/samples/framework/interplay/discovery_space.h"
#include "game/services/factories/factories_manager.h"

namespace game {

REGISTER(DiscoverySpaceBehaviour)
void DiscoverySpaceBehaviour::Describe(Fields<DiscoverySpaceBehaviour>& fields) {
    FIELDS(_initPoint, _itemsProvider, _moveCount, _moveDelay, _placementInfo);
}

void DiscoverySpaceBehaviour::Construct(FactoriesManager& factories) {
    _lootFactory = &factories.GetFactory<LootFactory>();
}

void DiscoverySpaceBehaviour::Interplay(IInterplayObject& interplayObject) {
    if (auto* space = dynamic_cast<DiscoverySpace*>(&interplayObject)) Move(space).Forget();
}

void DiscoverySpaceBehaviour::Break(IInterplayObject& interplayObject) {
    if (dynamic_cast<DiscoverySpace*>(&interplayObject)) _isActive = false;
}

bool DiscoverySpaceBehaviour::MayGoOn(const Payment& payment) const {
    // The flag alone would not do: leaving and quickly entering again sets it once more, and the
    // trades of the older payment would wake up. Their number no longer matches, so they stop.
    return _isActive && payment.number == _payments && payment.space;
}

Task<> DiscoverySpaceBehaviour::Move(Ref<DiscoverySpace> space) {
    const Payment payment{space, ++_payments};
    _isActive = true;
    if (space->IsActive()) co_return;

    const auto items = space->ItemsReceiver().GetReceivedItems(_itemsProvider->GetProvidedItems());
    std::vector<Task<>> trades;
    for (const auto& item : items) {
        if (!MayGoOn(payment)) break;
        trades.push_back(Trade(payment, _moveDelay, item->Id(), space->GetAcceptedAmount(item->Id(), item->Amount())));
        // The starts are spread over one step's delay: with 4 items and a delay of 1 second, they
        // are 0.25 seconds apart.
        co_await Seconds(_moveDelay / static_cast<float>(items.size()));
    }
    co_await WhenAll(std::move(trades));
    // An older payment that ends late must not switch off the newer one.
    if (payment.number == _payments) _isActive = false;
}

Task<> DiscoverySpaceBehaviour::Trade(Payment payment, float delay, int32_t itemId, int32_t amount) {
    // Rounding up keeps the number of payments within _moveCount. For 10 items in 4 moves the step
    // is 3, the count 3 and the rest 1, so 3, 3, 3 and 1 are paid. An amount of 0 gives step 0,
    // which must not be divided by, and pays nothing.
    const int32_t step = ToInteger(std::ceil(static_cast<float>(amount) / static_cast<float>(std::max(_moveCount, 1))));
    const int32_t count = step == 0 ? 0 : amount / step, rest = step == 0 ? amount : amount % step;
    for (int32_t paid = 0; paid < count; ++paid) {
        if (!MayGoOn(payment)) co_return;
        if (payment.space->IsActive() || !TryPay(*payment.space, itemId, step)) break;
        co_await Seconds(delay);
    }
    if (MayGoOn(payment) && rest >= 1) TryPay(*payment.space, itemId, rest);
}

bool DiscoverySpaceBehaviour::TryPay(DiscoverySpace& space, int32_t itemId, int32_t amount) {
    // Asked anew for each step, since other flights may have begun or landed since the trade was
    // planned.
    const int32_t accepted = space.GetAcceptedAmount(itemId, amount);
    if (accepted == 0 || !_itemsProvider->TryProvide(itemId, accepted, _placementInfo)) return false;
    SpawnLoot(&space, itemId, accepted).Forget();
    return true;
}

Task<> DiscoverySpaceBehaviour::SpawnLoot(Ref<DiscoverySpace> space, int32_t itemId, int32_t amount) {
    // Booked before the first wait, so the amount counts as paid while the loot is still being
    // made.
    const DiscoverySpace::FlightId flight = space->BeginFlight(itemId, amount);
    const auto reward = Make<ItemReward>(itemId, amount, "discovery_space_behaviour_spawn_loot");
    Ref<ItemInstance> loot;
    try {
        loot = co_await _lootFactory->SpawnTradeLoot(reward, _initPoint->GetPosition(), _initPoint->GetRotation());
    } catch (...) {
        // The unit has paid already, so the zone gets the items even though the loot failed.
        if (space) space->FinishFlight(flight);
        throw;
    }
    // Loot that comes too late, with its flight over or its zone gone, is just released. If no
    // loot came at all, the zone gets the items directly.
    if (loot && space && space->TryAttachLoot(flight, *loot))
        loot->SetValue<VariablesTag, ItemsReceiverAttribute>(&space->ItemsReceiver());
    else if (loot)
        loot->Release();
    else if (space)
        space->FinishFlight(flight);
}

}  // namespace game
