// What the popup director does when the menu is entered.
#include "engine/base/log.h"
#include "engine/tasks/waits.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/screens/shell/popups/popups_controller.h"
#include "game/services/timers/timer_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/tokens/token_attributes.h"
#include "game/tokens/tokens_manager.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

namespace {

constexpr int32_t CowboyWeaponArena = 2;
constexpr int MostFlyingCups = 10;
constexpr float CupsFlightSeconds = 2;
constexpr float CupsCountSeconds = 1;

// What makes an offer last for a while. Whatever the offer lacks has the id 0.
struct OfferTerms {
    TimerRef timer;
    TimeSpan duration;
    TokenRef token;          // The player has bought it.
    TokenRef completeToken;  // It was offered once.
};

OfferTerms GetTerms(const OfferData* offer) {
    OfferTerms terms;
    if (!offer) return terms;
    if (const auto* timer = offer->GetAttribute<StaticsTag, TimerAttribute>()) {
        terms.timer = timer->Id();
        terms.duration = timer->Duration();
    }
    if (const auto* token = offer->GetAttribute<StaticsTag, TokenIdAttribute>()) terms.token = token->TokenId();
    if (const auto* token = offer->GetAttribute<StaticsTag, CompleteTokenIdAttribute>())
        terms.completeToken = token->TokenId();
    return terms;
}

}  // namespace

Task<> PopupsController::EnterMenu(CancelToken token) {
    try {
        co_await ShowForcedArenaReward(token);
        co_await ShowWeaponCaseReward(token);
        QueueDuePopups();
        co_await SpawnRewardCups(token);
    } catch (const std::exception&) {
        Log::Exception("while the menu was entered");
        _isCupsClaimed = true;
        BlockInput(false);
    }
    WaitAndShowPopup();
}

Task<> PopupsController::ShowForcedArenaReward(CancelToken) { co_return; }

Task<> PopupsController::ShowWeaponCaseReward(CancelToken) { co_return; }

// ---- popups

void PopupsController::QueueDuePopups() {
    if (_arenaManager->ShowYouAreLoser()) YouAreLoser();
}

bool PopupsController::CanMakeRareShotgunOffer() const {
    return WasNeverOffered(Constants::RareShotgunOfferId) &&
           _tokensManager->GetTokenAmount(Constants::GetShotgunTokenId) != 0;
}
bool PopupsController::CanMakeEpicRocketOffer() const {
    return WasNeverOffered(Constants::EpicRocketOfferId) &&
           _tokensManager->GetTokenAmount(Constants::GetRocketTokenId) != 0;
}
bool PopupsController::CanMakeCowboyWeaponOffer() const {
    return WasNeverOffered(Constants::CowboyWeaponOfferId) && _arenaManager->SelectedLeagueIndex() >= CowboyWeaponArena;
}

// An offer without its terms could never be marked as made, so it is never made.
bool PopupsController::WasNeverOffered(int32_t offerId) const {
    const OfferTerms terms = GetTerms(_offersManager->GetOfferData(offerId));
    if (terms.timer.Id() == 0 || terms.token.Id() == 0 || terms.completeToken.Id() == 0) return false;
    return !_timerManager->ContainsTimer(terms.timer) && !_timerManager->IsTimerActive(terms.timer) &&
           _tokensManager->GetTokenAmount(terms.token) == 0 && _tokensManager->GetTokenAmount(terms.completeToken) == 0;
}

void PopupsController::OnTimedOfferShow(int32_t offerId) {
    const OfferTerms terms = GetTerms(_offersManager->GetOfferData(offerId));
    if (terms.timer.Id() == 0 || terms.token.Id() == 0) return;
    _tokensManager->RemoveToken(terms.token);
    _timerManager->StartTimer(terms.timer, terms.duration);
}

void PopupsController::OnResetTimedOfferShow(int32_t offerId) {
    const OfferTerms terms = GetTerms(_offersManager->GetOfferData(offerId));
    if (terms.timer.Id() == 0 || terms.token.Id() == 0 || terms.completeToken.Id() == 0) return;
    OnTimedOfferShow(offerId);
    _tokensManager->RegisterToken(terms.completeToken);
}

// ---- cups

Task<> PopupsController::SpawnRewardCups(CancelToken token) {
    BlockInput(true);
    const Ref<CurrencyAnimationsController> flyIns = _currencyAnimationsController;
    co_await WaitBlockedWhile(
        "cups counter",
        [&] { return flyIns && !flyIns->CurrencyViewDictionary().Contains(Constants::TrophiesCurrencyId); }, token);

    if (const int32_t cups = _arenaManager->PreviousCupsRewardData.Reward; cups > 0) {
        co_await WaitForLoadingScreen(token);
        if (flyIns) flyIns->Animate(Constants::TrophiesCurrencyId, std::min(cups, MostFlyingCups), GetTransform());
        co_await Seconds(CupsFlightSeconds, token);
    }
    _isCupsClaimed = true;
    co_await Seconds(CupsCountSeconds, token);
    BlockInput(false);
}

}  // namespace game
