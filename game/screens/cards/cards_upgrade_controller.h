#pragma once
// The controller shows its badges while the player can pay for the next level of any card that he owns.
#include "engine/base/map.h"
#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

class EquipmentsManager;
class InventoriesManager;
class ItemData;
class ItemPrice;
class ItemsManager;
class PriceAttribute;
class PurchasesManager;
class UpgradeManager;

class CardsUpgradeController : public Component {
    REFLECTED(CardsUpgradeController, Component)
    static void Describe(Fields<CardsUpgradeController>& fields);

public:
    // Throws for a card whose price is broken, and leaves the badges hidden then.
    void CardUpdate();

protected:
    void OnEnable() override;

private:
    struct Candidate {
        int32_t id;
        const ItemData* data;
        const PriceAttribute* price;
        float power;
        size_t position;  // Of two cards with equal power, the earlier one in the inventory comes first.
    };

    void Construct(Needs needs) {
        needs(_itemsManager, _equipmentsManager, _inventoriesManager, _upgradeManager, _purchasesManager);
    }
    // Lists the owned cards that have a price, strongest first.
    void FindCandidates();
    bool CanUpgrade(const Candidate& card);

    std::vector<Ref<SceneObject>> _upgradeInfo;

    std::vector<Candidate> _candidates;                    // valid only during an update
    Map<int32_t, std::shared_ptr<ItemPrice>> _cardPrices;  // by card; each check sets the amount anew

    const ItemsManager* _itemsManager = nullptr;
    EquipmentsManager* _equipmentsManager = nullptr;
    InventoriesManager* _inventoriesManager = nullptr;
    UpgradeManager* _upgradeManager = nullptr;
    PurchasesManager* _purchasesManager = nullptr;
};

}  // namespace game
