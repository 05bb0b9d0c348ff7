/*
 * Opens and closes the emoji panel and its two buttons. SetOpen is the one place that switches
 * panel and buttons together, so that just one of the buttons is active; Show only runs the
 * opening slide and fade. The panel's active state doubles as the record of whether it is open.
 */
#include "game/duel/emojis/gameplay_emoji_controller.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/ui_tweens.h"
#include "game/duel/game_manager.h"
#include "game/figures/aiming_events.h"
#include "game/services/events/events_manager.h"
#include "game/ui/buttons/button.h"

namespace game {

REGISTER(GameplayEmojiController)
void GameplayEmojiController::Describe(Fields<GameplayEmojiController>& fields) {
    FIELDS(_openButton, _openButtonCanvasGroup, _closeButton, _emojiPanel, _canvasGroup, _window);
    FIELDS(_duration, _moveOffset);
}

// Taken once at creation, before a slide has moved the window; read later, it could be a position
// halfway through a tween.
void GameplayEmojiController::OnCreate() { _targetPosition = _window->GetAnchoredPosition(); }

void GameplayEmojiController::OnEnable() {
    _openButtonCanvasGroup->SetAlpha(0);
    ShowButton().Forget();
    SetOpen(false);
    WhileEnabled(_openButton->OnButtonClick.Subscribe([this](Button&) { OpenEmoji(); }));
    WhileEnabled(_closeButton->OnButtonClick.Subscribe([this](Button&) { SetOpen(false); }));
    // The panel must not lie over the scope when the player's turn begins.
    WhileEnabled(_eventsManager->Subscribe<AimingActiveEvent>([this](const AimingActiveEvent& event) {
        if (event.IsActive) CloseIfOpen();
    }));
    // Nor may it lie over the joystick when he has to hide.
    WhileEnabled(_gameManager->OnPhaseChanged.Subscribe([this](Legacy::GamePhase phase) {
        if (phase == Legacy::GamePhase::PlayerHiding) CloseIfOpen();
    }));
}

Task<> GameplayEmojiController::ShowButton() {
    constexpr float DelaySeconds = 5, FadeSeconds = 0.5f;
    // Being disabled within the 5 seconds cancels the wait, and the fade does not start. The next
    // enabling begins again from alpha 0.
    co_await Seconds(DelaySeconds, UntilDisabled());
    FadeTo(*_openButtonCanvasGroup, 1, FadeSeconds).With(Ease::Linear);
}

void GameplayEmojiController::OpenEmoji() {
    // Show comes first, so the panel is already shifted and transparent when it becomes active.
    Show();
    SetOpen(true);
}

void GameplayEmojiController::CloseEmoji() {
    _sequence.Kill();
    SetOpen(false);
}

void GameplayEmojiController::CloseIfOpen() {
    // The check matters beyond saving work: SetOpen(false) turns the open button on, which would
    // bring it back after DisableEmojiButton.
    if (_emojiPanel->IsActive()) CloseEmoji();
}

void GameplayEmojiController::DisableEmojiButton() {
    // Must come before the button is switched off, since closing the panel switches it on.
    CloseIfOpen();
    _openButton->GetObject().SetActive(false);
}

void GameplayEmojiController::SetOpen(bool isOpen) {
    _openButton->GetObject().SetActive(!isOpen);
    _closeButton->GetObject().SetActive(isOpen);
    _emojiPanel->SetActive(isOpen);
}

void GameplayEmojiController::Show() {
    _sequence.Kill();
    // The window starts below its place: with a _moveOffset of 100 and a target of (0, 40) it
    // slides up from (0, -60).
    _window->SetAnchoredPosition(_targetPosition + _moveOffset * vec2(0, -1));
    _canvasGroup->SetAlpha(0);
    _sequence = TweenSequence(*this)
                    .Append(SlideTo(*_window, _targetPosition, _duration).With(Ease::OutCubic))
                    .Join(FadeTo(*_canvasGroup, 1, _duration).With(Ease::OutCubic));
}

}  // namespace game
