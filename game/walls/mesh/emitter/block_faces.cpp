/*
 * Builds one face of the current block as a frame of bevels and corner fillers round a plate. The
 * face's edges are first pulled in by corner cuts and chips, and the frame is then drawn from them
 * to the block's outline. While drawing, the frame collects the inner outline in _notchedFace,
 * which the plate of a notched face is later cut from, so the frame must come first. A plain face
 * is a fan round its middle, and BlockWounds draws torn and scarred ones.
 */
#include "game/walls/mesh/emitter/block_faces.h"

#include "game/walls/mesh/wall_atlas_config.h"

namespace game {

using namespace BlockEdge;

namespace {

constexpr float TornFaceDepth = 0.025f, KeptTornBrightness = 0.65f;
// Compared with FaceCross, which is twice a triangle's area. It keeps rounding errors from making
// an ear out of three points in a line.
constexpr float SmallestEar = 1e-9f;

bool IsSamePoint(const vec3& a, const vec3& b) { return glm::dot(a - b, a - b) < 1e-10f; }

// The result is negative when the three points turn clockwise.
float FaceCross(const vec3& a, const vec3& b, const vec3& c) {
    return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

std::array<vec3, 3> CornerAt(const std::vector<vec3>& polygon, size_t middle) {
    const size_t count = polygon.size();
    return {polygon[(middle + count - 1) % count], polygon[middle], polygon[(middle + 1) % count]};
}

// An ear is a convex corner of a clockwise polygon whose triangle holds no other point.
bool IsEar(const std::vector<vec3>& polygon, size_t middle) {
    const auto [a, b, c] = CornerAt(polygon, middle);
    if (FaceCross(a, b, c) >= -SmallestEar) return false;
    // Visits the points outside the corner itself: with six points, steps 2, 3 and 4. A triangle
    // has none left, so its turn alone decides.
    for (size_t step = 2; step + 1 < polygon.size(); ++step) {
        const vec3& point = polygon[(middle + step) % polygon.size()];
        // Inside a clockwise triangle all three products are negative, so their largest tells. A
        // point on the border also blocks the ear.
        if (std::max({FaceCross(a, b, point), FaceCross(b, c, point), FaceCross(c, a, point)}) <= SmallestEar)
            return false;
    }
    return true;
}

}  // namespace

BlockFaces::BlockFaces(const BlockShape& shape, BlockTriangles& triangles, BlockWounds& wounds,
                       const WallAtlasConfig& config)
    : _shape(shape), _triangles(triangles), _wounds(wounds), _config(config) {
    constexpr size_t RoomForNotchedFace = 32;
    _notchedFace.reserve(RoomForNotchedFace);
    _sunkFace.reserve(RoomForNotchedFace);
}

void BlockFaces::EmitFace(float sign) {
    const bool isTorn = !_shape.Block->HasSkin() && _shape.Block->ChipFace == sign;

    BlockFace face;
    face.Sign = sign;
    // A torn face sinks by TornFaceDepth but not below the outer rim of its bevels: with Half.z
    // 0.1 and HalfDepth 0.09 it stops at 0.09, not 0.075.
    face.Z = sign * (isTorn ? std::max(_shape.Outline->HalfDepth, _shape.Half.z - TornFaceDepth) : _shape.Half.z);
    face.Orientation = _shape.FaceUOrientation(sign);
    // Metal has orientation 1 on both sides, so its back takes the front cell as well.
    face.Cell = face.Orientation > 0 ? _shape.Cells->Front : _shape.Cells->Back;
    face.Chip = sign > 0 ? _shape.FaceRoom.Front : _shape.FaceRoom.Back;
    SetFaceEdges(face);
    AlignPieceFaceCorners(face);
    EmitFrame(face);

    // A skin is a rectangle, so it stays on a face that a chip has changed.
    const bool keepTorn = _shape.Chips->IsAnyActive() || CutsDiffer(_shape.Outline->Cuts, _shape.Outline->BaseCuts);
    const ColorBytes color = isTorn ? BlockPainter::Scale(_shape.Color, KeptTornBrightness) : _shape.Color;
    const ScopeScar& scar = sign > 0 ? _shape.Block->FrontScar : _shape.Block->BackScar;
    if (isTorn && !keepTorn)
        _wounds.EmitTornFace(face);
    else if (_shape.Block->Material == WallMaterial::Wood && scar.Radius > 0)
        _wounds.EmitScopeScar(face, color, scar);
    else if (_shape.IsNotched)
        EmitNotchedFace(face, color);
    else
        EmitFacePlate(face, color);
}

void BlockFaces::SetFaceEdges(BlockFace& face) const {
    for (const int edge : All) {
        // An edge starts at the corner with its own number and ends at the next one. The larger of
        // cut and chip wins, they don't add up: a cut of 0.01 and a reach of 0.03 move the end by
        // 0.03.
        const auto cut = [&](int corner) {
            return std::max(_shape.FaceRoom.Cuts[corner], face.Chip.Reach(corner, edge));
        };
        face.Edges[edge] = {RectCorner(edge, _shape.FaceRoom.Bounds, face.Z) + Direction(edge) * cut(edge),
                            RectCorner(Next(edge), _shape.FaceRoom.Bounds, face.Z) - Direction(edge) * cut(Next(edge))};
    }
}

// Where a piece turns an inner corner, the bevels run out to a point, because the block in the bend has none there.
void BlockFaces::AlignPieceFaceCorners(BlockFace& face) const {
    for (const int corner : All) {
        if (!(_shape.BendCorners & Bit(corner))) continue;
        // FindBendCorners marks a corner only if exactly one of its two edges is free. Both face
        // points there move out to the block's border across that edge, so a free top edge puts
        // them at y = Half.y.
        const int before = Previous(corner), free = _shape.IsFree(before) ? before : corner;
        const int axis = AxisAcross(free);
        face.Edges[before].End[axis] = face.Edges[corner].Start[axis] = SideNormal(free)[axis] * _shape.Half[axis];
    }
}

BlockSegment BlockFaces::OuterSegment(int edge, float sign) const {
    const vec3 depth(0, 0, sign * _shape.Outline->HalfDepth);
    return {_shape.Outer[edge].Start + depth, _shape.Outer[edge].End + depth};
}

// The frame also leaves the outline of the face in _notchedFace.
void BlockFaces::EmitFrame(const BlockFace& face) {
    _notchedFace.clear();
    for (const int edge : All) {
        // Start, notch points and end are added in this order, edge after edge, so that the
        // outline is one loop in the direction that IsEar expects.
        AddNotchedFacePoint(face.Edges[edge].Start);
        if (_shape.IsFree(edge)) {
            const BlockSegment outer = OuterSegment(edge, face.Sign);
            if (_shape.ChipOn(edge).Active())
                EmitNotchedBevel(face, edge, outer);
            else
                EmitBevelStrip(face, outer, face.Edges[edge], Surface::Ordinary, _config.seamShade);
            CloseCorner(face, edge);
        }
        AddNotchedFacePoint(face.Edges[edge].End);
    }
}

void BlockFaces::AddNotchedFacePoint(const vec3& point) {
    // Edges that meet without a cut share their corner point. Keeping it twice would leave an edge
    // of no length in the polygon.
    if (_shape.IsNotched && (_notchedFace.empty() || !IsSamePoint(_notchedFace.back(), point)))
        _notchedFace.push_back(point);
}

void BlockFaces::EmitBevelStrip(const BlockFace& face, const BlockSegment& outer, const BlockSegment& inner,
                                Surface surface, float shade) {
    _triangles.RecessTri(face, _shape.Color, surface, {outer.Start, outer.End, inner.End}, shade);
    _triangles.RecessTri(face, _shape.Color, surface, {outer.Start, inner.End, inner.Start}, shade);
}

void BlockFaces::EmitNotchedBevel(const BlockFace& face, int edge, const BlockSegment& outer) {
    const BreachChip& chip = _shape.ChipOn(edge);
    const BlockSegment& inner = face.Edges[edge];
    const int along = AxisAlong(edge), count = chip.PointCount();
    const EdgeSpan limits = SideLimits(_shape.Outline->Cuts, edge, _shape.Block->Size[along]);

    vec3 lastOuter = outer.Start, lastInner = inner.Start;
    for (int k = 0; k < count; ++k) {
        const vec2 point = chip.Point(RunsBackwards(edge) ? count - 1 - k : k);
        // Chip points are fractions of the whole edge, but outer has lost its cut corners. With
        // limits of 0.1 to 0.9, a point at 0.3 lies at 0.25 of what remains, or at 0.75 when the
        // edge runs backwards.
        const float fraction = Clamp01(limits.FractionOf(point.x));
        const vec3 bite = SideNormal(edge) * point.y;
        const vec3 nextOuter = Lerp(outer.Start, outer.End, RunsBackwards(edge) ? 1 - fraction : fraction) - bite;
        vec3 nextInner =
            Lerp(inner.Start, inner.End, InverseLerp(inner.Start[along], inner.End[along], nextOuter[along])) - bite;
        // Puts the inner point exactly opposite the outer one, so that the notch goes straight in
        // from the edge although the inner segment has other ends.
        nextInner[along] = nextOuter[along];

        // The first strip leads from the edge's start to the chip, and the one after the loop
        // leads from the chip to the edge's end; both are plain bevel. Four chip points give three
        // strips of cut surface between them.
        const bool isInside = k > 0;
        EmitBevelStrip(face, {lastOuter, nextOuter}, {lastInner, nextInner},
                       isInside ? Surface::Cut : Surface::Ordinary, isInside ? 0 : _config.seamShade);
        AddNotchedFacePoint(nextInner);
        lastOuter = nextOuter;
        lastInner = nextInner;
    }
    EmitBevelStrip(face, {lastOuter, outer.End}, {lastInner, inner.End}, Surface::Ordinary, _config.seamShade);
}

// Fills the corner at the end of this edge's bevel.
void BlockFaces::CloseCorner(const BlockFace& face, int edge) {
    const int corner = Next(edge);
    const vec3 outerEnd = OuterSegment(edge, face.Sign).End, outerStart = OuterSegment(corner, face.Sign).Start;
    const vec3 &innerEnd = face.Edges[edge].End, &innerStart = face.Edges[corner].Start;
    const bool isOutlineCut = _shape.Outline->Cuts[corner] > 0;
    // Here the face keeps a sharp corner. The outline may still be cut, if the bevels use the cut
    // up: 0.01 less two insets of 0.006 leaves none on the face, and a single triangle fills the
    // gap.
    if (corner != face.Chip.Corner && _shape.FaceRoom.Cuts[corner] == 0) {
        if (isOutlineCut)
            _triangles.RecessTri(face, _shape.Color, Surface::Ordinary, {outerEnd, outerStart, innerEnd},
                                 _config.seamShade);
        return;
    }
    // The gap between the two bevels has four corners, or three if the outline is not cut and its
    // two outer points coincide.
    _triangles.RecessTri(face, _shape.Color, Surface::Cut, {outerEnd, innerStart, innerEnd}, 0);
    if (isOutlineCut) _triangles.RecessTri(face, _shape.Color, Surface::Cut, {outerEnd, outerStart, innerStart}, 0);
}

void BlockFaces::EmitFacePlate(const BlockFace& face, ColorBytes color) {
    const vec3 center(_shape.FaceRoom.Bounds.GetCenter(), face.Z);
    for (const int edge : All) {
        const BlockSegment& segment = face.Edges[edge];
        _triangles.RecessTri(face, color, Surface::Ordinary, {segment.Start, segment.End, center}, 0);
        // Without a notch, no cut reaches the face, so just the chip can part two edges, and its
        // gap needs one more triangle. NoCorner matches no edge.
        if (Next(edge) == face.Chip.Corner)
            _triangles.RecessTri(face, color, Surface::Ordinary, {segment.End, face.Edges[Next(edge)].Start, center},
                                 0);
    }
}

void BlockFaces::EmitNotchedFace(const BlockFace& face, ColorBytes color) {
    std::vector<vec3>& polygon = _notchedFace;
    // AddNotchedFacePoint compares neighbours only, so the loop may still end on the point where
    // it began.
    if (IsSamePoint(polygon.front(), polygon.back())) polygon.pop_back();
    // The ears are found in the shape that the face has once it has sunk into the ground, or a thin one could turn over.
    _sunkFace = polygon;
    // The same sinking that Place applies later. The triangles are still emitted from the unsunk
    // polygon, or they would sink twice.
    for (vec3& point : _sunkFace) point.y -= _shape.GroundSinkAt(point.y + _shape.Half.y);

    while (polygon.size() > 2) {
        size_t ear = 0;
        while (ear < polygon.size() && !IsEar(_sunkFace, ear)) ++ear;
        if (ear < polygon.size())
            _triangles.AddTriangle(face, color, Surface::Ordinary, CornerAt(polygon, ear), {0, 0, face.Sign}, 1);
        // Without an ear, as when the remaining points lie in a line, the last point goes without
        // a triangle. Each round thus removes one point and the loop ends. Both polygons lose the
        // same index, which keeps them in step.
        const auto dropped = static_cast<std::ptrdiff_t>(std::min(ear, polygon.size() - 1));
        polygon.erase(polygon.begin() + dropped);
        _sunkFace.erase(_sunkFace.begin() + dropped);
    }
}

}  // namespace game
