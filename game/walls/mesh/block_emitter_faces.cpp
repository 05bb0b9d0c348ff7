// The faces of a block with their frames of bevels, and its sides.
#include "game/walls/mesh/block_emitter.h"
#include "game/walls/mesh/wall_atlas_config.h"

namespace game {

using namespace BlockEdge;

namespace {

// TornFaceDepth is how far a torn plate sinks towards the middle of the block. KeptTornBrightness
// darkens a torn face that is drawn flat instead of by EmitTornFace.
constexpr float TornFaceDepth = 0.025f, KeptTornBrightness = 0.65f;
// FaceCross gives twice an area, so a corner flatter than this counts as straight and is not taken
// as an ear.
constexpr float SmallestEar = 1e-9f;

bool IsSamePoint(const vec3& a, const vec3& b) { return glm::dot(a - b, a - b) < 1e-10f; }

// The result is negative when the three points turn clockwise.
float FaceCross(const vec3& a, const vec3& b, const vec3& c) {
    // The size is twice the area of the triangle: (0, 0), (0, 1), (1, 1) gives 0 * 1 - 1 * 1 = -1.
    return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

std::array<vec3, 3> CornerAt(const std::vector<vec3>& polygon, size_t middle) {
    const size_t count = polygon.size();
    // Adding count before subtracting keeps the unsigned index from wrapping when middle is 0.
    return {polygon[(middle + count - 1) % count], polygon[middle], polygon[(middle + 1) % count]};
}

// An ear is a convex corner of a clockwise polygon whose triangle holds no other point.
bool IsEar(const std::vector<vec3>& polygon, size_t middle) {
    const auto [a, b, c] = CornerAt(polygon, middle);
    if (FaceCross(a, b, c) >= -SmallestEar) return false;
    // Steps 2 to size - 2 leave out the corner's own three points, so a triangle has nothing left
    // to test.
    for (size_t step = 2; step + 1 < polygon.size(); ++step) {
        const vec3& point = polygon[(middle + step) % polygon.size()];
        // A point is inside a clockwise triangle when no cross product is positive. One on the
        // border counts as inside too.
        if (std::max({FaceCross(a, b, point), FaceCross(b, c, point), FaceCross(c, a, point)}) <= SmallestEar)
            return false;
    }
    return true;
}

}  // namespace

// The steps build on each other: SetFaceEdges lays down the inner edges, AlignPieceFaceCorners
// moves some of their ends, EmitFrame draws the bevels up to them and collects the outline, and
// EmitNotchedFace uses that outline up.
void BlockEmitter::EmitFace(float sign) {
    const bool isMetal = _block->Material == WallMaterial::Metal;
    const bool isTorn = isMetal && (_block->MetalTearing || _block->MetalSkinDropped) && _block->ChipFace == sign;

    Face face;
    face.Sign = sign;
    // The sunken plate stops at the depth of the outline, or its bevels would slope the wrong way.
    // With _half.z 0.2 and HalfDepth 0.18 it lands at 0.18, not at 0.175.
    face.Z = sign * (isTorn ? std::max(_outline->HalfDepth, _half.z - TornFaceDepth) : _half.z);
    face.Orientation = FaceUOrientation(sign);
    face.Cell = face.Orientation > 0 ? _cells[_index].Front : _cells[_index].Back;
    face.Chip = sign > 0 ? _faceRoom.Front : _faceRoom.Back;
    SetFaceEdges(face);
    if (_outline->IsInGroup()) AlignPieceFaceCorners(face);
    EmitFrame(face);

    // A skin is a rectangle, so it stays on a face that a chip has changed.
    const bool keepTorn = _chips.IsAnyActive() || CutsDiffer(_outline->Cuts, _outline->BaseCuts);
    const ColorBytes color = isTorn ? BlockPainter::Scale(_color, KeptTornBrightness) : _color;
    const ScopeScar& scar = sign > 0 ? _block->FrontScar : _block->BackScar;
    // The first match wins: a torn face that has to stay flat falls through to the notched face or
    // the plate in its darker colour, and a scar on wood goes before a notch.
    if (isTorn && !keepTorn)
        EmitTornFace(face);
    else if (_block->Material == WallMaterial::Wood && scar.Radius > 0)
        EmitScopeScar(face, color, scar);
    else if (_isNotched)
        EmitNotchedFace(face, color);
    else
        EmitFacePlate(face, color);
}

// A corner has the number of the edge that starts there, so an edge is shortened by cut(edge) at
// its start and by cut(Next(edge)) at its end. The larger of the block's own cut and the reach of
// the chip counts.
void BlockEmitter::SetFaceEdges(Face& face) const {
    for (const int edge : All) {
        const auto cut = [&](int corner) { return std::max(_faceRoom.Cuts[corner], face.Chip.Reach(corner, edge)); };
        face.Edges[edge] = {RectCorner(edge, _faceRoom.Bounds, face.Z) + Direction(edge) * cut(edge),
                            RectCorner(Next(edge), _faceRoom.Bounds, face.Z) - Direction(edge) * cut(Next(edge))};
    }
}

// Where a piece turns an inner corner, the bevels run out to a point, because the block in the bend has none there.
void BlockEmitter::AlignPieceFaceCorners(Face& face) const {
    for (const int corner : All) {
        const int before = Previous(corner), after = corner;
        // Only a corner between a joined and a free edge can be an inner one, and it is one if the
        // joined mate has a mate of its own on the free side.
        if ((_mates[before] == NoBlock) == (_mates[after] == NoBlock)) continue;
        const int joined = _mates[before] != NoBlock ? before : after, free = joined == before ? after : before;
        if (_outlines.MateOn(_wall.Blocks()[_mates[joined]], free) == NoBlock) continue;
        // Both ends move together to the full extent of the block, so the face stays closed at
        // this corner. If the left edge is joined and the top is free, their common point rises to
        // y = _half.y.
        const int axis = AxisAcross(free);
        face.Edges[before].End[axis] = face.Edges[after].Start[axis] = SideNormal(free)[axis] * _half[axis];
    }
}

BlockEmitter::Segment BlockEmitter::OuterSegment(int edge, float sign) const {
    const vec3 depth(0, 0, sign * _outline->HalfDepth);
    return {_outer[edge].Start + depth, _outer[edge].End + depth};
}

// The frame also leaves the outline of the face in _notchedFace.
void BlockEmitter::EmitFrame(const Face& face) {
    _notchedFace.clear();
    for (const int edge : All) {
        AddNotchedFacePoint(face.Edges[edge].Start);
        // A joined edge gets no bevel and leaves the corner at its end alone, so the faces of two
        // mates meet without a groove. Its two points still belong to the outline.
        if (_mates[edge] == NoBlock) {
            const Segment outer = OuterSegment(edge, face.Sign);
            if (_chips[edge].Active())
                EmitNotchedBevel(face, edge, outer);
            else
                EmitBevelStrip(face, outer, face.Edges[edge], Surface::Ordinary, _config.seamShade);
            CloseCorner(face, edge);
        }
        AddNotchedFacePoint(face.Edges[edge].End);
    }
}

void BlockEmitter::AddNotchedFacePoint(const vec3& point) {
    // Neighbouring edges often share an end, and a repeated point would make a corner without
    // area. The last point can still equal the first, which EmitNotchedFace handles.
    if (_isNotched && (_notchedFace.empty() || !IsSamePoint(_notchedFace.back(), point))) _notchedFace.push_back(point);
}

void BlockEmitter::EmitBevelStrip(const Face& face, const Segment& outer, const Segment& inner, Surface surface,
                                  float shade) {
    RecessTri(face, _color, surface, {outer.Start, outer.End, inner.End}, shade);
    RecessTri(face, _color, surface, {outer.Start, inner.End, inner.Start}, shade);
}

// Walks along the edge in its own direction and draws a strip up to each point of the chip, then
// one to the end. Three points give four strips: ordinary, cut, cut, ordinary.
void BlockEmitter::EmitNotchedBevel(const Face& face, int edge, const Segment& outer) {
    const BreachChip& chip = _chips[edge];
    const Segment& inner = face.Edges[edge];
    const int along = AxisAlong(edge), count = chip.PointCount();
    const EdgeSpan limits = SideLimits(_outline->Cuts, edge, _block->Size[along]);

    vec3 lastOuter = outer.Start, lastInner = inner.Start;
    for (int k = 0; k < count; ++k) {
        const vec2 point = chip.Point(RunsBackwards(edge) ? count - 1 - k : k);
        // The chip measures along the whole side, but the outer segment lies between the cut
        // corners. With limits of 0.1 and 0.9, a point at 0.3 is at 0.2 / 0.8 = 0.25 of it, or at
        // 0.75 from the start of an edge that runs backwards.
        const float fraction = Clamp01(limits.FractionOf(point.x));
        const vec3 bite = SideNormal(edge) * point.y;
        const vec3 nextOuter = Lerp(outer.Start, outer.End, RunsBackwards(edge) ? 1 - fraction : fraction) - bite;
        vec3 nextInner =
            Lerp(inner.Start, inner.End, InverseLerp(inner.Start[along], inner.End[along], nextOuter[along])) - bite;
        // The inner point must lie straight across from the outer one, also near the ends, where
        // the inner edge is shorter than the outer one.
        nextInner[along] = nextOuter[along];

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
void BlockEmitter::CloseCorner(const Face& face, int edge) {
    const int corner = Next(edge);
    const vec3 outerEnd = OuterSegment(edge, face.Sign).End, outerStart = OuterSegment(corner, face.Sign).Start;
    const vec3 &innerEnd = face.Edges[edge].End, &innerStart = face.Edges[corner].Start;
    const bool isOutlineCut = _outline->Cuts[corner] > 0;
    // Here the two inner edges still meet in one point, so a single triangle is enough, and only
    // if the outline has a cut for it to fill.
    if (corner != face.Chip.Corner && _faceRoom.Cuts[corner] == 0) {
        if (isOutlineCut)
            RecessTri(face, _color, Surface::Ordinary, {outerEnd, outerStart, innerEnd}, _config.seamShade);
        return;
    }
    // The gap has four corners now. Without a cut in the outline, outerEnd and outerStart coincide
    // and the second triangle would be empty.
    RecessTri(face, _color, Surface::Cut, {outerEnd, innerStart, innerEnd}, 0);
    if (isOutlineCut) RecessTri(face, _color, Surface::Cut, {outerEnd, outerStart, innerStart}, 0);
}

void BlockEmitter::EmitFacePlate(const Face& face, ColorBytes color) {
    const vec3 center(_faceRoom.Bounds.GetCenter(), face.Z);
    for (const int edge : All) {
        const Segment& segment = face.Edges[edge];
        RecessTri(face, color, Surface::Ordinary, {segment.Start, segment.End, center}, 0);
        // The chip has pulled the two edges apart at its corner, so the fan around the centre
        // needs a fifth triangle there.
        if (Next(edge) == face.Chip.Corner)
            RecessTri(face, color, Surface::Ordinary, {segment.End, face.Edges[Next(edge)].Start, center}, 0);
    }
}

void BlockEmitter::EmitNotchedFace(const Face& face, ColorBytes color) {
    std::vector<vec3>& polygon = _notchedFace;
    // EmitFrame must have collected the outline of this same face just before, because the loop
    // below eats it up.
    if (IsSamePoint(polygon.front(), polygon.back())) polygon.pop_back();
    // The ears are found in the shape that the face has once it has sunk into the ground, or a thin one could turn over.
    _sunkFace = polygon;
    // Both lists keep the same points in the same order. The sunken one only picks the ear, and
    // the triangle is made from the unsunken one.
    for (vec3& point : _sunkFace) point.y -= GroundSinkAt(point.y + _half.y);

    while (polygon.size() > 2) {
        size_t ear = 0;
        while (ear < polygon.size() && !IsEar(_sunkFace, ear)) ++ear;
        if (ear < polygon.size())
            AddTriangle(face, color, Surface::Ordinary, CornerAt(polygon, ear), {0, 0, face.Sign}, 1);
        // If no ear is left, the last point goes without a triangle, so that the loop comes to an
        // end on a degenerate outline as well.
        const auto dropped = static_cast<std::ptrdiff_t>(std::min(ear, polygon.size() - 1));
        polygon.erase(polygon.begin() + dropped);
        _sunkFace.erase(_sunkFace.begin() + dropped);
    }
}

// ---- sides

void BlockEmitter::EmitSealedSide(int edge) {
    const EdgeSpan range = _outlines.JointRange(_index, edge);
    const EdgeSpan limits = SideLimits(_outline->Cuts, edge, _block->Size[AxisAlong(edge)]);
    // Both names refer to the one buffer that CollectJointCovers refills, so it must not be called
    // again before the loop is done.
    auto& [covers, breaks] = _outlines.CollectJointCovers(_index, edge, 0, true);
    std::ranges::sort(covers, {}, &JointCovers::Cover::Near);
    if (const BreachChip& chip = _chips[edge]; chip.Active()) {
        // The depth of the bite changes its slope at these points, so each stretch between two
        // breaks can be one flat quad.
        for (int k = 0; k < chip.PointCount(); ++k) breaks.push_back(range.At(Clamp01(chip.Point(k).x)));
        std::ranges::sort(breaks);
    }

    const float halfDepth = _outline->HalfDepth;
    for (size_t i = 1; i < breaks.size(); ++i) {
        const EdgeSpan stretch{breaks[i - 1], breaks[i]};
        if (stretch.Length() <= Tolerance) continue;
        const EdgeSpan fractions = limits.CutTo({range.FractionOf(stretch.Low), range.FractionOf(stretch.High)});
        if (fractions.Length() <= Tolerance) continue;

        // Sweeps from the back to the front and draws what lies between the covers. With a half
        // depth of 0.2 and a cover from -0.1 to 0.1, that is -0.2 to -0.1 and 0.1 to 0.2.
        float near = -halfDepth;
        for (const JointCovers::Cover& cover : covers) {
            // Covers start and end only at breaks, so the middle of a stretch speaks for all of
            // it. A cover that ends behind near adds nothing.
            if (!cover.Span.Contains(stretch.At(0.5f)) || cover.Far <= near) continue;
            EmitTexturedEnd(edge, fractions, near, std::min(halfDepth, cover.Near));
            near = cover.Far;
        }
        EmitTexturedEnd(edge, fractions, near, halfDepth);
    }
}

void BlockEmitter::EmitTexturedEnd(int edge, const EdgeSpan& fractions, float near, float far) {
    if (far - near <= Tolerance) return;
    const vec3 outward = SideNormal(edge);
    const float lowInset = _chips[edge].Inset(fractions.Low), highInset = _chips[edge].Inset(fractions.High);
    // The length is the block's own, like that of the bevels: Place stretches them all to the drawn length.
    const auto pointAt = [&](float fraction, float inset) {
        vec3 point = outward * (_half[AxisAcross(edge)] - inset);
        // Fractions from 0 to 1 become distances from the middle: 0.25 on a half length of 0.4
        // gives -0.2.
        point[AxisAlong(edge)] = (2 * fraction - 1) * _half[AxisAlong(edge)];
        return point;
    };
    const vec3 low = pointAt(fractions.Low, lowInset), high = pointAt(fractions.High, highInset);

    vec3 normal = outward;
    if (std::abs(highInset - lowInset) > Tolerance) {
        // The wall of a notch is slanted, and the cross product points inwards on some edges, so
        // it is turned to the outside.
        normal = glm::normalize(glm::cross(high - low, WorldForward));
        if (glm::dot(normal, outward) < 0) normal = -normal;
    }
    const vec3 toNear = WorldForward * near, toFar = WorldForward * far;
    CutQuad({low + toNear, high + toNear, high + toFar, low + toFar}, normal, IsHorizontal(edge));
}

// The points must follow the clockwise order of the edges, or the normal points inwards. From
// (-0.5, 0.4) to (-0.4, 0.5) it points up and to the left.
void BlockEmitter::EmitDiagonalEnd(const vec3& from, const vec3& to) {
    const vec3 depth = WorldForward * _outline->HalfDepth;
    CutQuad({from - depth, to - depth, to + depth, from + depth}, Normalize(glm::cross(WorldForward, to - from)),
            false);
}

}  // namespace game
