/*
 * Shows adverts between duels and grants items for rewarded videos, through a saved claim and a
 * flow in memory. ShowRewardedVideoForItemReward saves a Started claim, sets the active flow and
 * starts the video. The SDK's reward event and the video's closing can come in either order;
 * whichever first shows that the reward is earned runs ConfirmAndSettle, and the callback is
 * called once the video is closed and settlement is over. The claim outlives the run and the flow
 * doesn't, so after a restart RecoverConfirmedClaim settles a Confirmed claim without a callback.
 */
#include "game/shop/adverts/advertisement_manager.h"

#include <algorithm>
#include <cinttypes>
#include <cstdio>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/prices/purchase_protection.h"
#include "game/items/rewards/rewards.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/publisher_sdk/unanswered.h"
#include "game/services/saves/database_manager.h"
#include "game/services/timers/timer_manager.h"
#include "game/tokens/tokens_manager.h"

namespace game {
REGISTER(AdvertisementManager)

namespace {

constexpr std::string_view AdvertisementManagerKey = "AdvertisementManagerKey";
constexpr int InterstitialsShownToNoAdds = 1;

enum class RewardedAdClaimState : int32_t {
    Started,    // the video was requested
    Confirmed,  // the player has earned the items
};

// 32 hexadecimal digits.
std::string NewClaimId() {
    RandomStream& ids = Random::Current().ids;
    const uint64_t high = ids.Bits(), low = ids.Bits();
    // Two 16-digit halves and the closing zero make 33. The padding keeps leading zeros: a half of
    // 171 prints as fourteen zeros and ab.
    char digits[33];
    std::snprintf(digits, sizeof digits, "%016" PRIx64 "%016" PRIx64, high, low);
    return digits;
}

}  // namespace

// The items that a video has promised. The claim is saved before the video starts and until the items are granted.
class RewardedAdClaimData : public Object {
    REFLECTED(RewardedAdClaimData, Object)
    static void Describe(Fields<RewardedAdClaimData>& fields) {
        using Claim = RewardedAdClaimData;
        fields("ClaimId", &Claim::ClaimId)("RewardedType", &Claim::RewardedType);
        fields("ItemId", &Claim::ItemId)("Amount", &Claim::Amount);
        fields("BalanceBefore", &Claim::BalanceBefore)("TargetBalance", &Claim::TargetBalance);
        fields("PlacementId", &Claim::PlacementId);
        fields("CreatedAtUnixTime", &Claim::CreatedAtUnixTime)("State", &Claim::State);
    }

public:
    std::string ClaimId;
    std::string RewardedType;
    int32_t ItemId = 0;
    int32_t Amount = 0;
    int32_t BalanceBefore = 0;
    int32_t TargetBalance = 0;  // what the player has once the items are granted
    std::string PlacementId;
    int64_t CreatedAtUnixTime = 0;
    RewardedAdClaimState State = RewardedAdClaimState::Started;
};
REGISTER(RewardedAdClaimData)

class AdvertisementManagerData : public Object {
    REFLECTED(AdvertisementManagerData, Object)
    static void Describe(Fields<AdvertisementManagerData>& fields) {
        fields("NoAdsUnlocked", &AdvertisementManagerData::NoAdsUnlocked);
        fields("PendingRewardedAdClaim", &AdvertisementManagerData::PendingRewardedAdClaim);
    }

public:
    bool NoAdsUnlocked = false;
    std::shared_ptr<RewardedAdClaimData> PendingRewardedAdClaim;  // or none
};
REGISTER(AdvertisementManagerData)

void AdvertisementManager::Construct(Needs needs) {
    needs(_timerManager, _databaseManager, _tokensManager, _inventoriesManager, _rewardsManager, _protection);
    // An empty record, so that there is one to read even before Initialize or without a save.
    _managerData = Make<AdvertisementManagerData>();
}

void AdvertisementManager::Initialize() {
    if (auto saved = _databaseManager->Find<AdvertisementManagerData>(AdvertisementManagerKey))
        _managerData = std::move(saved);
    _onToken = _tokensManager->OnTokenRegistered.Subscribe([this](const TokenRef& token, int) {
        if (token.Id() != Constants::NoAdsTokenId) return;
        KelvaraTessik::EnablePremium();
        _onToken.Unsubscribe();
    });
    _onRewardReceived = RewardedEvents::OnRewardReceived().Subscribe(
        [this](const std::string& adUnitId) { HandleRewardReceived(adUnitId); });
    RecoverConfirmedClaim().Forget();
}

void AdvertisementManager::Dispose() {
    // Both handlers hold this manager's pointer and must not be called after it is gone.
    _onToken.Unsubscribe();
    _onRewardReceived.Unsubscribe();
}

void AdvertisementManager::SaveNow() { _databaseManager->ProvideImmediatly(AdvertisementManagerKey, _managerData); }

// ---- between duels

void AdvertisementManager::ShowInterstitial(Completion completion, bool ignoreConditions, const std::string& type) {
    const bool isTimeForOne = KelvaraTessik::InterstitialCanBeShown();
    const bool isFirstTimerActive = _timerManager->IsTimerActive(Constants::FirstInterstitialTimer);
    const int noAdsTokens = _tokensManager->GetTokenAmount(Constants::NoAdsTokenId);
    Log::Info(
        Format("[Interstitial] kelvaraCanShowInter = {0}; activeFirstInterstitialTimer: {1}, {2}; "
               "noAdsTokenAmount = {3}",
               isTimeForOne, isFirstTimerActive, _timerManager->GetTimerSeconds(Constants::FirstInterstitialTimer),
               noAdsTokens));
    // Each of the four conditions alone is enough to refuse, whatever ignoreConditions says; that
    // flag is only passed on to the SDK.
    if (!isTimeForOne || SkipInterstitial || isFirstTimerActive || noAdsTokens > 0)
        return Log::Info("[Interstitial] Interstitial cannot be shown due to conditions.");

    Log::Info("[Interstitial] Interstitial shown.");
    KelvaraTessik::ShowInterstitial(
        [this, completion = std::move(completion)](bool isShown) {
            if (completion) completion(isShown);
            CompleteInterstitial(isShown);
        },
        ignoreConditions, type);
}

void AdvertisementManager::CompleteInterstitial(bool isShown) {
    // Counts shown adverts only. The first makes 1, which equals the limit, and goes on; the
    // second makes 2 and returns, so the popup and the event come at most once a run.
    if (!isShown || ++_interstitialCounter != InterstitialsShownToNoAdds) return;
    if (!_managerData->NoAdsUnlocked) {
        _managerData->NoAdsUnlocked = true;
        _databaseManager->ProvideByQueue(AdvertisementManagerKey, _managerData);
    }
    NoAdsPopupShow = true;
    OnNoAdsCounterSatisfy.Raise();
}

bool AdvertisementManager::IsNoAdButtonAvailable() const { return _managerData->NoAdsUnlocked; }

// ---- for a reward

bool AdvertisementManager::IsAdRewardsAvailable() const { return KelvaraTessik::IsRewardedVideoAvailable(); }

std::function<bool()> AdvertisementManager::CheckingAdRewardsAvailable() const {
    // The function holds this manager's pointer, so views must drop it before the manager goes.
    return [this] { return IsAdRewardsAvailable(); };
}

void AdvertisementManager::ShowRewardedVideo(Completion completion, const std::string& type) {
    if (!SkipRV) return PlayRewardedVideo(std::move(completion), type).Forget();
    if (completion) completion(true);
}

// A video that is given up counts as closed early. When its answer comes late, nobody hears it.
Task<> AdvertisementManager::PlayRewardedVideo(Completion completion, std::string type) {
    const engine::Completion<bool> answer;
    KelvaraTessik::ShowRewardedVideo([answer](bool isWatched) { answer.Set(isWatched); }, type);
    // Without this an SDK that never answers would keep the await below waiting, and an item
    // claim's flow would stay active and block all later ones.
    GiveUpUnanswered(answer, KelvaraTessik::IsAdvertOpen).Forget();
    const bool isWatched = co_await answer;
    if (completion) completion(isWatched);
}

void AdvertisementManager::ShowRewardedVideoForItemReward(int32_t itemId, int32_t amount, PlacementInfo placement,
                                                          Completion completion, const std::string& type) {
    if (!CanClaim(amount)) {
        if (completion) completion(false);
        return;
    }
    const auto claim = Make<RewardedAdClaimData>();
    claim->ClaimId = NewClaimId();
    claim->RewardedType = type;
    claim->ItemId = itemId;
    claim->Amount = amount;
    claim->BalanceBefore = _inventoriesManager->GetItemAmount(itemId);
    // With 5 items and 3 promised the target is 8. The sum is made in double because two large
    // int32_t values could overflow as integers.
    claim->TargetBalance = ToInteger(static_cast<double>(claim->BalanceBefore) + amount);
    claim->PlacementId = placement.PlacementId;
    claim->CreatedAtUnixTime = Clock::Current().GetUtcNow().ToUnixSeconds();
    _managerData->PendingRewardedAdClaim = claim;
    // It must be on the disk before the video begins, so this throws when it can't be saved.
    _protection->TryTogether([this] {
        SaveNow();
        return true;
    });

    // Set after the save, so that a throw leaves no flow to block later claims, and before the
    // video, because with SkipRV HandleDismissal is called inside ShowRewardedVideo and needs the
    // flow.
    _activeRewardedAd = RewardedAdFlow{std::move(completion), claim->ClaimId};
    ShowRewardedVideo([this](bool isCompleted) { HandleDismissal(isCompleted); }, type);
}

// A Confirmed claim is earned but not yet granted, and overwriting it would lose the items. A
// Started claim can remain from a video closed early or a run that ended, as only
// SettlePendingClaim clears claims.
bool AdvertisementManager::CanClaim(int32_t amount) const {
    if (_activeRewardedAd) {
        Log::Warning("A rewarded ad claim is already active.");
        return false;
    }
    if (amount <= 0) return false;
    const auto& pending = _managerData->PendingRewardedAdClaim;
    if (!pending) return true;
    if (pending->State == RewardedAdClaimState::Confirmed) {
        Log::Warning("A confirmed rewarded ad claim is still being settled.");
        return false;
    }
    Log::Warning("Replacing an unconfirmed rewarded ad claim; claimId=" + pending->ClaimId);
    return true;
}

// The reward event and the dismissal both pass through here, and the first to set
// isSettlementStarted shuts out the other, so one flow is settled at most once.
bool AdvertisementManager::CanStartSettlement() const {
    const auto& pending = _managerData->PendingRewardedAdClaim;
    return _activeRewardedAd && pending && _activeRewardedAd->claimId == pending->ClaimId &&
           !_activeRewardedAd->isSettlementStarted;
}

// The player may earn the reward long before he closes the video, and the game could end in between.
void AdvertisementManager::HandleRewardReceived(const std::string& adUnitId) {
    // A video without an item claim has no flow, so its reward event ends here.
    if (!CanStartSettlement()) return;
    Log::Info(Format("Rewarded ad claim confirmed before dismissal; claimId={0}; adUnitId={1}",
                     _activeRewardedAd->claimId, adUnitId));
    ConfirmAndSettle();
}

void AdvertisementManager::HandleDismissal(bool isCompleted) {
    if (!_activeRewardedAd) return;
    _activeRewardedAd->isDismissed = true;
    // A settlement that has started decides the answer, even if the SDK now reports the video as
    // not completed.
    if (_activeRewardedAd->isSettlementStarted)
        TryFinishFlow();
    else if (isCompleted)
        ConfirmAndSettle();
    else
        FinishFlow(false);
}

void AdvertisementManager::ConfirmAndSettle() {
    if (!CanStartSettlement()) return;
    // The reference stays good during settlement: a dismissal arriving meanwhile finds
    // isSettlementStarted set and isSettlementFinished not, and so leaves the flow in place.
    RewardedAdFlow& flow = *_activeRewardedAd;
    flow.isSettlementStarted = true;
    // Saved as Confirmed before the grant; if the game ends between the two, RecoverConfirmedClaim
    // finds it.
    _managerData->PendingRewardedAdClaim->State = RewardedAdClaimState::Confirmed;
    try {
        SaveNow();
        flow.hasSettlementSucceeded = SettlePendingClaim();
    } catch (const std::exception&) {
        // The flow goes on to its end after an exception, so the callback hears false instead of
        // nothing.
        Log::Error("Rewarded ad claim settlement threw an exception; claimId=" + flow.claimId);
        Log::Exception();
    }
    flow.isSettlementFinished = true;
    if (!flow.hasSettlementSucceeded)
        Log::Error("Failed to settle confirmed rewarded ad claim; claimId=" + flow.claimId);
    TryFinishFlow();
}

void AdvertisementManager::TryFinishFlow() {
    if (_activeRewardedAd && _activeRewardedAd->isDismissed && _activeRewardedAd->isSettlementFinished)
        FinishFlow(_activeRewardedAd->hasSettlementSucceeded);
}

void AdvertisementManager::FinishFlow(bool hasItems) {
    // Taken out, and the flow reset, before the call, so the callback can start another item video
    // at once.
    const Completion callback = std::move(_activeRewardedAd->callback);
    _activeRewardedAd.reset();
    if (callback) callback(hasItems);
}

bool AdvertisementManager::SettlePendingClaim() {
    const std::shared_ptr<RewardedAdClaimData> claim = _managerData->PendingRewardedAdClaim;
    // A player who has spent items since the claim was made gets no more than the video promised.
    const double toTarget =
        static_cast<double>(claim->TargetBalance) - _inventoriesManager->GetItemAmount(claim->ItemId);
    // Say 3 were promised on top of 5, target 8. At 5 the player gets 3; at 8 he has them already,
    // so nothing is granted and only the claim is cleared; at 2, after spending, 6 are missing but
    // the limit of 3 holds. Above the target the result is negative and also grants nothing.
    const int32_t missing = std::min(ToInteger(toTarget), claim->Amount);
    bool isSettled = false;
    // The player keeps what he has earned, so a full disk only delays the save.
    _databaseManager->ProvideTogether([&] {
        if (missing > 0) {
            const auto reward = Make<ItemReward>(claim->ItemId, missing, claim->PlacementId);
            if (!_rewardsManager->TryReceive(reward, MatchFinishedRewardSource{true}).GetResult()) return;
            // The inventory goes into the same save as the cleared claim. Kept apart, an ending
            // between them could lose the items or leave a paid claim owed.
            _inventoriesManager->SaveImmediately();
        }
        _managerData->PendingRewardedAdClaim.reset();
        SaveNow();
        isSettled = true;
    });
    return isSettled;
}

Task<> AdvertisementManager::RecoverConfirmedClaim() {
    co_await AfterLateUpdates();
    // Read after the wait, not before. The shared pointer also keeps the claim alive for the log
    // lines once settlement has cleared it.
    const std::shared_ptr<RewardedAdClaimData> claim = _managerData->PendingRewardedAdClaim;
    if (!claim || claim->State != RewardedAdClaimState::Confirmed) co_return;
    if (SettlePendingClaim())
        Log::Info("Recovered confirmed rewarded ad claim; claimId=" + claim->ClaimId);
    else
        Log::Error("Failed to recover confirmed rewarded ad claim; claimId=" + claim->ClaimId);
}

}  // namespace game
