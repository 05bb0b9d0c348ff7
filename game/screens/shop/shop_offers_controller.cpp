/*
 * Decides which expired offers the shop still sells, and shows their cards in a swipeable panel.
 * Enabling checks every offer against its timer and two tokens, fills the cards that pass and then
 * lets the swipe controller count them. Refresh works from the cards' active flags alone and
 * doesn't check the offers again.
 */
#include "game/screens/shop/shop_offers_controller.h"

#include <algorithm>

#include "engine/base/register.h"
#include "game/core/attributes/tags.h"
#include "game/screens/shop/shop_offers_swipe_controller.h"
#include "game/services/timers/timer_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/tokens/token_attributes.h"
#include "game/tokens/tokens_manager.h"

namespace game {
REGISTER(ShopOffersController)

void ShopOffersController::Describe(Fields<ShopOffersController>& fields) {
    FIELDS(_offerDatas, _panel, _shopOffersSwipe);
}
void ShopOffersController::Entry::Describe(Fields<Entry>& fields) { FIELDS(Offer, Card); }

void ShopOffersController::OnEnable() {
    // The panel starts hidden and is switched on by the first offer that passes, so it stays
    // hidden when none does.
    _panel->SetActive(false);
    for (const auto& [offer, card] : _offerDatas) {
        card->SetActive(false);
        if (!IsOnSale(*offer)) continue;
        _panel->SetActive(true);
        card->SetActive(true);
        card->Initialize(offer);
    }
    _shopOffersSwipe->Refresh();
}

bool ShopOffersController::IsOnSale(const OfferData& offer) const {
    const auto* timer = offer.GetAttribute<StaticsTag, TimerAttribute>();
    const auto* bought = offer.GetAttribute<StaticsTag, TokenIdAttribute>();
    const auto* made = offer.GetAttribute<StaticsTag, CompleteTokenIdAttribute>();
    // An offer without all three attributes is never on sale. ContainsTimer tells a timer that has
    // run out from one that isn't known at all, since neither is active. For example, a known,
    // inactive timer with a made count of 1 and a bought count of 0 passes, if the cards are still
    // useful.
    return timer && bought && made && _timerManager->ContainsTimer(timer->Id()) &&
           !_timerManager->IsTimerActive(timer->Id()) && _tokensManager->GetTokenAmount(made->TokenId()) != 0 &&
           _tokensManager->GetTokenAmount(bought->TokenId()) == 0 && _offersManager->HasUsefulCards(offer);
}

void ShopOffersController::Refresh() {
    // An empty list also counts as having no active card, so the panel is hidden then too.
    if (std::ranges::none_of(_offerDatas, [](const Entry& entry) { return entry.Card->GetObject().IsActive(); }))
        _panel->SetActive(false);
    else
        _shopOffersSwipe->Refresh();  // Otherwise a swipe could come to rest on the card that has gone.
}

}  // namespace game
