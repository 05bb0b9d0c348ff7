#include "game/screens/cards/cards_upgrade_controller.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/combat/combat_attributes.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/items/prices/price_attribute.h"
#include "game/items/prices/purchases_manager.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/screens/cards/card_tools.h"

namespace game {

REGISTER(CardsUpgradeController)
void CardsUpgradeController::Describe(Fields<CardsUpgradeController>& fields) { FIELDS(_upgradeInfo); }

void CardsUpgradeController::OnEnable() {
    const auto update = [this](const auto&...) { CardUpdate(); };
    WhileEnabled(_upgradeManager->OnUpgraded.Subscribe(update));
    WhileEnabled(_equipmentsManager->OnEquipmentChanged.Subscribe(update));
    WhileEnabled(_inventoriesManager->OnItemAdded.Subscribe(update));
    WhileEnabled(_inventoriesManager->OnItemRemoved.Subscribe(update));
    CardUpdate();
}

void CardsUpgradeController::CardUpdate() {
    struct Candidate {
        const ItemData* data;
        float power;
        size_t position;  // in the inventory
    };
    const auto items = _inventoriesManager->GetItems();
    std::vector<Candidate> candidates;
    candidates.reserve(items.size());
    for (const auto& item : items) {
        const ItemData* data = _itemsManager->GetItemData(item->Id());
        const auto* power = data ? data->GetAttribute<CharacteristicsTag, PowerAttribute>() : nullptr;
        if (power && data->ContainAttribute<StaticsTag, PriceAttribute>())
            candidates.push_back({data, power->Value(), candidates.size()});
    }
    std::ranges::sort(candidates, {}, [](const Candidate& card) { return std::pair(-card.power, card.position); });

    for (const auto& badge : _upgradeInfo) badge->SetActive(false);
    if (std::ranges::any_of(candidates, [this](const Candidate& card) { return CanUpgrade(*card.data); }))
        for (const auto& badge : _upgradeInfo) badge->SetActive(true);
}

bool CardsUpgradeController::CanUpgrade(const ItemData& card) const {
    const auto currency = RequireCurrencyPrice(card);
    const auto cards = MakeCardsPrice(card, "cards_upgrade_controller_card_update");
    return _purchasesManager->CanPurchase(currency).GetResult() && _purchasesManager->CanPurchase(cards).GetResult();
}

}  // namespace game
