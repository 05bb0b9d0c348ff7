/*
 * Runs a zone that is paid with items and shows its state through three steps. Enabling it
 * evaluates both conditions and subscribes to those that do not hold yet; their events later move
 * the state on. Payments under way are kept in a map of flights, which counts against what the
 * zone still accepts. A flight leaves the map once, either because its loot was collected or
 * because it was finished early. Conditions must be injected before they are initialized, also
 * when a new price replaces them in a running game.
 */
#include "game/samples/framework/interplay/discovery_space.h"

#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/scene/transform.h"
#include "game/figures/loot/item_instance.h"
#include "game/items/inventories/contain_item_condition.h"
#include "game/items/inventories/items_filters.h"
#include "game/items/prices/interplay_price_data.h"

namespace game {

// Returns the price itself, or the item prices that stand directly in a complex one.
static std::vector<ItemPrice*> GetItemPrices(IPrice* price) {
    std::vector<ItemPrice*> prices;
    if (auto* single = Cast<ItemPrice>(price)) prices.push_back(single);
    if (const auto* complex = Cast<ComplexPrice>(price))
        for (const auto& part : complex->Prices())
            if (auto* item = Cast<ItemPrice>(part.get())) prices.push_back(item);
    return prices;
}

REGISTER(DiscoverySpace)
void DiscoverySpace::Describe(Fields<DiscoverySpace>& fields) {
    FIELDS(_collectionPoint, _baseDataContainer, _itemsContainer, _itemsReceiver, _itemsPrice, _placementInfo);
    FIELDS(_availableCondition, _activateCondition, _defaultBehaviour, _availableBehaviour, _activateBehaviour);
}

void DiscoverySpace::Construct(Container& container) {
    _objectResolver = &container;
    container.Inject(*_availableCondition);
    container.Inject(*_activateCondition);
    Inject(GetSteps(), container);
}

void DiscoverySpace::OnCreate() {
    _availableCondition->Initialize();
    _activateCondition->Initialize();
}

void DiscoverySpace::OnDisable() {
    // The subscriptions go first, so items that arrive from the finished flights do not set off
    // the handlers of a zone being disabled. The next enabling evaluates the conditions afresh and
    // sees those items.
    _onSatisfied.Unsubscribe();
    FinishFlights();
    InvokeOnDeactivate();
}

// A phone may end a paused game without telling it.
void DiscoverySpace::OnAppPause(bool isPaused) {
    if (isPaused) FinishFlights();
}

void DiscoverySpace::OnDestroy() {
    _availableCondition->Dispose();
    _activateCondition->Dispose();
}

void DiscoverySpace::CheckSatisfying() {
    _baseDataContainer->Initialize(DataRef::Box(InterplayPriceData{_itemsContainer, _itemsPrice}));

    // Availability is settled before payment, so when both conditions hold already, the available
    // step starts before the activate step.
    const bool isAvailable = _availableCondition->IsSatisfying();
    if (!isAvailable)
        _onSatisfied.Add(
            _availableCondition->OnSatisfied.Subscribe([this](Condition&) { OnAvailableConditionSatisfiedHandler(); }));
    SetAvailable(isAvailable);

    const bool isPaid = _activateCondition->IsSatisfying();
    if (!isPaid)
        _onSatisfied.Add(
            _activateCondition->OnSatisfied.Subscribe([this](Condition&) { OnActivateConditionSatisfiedHandler(); }));
    SetActive(isPaid);
}

void DiscoverySpace::SetAvailable(bool isAvailable) {
    // The new state is stored before the step and the event start, so listeners already read it. A
    // condition that reports twice ends here the second time.
    if (std::exchange(_isAvailable, isAvailable) == isAvailable) return;
    (isAvailable ? _availableBehaviour : _defaultBehaviour)->Execute().Forget();
    if (isAvailable) OnBecomeAvailable.Raise(*this);
}

void DiscoverySpace::SetActive(bool isActive) {
    if (std::exchange(_isActive, isActive) == isActive) return;
    (isActive ? _activateBehaviour : _availableBehaviour)->Execute().Forget();
    if (isActive) OnBecomeActive.Raise(*this);
}

// ---- prices

void DiscoverySpace::SetupConditions(std::shared_ptr<IPrice> price) {
    _itemsPrice = std::move(price);
    std::vector<std::shared_ptr<Condition>> conditions;
    std::vector<std::shared_ptr<IItemsFilter>> filters;
    for (ItemPrice* part : GetItemPrices(_itemsPrice.get())) {
        // Condition and filter get the same item and amount, so what unlocks the zone matches what
        // it is asked to take in.
        conditions.push_back(Make<ContainItemCondition>(*_itemsContainer, part->ItemId(), part->Amount()));
        conditions.back()->Reset(part);
        filters.push_back(Make<ByAmountItemsFilter>(_itemsContainer.Get(), part->ItemId(), part->Amount()));
    }
    // A single item price has put exactly one entry into each list, so front() exists. A price of
    // neither kind leaves the former condition and filter in place.
    if (Is<ItemPrice>(_itemsPrice.get())) {
        _activateCondition = conditions.front();
        _itemsReceiver->SetItemsFilter(filters.front());
    } else if (Is<ComplexPrice>(_itemsPrice.get())) {
        _activateCondition = Make<AndCondition>(std::move(conditions));
        _itemsReceiver->SetItemsFilter(Make<ComplexItemsFilter>(std::move(filters)));
    }
}

void DiscoverySpace::SetupConditionsInGame(std::shared_ptr<IPrice> price) {
    // Items left over from an earlier price would otherwise count towards the new one.
    for (const ItemPrice* part : GetItemPrices(price.get()))
        _itemsContainer->RemoveAllItem(part->ItemId(), _placementInfo);
    SetupConditions(std::move(price));
    // The new condition was made after Construct and OnCreate had run, so it gets its injection
    // and its start here.
    _objectResolver->Inject(*_activateCondition);
    _activateCondition->Initialize();
}

void DiscoverySpace::Reuse(std::shared_ptr<IPrice> price) {
    SetupConditionsInGame(std::move(price));
    Initialize(GetSteps(), {});
    // Without this, the subscriptions of the former round would stay beside those that
    // CheckSatisfying adds.
    _onSatisfied.Unsubscribe();
    CheckSatisfying();
}

// ---- flights

int32_t DiscoverySpace::GetAcceptedAmount(int32_t itemId, int32_t offered) const {
    int32_t inFlight = 0;
    for (const auto& [id, flight] : _flights)
        if (flight.itemId == itemId) inFlight += flight.amount;
    // The receiver does not know of flights, so it is asked about both together. With 5 offered
    // and 3 in flight it is asked for 8; if it takes 6, then 6 - 3 = 3 are left for the offer. If
    // it takes only 2, the result is 0, not -1.
    const auto accepted = _itemsReceiver->GetReceivedItems({itemId}, {offered + inFlight});
    return accepted.empty() ? 0 : std::max(accepted.front()->Amount() - inFlight, 0);
}

DiscoverySpace::FlightId DiscoverySpace::BeginFlight(int32_t itemId, int32_t amount) {
    Flight& flight = _flights[++_lastFlight];
    flight.itemId = itemId;
    flight.amount = amount;
    return _lastFlight;
}

bool DiscoverySpace::TryAttachLoot(FlightId id, ItemInstance& loot) {
    // The flight may have been finished while its loot was still being spawned. The caller then
    // has to release the loot.
    if (!_flights.contains(id)) return false;
    Flight& flight = _flights.at(id);
    flight.loot = &loot;
    // Collected loot ends the flight without a Receive from here. Loot released uncollected goes
    // through FinishFlight, which still hands the items over.
    flight.onCollected = loot.OnCollected.Subscribe([this, id] { _flights.erase(id); });
    flight.onReleased = loot.OnReleased.Subscribe([this, id](IAssetInstance&) { FinishFlight(id); });
    return true;
}

void DiscoverySpace::FinishFlight(FlightId id) {
    // The entry leaves the map before anything else happens. Releasing the loot can raise
    // OnReleased and lead back here; that inner call finds no entry, so the items are received
    // once.
    const auto entry = _flights.extract(id);
    if (!entry) return;
    const Flight& flight = entry.mapped();
    if (flight.loot) flight.loot->Release();
    _itemsReceiver->Receive(flight.itemId, flight.amount, _placementInfo);
}

// Starts from the front each time, because finishing a flight changes the map and would upset an
// iteration over it.
void DiscoverySpace::FinishFlights() {
    while (!_flights.empty()) FinishFlight(_flights.begin()->first);
}

}  // namespace game
