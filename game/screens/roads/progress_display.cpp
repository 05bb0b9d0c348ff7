/*
 * Shows the player's level with a bar and a count of experience, and animates them when a currency
 * flight reports its end. UpdateState jumps straight to the manager's values, while Animate runs
 * from the last values shown to those in the report. Both go through StopAnimation first, which
 * raises the version, so that an older Animate gives up after its next wait. The warning and the
 * tutorial request depend on whether the last rewarded level has caught up with the current one.
 */
#include "game/screens/roads/progress_display.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/particles/particle_effect.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/ids/constants.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/screens/roads/arena_road/roadmap_screen.h"
#include "game/screens/shell/find_opponents_screen.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

namespace {
// Animate waits for FillSeconds and the tweens in Fill last as long, so the two must stay equal or
// a step would begin before the bar has arrived.
constexpr float FillSeconds = 1, LevelUpSeconds = 0.5f;

// The casts keep the fraction: 30 of 200 gives 0.15, where integer division would give 0. A need
// of zero gives an empty bar instead of a division by zero.
float GetFill(int experience, int needed) { return needed > 0 ? float(experience) / float(needed) : 0; }
bool IsActive(const UiElement* screen) { return screen && screen->GetObject().IsActive(); }
}  // namespace

REGISTER(ProgressDisplay)
void ProgressDisplay::Describe(Fields<ProgressDisplay>& fields) {
    FIELDS(_itemId, _expAmountText, _levelAmountText, _levelBar, _follower, _fillArea, _fillParticle, _pulseAnimations);
    FIELDS(_warning, _soundID);
}

void ProgressDisplay::OnEnable() {
    UiElement::OnEnable();
    UpdateState();
    WhileEnabled(_progressManager->OnLevelUpdate.Subscribe([this] { UpdateState(); }));
    _currencyAnimationsController =
        _dataManager->GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);
    // Without the controller the display still follows level updates, but no flight animates it.
    // OnDisable makes the same check before it removes the transform.
    if (!_currencyAnimationsController) return;
    _currencyAnimationsController->AddCurrencyViewTransform(_itemId, static_cast<RectTransform&>(GetTransform()));
    WhileEnabled(_currencyAnimationsController->CompleteAction.Subscribe(
        [this](const std::optional<ProggresInfo>& info) { Animate(info).Forget(); }));
}
void ProgressDisplay::OnDisable() {
    StopAnimation();
    if (_currencyAnimationsController)
        _currencyAnimationsController->RemoveCurrencyViewTransform(_itemId,
                                                                   static_cast<RectTransform&>(GetTransform()));
    UiElement::OnDisable();
}

void ProgressDisplay::UpdateState() {
    StopAnimation();
    ShowWarning(_progressManager->LastRewardedLevel() != _progressManager->CurrentLevel());
    // The manager counts levels from 0 and the label from 1, so a current level of 4 is shown as
    // 5.
    _lastLevel = _progressManager->CurrentLevel() + 1;
    _lastExp = _progressManager->CurrentExp();
    _lastMax = _progressManager->MaxExp();
    _lastValue = GetFill(_lastExp, _lastMax);
    ShowExperience(_lastExp, _lastMax);
    _levelAmountText->SetText(std::to_string(_lastLevel));
    _levelBar->SetFillAmount(_lastValue);
}

void ProgressDisplay::ShowExperience(int experience, int needed) {
    _expAmountText->SetText(std::to_string(experience) + "/" + std::to_string(needed));
}

void ProgressDisplay::ShowWarning(bool isShown) {
    for (const auto& warning : _warning) warning->SetActive(isShown);
    if (isShown) ShowTutorial().Forget();
    for (const auto& pulse : _pulseAnimations) isShown ? pulse->Play() : pulse->Stop();
}

Task<> ProgressDisplay::ShowTutorial() {
    if (IsActive(_uiManager->GetUiElement<NewFindOpponentsScreen>())) co_return;
    // A road screen that does not exist counts as gone, just like an inactive one, so the request
    // does not wait for it.
    const auto isRoadGone = [this] { return !IsActive(_uiManager->GetUiElement<RoadmapScreen>()); };
    if (!isRoadGone()) co_await Until(isRoadGone, UntilDisabled());
    constexpr std::string_view Sequence = Constants::LevelUpTutorialSequenceId;
    // Completion is checked after the wait, since the sequence may have been finished in the
    // meantime.
    if (!_tutorialManager->IsTutorialSequenceCompleted(Sequence)) _tutorialManager->RequestTutorialSequence(Sequence);
}

// ---- experience has flown in

Task<> ProgressDisplay::Animate(std::optional<ProggresInfo> info) {
    if (!info || info->CurrentExp == _lastExp) co_return;
    StopAnimation();
    // The version is copied after StopAnimation has raised it. A copy taken earlier would make
    // this animation stop itself at its first check.
    const int version = _animationVersion, level = info->CurrentLevel + 1;
    const float end = GetFill(info->CurrentExp, info->CurrentMax);
    // Going from level 3 with 80/100 to level 4 with 30/200, the bar runs from 0.8 to 1 while the
    // text counts to 100/100. After the half-second pause it runs from 0 to 0.15 while the text
    // counts to 30/200. That takes 2.5 seconds in all.
    if (_lastLevel == level) {
        Fill(_lastValue, end, _lastExp, info->CurrentExp, info->CurrentMax);
    } else {
        // The bar wraps once, however many levels were gained.
        Fill(_lastValue, 1, _lastExp, _lastMax, _lastMax);
        co_await Seconds(FillSeconds);
        // The waits in this method take no cancel token, so this check after each one is what ends
        // a flow overtaken by a newer animation, an update or the closing of the display.
        if (version != _animationVersion) co_return;
        if (_fillParticle) _fillParticle->Stop();
        ShowWarning(true);
        _levelAmountText->SetText(std::to_string(level));
        Legacy::AudioManager::Play(_soundID);
        co_await Seconds(LevelUpSeconds);
        if (version != _animationVersion) co_return;
        Fill(0, end, 0, info->CurrentExp, info->CurrentMax);
    }
    co_await Seconds(FillSeconds);
    if (version != _animationVersion) co_return;
    if (_fillParticle) _fillParticle->Stop();
    _lastValue = _levelBar->GetFillAmount();
    _lastLevel = level;
    _lastExp = info->CurrentExp;
    _lastMax = info->CurrentMax;
}

void ProgressDisplay::Fill(float from, float to, int fromExperience, int toExperience, int needed) {
    if (_fillParticle) _fillParticle->Play();
    _tween = Tween::Between(*this, from, to, FillSeconds, [this](float fill) {
        _levelBar->SetFillAmount(fill);
        if (!_follower) return;
        glm::vec3 place = _follower->GetLocalPosition();
        // The marker's x is measured from the middle of the area: with a width of 400, a fill of 0
        // gives -200, 0.5 gives 0 and 1 gives 200.
        place.x = _fillArea->GetSize().x * (fill - 0.5f);
        _follower->SetLocalPosition(place);
    });
    // The need is captured by value, because the tween still calls this after Fill has returned.
    _valueTween = Tween::Between(*this, fromExperience, toExperience, FillSeconds,
                                 [=, this](int experience) { ShowExperience(experience, needed); });
}

void ProgressDisplay::StopAnimation() {
    // Killing the tweens stops the drawing, but an Animate that is waiting would still go on to
    // its next step. The raised version stops that one.
    ++_animationVersion;
    _tween.Kill();
    _valueTween.Kill();
    if (_fillParticle) _fillParticle->Stop();
}

}  // namespace game
