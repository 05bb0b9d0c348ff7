#pragma once
// The controller shows its badges while the player can pay for the next level of any card that he owns.
#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

class EquipmentsManager;
class InventoriesManager;
class ItemData;
class ItemsManager;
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
    void Construct(Needs needs) {
        needs(_itemsManager, _equipmentsManager, _inventoriesManager, _upgradeManager, _purchasesManager);
    }
    bool CanUpgrade(const ItemData& card) const;

    std::vector<Ref<SceneObject>> _upgradeInfo;

    const ItemsManager* _itemsManager = nullptr;
    EquipmentsManager* _equipmentsManager = nullptr;
    InventoriesManager* _inventoriesManager = nullptr;
    UpgradeManager* _upgradeManager = nullptr;
    PurchasesManager* _purchasesManager = nullptr;
};

}  // namespace game
