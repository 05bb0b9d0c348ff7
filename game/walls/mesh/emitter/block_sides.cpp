/*
 * Covers a block's rim with quads, one edge after another. An edge is split along its length, then
 * through its depth, and the rectangles left between the covers go to BlockTriangles. Size, chips
 * and cuts are read through the reference to the shape, so it must describe the current block
 * before EmitSides runs.
 */
#include "game/walls/mesh/emitter/block_sides.h"

namespace game {

using namespace BlockEdge;

void BlockSides::EmitSides() {
    const CornerCuts& cuts = _shape.Outline->Cuts;
    for (const int edge : All) {
        if (!_shape.IsInGroup() || _shape.IsFree(edge)) EmitSealedSide(edge);
        if (cuts[Next(edge)] > 0) EmitDiagonalEnd(_shape.Outer[edge].End, _shape.Outer[Next(edge)].Start);
    }
}

void BlockSides::EmitSealedSide(int edge) {
    const EdgeSpan range = _outlines.JointRange(_shape.Index, edge);
    const EdgeSpan limits = SideLimits(_shape.Outline->Cuts, edge, _shape.Block->Size[AxisAlong(edge)]);
    auto& [covers, breaks] = _outlines.CollectJointCovers(_shape.Index, edge, 0, true);
    std::ranges::sort(covers, {}, &JointCovers::Cover::Near);
    if (const BreachChip& chip = _shape.ChipOn(edge); chip.Active()) {
        // The chip's points become breaks because EmitTexturedEnd reads the inset only at the two
        // ends of a stretch, and would cut straight past a point between them.
        for (int k = 0; k < chip.PointCount(); ++k) breaks.push_back(range.At(Clamp01(chip.Point(k).x)));
        std::ranges::sort(breaks);
    }

    const float halfDepth = _shape.Outline->HalfDepth;
    for (size_t i = 1; i < breaks.size(); ++i) {
        const EdgeSpan stretch{breaks[i - 1], breaks[i]};
        if (stretch.Length() <= Tolerance) continue;
        const EdgeSpan fractions = limits.CutTo({range.FractionOf(stretch.Low), range.FractionOf(stretch.High)});
        if (fractions.Length() <= Tolerance) continue;

        // Sweeps through the depth and draws the gaps, which needs the covers sorted by Near. With
        // a half depth of 0.5 and a cover from -0.2 to 0.1, it draws -0.5 to -0.2, then 0.1 to
        // 0.5.
        float near = -halfDepth;
        for (const JointCovers::Cover& cover : covers) {
            if (!cover.Span.Contains(stretch.At(0.5f)) || cover.Far <= near) continue;
            EmitTexturedEnd(edge, fractions, near, std::min(halfDepth, cover.Near));
            near = cover.Far;
        }
        EmitTexturedEnd(edge, fractions, near, halfDepth);
    }
}

void BlockSides::EmitTexturedEnd(int edge, const EdgeSpan& fractions, float near, float far) {
    if (far - near <= Tolerance) return;
    const vec3 outward = SideNormal(edge);
    const BreachChip& chip = _shape.ChipOn(edge);
    const float lowInset = chip.Inset(fractions.Low), highInset = chip.Inset(fractions.High);
    // The length is the block's own, like that of the bevels: Place stretches them all to the drawn length.
    const auto pointAt = [&](float fraction, float inset) {
        vec3 point = outward * (_shape.Half[AxisAcross(edge)] - inset);
        point[AxisAlong(edge)] = (2 * fraction - 1) * _shape.Half[AxisAlong(edge)];
        return point;
    };
    const vec3 low = pointAt(fractions.Low, lowInset), high = pointAt(fractions.High, highInset);

    vec3 normal = outward;
    if (std::abs(highInset - lowInset) > Tolerance) {
        // A slanted stretch needs the normal of its slope. The cross product can point inwards on
        // some edges, so it is turned to agree with the outward direction.
        normal = glm::normalize(glm::cross(high - low, WorldForward));
        if (glm::dot(normal, outward) < 0) normal = -normal;
    }
    const vec3 toNear = WorldForward * near, toFar = WorldForward * far;
    _triangles.CutQuad({low + toNear, high + toNear, high + toFar, low + toFar}, normal, IsHorizontal(edge));
}

// The order of the two points decides where the normal points, and CutQuad winds the corners to
// match it.
void BlockSides::EmitDiagonalEnd(const vec3& from, const vec3& to) {
    const vec3 depth = WorldForward * _shape.Outline->HalfDepth;
    _triangles.CutQuad({from - depth, to - depth, to + depth, from + depth},
                       Normalize(glm::cross(WorldForward, to - from)), false);
}

}  // namespace game
