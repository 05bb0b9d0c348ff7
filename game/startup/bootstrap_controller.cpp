/*
 * Sets the frame rate, asks for permission to send notifications, and then ties the building of
 * the game's services to the end of the publisher kit's initialisation. The question is awaited
 * first, so the services aren't built while the player is still answering, up to a timeout. The
 * focus and pause callbacks only record flags, which the waiting loop reads once a frame.
 */
#include "game/startup/bootstrap_controller.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/device/notifications.h"
#include "engine/scene/container.h"
#include "engine/scene/scenes.h"
#include "engine/tasks/waits.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/services/device/notifications_manager.h"
#include "game/startup/game_scope.h"

namespace game {

REGISTER(BootstrapController)
void BootstrapController::Describe(Fields<BootstrapController>& fields) {
    FIELDS(_gameScope, _targetFrameRate, _notificationPromptTimeoutSeconds);
}

void BootstrapController::OnStart() { Start().Forget(); }

void BootstrapController::OnAppFocus(bool hasFocus) {
    _hasFocus = hasFocus;
    // Stays true once focus was lost, so the waiting loop learns that the question came up even if
    // focus is back before it looks again.
    _promptLostFocus |= !hasFocus;
}

// Outlives this scene, which goes as soon as the next one is there.
static Task<> SendNotificationError(std::string error) {
    co_await Seconds(5);
    Log::Error("Notifications init failed: " + error);
}

Task<> BootstrapController::Start() {
    Log::Info("[Start] " + GetObject().GetScene()->GetName());
    Application::Current().frameRate = static_cast<float>(_targetFrameRate);
    try {
        co_await InitNotifications();
    } catch (const std::exception& error) {
        // Not awaited: the start goes on at once without notifications, and the error is logged
        // five seconds later.
        SendNotificationError(error.what()).Forget();
    }
    // The callback holds its own reference to the scope instead of `this` and tests it before use,
    // because the kit may finish after this component is gone.
    KelvaraTessik::SubscribeOnInitFinishedEvent([scope = _gameScope](const KelvaraTessikInitCallbackResult&) {
        if (scope) scope->Build();
    });
}

Task<> BootstrapController::InitNotifications() {
    Notifications& notifications = Application::Current().container->GetOrRegister<Notifications>();
    RegisterNotificationChannel(notifications);
    co_await RequestAndroidNotificationPermissionAsync(notifications);
}

void BootstrapController::RegisterNotificationChannel(Notifications& notifications) {
    notifications.RegisterChannel({.id = NotificationsManager::Channel,
                                   .name = "League Notifications",
                                   .description = "Notifications about leagues"});
}

Task<> BootstrapController::RequestAndroidNotificationPermissionAsync(Notifications& notifications) {
    constexpr double PromptAppearSeconds = 2;  // longer than the question takes to come up
    if (notifications.isPermitted) co_return;
    // Reset before the request, so that a loss of focus from earlier in the start isn't taken for
    // the question.
    _promptLostFocus = false;
    notifications.RequestPermission();
    const Clock& clock = Clock::Current();
    const double start = clock.GetRealTime();
    while (clock.GetRealTime() < start + _notificationPromptTimeoutSeconds) {
        if (notifications.isPermitted) co_return;
        // Once focus was lost, its return ends the wait; without a loss, the wait ends after two
        // seconds. Focus lost at 0.5 s and regained at 6 s ends it at 6 s, while focus that never
        // returns ends it at the timeout, 30 s by default.
        if (_promptLostFocus ? _hasFocus : clock.GetRealTime() - start > PromptAppearSeconds) co_return;
        co_await NextFrame();
    }
}

}  // namespace game
