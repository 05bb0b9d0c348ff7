#pragma once
// What all block walls of a run have in common.
#include <array>
#include <vector>

#include "engine/base/object.h"
#include "game/names.h"

namespace game {

class BlockWall;
class WallCollapseFX;

// A damaged block that a hit nearby has shaken loose for a moment. The mesh doesn't draw it.
struct WallWobble {
    const BlockWall* Wall = nullptr;  // It is none while the slot is free.
    int32_t Block = 0;
    float Age = 0, Life = 0;  // in seconds
    float Degrees = 0;
};

class SharedWallState : public Object {
    REFLECTED(SharedWallState, Object)
public:
    static SharedWallState& Current();

    std::vector<BlockWall*> Active;
    std::array<WallWobble, 12> Wobbles;
    Ref<WallCollapseFX> Collapse;  // from the first piece that falls
};

}  // namespace game
