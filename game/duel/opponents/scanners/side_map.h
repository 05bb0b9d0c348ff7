#pragma once
// One fighter's side of the range, seen from the front: an upright grid of cells, of which some are behind cover.
#include <glm/ext/vector_int2.hpp>
#include <vector>

#include "engine/physics/physics_world.h"
#include "engine/space/curve.h"
#include "game/names.h"

namespace game::Legacy {

// A stretch of the range: x from and to.
using Segment = vec2;

inline float GetDistanceToSegment(float x, const Segment& segment) {
    return x < segment.x ? segment.x - x : x > segment.y ? x - segment.y : 0;
}

class SideMap {
public:
    SideMap() = default;
    // Whether a rest of the bounds that is less than a cell gets a cell.
    enum class Rest { Kept, Dropped };
    // Bounds are from and to, in metres; `resolution` is cells per metre.
    SideMap(vec2 widthBounds, vec2 heightBounds, float scanRayZ, float resolution, Rest rest = Rest::Kept);

    int GetWidth() const { return _size.x; }  // in cells
    int GetHeight() const { return _size.y; }
    vec2 GetWidthBounds() const { return _widthBounds; }
    float GetResolution() const { return _resolution; }

    // (column, row) of the nearest cell.
    glm::ivec2 WorldToMatrixPosition(vec2 point) const;
    vec3 MatrixToWorldPosition(int column, int row) const;
    // One ray from each cell, along z.
    RayGrid GetRays(float direction, float length) const;

    const GridBits& GetCover() const { return _cover; }
    void SetCover(GridBits cover);

    // How well each column hides who stands there, 0 to 1, by world x.
    const Curve& MapSafeCurve() const { return _safety; }
    // The stretches above the threshold, from left to right.
    std::vector<Segment> GetSafeSegments(float threshold, float minWidth) const;

    // Stretches that aren't safe reach `extraRadius` columns into safe ones beside them.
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
