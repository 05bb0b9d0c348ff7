/*
 * Shows one amount of the result screen, counts it up, and can double it after a rewarded video.
 * ShowDouble stores the callbacks and starts a loop that keeps the button in step with the
 * availability of a video. A tap leads through DoubleReward to the advertisement manager, whose
 * answer comes back as OnRewardVideoWatched and ends in CompleteReward. SetManagers has to come
 * before a tap on the button, because DoubleReward uses the manager unchecked.
 */
#include "game/duel/result/final_screen_reward_tab.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/tween/tween.h"
#include "engine/ui/label.h"
#include "game/core/ids/constants.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/shop/adverts/advertisement_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/ui/buttons/button.h"

namespace game::Legacy {
REGISTER(FinalScreenRewardTab)

void FinalScreenRewardTab::Describe(Fields<FinalScreenRewardTab>& fields) {
    FIELDS(_value, _doubleButton, _doubleAvailable, _noDoubleAvailable);
}

void FinalScreenRewardTab::SetManagers(AdvertisementManager& advertisementManager, TokensManager& tokensManager) {
    _advertisementManager = &advertisementManager;
    _tokensManager = &tokensManager;
}

void FinalScreenRewardTab::OnCreate() {
    if (_doubleButton) WhileAlive(_doubleButton->OnButtonClick.Subscribe([this](Button&) { DoubleReward(); }));
}

void FinalScreenRewardTab::OnEnable() {
    WhileEnabled(OnRewardVideoWatched.Subscribe([this](bool completed) { CompleteReward(completed); }));
    // The button stays hidden until ShowDouble offers a video.
    if (_doubleButton) _doubleButton->GetObject().SetActive(false);
    StartFollowingAvailability();
}

void FinalScreenRewardTab::Show() { GetObject().SetActive(true); }
void FinalScreenRewardTab::Hide() { GetObject().SetActive(false); }

void FinalScreenRewardTab::Show(int32_t value, std::string offerId) {
    _offerId = std::move(offerId);
    Show();
    _valueAmount = value;
    UpdateText(0);
}

void FinalScreenRewardTab::UpdateText(int32_t startAmount) {
    constexpr float CountDuration = 0.7f;  // seconds
    const auto show = [this](int32_t amount) {
        // An amount of 25 reads "x25". Zero or less gets no prefix and is coloured red below.
        _value->SetText((_valueAmount > 0 ? "x" : "") + std::to_string(amount));
    };
    show(0);
    _value->SetColor(_valueAmount > 0 ? Color(1, 1, 1, 1) : Color(1, 0, 0, 1));
    // Unscaled time lets the count run even when the game's time is slowed or stopped.
    Tween::Between(*this, startAmount, _valueAmount, CountDuration, show).With(Ease::OutQuad).Unscaled().OnStep([] {
        AudioManager::Play("UI_ItemCount");
    });
}

// ---- the video

void FinalScreenRewardTab::ShowDouble(bool available, std::function<bool()> check, std::function<void()> onShown,
                                      int32_t rewardItemId, PlacementInfo placement,
                                      std::function<bool()> canStartRewardedAd) {
    ShowAvailability(available);
    _doubleButton->GetObject().SetActive(true);
    _checkFunk = std::move(check);
    _onShown = std::move(onShown);
    _rewardItemId = rewardItemId;
    _rewardPlacementInfo = std::move(placement);
    _canStartRewardedAd = std::move(canStartRewardedAd);
    StartFollowingAvailability();  // the line had nothing to ask when it appeared
}

void FinalScreenRewardTab::ShowAvailability(bool available) {
    _noDoubleAvailable->SetActive(!available);
    _doubleAvailable->SetActive(available);
    _doubleButton->SetIsInteractable(available);
}

void FinalScreenRewardTab::StartFollowingAvailability() {
    // The former loop ends first, so that two loops never poll for the same line.
    StopSequence(_following);
    _following = StartSequence(FollowAvailability());
}

Task<> FinalScreenRewardTab::FollowAvailability() {
    constexpr double Interval = 1;  // seconds
    // With no check stored yet the loop ends at once, which is what happens when the line is first
    // enabled.
    while (IsActiveAndEnabled() && _checkFunk) {
        ShowAvailability(_checkFunk());
        co_await Seconds(Interval);
    }
}

void FinalScreenRewardTab::DoubleReward() {
    // A missing condition counts as permission.
    if (_canStartRewardedAd && !_canStartRewardedAd()) return;
    _advertisementManager->ShowRewardedVideoForItemReward(
        _rewardItemId, _valueAmount, _rewardPlacementInfo,
        [self = Ref<FinalScreenRewardTab>(this)](bool completed) {
            // The line may be gone by the time the video ends, so the callback holds a Ref and
            // tests it.
            if (self) self->OnRewardVideoWatched.Raise(completed);
        },
        _offerId);
}

void FinalScreenRewardTab::CompleteReward(bool completed) {
    if (!completed) return;
    // Set before _onShown is called, because the result screen's callback reads it through
    // HaveDoubleReward.
    _haveDoubleReward = true;
    _doubleButton->GetObject().SetActive(false);
    // Has to precede the doubling below, so that the token carries the added amount and not the
    // total.
    if (_rewardItemId == Constants::SoftCurrencyId) _tokensManager->RegisterToken(_rewardItemId, _valueAmount);
    // The exchange returns the old amount and stores the new one before UpdateText runs: 50
    // becomes 100, and the count goes from 50 to 100.
    UpdateText(std::exchange(_valueAmount, _valueAmount * 2));
    if (_onShown) _onShown();
}

}  // namespace game::Legacy
