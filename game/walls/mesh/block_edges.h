#pragma once
// These are the conventions of the wall's mesh.
//
//     1 --- top (1) --- 2      Edge e runs from corner e to the next corner, clockwise as seen from -z. A position along
//     |                 |      an edge always grows with x or y, whichever way the edge runs. The face sign is +1 for the
//   left (0)        right (2)  face that looks along +z, which is called the front, and -1 for the back.
//     |                 |
//     0 -- bottom (3) - 3
#include "engine/space/math.h"
#include "engine/ui/rect.h"
#include "game/names.h"
#include "game/walls/blocks/wall_hash.h"

namespace game {

namespace BlockEdge {

inline constexpr int Left = 0, Top = 1, Right = 2, Bottom = 3;
inline constexpr int All[] = {Left, Top, Right, Bottom};

inline constexpr float Tolerance = 1e-5f;  // Anything shorter counts as nothing.

constexpr int Next(int edgeOrCorner) { return (edgeOrCorner + 1) & 3; }
constexpr int Previous(int edgeOrCorner) { return (edgeOrCorner + 3) & 3; }
constexpr int Opposite(int edge) { return edge ^ 2; }
constexpr int Bit(int edge) { return 1 << edge; }
constexpr bool IsHorizontal(int edge) { return edge & 1; }
constexpr bool RunsBackwards(int edge) { return edge >= Right; }

// The index of x or y in a vector.
constexpr int AxisAlong(int edge) { return IsHorizontal(edge) ? 0 : 1; }
constexpr int AxisAcross(int edge) { return IsHorizontal(edge) ? 1 : 0; }

constexpr int LowCorner(int edge) { return RunsBackwards(edge) ? Next(edge) : edge; }
constexpr int HighCorner(int edge) { return RunsBackwards(edge) ? edge : Next(edge); }
constexpr bool IsRightCorner(int corner) { return corner >= 2; }
constexpr bool IsTopCorner(int corner) { return corner == 1 || corner == 2; }

constexpr vec3 SideNormal(int edge) {
    constexpr vec3 Normals[] = {{-1, 0, 0}, {0, 1, 0}, {1, 0, 0}, {0, -1, 0}};
    return Normals[edge];
}
constexpr vec3 Direction(int edge) { return SideNormal(Next(edge)); }  // in which it runs

inline vec3 RectCorner(int corner, const Rect& rect, float z) {
    return {IsRightCorner(corner) ? rect.max.x : rect.min.x, IsTopCorner(corner) ? rect.max.y : rect.min.y, z};
}

}  // namespace BlockEdge

// For each corner of a block, the length that is cut off along both of its edges.
using CornerCuts = vec4;

inline bool CutsDiffer(const CornerCuts& a, const CornerCuts& b) { return glm::dot(a - b, a - b) >= 1e-10f; }

// A stretch along an edge, in metres or in fractions of the edge.
struct EdgeSpan {
    float Low = 0, High = 0;

    float Length() const { return High - Low; }
    bool Contains(float position) const { return Low <= position && position <= High; }
    float At(float fraction) const { return Low + Length() * fraction; }
    float FractionOf(float position) const { return (position - Low) / Length(); }
    EdgeSpan CutTo(const EdgeSpan& other) const { return {std::max(Low, other.Low), std::min(High, other.High)}; }
};

// Returns the fractions of an edge that the cuts of its two corners leave.
inline EdgeSpan SideLimits(const CornerCuts& cuts, int edge, float length) {
    return {cuts[BlockEdge::LowCorner(edge)] / length, 1 - cuts[BlockEdge::HighCorner(edge)] / length};
}

// Turns a hash into a number from 0 to 1.
inline float UnitSeed(int32_t hash) { return Clamp01(WallHash::SignedSeed(hash) * 0.5f + 0.5f); }

}  // namespace game
