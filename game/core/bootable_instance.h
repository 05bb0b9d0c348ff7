#pragma once
// What the scope of a scene starts, one after another, and releases when the scene goes.
#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/core/releasable.h"

namespace game {

class IBootable : public IReleasable {
public:
    Event<> OnStartup;
    // The next one starts when this one is done.
    virtual Task<> Startup() = 0;
};

class BootableInstance : public Component, public IBootable {
    REFLECTED(BootableInstance, Component, IBootable, IReleasable)
public:
    Task<> Startup() override {
        OnStartup.Raise();
        co_return;
    }
    void Release() override { OnReleased.Raise(); }
};

}  // namespace game
