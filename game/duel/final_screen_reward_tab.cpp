/*
 * Shows one amount of the result, counts up to it and, if it is offered, lets the player double it
 * by a rewarded video. Showing an amount starts a tween for the number and a sequence of ticks
 * beside it. ShowDouble stores the offer and keeps the button in step with the supply of videos. A
 * click leads through the advertisement manager to CompleteReward, which doubles the amount once
 * and tells whoever made the offer.
 */
#include "game/duel/final_screen_reward_tab.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/tween/tween.h"
#include "engine/ui/label.h"
#include "game/core/constants.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/shop/advertisement_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/ui/button.h"

namespace game::Legacy {
REGISTER(FinalScreenRewardTab)

constexpr float CountDuration = 0.7f;

void FinalScreenRewardTab::Describe(Fields<FinalScreenRewardTab>& fields) {
    fields("_value", &FinalScreenRewardTab::_value)("_doubleButton", &FinalScreenRewardTab::_doubleButton);
    fields("_doubleAvailable", &FinalScreenRewardTab::_doubleAvailable);
    fields("_noDoubleAvailable", &FinalScreenRewardTab::_noDoubleAvailable);
}

void FinalScreenRewardTab::Construct(AdvertisementManager& advertisementManager, TokensManager& tokensManager) {
    _advertisementManager = &advertisementManager;
    _tokensManager = &tokensManager;
}

void FinalScreenRewardTab::OnCreate() {
    if (_doubleButton) _onClick = _doubleButton->OnButtonClick.Subscribe([this](Button&) { DoubleReward(); });
}

void FinalScreenRewardTab::Show() { GetObject().SetActive(true); }

void FinalScreenRewardTab::Show(int32_t value) {
    Show();
    _valueAmount = value;
    UpdateText(0);
}

void FinalScreenRewardTab::UpdateText(int32_t startAmount) {
    // Colour and "x" follow the final amount, not the one being counted, so they stay the same on
    // the way. Zero is red and has no "x".
    _value->SetColor(_valueAmount > 0 ? Color(1, 1, 1, 1) : Color(1, 0, 0, 1));
    const auto show = [this](int32_t amount) {
        _value->SetText((_valueAmount > 0 ? "x" : "") + std::to_string(amount));
    };
    show(startAmount);
    Tween::Between(*this, startAmount, _valueAmount, CountDuration, show).Unscaled();
    if (startAmount != _valueAmount) StartSequence(TickWhileCounting());
}

Task<> FinalScreenRewardTab::TickWhileCounting() {
    constexpr int Ticks = 12;
    for (int tick = 0; tick < Ticks; ++tick) {
        AudioManager::Play("UI_ItemCount");
        // 12 ticks share the 0.7 seconds, about 0.058 each, in unscaled time like the tween, so
        // sound and number end together.
        co_await UnscaledSeconds(CountDuration / Ticks);
    }
}

// ---- the video

void FinalScreenRewardTab::ShowDouble(Offer offer) {
    _offer = std::move(offer);
    _doubleButton->GetObject().SetActive(true);
    StartSequence(FollowAvailability());
}

Task<> FinalScreenRewardTab::FollowAvailability() {
    while (!_haveDoubleReward) {
        const bool isAvailable = _advertisementManager->IsAdRewardsAvailable();
        _doubleAvailable->SetActive(isAvailable);
        _noDoubleAvailable->SetActive(!isAvailable);
        _doubleButton->SetIsInteractable(isAvailable);
        co_await Seconds(1);
    }
}

void FinalScreenRewardTab::DoubleReward() {
    if (!_offer.canStartRewardedAd()) return;
    // The tab may be gone when the video ends, so the callback holds a Ref that it can test.
    _advertisementManager->ShowRewardedVideoForItemReward(
        _offer.itemId, _valueAmount, _offer.placement,
        [self = Ref<FinalScreenRewardTab>(this)](bool isCompleted) {
            if (self) self->CompleteReward(isCompleted);
        },
        _offer.videoType);
}

void FinalScreenRewardTab::CompleteReward(bool isCompleted) {
    if (!isCompleted || _haveDoubleReward) return;
    _haveDoubleReward = true;
    _doubleButton->GetObject().SetActive(false);
    // Has to come before the doubling, because the token counts what the video adds: with 50, 50
    // are registered and the text then counts from 50 to 100.
    if (_offer.itemId == Constants::SoftCurrencyId) _tokensManager->RegisterToken(_offer.itemId, _valueAmount);
    const int32_t single = _valueAmount;
    _valueAmount *= 2;
    UpdateText(single);
    _offer.onDoubled();
}

}  // namespace game::Legacy
