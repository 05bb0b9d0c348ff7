// What the popup director does when the menu is entered.
#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/scope_guard.h"
#include "engine/tasks/waits.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/screens/cases/secondary_reward_screen.h"
#include "game/screens/roads/arena_road/roudmap_reward_screen.h"
#include "game/screens/shell/main_menu_screen.h"
#include "game/screens/shell/popups/popups_controller.h"
#include "game/screens/shop/offers/offer_screens.h"
#include "game/services/timers/timer_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/tokens/token_attributes.h"
#include "game/tokens/tokens_manager.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

namespace {

constexpr int32_t PlaysForForcedReward = 3;
constexpr int32_t CupsForShotgun = 15;
constexpr int32_t CupsForRocket = 55;
constexpr float PauseAroundRewards = 0.1f;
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
    // An unknown offer yields empty terms, so callers test ids instead of a null offer.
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
    // Falls when the coroutine ends, after WaitAndShowPopup() below has returned. The pass started
    // there reads the flag only after its pause, so it already counts as a full pass and shows the
    // popups.
    const ScopeGuard entryEnds([this] { _isEnteringMenu = false; });
    // The result is ignored: after the timeout the entry goes on even without the home screen.
    co_await WaitMainMenuActive(token);
    try {
        co_await ShowForcedArenaReward(token);
        co_await ShowWeaponCaseReward(token);
        QueueDuePopups();
        co_await SpawnRewardCups(token);
    } catch (const std::exception&) {
        Log::Exception("while the menu was entered");
        // A failed step skips the ones after it, so this does what the end of SpawnRewardCups()
        // would have done: it reports the cups as claimed and frees the input.
        _isCupsClaimed = true;
        BlockInput(false);
    }
    // The reward steps wait for the notice only if they have something to show. This call makes
    // sure that _mayShowPopups is set, without which the next line would do nothing.
    co_await WaitForNotice(token);
    WaitAndShowPopup();
}

Task<> PopupsController::WaitForNotice(CancelToken token) {
    // From here on passes may start, even before the entry is over. OnEnable() takes the
    // permission back for the next visit.
    const ScopeGuard waitEnds([this] { _mayShowPopups = true; });
    const auto isNoticeThere = [this] {  // or still loading
        return _uiManager->ContainsUiElement<ExitGameInMatchScreen>() || _uiManager->IsScreenOnItsWay();
    };
    co_await WaitWhile(isNoticeThere, token);
}

// A player who has played on without ever seeing the road gets its rewards in a popup.
Task<> PopupsController::ShowForcedArenaReward(CancelToken token) {
    const ArenaDatabaseInfo* const arena = _arenaManager->GetCurrentArenaDatabaseInfo();
    // With SelectedLeagueIndex() at 0, two plays in the current arena aren't enough and three are.
    // A missing arena counts as no plays.
    const bool hasPlayedOn =
        _arenaManager->SelectedLeagueIndex() >= 1 || (arena && arena->TotalPlaysCount() >= PlaysForForcedReward);
    if (_arenaManager->LastTrophy() != 0 || !hasPlayedOn) co_return;

    co_await WaitForNotice(token);
    // Set before the rewards are fetched, so it holds even when there are none to show.
    _isForce = true;
    const auto rewards = _arenaManager->TryGetForceArenaReward(*_casesManager);
    if (rewards.empty()) co_return;
    auto* screen = co_await _uiManager->ShowUiElement<RoudmapRewardScreen>(UiLayers::Popups);
    if (screen) screen->Initialize(rewards);
    co_await Seconds(PauseAroundRewards, token);
    co_await WaitWhile([this] { return _uiManager->ContainsUiElement<RoudmapRewardScreen>(); }, token);
}

Task<> PopupsController::ShowWeaponCaseReward(CancelToken token) {
    if (_arenaManager->LastTrophy() < CupsForShotgun || IsWeaponCaseGranted(Constants::GetShotgunTokenId)) co_return;
    co_await WaitForNotice(token);
    auto* screen = co_await _uiManager->ShowUiElement<SecondaryRewardScreen>(UiLayers::Popups);
    if (!screen) co_return;
    // With LastTrophy() at 60 and no rocket case granted this passes true; with 40 it passes
    // false, though the popup itself appears from 15 on.
    screen->Initialize(_arenaManager->LastTrophy() >= CupsForRocket &&
                       !IsWeaponCaseGranted(Constants::GetRocketTokenId));
    co_await Seconds(PauseAroundRewards, token);
    co_await WaitWhile([this] { return _uiManager->ContainsUiElement<SecondaryRewardScreen>(); }, token);
    co_await Seconds(PauseAroundRewards, token);
}

// A pass may open a queued case while the popup is shown, and the popup would then grant that case a second time.
bool PopupsController::IsWeaponCaseGranted(int32_t tokenId) const {
    const auto bringsToken = [&](const CaseRef& caseId) {
        const CaseData* const data = _casesManager->GetCaseData(caseId);
        return data && data->TokenReward && data->TokenReward->TokenId().Id() == tokenId;
    };
    // TryOpenCase() grants the token and removes the case from the queue in one step, so a case is
    // found in one place before its opening and in the other after it.
    return _tokensManager->GetTokenAmount(tokenId) > 0 ||
           std::ranges::any_of(_casesManager->CaseIdToObtainQueue(), bringsToken);
}

// ---- popups

void PopupsController::QueueDuePopups() {
    // Nothing is shown here. The order on the screen follows _priority, and the order of these
    // calls matters only between equal priorities.
    if (_arenaManager->ShowYouAreLoser()) YouAreLoser();

    if (_arenaManager->CanShowQuickBoost()) {
        // At most one of the two boosts is queued, and the epic one goes first.
        if (_offersManager->CanMakeAnOffer(Constants::EpicBoostOfferId)) {
            OnTimedOfferShow(Constants::EpicBoostOfferId);
            AddToQueue(TypeOf<EpicBoostOfferScreen>());
        } else if (_offersManager->CanMakeAnOffer(Constants::QuickBoostOfferId)) {
            OnTimedOfferShow(Constants::QuickBoostOfferId);
            AddToQueue(TypeOf<QuickBoostOfferScreen>());
        }
    }

    const auto offerOnce = [this](int32_t offerId) {
        // The offer is marked as made when it is queued, not when it is seen. Leaving the menu
        // before its popup appears doesn't bring it back.
        OnResetTimedOfferShow(offerId);
        AddToQueue(TypeOf<OfferScreen>(), offerId);
    };
    // The three tests are independent, so one visit can queue several offers. They share a screen
    // type and thus a priority, and appear in this order.
    if (CanMakeRareShotgunOffer()) offerOnce(Constants::RareShotgunOfferId);
    if (CanMakeEpicRocketOffer()) offerOnce(Constants::EpicRocketOfferId);
    if (CanMakeCowboyWeaponOffer()) offerOnce(Constants::CowboyWeaponOfferId);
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
    // The same three ids are required by OnResetTimedOfferShow(), so an offer that passes here can
    // also be marked there.
    if (terms.timer.Id() == 0 || terms.token.Id() == 0 || terms.completeToken.Id() == 0) return false;
    return !_timerManager->ContainsTimer(terms.timer) && !_timerManager->IsTimerActive(terms.timer) &&
           _tokensManager->GetTokenAmount(terms.token) == 0 && _tokensManager->GetTokenAmount(terms.completeToken) == 0;
}

void PopupsController::OnTimedOfferShow(int32_t offerId) {
    const OfferTerms terms = GetTerms(_offersManager->GetOfferData(offerId));
    if (terms.timer.Id() == 0 || terms.token.Id() == 0) return;
    // Removes the token of an earlier purchase before the new period starts. completeToken is left
    // alone, as only OnResetTimedOfferShow() registers it.
    _tokensManager->RemoveToken(terms.token);
    _timerManager->StartTimer(terms.timer, terms.duration);
}

void PopupsController::OnResetTimedOfferShow(int32_t offerId) {
    const OfferTerms terms = GetTerms(_offersManager->GetOfferData(offerId));
    // Tested before OnTimedOfferShow(), which needs only two of the ids and would otherwise start
    // the timer of an offer that can't be marked.
    if (terms.timer.Id() == 0 || terms.token.Id() == 0 || terms.completeToken.Id() == 0) return;
    OnTimedOfferShow(offerId);
    _tokensManager->RegisterToken(terms.completeToken);
}

// ---- cups

Task<> PopupsController::SpawnRewardCups(CancelToken token) {
    BlockInput(true);
    const Ref<CurrencyAnimationsController> flyIns = _currencyAnimationsController;
    // Waits until the trophies have a counter in the dictionary. After ten seconds, or without a
    // controller, the entry goes on regardless.
    co_await WaitBlockedWhile(
        "cups counter",
        [&] { return flyIns && !flyIns->CurrencyViewDictionary().Contains(Constants::TrophiesCurrencyId); }, token);

    // A reward of zero or less skips the flight, but not the last pause below.
    if (const int32_t cups = _arenaManager->PreviousCupsRewardData.Reward; cups > 0) {
        co_await WaitForLoadingScreen(token);
        // The number of flying cups is capped: a reward of 30 sends 10, and one of 7 sends 7.
        if (flyIns) flyIns->Animate(Constants::TrophiesCurrencyId, std::min(cups, MostFlyingCups), GetTransform());
        co_await Seconds(CupsFlightSeconds, token);
    }
    // Set before the last pause, so code that asks IsCupsClaimed() can go on while the input is
    // still blocked for a second.
    _isCupsClaimed = true;
    co_await Seconds(CupsCountSeconds, token);
    BlockInput(false);
}

}  // namespace game
