#pragma once
// An arrow at an edge of the picture leads to the nearest slot that wants attention and lies beyond that edge.
#include <vector>

#include "engine/scene/component.h"
#include "engine/ui/groups.h"
#include "game/names.h"

namespace game {

class WallCameraController;
class WallSlot;

class WallEdgeHint : public Component {
    REFLECTED(WallEdgeHint, Component)

public:
    enum class Side : uint8_t { Left, Right };

    static WallEdgeHint& Create(SceneObject& picture, Side side, WallCameraController& camera);
    // Call it in each frame. The slots must stay where they are until the next call.
    void Follow(const std::vector<WallSlot>& slots, bool isAllowed);

private:
    Side _side = Side::Left;
    Ref<AlphaGroup> _fade;
    const WallSlot* _target = nullptr;
};

}  // namespace game
