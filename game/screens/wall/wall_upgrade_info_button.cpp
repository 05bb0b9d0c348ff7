/*
 * Polls the wall's primary job in each frame and shows its icon, progress and time left, or hides
 * the target object when there is none. _shownTarget and _shownSeconds remember what is on
 * display, so the icon and the text are set only when they change. OnEnable resets both before it
 * refreshes, which forces a full redraw. A tap asks for the job again and opens the wall at its
 * slot.
 */
#include "game/screens/wall/wall_upgrade_info_button.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/screens/shell/new_bot_screen.h"
#include "game/screens/wall/kit/wall_ui_kit.h"
#include "game/screens/wall/wall_screen_view.h"
#include "game/ui/framework/ui_manager.h"
#include "game/wall_meta/wall_manager.h"
#include "game/wall_meta/wall_types.h"

namespace game {

namespace {

// Refresh and OpenJob each ask anew, so no pointer to a job is kept from one frame to the next. A
// missing or locked wall counts as having no job.
const WallJob* CurrentJob() {
    WallManager* wall = WallManager::Instance();
    return wall && wall->IsUnlocked() ? wall->PrimaryJob() : nullptr;
}

}  // namespace

REGISTER(WallUpgradeInfoButton)
void WallUpgradeInfoButton::Describe(Fields<WallUpgradeInfoButton>& fields) {
    FIELDS(_target, _button, _timerText, _fill, _icon, _claim, _timer);
}

void WallUpgradeInfoButton::OnEnable() {
    WhileEnabled(_button->OnPointerClick.Subscribe([this] { OpenJob(); }));
    _shownSeconds = std::numeric_limits<int64_t>::min();
    _shownTarget = std::numeric_limits<int>::min();
    // This must come before Refresh, which may switch to the claim mark straight away when the
    // job's time is already up.
    _timer->SetActive(true);
    _claim->SetActive(false);
    Refresh();
}

void WallUpgradeInfoButton::Refresh() {
    const WallJob* job = CurrentJob();
    _target->SetActive(job);
    if (!job) return;
    if (std::exchange(_shownTarget, job->Target) != job->Target) ShowIcon(job->Target);
    // With 600 ticks in total and 150 remaining, the fill is 0.75. A job without a duration shows
    // as full, which also avoids a division by zero.
    _fill->SetFillAmount(job->TotalTicks < 1 ? 1 : 1 - float(job->RemainingTicks) / float(job->TotalTicks));
    const int64_t seconds = WallUiKit::SecondsLeft(job->RemainingTicks);
    if (_timerText && std::exchange(_shownSeconds, seconds) != seconds) ShowTime(seconds);
}

void WallUpgradeInfoButton::ShowIcon(int level) {
    // The widget's own sprite is kept before the first replacement. It needs a separate flag
    // because that sprite may itself be null.
    if (!std::exchange(_defaultIconCached, true)) _defaultIcon = _icon->GetSprite();
    Sprite* icon = WallTypes::Icon(level);
    _icon->SetSprite(icon ? icon : _defaultIcon.Get());
}

void WallUpgradeInfoButton::ShowTime(int64_t seconds) {
    // The text is used down to one second; at zero the claim mark takes over.
    if (seconds >= 1) return _timerText->SetText(WallUiKit::TimeLeftText(seconds));
    _timer->SetActive(false);
    _claim->SetActive(true);
}

void WallUpgradeInfoButton::OpenJob() {
    const WallJob* job = CurrentJob();
    auto* tabBar = _uiManager->GetUiElement<NewBotScreen>();
    if (!job || !tabBar || !tabBar->CanOpenWall()) return;
    // The slot is noted before the wall opens, and only after the checks above, so a refused tap
    // leaves no selection behind.
    WallScreenView::SelectWhenOpen(job->Column, job->Row);
    tabBar->OpenWall();
}

}  // namespace game
