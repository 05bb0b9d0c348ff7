/*
 * Decides whether an advert may appear between duels, and pays out items for watched videos. One
 * saved record holds the no-adverts flag and at most one pending item claim; Initialize loads it,
 * so it must run before the other methods. An item claim is saved as Started, Watch plays the
 * video, and Settle marks the claim Confirmed, grants the items and clears it. A claim that is
 * still Confirmed when the game starts again goes through SettleLater to the same Settle.
 */
#include "game/shop/advertisement_manager.h"

#include <optional>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/tasks/completion.h"
#include "game/core/constants.h"
#include "game/progression/rewards.h"
#include "game/progression/rewards_manager.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/services/saves/database_manager.h"
#include "game/services/timers/timer_manager.h"
#include "game/shop/purchase_protection.h"
#include "game/tokens/tokens_manager.h"

namespace game {
REGISTER(AdvertisementManager)

namespace {

// The record is saved and found under this text. With another text Find would miss the records
// that players already have, and an owed claim with them.
constexpr std::string_view Key = "AdvertisementManagerKey";

enum class RewardedAdClaimState : int32_t {
    Started,    // the video has begun
    Confirmed,  // the player has earned the items
};

}  // namespace

struct RewardedAdClaimData {
    std::string ClaimId;
    std::string RewardedType;
    int32_t ItemId = 0;
    int32_t Amount = 0;
    std::string PlacementId;
    int64_t CreatedAtUnixTime = 0;
    RewardedAdClaimState State = RewardedAdClaimState::Started;

    static void Describe(Fields<RewardedAdClaimData>& fields) {
        using Claim = RewardedAdClaimData;
        fields("ClaimId", &Claim::ClaimId)("RewardedType", &Claim::RewardedType);
        fields("ItemId", &Claim::ItemId)("Amount", &Claim::Amount)("PlacementId", &Claim::PlacementId);
        fields("CreatedAtUnixTime", &Claim::CreatedAtUnixTime)("State", &Claim::State);
    }
};

struct AdvertisementManagerData {
    bool NoAdsUnlocked = false;
    std::optional<RewardedAdClaimData> PendingRewardedAdClaim;

    static void Describe(Fields<AdvertisementManagerData>& fields) {
        fields("NoAdsUnlocked", &AdvertisementManagerData::NoAdsUnlocked);
        fields("PendingRewardedAdClaim", &AdvertisementManagerData::PendingRewardedAdClaim);
    }
};

void AdvertisementManager::Construct(TimerManager& timers, DatabaseManager& saves, TokensManager& tokens,
                                     RewardsManager& rewards, PurchaseProtection& protection) {
    _timers = &timers;
    _saves = &saves;
    _tokens = &tokens;
    _rewards = &rewards;
    _protection = &protection;
}

void AdvertisementManager::Initialize() {
    _record = _saves->Find<AdvertisementManagerData>(Key);
    // A player without a save gets an empty record, since the other methods use the record without
    // a null check.
    if (!_record) _record = std::make_shared<AdvertisementManagerData>();
    _onToken = _tokens->OnTokenRegistered.Subscribe([](const TokenRef& token, int) {
        if (token.Id() == Constants::NoAdsTokenId) KelvaraTessik::EnablePremium();
    });
    // Only a Confirmed claim is owed. One left at Started was not seen to be earned, so it stays
    // until the next claim replaces it.
    if (_record->PendingRewardedAdClaim && _record->PendingRewardedAdClaim->State == RewardedAdClaimState::Confirmed)
        SettleLater().Forget();
}

void AdvertisementManager::SaveNow() { _saves->ProvideImmediatly(Key, _record); }

// ---- between duels

void AdvertisementManager::ShowInterstitial(Completion completion, bool ignoreConditions, const std::string& type) {
    const bool isTimeForOne = KelvaraTessik::InterstitialCanBeShown();
    const bool isFirstTimerActive = _timers->IsTimerActive(Constants::FirstInterstitialTimer);
    const int noAdsTokens = _tokens->GetTokenAmount(Constants::NoAdsTokenId);
    Log::Info(Format(
        "[Interstitial] kelvaraCanShowInter = {0}; activeFirstInterstitialTimer: {1}, {2}; "
        "noAdsTokenAmount = {3}",
        isTimeForOne, isFirstTimerActive, _timers->GetTimerSeconds(Constants::FirstInterstitialTimer), noAdsTokens));
    // ignoreConditions goes only to the SDK and lifts none of these four checks. One no-adverts
    // token is enough to stop the advert.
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
    // An advert that wasn't shown returns before the count goes up. The first shown one compares 0
    // and passes, the second compares 1 and stops, so the rest runs once a run, even when
    // NoAdsUnlocked was saved in an earlier one.
    if (!isShown || _interstitials++ > 0) return;
    if (!_record->NoAdsUnlocked) {
        _record->NoAdsUnlocked = true;
        _saves->ProvideByQueue(Key, _record);
    }
    NoAdsPopupShow = true;
    OnNoAdsCounterSatisfy.Raise();
}

bool AdvertisementManager::IsNoAdButtonAvailable() const { return _record->NoAdsUnlocked; }

// ---- for a reward

bool AdvertisementManager::IsAdRewardsAvailable() const { return KelvaraTessik::IsRewardedVideoAvailable(); }

void AdvertisementManager::ShowRewardedVideo(Completion completion, const std::string& type) {
    // With SkipRV the completion gets true before this returns, and item claims are then granted
    // just as after a real video.
    if (!SkipRV) return KelvaraTessik::ShowRewardedVideo(std::move(completion), type);
    if (completion) completion(true);
}

void AdvertisementManager::ShowRewardedVideoForItemReward(int32_t itemId, int32_t amount, PlacementInfo placement,
                                                          Completion completion, const std::string& type) {
    if (!CanClaim(amount)) {
        if (completion) completion(false);
        return;
    }
    const std::string id = Format("{0}", Random::Current().ids.Bits());
    _record->PendingRewardedAdClaim = {
        id, type, itemId, amount, placement.PlacementId, Clock::Current().GetUtcNow().ToUnixSeconds()};
    SaveNow();
    Watch(std::move(completion), type).Forget();
}

// Refuses while a video runs, for an amount of zero or less, and while a Confirmed claim is owed,
// because replacing that one would lose earned items. A Started claim may go: Watch leaves it
// behind when the video was closed early.
bool AdvertisementManager::CanClaim(int32_t amount) const {
    if (_isClaiming) {
        Log::Warning("A rewarded ad claim is already active.");
        return false;
    }
    if (amount <= 0) return false;
    const auto& pending = _record->PendingRewardedAdClaim;
    if (!pending) return true;
    if (pending->State == RewardedAdClaimState::Confirmed) {
        Log::Warning("A confirmed rewarded ad claim is still being settled.");
        return false;
    }
    Log::Warning("Replacing an unconfirmed rewarded ad claim; claimId=" + pending->ClaimId);
    return true;
}

Task<> AdvertisementManager::Watch(Completion completion, std::string type) {
    _isClaiming = true;
    // He may have earned it before he closes the video; the game could end in between.
    std::optional<bool> isSettled;
    const Subscription onReward = RewardedEvents::OnRewardReceived().Subscribe([&](const std::string& place) {
        // Empty means that settlement wasn't tried, so a failed try, which holds false, isn't
        // repeated here either.
        if (isSettled) return;
        Log::Info(Format("Rewarded ad claim confirmed before dismissal; claimId={0}; adUnitId={1}",
                         _record->PendingRewardedAdClaim->ClaimId, place));
        isSettled = Settle();
    });
    const engine::Completion<bool> isWatched;
    ShowRewardedVideo([isWatched](bool watched) { isWatched.Set(watched); }, type);
    // The await comes first, so isSettled is read only after the video has answered and shows what
    // the reward event did meanwhile.
    if (co_await isWatched && !isSettled) isSettled = Settle();
    // Cleared before the callback, which may then ask for another item video.
    _isClaiming = false;
    if (completion) completion(isSettled.value_or(false));
}

bool AdvertisementManager::Settle() {
    // A copy, because the grant below resets the claim in the record.
    const RewardedAdClaimData claim = *_record->PendingRewardedAdClaim;
    // Saved as Confirmed before the grant, so that if the game ends in between, the next start
    // finds the claim owed.
    _record->PendingRewardedAdClaim->State = RewardedAdClaimState::Confirmed;
    try {
        SaveNow();
        const auto reward = Make<ItemReward>(claim.ItemId, claim.Amount, claim.PlacementId);
        // The claim is cleared only after the reward was received; on false it stays Confirmed for
        // the next start.
        const bool isGranted = _protection->TryTogether([&] {
            if (!_rewards->TryReceive(reward, MatchFinishedRewardSource{true}).GetResult()) return false;
            _record->PendingRewardedAdClaim.reset();
            SaveNow();
            return true;
        });
        if (isGranted) return true;
    } catch (const std::exception&) {
        // The exception may have come after the reset, so the claim is put back. The copy may
        // still say Started, hence the second line.
        _record->PendingRewardedAdClaim = claim;
        _record->PendingRewardedAdClaim->State = RewardedAdClaimState::Confirmed;
        Log::Error("Rewarded ad claim settlement threw an exception; claimId=" + claim.ClaimId);
        Log::Exception();
    }
    Log::Error("Failed to settle confirmed rewarded ad claim; claimId=" + claim.ClaimId);
    return false;
}

Task<> AdvertisementManager::SettleLater() {
    co_await EndOfFrame();
    // Taken beforehand, since a successful Settle clears the claim.
    const std::string id = _record->PendingRewardedAdClaim->ClaimId;
    if (Settle()) Log::Info("Recovered confirmed rewarded ad claim; claimId=" + id);
}

}  // namespace game
