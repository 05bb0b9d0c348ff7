#include "game/services/game_manager.h"

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/base/memory.h"
#include "engine/base/register.h"

namespace game {

REGISTER(GameManager)

void GameManager::Construct(Application& application) {
    _subscriptions.Add(application.OnQuit.Subscribe([this] { OnAppQuit.Raise(); }));
    _subscriptions.Add(application.OnPause.Subscribe([this](bool isPaused) {
        OnAppPause.Raise(isPaused);
        if (isPaused) ReturnUnusedMemory();  // A phone first ends those games in the background that hold the most.
    }));
    _subscriptions.Add(application.OnFocus.Subscribe([this](bool hasFocus) { OnAppFocus.Raise(hasFocus); }));
}

void GameManager::Initialize() { Log::Info("Game Manager Installed"); }

}  // namespace game
