#pragma once
// A discovery zone shows a price, becomes available when one condition holds, and active (unlocked) when another does:
// usually that its own container holds the price. Units pay by standing in it (discovery_space_behaviour.h).
#include <map>

#include "game/core/conditions/condition.h"
#include "game/items/inventories/items_container.h"
#include "game/items/inventories/items_exchange.h"
#include "game/items/prices/price.h"
#include "game/samples/framework/interplay/interplay.h"
#include "game/ui/framework/data_view.h"

namespace game {

class ItemInstance;

class DiscoverySpace : public InterplayObject {
    REFLECTED(DiscoverySpace, InterplayObject)
    static void Describe(Fields<DiscoverySpace>& fields);

public:
    Event<DiscoverySpace&> OnBecomeAvailable, OnBecomeActive;

    Transform* CollectionPoint() const { return _collectionPoint.Get(); }
    IItemsReceiver& ItemsReceiver() const { return *_itemsReceiver; }
    Condition& AvailableCondition() const { return *_availableCondition; }
    Condition& ActivateCondition() const { return *_activateCondition; }
    bool IsAvailable() const { return _isAvailable; }
    bool IsActive() const { return _isActive; }

    // These start the step that shows the new state. They do nothing when the state stays the same.
    virtual void SetAvailable(bool isAvailable);
    virtual void SetActive(bool isActive);

    // The zone gets this price, with an activate condition and a filter that match it.
    void SetupConditions(std::shared_ptr<IPrice> price);
    void SetupInspectorConditions(std::shared_ptr<IPrice> price) { SetupConditions(std::move(price)); }
    // The same for a zone that runs: its container loses the items of the price, and the new condition listens.
    void SetupConditionsInGame(std::shared_ptr<IPrice> price);
    // The zone begins again with a new price.
    void Reuse(std::shared_ptr<IPrice> price);

    // ---- flights
    // A flight is a payment that has left the payer and not arrived yet. It counts as paid, and the zone gets it at
    // once when its loot is lost, when the zone is disabled and when the player leaves the game.

    using FlightId = int;

    // Returns how many of the offered items the zone will still take once all flights have arrived.
    int32_t GetAcceptedAmount(int32_t itemId, int32_t offered) const;
    FlightId BeginFlight(int32_t itemId, int32_t amount);
    // This loot carries the items from now on. The result is false when the flight is over already.
    bool TryAttachLoot(FlightId id, ItemInstance& loot);
    // The receiver gets the items now, and the loot is released. A flight that is over is ignored.
    void FinishFlight(FlightId id);

protected:
    virtual void OnAvailableConditionSatisfiedHandler() { SetAvailable(true); }
    virtual void OnActivateConditionSatisfiedHandler() { SetActive(true); }
    void OnCreate() override;
    void OnEnable() override { CheckSatisfying(); }
    void OnDisable() override;
    void OnDestroy() override;
    void OnAppPause(bool isPaused) override;
    void OnAppQuit() override { FinishFlights(); }

private:
    struct Flight {
        int32_t itemId = 0, amount = 0;
        Ref<ItemInstance> loot;
        Subscription onCollected, onReleased;
    };

    void FinishFlights();
    void Construct(Container& container);
    void CheckSatisfying();
    Behaviours GetSteps() const { return {_defaultBehaviour, _availableBehaviour, _activateBehaviour}; }

    Ref<Transform> _collectionPoint;
    Ref<BaseDataContainer> _baseDataContainer;  // It shows the price.
    Ref<IItemsContainer> _itemsContainer;       // It holds what was paid.
    Ref<IItemsReceiver> _itemsReceiver;
    std::shared_ptr<IPrice> _itemsPrice;
    std::shared_ptr<Condition> _availableCondition, _activateCondition;
    std::shared_ptr<IBehaviour> _defaultBehaviour, _availableBehaviour, _activateBehaviour;
    PlacementInfo _placementInfo;

    Container* _objectResolver = nullptr;
    bool _isAvailable = false, _isActive = false;
    Subscriptions _onSatisfied;
    std::map<FlightId, Flight> _flights;
    FlightId _lastFlight = 0;
};

}  // namespace game
