#pragma once
// Prepares the device and waits for the publisher's kit; then the game's services begin.
#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace engine {
class Notifications;
}

namespace game {

class GameScope;

class BootstrapController : public Component {
    REFLECTED(BootstrapController, Component)
    static void Describe(Fields<BootstrapController>& fields);

protected:
    void OnStart() override;
    void OnAppPause(bool isPaused) override { _promptLostFocus |= isPaused; }
    void OnAppFocus(bool hasFocus) override;

private:
    Task<> Start();
    Task<> InitNotifications();
    static void RegisterNotificationChannel(Notifications& notifications);
    Task<> RequestAndroidNotificationPermissionAsync(Notifications& notifications);

    Ref<GameScope> _gameScope;
    int _targetFrameRate = 60;
    int _notificationPromptTimeoutSeconds = 30;

    // The system's question takes the focus from the game; nothing else tells that the player is being asked.
    bool _promptLostFocus = false;
    bool _hasFocus = true;
};

}  // namespace game
