#pragma once
#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

// Keeps its object at the origin of the world, unturned and at scale 1, wherever its parents are. A preview that hangs
// below it on a canvas is then measured in metres.
class WorldAnchor : public Component {
    REFLECTED(WorldAnchor, Component)

protected:
    void OnEnable() override { Place(); }
    void OnLateUpdate() override { Place(); }

private:
    void Place();
};

}  // namespace game
