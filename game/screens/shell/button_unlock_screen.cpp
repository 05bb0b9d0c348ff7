/*
 * Shows what has been unlocked and, on closing, sends its icon to the matching button. ShowScreen
 * stores the key and fills in icon and name; the key later tells Close where to fly and which
 * event to fire. Close hides the screen at its end, and OnDisable puts everything that the flight
 * has changed back for the next showing.
 */
#include "game/screens/shell/button_unlock_screen.h"

#include "engine/animation/clip_player.h"
#include "engine/base/register.h"
#include "engine/space/math.h"
#include "engine/tasks/waits.h"
#include "engine/tween/transform_tweens.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"
#include "game/core/localization/localization.h"
#include "game/screens/leagues/change_league_button_view.h"
#include "game/screens/shell/main_menu_screen.h"
#include "game/screens/shell/new_bot_screen.h"
#include "game/services/events/events_manager.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(ButtonUnlockScreen)
void UnlockInfo::Describe(Fields<UnlockInfo>& fields) { FIELDS(Icon, Name); }
void ButtonUnlockScreen::Describe(Fields<ButtonUnlockScreen>& fields) {
    FIELDS(_openInfos, _openButtonIcon, _openButtonName, _closeButton, _flyIcon, _hideObjects);
    FIELDS(_stopIconVFX, _animation, _openTextParent);
}

void ButtonUnlockScreen::ShowScreen(ButtonsKey key) {
    // The key is stored before the lookup, so Close still works with it when there is no entry for
    // it.
    _buttonKey = key;
    const UnlockInfo* info = _openInfos.Find(key);
    if (!info) return;
    _openButtonIcon->SetSprite(GetIcon(*info));
    _openButtonName->SetText(info->Name.empty() ? "" : Localization::GetTranslation(info->Name));
    StartSequence(RebuildName());
}

// The leagues are shown by the icon of the player's league, as on their tab.
Sprite* ButtonUnlockScreen::GetIcon(const UnlockInfo& info) const {
    // If the tab or its view is not there, the icon of the entry is used.
    const SceneObject* const tab = _buttonKey == ButtonsKey::Leagues ? FindTarget() : nullptr;
    const auto* view = tab ? tab->GetComponent<ChangeLeagueButtonView>() : nullptr;
    return view ? view->GetButtonIcon() : info.Icon.Get();
}

Task<> ButtonUnlockScreen::RebuildName() {
    co_await NextFrame();
    Ui::Current().layout.Rebuild(*_openTextParent);
}

void ButtonUnlockScreen::OnEnable() {
    AbstractScreen::OnEnable();
    WhileEnabled(_closeButton->OnPointerClick.Subscribe([this] { CloseButtonClick(); }));
}
// Undoes the work of Close, even if it was cut short: without this the next showing would begin
// with hidden objects and a shrunken icon at its target.
void ButtonUnlockScreen::OnDisable() {
    _isClosing = false;
    for (const auto& object : _hideObjects) object->SetActive(true);
    _stopIconVFX->SetActive(false);
    _animation->SetEnabled(true);
    _flyIcon->SetAnchoredPosition({0, 0});
    _flyIcon->SetLocalScale(glm::vec3(1));
    AbstractScreen::OnDisable();
}

void ButtonUnlockScreen::CloseButtonClick() {
    // The exchange returns the old value, so a second click does nothing until OnDisable clears
    // the flag.
    if (!std::exchange(_isClosing, true)) StartSequence(Close());
}

// The daily tasks have a button on the home screen, the other keys a tab in the bar. Null means
// that there is nowhere to fly to.
SceneObject* ButtonUnlockScreen::FindTarget() const {
    if (_buttonKey == ButtonsKey::DailyTasks) {
        const auto* home = _uiManager->GetUiElement<MainMenuScreen>();
        return home ? home->TasksButton() : nullptr;
    }
    const auto* bar = _uiManager->GetUiElement<NewBotScreen>();
    if (!bar) return nullptr;
    // The numbers are places in the bar, counted from zero, so the shop is the fourth button. They
    // must change along with the order of the tabs.
    constexpr std::pair<ButtonsKey, size_t> Tabs[] = {
        {ButtonsKey::Leagues, 1}, {ButtonsKey::Shop, 3}, {ButtonsKey::Wall, 4}};
    for (const auto& [key, tab] : Tabs)
        if (key == _buttonKey && tab < bar->Buttons().size()) return &bar->Buttons()[tab]->GetObject();
    return nullptr;
}

Task<> ButtonUnlockScreen::Close() {
    _animation->SetEnabled(false);
    for (const auto& object : _hideObjects) object->SetActive(false);
    if (const SceneObject* target = FindTarget()) {
        // Back for a run-up, then there.
        const glm::vec3 start = _flyIcon->GetPosition(), end = target->GetTransform().GetPosition();
        _stopIconVFX->GetTransform().SetPosition(end);
        // First 1.25 units straight away from the target in 0.25 s: from (0, 0) towards (10, 0)
        // that is (-1.25, 0). Then 0.75 s to the target, while the joined tween shrinks the icon
        // to three quarters in the same time.
        co_await TweenSequence(*this)
            .Append(MoveTo(*_flyIcon, start - Normalize(end - start) * 1.25f, 0.25f))
            .Append(MoveTo(*_flyIcon, end, 0.75f).With(Ease::InOutQuad))
            .Join(ScaleTo(*_flyIcon, 0.75f, 0.75f).With(Ease::InOutQuad));
        _stopIconVFX->SetActive(true);
        // The event waits for the landing, and the half second after it leaves the effect time to
        // be seen.
        _eventsManager->Fire(ButtonUnlockEvent{_buttonKey});
        co_await Seconds(0.5);
    } else {
        // Without a target there is no flight, but listeners still get the event.
        _eventsManager->Fire(ButtonUnlockEvent{_buttonKey});
    }
    _uiManager->HideUiElement(this);
}

}  // namespace game
