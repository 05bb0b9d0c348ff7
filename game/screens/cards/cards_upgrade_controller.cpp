/*
 * Decides whether at least one owned card can be upgraded and switches a set of badges to match.
 * Each enabling and each upgrade, equipment or inventory event runs CardUpdate, which has
 * FindCandidates rebuild the list and then asks CanUpgrade until one card passes. The looked-up
 * parts of a card stay in _cards for later updates, and the candidates point into that map.
 */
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
    // Events that came while the component was disabled reached no subscription, so the badges
    // catch up here.
    CardUpdate();
}

// This runs inside every inventory event, so it copies no stacks and reuses its list and its prices.
void CardsUpgradeController::CardUpdate() {
    FindCandidates();
    for (const auto& badge : _upgradeInfo) badge->SetActive(false);
    if (std::ranges::any_of(_candidates, [this](const Candidate& each) { return CanUpgrade(*each.card); }))
        for (const auto& badge : _upgradeInfo) badge->SetActive(true);
}

void CardsUpgradeController::FindCandidates() {
    _candidates.clear();
    const auto* stacks = _inventoriesManager->GetItems(_inventoriesManager->OrDefault(0));
    // The list is already empty at this point, so a null result ends with hidden badges.
    if (!stacks) return;
    for (const auto& [id, stack] : *stacks) {
        const auto* known = _cards.Find(id);
        // A null entry counts as known too, so MakeCard runs once for an item that is no card, not
        // in each update.
        const Card* card = (known ? *known : _cards[id] = MakeCard(id)).get();
        if (card) _candidates.push_back({card, card->power->Value(), _candidates.size()});
    }
    // The sort isn't stable, so the position breaks ties: powers 5, 9 and 5 at positions 0, 1 and
    // 2 come out as positions 1, 0 and 2.
    std::ranges::sort(_candidates, {}, [](const Candidate& card) { return std::pair(-card.power, card.position); });
}

std::unique_ptr<CardsUpgradeController::Card> CardsUpgradeController::MakeCard(int32_t itemId) const {
    const ItemData* data = _itemsManager->GetItemData(itemId);
    if (!data) return nullptr;
    const auto powers = data->GetAttributes<CharacteristicsTag, PowerAttribute>();
    const auto prices = data->GetAttributes<StaticsTag, PriceAttribute>();
    if (powers.empty() || prices.empty()) return nullptr;
    return std::make_unique<Card>(data, powers.front(), prices.front(),
                                  Make<ItemPrice>(itemId, 0, "cards_upgrade_controller_card_update"));
}

bool CardsUpgradeController::CanUpgrade(const Card& card) const {
    auto currency = RequireCurrencyPrice(*card.data, card.price.get());
    // MakeCard leaves this amount at 0, so it must be set before the second check.
    card.cardsPrice->SetAmount(RequireAttribute<UpgradeSelfRequirementAttribute>(*card.data).Amount());
    return _purchasesManager->CanPurchase(std::move(currency)).GetResult() &&
           _purchasesManager->CanPurchase(card.cardsPrice).GetResult();
}

}  // namespace game
