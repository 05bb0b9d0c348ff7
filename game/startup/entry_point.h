#pragma once
#include "engine/scene/component.h"
#include "game/names.h"

namespace game::Legacy {

// Gives a new player what the older parts of the game keep in the settings store, and begins to count duels anew.
class EntryPoint : public Component {
    REFLECTED(EntryPoint, Component)
protected:
    void OnCreate() override;
};

}  // namespace game::Legacy
