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
class PowerAttribute;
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
    // A definition keeps its attributes, so they are looked up once. Their values are read anew in each update.
    struct Card {
        const ItemData* data;
        std::shared_ptr<const PowerAttribute> power;
        std::shared_ptr<const PriceAttribute> price;
        std::shared_ptr<ItemPrice> cardsPrice;  // Each check sets its amount.
    };
    struct Candidate {
        const Card* card;
        float power;
        size_t position;  // Cards with equal power keep their order in the inventory.
    };

    void Construct(Needs needs) {
        needs(_itemsManager, _equipmentsManager, _inventoriesManager, _upgradeManager, _purchasesManager);
    }
    // Lists the owned cards that have a price, strongest first.
    void FindCandidates();
    // Returns none for an item that lacks a definition, a power or a price.
    std::unique_ptr<Card> MakeCard(int32_t itemId) const;
    bool CanUpgrade(const Card& card) const;

    std::vector<Ref<SceneObject>> _upgradeInfo;

    std::vector<Candidate> _candidates;          // valid only during an update
    Map<int32_t, std::unique_ptr<Card>> _cards;  // by item; none for an item that is no card

    const ItemsManager* _itemsManager = nullptr;
    EquipmentsManager* _equipmentsManager = nullptr;
    InventoriesManager* _inventoriesManager = nullptr;
    UpgradeManager* _upgradeManager = nullptr;
    PurchasesManager* _purchasesManager = nullptr;
};

}  // namespace game
