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
#include "game/progression/upgrades/upgrade_attributes.h"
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

// This runs inside every inventory event, so it copies no stacks and reuses its list and its prices.
void CardsUpgradeController::CardUpdate() {
    FindCandidates();
    for (const auto& badge : _upgradeInfo) badge->SetActive(false);
    if (std::ranges::any_of(_candidates, [this](const Candidate& card) { return CanUpgrade(card); }))
        for (const auto& badge : _upgradeInfo) badge->SetActive(true);
}

void CardsUpgradeController::FindCandidates() {
    _candidates.clear();
    const auto* stacks = _inventoriesManager->GetItems(_inventoriesManager->OrDefault(0));
    if (!stacks) return;
    for (const auto& [id, stack] : *stacks) {
        const ItemData* data = _itemsManager->GetItemData(id);
        const auto* power = data ? data->GetAttribute<CharacteristicsTag, PowerAttribute>() : nullptr;
        const auto* price = power ? data->GetAttribute<StaticsTag, PriceAttribute>() : nullptr;
        if (price) _candidates.push_back({id, data, price, power->Value(), _candidates.size()});
    }
    std::ranges::sort(_candidates, {}, [](const Candidate& card) { return std::pair(-card.power, card.position); });
}

bool CardsUpgradeController::CanUpgrade(const Candidate& card) {
    auto currency = RequireCurrencyPrice(*card.data, card.price);
    const int32_t requirement = RequireAttribute<UpgradeSelfRequirementAttribute>(*card.data).Amount();
    std::shared_ptr<ItemPrice>& cards = _cardPrices[card.id];
    if (!cards) cards = Make<ItemPrice>(card.id, 0, "cards_upgrade_controller_card_update");
    cards->SetAmount(requirement);
    return _purchasesManager->CanPurchase(std::move(currency)).GetResult() &&
           _purchasesManager->CanPurchase(cards).GetResult();
}

}  // namespace game
