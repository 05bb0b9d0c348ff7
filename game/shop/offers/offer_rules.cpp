/*
 * Decides whether a boost offer or the black market offer may be made now, and logs each decision
 * with its reason. The answers combine the equipped items, the state of the offer's timer, a
 * cooldown counted from the timer's end, and whether cards can still be upgraded. Timers are read
 * into a small snapshot first, so the checks and the log line work from the same values. The
 * methods are const and keep nothing between calls.
 */
#include "game/shop/offers/offer_rules.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/progression/upgrades/upgrade_attributes.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/services/timers/timer_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/tokens/token_attributes.h"
#include "game/tokens/tokens_manager.h"

namespace game {
REGISTER(OfferRules)

OfferRules::Timer OfferRules::GetTimer(int32_t offerId) const {
    const OfferData* offer = _offersManager->GetOfferData(offerId);
    const auto* timer = offer ? offer->GetAttribute<StaticsTag, TimerAttribute>() : nullptr;
    if (!timer) return {};
    // Hours left turn negative after the timer has ended; the cooldown checks below negate them to
    // get the hours since then.
    return {_timerManager->ContainsTimer(timer->Id()), _timerManager->IsTimerActive(timer->Id()),
            _timerManager->TimeLeft(timer->Id()).GetTotalHours()};
}

bool OfferRules::CanMakeAnOffer(const OfferRef& offerId) const {
    const ItemData* rifle =
        _itemsManager->GetItemData(_equipmentsManager->GetEquippedItemId(TypeOf<MainWeaponAttribute>()));
    const bool hasEpic = rifle && rifle->ContainAttribute<StaticsTag, EpicRarityAttribute>();
    // Goes into the log only; the decision uses hasEpic.
    const bool hasRare = rifle && rifle->ContainAttribute<StaticsTag, RareRarityAttribute>();
    const Timer quick = GetTimer(Constants::QuickBoostOfferId), epic = GetTimer(Constants::EpicBoostOfferId);

    // Any offer other than the two boosts stays allowed.
    Answer answer{true, "Offer is not a quick boost offer"};
    // An epic rifle blocks the quick boost and is needed for the epic one. An active epic timer
    // reaches CanMakeBoost even without the rifle and is refused there, with the timer as the
    // logged reason.
    if (offerId.Id() == Constants::QuickBoostOfferId)
        answer = hasEpic ? Answer{false, "An epic rifle is equipped"} : CanMakeBoost(offerId, quick, "Quick boost");
    else if (offerId.Id() == Constants::EpicBoostOfferId)
        answer =
            hasEpic || epic.isActive ? CanMakeBoost(offerId, epic, "Epic") : Answer{false, "No epic rifle is equipped"};
    Log::Info(
        Format("[OfferDiagnostics] CanMakeAnOffer; offerId={0}; result={1}; reason={2}; equippedMainWeaponId={3}; "
               "equippedRare={4}; equippedEpic={5}; quickTimerContains={6}; quickTimerActive={7}; "
               "epicTimerContains={8}; epicTimerActive={9}",
               offerId.ToText(), answer.isAllowed, answer.reason, rifle ? rifle->Id().ToText() : "none", hasRare,
               hasEpic, quick.isKnown, quick.isActive, epic.isKnown, epic.isActive));
    return answer.isAllowed;
}

OfferRules::Answer OfferRules::CanMakeBoost(int32_t offerId, const Timer& timer, const std::string& name) const {
    const OfferData* offer = _offersManager->GetOfferData(offerId);
    if (!offer) return {false, name + " offer is unknown"};
    if (timer.isActive) return {false, name + " offer timer is active"};
    if (!HasUsefulCards(*offer)) return {false, name + " offer has only cards at their last level"};
    // Without a record there is no end to count from, so no cooldown applies.
    if (!timer.isKnown) return {true, name + " offer has no timer record"};
    // With its token the offer rests longer.
    const auto* token = offer->GetAttribute<StaticsTag, TokenIdAttribute>();
    const int requiredHours = token && _tokensManager->GetTokenAmount(token->TokenId()) != 0 ? 24 : 12;
    // At -13 hours left the offer is allowed without a token, as 13 is over 12, but refused with
    // one, as 13 is under 24. Exactly 12 is still refused.
    return {static_cast<float>(-timer.hoursLeft) > static_cast<float>(requiredHours),
            Format("{0} cooldown check: timeLeftHours={1:F2}, requiredDelayHours={2}", name, timer.hoursLeft,
                   requiredHours)};
}

bool OfferRules::CanBlackMarketOffer(const OfferRef& offerId) const {
    const OfferData* offer = _offersManager->GetOfferData(offerId);
    const Timer timer = GetTimer(offerId);
    const auto* cooldown = offer ? offer->GetAttribute<StaticsTag, CooldownAttribute>() : nullptr;
    // Without a cooldown attribute 0 hours are required, so the offer can return as soon as the
    // timer's end lies in the past.
    const double requiredHours = cooldown ? cooldown->Duration().GetTotalHours() : 0;

    // This stands when no timer is known. The cooldown branch below keeps isAllowed, so time alone
    // cannot allow a missing offer or useless cards.
    Answer answer{offer && IsMarketUseful(), "Quick boost offer has no timer record"};
    if (timer.isActive)
        answer = {false, "Quick boost offer timer is active"};
    else if (timer.isKnown)
        answer = {answer.isAllowed && -timer.hoursLeft > requiredHours,
                  Format("Black Market cooldown check: timeLeftHours={0:F2}, requiredDelayHours={1}", timer.hoursLeft,
                         requiredHours)};
    Log::Info(
        Format("[OfferDiagnostics] CanMakeAnOffer; offerId={0}; result={1}; reason={2}; quickTimerContains={3}; "
               "quickTimerActive={4}",
               offerId.ToText(), answer.isAllowed, answer.reason, timer.isKnown, timer.isActive));
    return answer.isAllowed;
}

std::vector<const ItemData*> OfferRules::ListWornCards() const {
    // Slots for which no item is found are left out, so the list holds no null.
    std::vector<const ItemData*> cards;
    for (const Type* slot : {&ChestAttribute::type, &PantsAttribute::type, &BootsAttribute::type,
                             &MainWeaponAttribute::type, &ShotgunWeaponAttribute::type, &RocketWeaponAttribute::type})
        if (const ItemData* item = _itemsManager->GetItemData(_equipmentsManager->GetEquippedItemId(*slot)))
            cards.push_back(item);
    return cards;
}

bool OfferRules::IsMarketUseful() const {
    const std::vector<const ItemData*> cards = ListWornCards();
    const bool hasHighRarity = std::ranges::any_of(cards, [](const ItemData* card) {
        const auto* rarity = card->GetAttribute<StaticsTag, RarityAttribute>();
        return Is<EpicRarityAttribute>(rarity) || Is<LegendaryRarityAttribute>(rarity);
    });
    // The high-rarity card and the unfinished one may differ: a finished epic rifle with
    // unfinished boots counts. With nothing worn the first test is already false.
    return hasHighRarity &&
           !std::ranges::all_of(cards, [this](const ItemData* card) { return _upgradeManager->IsComplete(*card); });
}

bool OfferRules::HasUsefulCards(const OfferData& offer) const {
    const auto reward = Cast<ComplexReward>(_offersManager->GetOfferReward(&offer));
    // A reward that is not a pack has no list to inspect and counts as useful.
    if (!reward) return true;
    bool hasCards = false;
    for (const auto& part : reward->Rewards()) {
        const auto* items = Cast<ItemReward>(part.get());
        const ItemData* card = items ? _itemsManager->GetItemData(items->ItemId()) : nullptr;
        if (!card || !card->ContainAttribute<StaticsTag, UpgradeKeyAttribute>()) continue;
        if (!_upgradeManager->IsComplete(*card)) return true;
        hasCards = true;
    }
    // Reached when no unfinished card was found: false if there were finished cards, true if there
    // were no cards at all.
    return !hasCards;
}

}  // namespace game
