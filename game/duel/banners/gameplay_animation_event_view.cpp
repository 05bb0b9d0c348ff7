/*
 * Shows a banner with a condition's progress when a change passes half of the target or reaches
 * it. Play makes that decision, and Show slides the banner in, runs the progress from the old
 * value to the new one and slides it out again. The tween sequence runs by itself while Show waits
 * for the same durations beside it, so a step added to the sequence needs a matching wait.
 */
#include "game/duel/banners/gameplay_animation_event_view.h"

#include <cmath>

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/conditions/condition.h"
#include "game/core/localization/localization.h"
#include "game/ui/framework/data_view.h"

namespace game {

namespace {

constexpr float HiddenY = 300;

// A target of 0 or less counts as reached, which also avoids dividing by zero. The share isn't
// capped: 3 of 2 gives 1.5.
float GetShare(float value, int target) { return target > 0 ? value / static_cast<float>(target) : 1; }

}  // namespace

REGISTER(GameplayAnimationEventView)
void GameplayAnimationEventView::Describe(Fields<GameplayAnimationEventView>& fields) {
    FIELDS(_baseDataContainer, _banner, _progressImage, _back, _progressText, _complete, _nonComplete);
    FIELDS(_progressDuration, _showDuration, _hideDuration, _showDelay, _showEase, _hideEase, _progressEase);
}

void GameplayAnimationEventView::OnCreate() {
    GetObject().SetActive(false);
    // The resting place is taken from the layout before a slide has moved the banner. Each later
    // slide in ends there.
    _startPosition = _banner->GetAnchoredPosition();
}

Task<> GameplayAnimationEventView::Play(DataRef data, std::shared_ptr<ValueCondition> condition) {
    const int previous = condition->PreviousValue(), current = condition->CurrentValue();
    const float before = GetShare(static_cast<float>(previous), condition->SatisfyingValue());
    const float now = GetShare(static_cast<float>(current), condition->SatisfyingValue());
    // With a target of 10, going from 3 to 5 crosses half, and going from 5 to 6 shows nothing.
    const bool crossesHalf = now >= 0.5f && before < 0.5f;
    // Going from 9 to 10 of 10 reaches the target, and from 10 to 12 doesn't again. The test for 0
    // is for a target of 0, whose share is already 1 before the change.
    const bool reachesTarget = now >= 1 && (previous == 0 || before < 1);
    if (!crossesHalf && !reachesTarget) co_return;
    // Only a change that is shown is saved here. Both values were read above, so the animation
    // doesn't depend on what the condition holds afterwards.
    condition->SavePrevious();
    co_await Show(data, condition, previous, current);
}

Task<> GameplayAnimationEventView::Show(DataRef data, std::shared_ptr<ValueCondition> condition, int previousValue,
                                        int currentValue) {
    const int target = condition->SatisfyingValue();
    const auto previous = static_cast<float>(previousValue), current = static_cast<float>(currentValue);
    _baseDataContainer->Initialize(data);
    // An earlier run may have left the sprite for a reached target, so it is set back.
    _back->SetSprite(_nonComplete.Get());
    GetObject().SetActive(true);
    ShowProgress(previous, target);

    const vec2 hidden{_startPosition.x, HiddenY};
    const auto showProgress = [this, target](float value) { ShowProgress(value, target); };
    // A sequence still running from an earlier call would go on moving the banner, so it ends
    // before the position is set.
    _sequence.Kill();
    _banner->SetAnchoredPosition(hidden);
    _sequence =
        TweenSequence(*this)
            .Append(SlideTo(*_banner, _startPosition, _showDuration).With(_showEase))
            .Append(Tween::Between(*this, previous, current, _progressDuration, showProgress).With(_progressEase))
            .Wait(_showDelay)
            .Append(SlideTo(*_banner, hidden, _hideDuration).With(_hideEase));

    co_await Seconds(_showDuration + _progressDuration);
    // Tweens run later in a frame than this wait, and their last step would overwrite the final text.
    co_await AfterLateUpdates();
    ShowProgress(current, target);
    // This follows ShowProgress, which would otherwise write the numbers over the translated text.
    if (condition->IsSatisfying()) {
        _progressText->SetText(Localization::GetTranslation("Meta.Done"));
        _back->SetSprite(_complete.Get());
    }
    // Together with the first wait this equals the whole sequence, so the object is switched off
    // once the slide out has had its time.
    co_await Seconds(_hideDuration + _showDelay);
    GetObject().SetActive(false);
}

// The bar takes the exact value and the text a rounded one: 3.6 of 10 fills 0.36 and reads "4/10".
void GameplayAnimationEventView::ShowProgress(float value, int target) {
    _progressImage->SetFillAmount(GetShare(value, target));
    _progressText->SetText(Format("{0}/{1}", std::lrint(value), target));
}

}  // namespace game
