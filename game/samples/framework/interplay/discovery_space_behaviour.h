#pragma once
// While its unit stands in a discovery zone, the behaviour takes the price from the unit in steps and lets each step
// fly to the zone as loot. It never takes more than the zone will accept.
#include "game/items/inventories/items_exchange.h"
#include "game/samples/framework/interplay/interplay.h"

namespace game {

class DiscoverySpace;
class FactoriesManager;
class LootFactory;

class DiscoverySpaceBehaviour : public InterplayBehaviour {
    REFLECTED(DiscoverySpaceBehaviour, InterplayBehaviour)
    static void Describe(Fields<DiscoverySpaceBehaviour>& fields);

public:
    // A new payment ends the one before it.
    void Interplay(IInterplayObject& interplayObject) override;
    // Each trade stops before its next step.
    void Break(IInterplayObject& interplayObject) override;

private:
    struct Payment {
        Ref<DiscoverySpace> space;
        int number;  // It tells this payment from later ones.
    };

    void Construct(FactoriesManager& factories);
    Task<> Move(Ref<DiscoverySpace> space);
    Task<> Trade(Payment payment, float delay, int32_t itemId, int32_t amount);
    bool MayGoOn(const Payment& payment) const;
    bool TryPay(DiscoverySpace& space, int32_t itemId, int32_t amount);
    Task<> SpawnLoot(Ref<DiscoverySpace> space, int32_t itemId, int32_t amount);

    Ref<Transform> _initPoint;  // The loot starts here.
    Ref<IItemsProvider> _itemsProvider;
    int _moveCount = 1;    // The amount of each item is cut into so many steps.
    float _moveDelay = 0;  // seconds from one step to the next
    PlacementInfo _placementInfo;

    LootFactory* _lootFactory = nullptr;
    bool _isActive = false;
    int _payments = 0;
};

}  // namespace game
