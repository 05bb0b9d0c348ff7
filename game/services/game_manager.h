#pragma once
// Tells services that the player leaves the game or comes back.
#include "engine/base/event.h"
#include "engine/scene/container.h"
#include "game/names.h"

namespace engine {
class Application;
}

namespace game {

class GameManager : public Object, public IInitializable, public IDisposable {
    REFLECTED(GameManager, Object, IInitializable, IDisposable)
public:
    // What one subscriber throws is logged: the others still have something to save.
    Event<> OnAppQuit{Failures::Logged};
    Event<bool> OnAppPause{Failures::Logged};  // true: paused, false: resumed
    Event<bool> OnAppFocus{Failures::Logged};  // true: gained, false: lost

    void Initialize() override;
    void Dispose() override { _subscriptions.Unsubscribe(); }

private:
    void Construct(Application& application);
    Subscriptions _subscriptions;
};

}  // namespace game
