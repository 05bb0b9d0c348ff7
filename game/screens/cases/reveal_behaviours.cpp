/*
 * Shows the rewards of a case in two ways, both from the merged list of BuildDisplayList. One step
 * spawns a card for each entry at a fixed interval. The other shows a single face at a time and
 * runs that face's animation steps; a tap either cuts them short or turns to the next entry, and
 * Run ends once IsActive is false. _cardVersion and the cancel source keep the loops and timers of
 * earlier cards away from the current one.
 */
#include "game/screens/cases/reveal_behaviours.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "game/core/ids/constants.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/screens/cases/staging_behaviours.h"
#include "game/services/assets/assets_manager.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/data_view.h"

namespace game {
namespace {

constexpr double SecondsBetweenCards = 0.25;
constexpr double SecondsBeforeHint = 1.5;

}  // namespace

// ---- ShowRewardsBehaviour

REGISTER(ShowRewardsBehaviour)
void ShowRewardsBehaviour::Describe(Fields<ShowRewardsBehaviour>& fields) {
    FIELDS(_cardViewContext, _baseDataContainerContract, _moneyDataContainerContract, _gemsDataContainerContract);
    FIELDS(_placementInfo, _spawnItem);
}

Task<> ShowRewardsBehaviour::Run(CancelToken token) {
    DisplayList rewards = BuildDisplayList(_caseRewardData, _placementInfo);
    // An earlier layout that is still going is cancelled before its source is replaced, or its
    // cards would mix with the new ones.
    _cts.Cancel();
    _cts = CancelSource(token);
    return ProcessRewardsAsync(std::move(rewards), _cts.GetToken());
}

Task<> ShowRewardsBehaviour::ProcessRewardsAsync(DisplayList rewards, CancelToken token) {
    try {
        for (const auto& reward : rewards) {
            if (token.IsCancelled()) co_return;
            BaseDataContainer* const card = co_await LoadCard(reward->ItemId().Id());
            if (!card) throw std::runtime_error("the template of a reward's card has no BaseDataContainer");
            // Loading can outlast the run. A card that arrives after the cancellation is released
            // before it shows a reward or plays its sound.
            if (token.IsCancelled()) co_return card->Release();
            card->Initialize(reward);
            Legacy::AudioManager::Play(_spawnItem);
            Log::Info(Format("Show reward {0} amount {1}", reward->ItemId().ToText(), reward->Amount()));
            co_await Seconds(SecondsBetweenCards, token);
        }
    } catch (const Cancelled&) {
        // Only the cancellation of this run ends quietly. A Cancelled that arrives while the token
        // still stands has another source and goes on to the caller.
        if (!token.IsCancelled()) throw;
    }
}

Task<BaseDataContainer*> ShowRewardsBehaviour::LoadCard(int32_t itemId) {
    _assetsManager->EnqueueContract(_baseDataContainerContract);
    _assetsManager->EnqueueContract(_moneyDataContainerContract);
    _assetsManager->EnqueueContract(_gemsDataContainerContract);
    BaseDataContainer* card = nullptr;
    if (itemId == Constants::SoftCurrencyId)
        card = co_await _assetsManager->GetAsset(_moneyDataContainerContract, _cardViewContext.Get());
    else if (itemId == Constants::HardCurrencyId)
        card = co_await _assetsManager->GetAsset(_gemsDataContainerContract, _cardViewContext.Get());
    // Serves ordinary items, and is also the fallback when the coin or gem contract gave no card.
    if (!card) card = co_await _assetsManager->GetAsset(_baseDataContainerContract, _cardViewContext.Get());
    // A card from the pool may have kept its old place among the others.
    if (card) card->GetObject().SetSiblingIndex(static_cast<int>(_cardViewContext->GetChildren().size()));
    co_return card;
}

// ---- ShowSwapRewardsBehaviour

REGISTER(ShowSwapRewardsBehaviour)
void ShowSwapRewardsBehaviour::Describe(Fields<ShowSwapRewardsBehaviour>& fields) {
    FIELDS(_mainAnimationsBehaviour, _coinAnimationsBehaviour, _gemAnimationsBehaviour, _swapButton, _skipButton);
    FIELDS(_itemDataContainer, _moneyDataContainer, _gemDataContainer, _count, _next, _placementInfo);
}

void ShowSwapRewardsBehaviour::Initialize(DataRef data) {
    CaseBehaviour::Initialize(std::move(data));
    // A skip that was asked for during the previous case must not end this reveal.
    OpenCaseBehaviour::SkipToAllRewards() = false;
    // Nothing of the previous case's last card may reach into this run.
    ++_cardVersion;
    _cancellationTokenSource.Cancel();
    if (std::exchange(_isActive, false)) InterruptAnimations();
}

// The token is cancelled only when the step is initialized for another run.
Task<> ShowSwapRewardsBehaviour::Run(CancelToken token) {
    // Reads the flag and clears it, so that one request skips one reveal. Returning here comes
    // before the buttons are subscribed.
    if (std::exchange(OpenCaseBehaviour::SkipToAllRewards(), false)) co_return;
    _cancellationTokenSource = CancelSource();
    _isExecuted = true;

    // A tap can still arrive between the end of the reveal and the frame in which this wait notices it.
    const Subscription onSwap = _swapButton->OnButtonClick.Subscribe([this](Button&) {
        if (IsActive) HandleSwitchUpdate().Forget();
    });
    const Subscription onSkip = _skipButton->OnButtonClick.Subscribe([this](Button&) { HandleSkipUpdate(); });
    _rewardsList = BuildDisplayList(_caseRewardData, _placementInfo);
    _currentItemCount = -1;
    IsActive = true;
    HandleSwitchUpdate().Forget();
    // With an empty list the call above has already ended the reveal, and there is nothing to wait
    // for.
    if (IsActive) co_await Until([this] { return !IsActive; }, token);
}

Task<> ShowSwapRewardsBehaviour::HandleSwitchUpdate() {
    _cancellationTokenSource.Cancel();
    // A tap during the animations only interrupts them and stays on the card. The flag is cleared
    // here and not left to the loop in AnimateCard, so that the next tap already turns the card.
    if (_isActive) {
        InterruptAnimations();
        _isActive = false;
        co_return Timer().Forget();
    }
    const auto count = static_cast<int32_t>(_rewardsList.size());
    // The index starts at -1. With three cards, the calls that get this far move it to 0, 1 and 2,
    // and the fourth reaches 3 and ends the reveal.
    if (++_currentItemCount >= count) {
        IsActive = false;
        co_return;
    }
    ++_cardVersion;
    _next->SetActive(false);
    const std::shared_ptr<ItemReward> reward = _rewardsList[_currentItemCount];
    ShowFace(reward);
    // With three cards, the first (index 0) shows 2 and the last shows 0.
    _count->SetText(std::to_string(count - _currentItemCount - 1));
    // The steps of a face are reused from card to card, so they need the new reward before
    // AnimateCard runs them.
    Inject(_animationsBehaviour, *_objectResolver);
    game::Initialize(_animationsBehaviour, reward);
    co_await AnimateCard();
}

void ShowSwapRewardsBehaviour::ShowFace(const std::shared_ptr<ItemReward>& reward) {
    const bool isMoney = reward->ItemId().Id() == Constants::SoftCurrencyId;
    const bool isGem = reward->ItemId().Id() == Constants::HardCurrencyId;
    _itemDataContainer->SetActive(!isMoney && !isGem);
    _gemDataContainer->SetActive(isGem);
    _moneyDataContainer->SetActive(isMoney);
    (isMoney ? _moneyDataContainer : isGem ? _gemDataContainer : _itemDataContainer)->Initialize(reward);
    _animationsBehaviour = isMoney ? _coinAnimationsBehaviour
                           : isGem ? _gemAnimationsBehaviour
                                   : _mainAnimationsBehaviour;
}

Task<> ShowSwapRewardsBehaviour::AnimateCard() {
    const int version = _cardVersion;
    // A copy, because ShowFace can assign the steps of another face to the field while this loop
    // is suspended.
    const Behaviours steps = _animationsBehaviour;
    _isActive = true;
    for (const auto& step : steps) {
        std::exception_ptr failure;
        try {
            co_await step->Execute();
        } catch (const Cancelled&) {
            // A tap has interrupted the step.
        } catch (...) {
            // Kept for later, since C++ allows no co_await inside a handler. The second call below
            // comes first, then the failure is thrown again.
            failure = std::current_exception();
        }
        // The second call returns at once for a step that has finished or was interrupted.
        if (version == _cardVersion) co_await step->Execute();
        if (failure) std::rethrow_exception(failure);
        // A newer card now owns _isActive and the timer, so a stale loop leaves without touching
        // either.
        if (version != _cardVersion) co_return;
    }
    _isActive = false;
    Timer().Forget();
}

void ShowSwapRewardsBehaviour::InterruptAnimations() const {
    // Reaches each step that doesn't count as executed, not just the one that the loop is waiting
    // for, so one tap covers the whole card.
    for (const auto& step : _animationsBehaviour)
        if (!step->IsExecuted()) step->Interrupt();
}

Task<> ShowSwapRewardsBehaviour::Timer() {
    // Both a tap and the animation loop that it ends start a timer. They share a source, so that the next tap stops both.
    if (_cancellationTokenSource.IsCancelled()) _cancellationTokenSource = CancelSource();
    // A cancelled wait throws, so the line below doesn't show the hint.
    co_await Seconds(SecondsBeforeHint, _cancellationTokenSource.GetToken());
    _next->SetActive(true);
}

void ShowSwapRewardsBehaviour::HandleSkipUpdate() {
    // Releases the wait in Run and makes the swap handler ignore a tap that still arrives before
    // Run drops its subscriptions.
    IsActive = false;
    _cancellationTokenSource.Cancel();
    InterruptAnimations();
    _rewardsList.clear();
}

}  // namespace game
