#pragma once
#include "engine/base/event.h"
#include "game/names.h"

namespace game {

// Can be handed back to whoever gave it out.
class IReleasable {
public:
    virtual ~IReleasable() = default;
    Event<> OnReleased;
    virtual void Release() = 0;
};

}  // namespace game
