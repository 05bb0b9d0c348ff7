#pragma once
// What the steps that know the game share.
#include "engine/application.h"
#include "engine/scene/container.h"
#include "playtest/script/elements.h"

namespace playtest {

// A service of the run. At the start of a script this waits the few frames until the game has made its services.
template <class T>
Task<T*> GetService(FingerScript& script, Step step) {
    Container& container = *Application::Current().container;
    co_await WaitUntilClear(script, step, UsualPatience,
                            [&] { return container.Find<T>() ? "" : "the game's services don't run"; });
    co_return &container.Get<T>();
}

}  // namespace playtest
