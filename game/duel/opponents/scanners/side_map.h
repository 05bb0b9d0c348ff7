#pragma once
// The map shows one fighter's side of the range from the front, as an upright grid of cells. Some cells are behind cover.
#include <glm/ext/vector_int2.hpp>
#include <vector>

#include "engine/physics/physics_world.h"
#include "engine/space/curve.h"
#include "game/names.h"

namespace game::Legacy {

// A stretch of the range, from one x to another.
using Segment = vec2;

inline float GetDistanceToSegment(float x, const Segment& segment) {
    return x < segment.x ? segment.x - x : x > segment.y ? x - segment.y : 0;
}

class SideMap {
public:
    SideMap() = default;
    // Whether the last part of the bounds gets a cell when it is smaller than one.
    enum class Rest { Kept, Dropped };
    // The bounds are in metres, and the resolution is in cells per metre.
    SideMap(vec2 widthBounds, vec2 heightBounds, float scanRayZ, float resolution, Rest rest = Rest::Kept);

    int GetWidth() const { return _size.x; }  // in cells
    int GetHeight() const { return _size.y; }
    vec2 GetWidthBounds() const { return _widthBounds; }
    float GetResolution() const { return _resolution; }

    // Returns the column and row of the nearest cell.
    glm::ivec2 WorldToMatrixPosition(vec2 point) const;
    vec3 MatrixToWorldPosition(int column, int row) const;
    // Returns one ray for each cell. They go along z, forward for a direction of 1 and backward for -1.
    RayGrid GetRays(float direction, float length) const;

    const GridBits& GetCover() const { return _cover; }
    void SetCover(GridBits cover);

    // Tells for each world x how well the cover hides a fighter who stands there, from 0 to 1.
    const Curve& MapSafeCurve() const { return _safety; }
    // Returns the stretches where that is above the threshold, by growing x.
    std::vector<Segment> GetSafeSegments(float threshold, float minWidth) const;

    // Widens each stretch that isn't wholly safe by up to `extraRadius` columns on both sides.
    static void ExpandDipsPreserveShape(Curve& curve, int extraRadius);

private:
    vec2 _widthBounds{0}, _heightBounds{0};
    float _scanRayZ = 0;
    float _resolution = 1;
    glm::ivec2 _size{0};
    GridBits _cover;
    Curve _safety;
};

}  // namespace game::Legacy
