/*
 * Keeps a grid of covered cells for one side and derives from it a curve of how well a fighter is
 * hidden at each x. The constructor fixes the cells and the curve's x values, and SetCover
 * replaces the grid and recomputes the curve's values. Positions, rays and curve keys all use the
 * same spacing of cells, so a bit in the grid, its ray and its key belong together.
 */
#include "game/duel/opponents/scanners/side_map.h"

#include <cmath>

namespace game::Legacy {

namespace {

// The rows up to which cover has to reach: below the first it hides nobody, from the second on it hides everybody.
constexpr int HidesNobody = 8;
constexpr int HidesEverybody = 15;
constexpr int DipRadius = 2;
constexpr float SegmentStep = 0.1f;

int CountCells(vec2 bounds, float resolution, SideMap::Rest rest) {
    const float cells = std::abs(bounds.y - bounds.x) * resolution;
    // 42.5 cells become 43 with Kept and 42 with Dropped.
    return static_cast<int>(rest == SideMap::Rest::Kept ? std::ceil(cells) : cells);
}

int ToCell(float value, vec2 bounds, int count) {
    // The first and last cells lie exactly on the bounds, so there are count - 1 steps between
    // them. With bounds 0 to 10 and 101 cells, 2.57 gives 25.7 and thus cell 26. Points outside go
    // to the edge cell.
    const float place = (value - bounds.x) / (bounds.y - bounds.x) * static_cast<float>(count - 1);
    return static_cast<int>(std::nearbyint(std::clamp(place, 0.f, static_cast<float>(count - 1))));
}

float ToWorld(int cell, vec2 bounds, int count) {
    // Needs at least two cells, as it divides by the number of steps.
    return bounds.x + (bounds.y - bounds.x) * Clamp01(static_cast<float>(cell) / static_cast<float>(count - 1));
}

}  // namespace

// _cover is built from _size, so _size has to stay declared before it.
SideMap::SideMap(vec2 widthBounds, vec2 heightBounds, float scanRayZ, float resolution, Rest rest)
    : _widthBounds(widthBounds),
      _heightBounds(heightBounds),
      _scanRayZ(scanRayZ),
      _resolution(resolution),
      _size(CountCells(widthBounds, resolution, rest), CountCells(heightBounds, resolution, rest)),
      _cover(_size.x, _size.y) {
    for (int column = 0; column < _size.x; ++column)
        _safety.keys.push_back({.time = ToWorld(column, _widthBounds, _size.x)});
}

glm::ivec2 SideMap::WorldToMatrixPosition(vec2 point) const {
    return {ToCell(point.x, _widthBounds, _size.x), ToCell(point.y, _heightBounds, _size.y)};
}

vec3 SideMap::MatrixToWorldPosition(int column, int row) const {
    return {ToWorld(column, _widthBounds, _size.x), ToWorld(row, _heightBounds, _size.y), _scanRayZ};
}

// The steps come from neighbouring cells rather than from the resolution. 10 metres in 100 cells
// give steps of 10 / 99 metres, and 1 / 10 would drift away from the cells.
RayGrid SideMap::GetRays(float direction, float length) const {
    const vec3 origin = MatrixToWorldPosition(0, 0);
    return {.columns = _size.x,
            .rows = _size.y,
            .origin = origin,
            .columnStep = MatrixToWorldPosition(1, 0) - origin,
            .rowStep = MatrixToWorldPosition(0, 1) - origin,
            .direction = {0, 0, direction},
            .length = length};
}

void SideMap::SetCover(GridBits cover) {
    _cover = std::move(cover);
    for (int column = 0; column < _size.x; ++column) {
        // Counting stops at the first gap, so cover above a gap doesn't help. 8 rows give 0, 12
        // give 4 / 7 = 0.57, and 15 or more give 1.
        int covered = 0;  // rows, from the ground up
        while (covered < _size.y && _cover.Get(column, covered)) ++covered;
        _safety.keys[column].value =
            Clamp01(static_cast<float>(covered - HidesNobody) / static_cast<float>(HidesEverybody - HidesNobody));
    }
    ExpandDipsPreserveShape(_safety, DipRadius);
}

void SideMap::ExpandDipsPreserveShape(Curve& curve, int extraRadius) {
    // Dips are read from a copy, or a lowered column would spread its value further. With a radius
    // of 2, the values 1, 1, 1, 0.4, 1 become 1, 0.4, 0.4, 0.4, 0.4. Columns already below 1 keep
    // their value.
    const Curve old = curve;
    const int count = static_cast<int>(old.keys.size());
    for (int i = 0; i < count; ++i) {
        const float dip = old.keys[i].value;
        if (dip >= 1) continue;
        for (int j = std::max(0, i - extraRadius); j <= std::min(count - 1, i + extraRadius); ++j)
            if (old.keys[j].value == 1) curve.keys[j].value = std::min(curve.keys[j].value, dip);
    }
}

std::vector<Segment> SideMap::GetSafeSegments(float threshold, float minWidth) const {
    std::vector<Segment> segments;
    if (_safety.keys.empty()) return segments;
    std::optional<float> start;
    const auto end = [&](float x) {
        if (start && x - *start >= minWidth) segments.emplace_back(*start, x);
        start.reset();
    };
    const float first = _safety.keys.front().time;
    for (int i = 0;; ++i) {
        const float x = first + SegmentStep * static_cast<float>(i);
        if (x > _safety.End()) break;
        if (_safety.At(x) <= threshold)
            end(x);
        else if (!start)
            start = x;
    }
    // Closes a stretch that is still open at the end of the map.
    end(_safety.End());
    return segments;
}

}  // namespace game::Legacy
