#pragma once
// A discovery zone shows a price, becomes available when one condition holds, and active (unlocked) when another does:
// usually that its own container holds the price. Units pay by standing in it (discovery_space_behaviour.h).
#include "game/core/conditions/condition.h"
#include "game/items/inventories/items_container.h"
#include "game/items/inventories/items_exchange.h"
#include "game/items/prices/price.h"
#include "game/ui/framework/data_view.h"
#include "game/units/interplay/interplay.h"

namespace game {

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

    // Returns how many of the offered items the zone will still take once all that flies to it has arrived.
    int32_t GetAcceptedAmount(int32_t itemId, int32_t offered) const;
    // A payer adds the amount when he sends it off, and subtracts it when the flight is over.
    void CountInFlight(int32_t itemId, int32_t change) { _inFlight[itemId] += change; }

protected:
    virtual void OnAvailableConditionSatisfiedHandler() { SetAvailable(true); }
    virtual void OnActivateConditionSatisfiedHandler() { SetActive(true); }
    void OnCreate() override;
    void OnEnable() override { CheckSatisfying(); }
    void OnDisable() override;
    void OnDestroy() override;

private:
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
    Map<int32_t, int32_t> _inFlight;  // by item
};

}  // namespace game
