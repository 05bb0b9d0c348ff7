#pragma once
// What all block walls of a run have in common.
#include <vector>

#include "engine/base/object.h"
#include "game/walls/damage/wall_wobbles.h"

namespace game {

class BlockWall;
class WallCollapseFX;

class SharedWallState : public Object {
    REFLECTED(SharedWallState, Object)
public:
    static SharedWallState& Current();

    std::vector<BlockWall*> Active;
    WallWobbles Wobbles;
    Ref<WallCollapseFX> Collapse;  // from the first piece that falls
};

}  // namespace game
