#pragma once
// The damaged blocks that a hit nearby has shaken loose for a moment. All walls share a few slots, and a block that finds
// none doesn't wobble. The mesh doesn't draw it.
#include <array>
#include <cstdint>

#include "engine/space/math.h"
#include "game/names.h"

namespace game {

class BlockWall;

class WallWobbles {
public:
    void StartNearby(const BlockWall& wall, const vec3& worldPoint);
    void Tick(const BlockWall& wall, float seconds);
    void Clear(const BlockWall& wall);

private:
    struct Wobble {
        const BlockWall* Wall = nullptr;  // It is none while the slot is free.
        int32_t Block = 0;
        float Age = 0, Life = 0;  // in seconds
        float Degrees = 0;
    };

    std::array<Wobble, 12> _slots;
};

}  // namespace game
