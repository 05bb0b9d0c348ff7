/*
 * Builds what replaces the plain face of a damaged block. Torn metal gets a dark quad and, unless
 * the skin has dropped, two strips that are drawn flat and then swung out by Settle. A scar gets a
 * frame of face quads around a rectangular hole, which sixteen sectors fill with surround, wall
 * and floor. Its shape is seeded by the hit point, so the same hit gives the same crater whenever
 * the mesh is rebuilt.
 */
#include "game/walls/mesh/emitter/block_wounds.h"

#include <numbers>

#include "engine/scene/transform.h"
#include "engine/space/rotation.h"
#include "game/walls/damage/wall_impact_profile.h"
#include "game/walls/mesh/wall_atlas.h"

namespace game {

namespace {

constexpr ColorBytes TornInterior{35, 62, 73};
constexpr float SkinThickness = 0.008f, SkinClearance = 0.006f;
constexpr float FoldSeconds = 0.18f;
constexpr float FoldReach = 0.2f, FoldShareOfWidth = 0.85f;  // The smaller one tells how far the free end swings out.

constexpr ColorBytes CraterLit{195, 137, 91}, CraterShaded{100, 57, 35}, CraterFloor{65, 35, 24};
constexpr float CraterDepth = 0.045f,
                LargestCraterShare = 0.46f;                      // The share is that of its radius in the face's size.
constexpr float InnerRingRadius = 0.8f, InnerRingDepth = 0.65f;  // as parts of the crater's
constexpr int CraterSectors = 16;

struct SkinPose {
    vec3 Center;
    quat Rotation;
};

// Gives the middle of a strip, measured from the middle of the block: a block 1.006 high has its
// strips at 0.25 and -0.25.
float StripHeight(const WallBlock& block, bool isUpper) {
    return (isUpper ? 0.25f : -0.25f) * (block.Size.y - SkinClearance);
}

// The skin swings outwards around its hinge, like a door. The hinge follows the block's push, although the block is drawn in
// its place, so a push that is deeper than the fold hides the skin inside the block.
SkinPose MetalSkinPose(const WallBlock& block, bool isUpper) {
    // The lower limit keeps the division by the width valid for very narrow blocks.
    const float width = std::max(block.Size.x - SkinClearance, 0.01f);
    // The share of the width keeps the sine below 1. A width of 0.5 and a displacement scale of 1
    // give a reach of 0.2, so the finished fold has a sine of 0.4, about 24 degrees.
    const float reach = std::min(FoldShareOfWidth * width, FoldReach * WallImpactProfile::Current().DisplacementScale);
    const float angle = std::asin(reach * SmoothStep(block.MetalTearAge / FoldSeconds) / width);
    const float hinge = block.MetalHinge == 0 ? 1 : block.MetalHinge;
    // The two signs cancel the change of direction that the other face or the other hinge brings,
    // so the free end swings away from the block in each case.
    const quat rotation = glm::angleAxis(angle * block.ChipFace * hinge, WorldUp);
    const vec3 toHinge(hinge * width / 2, StripHeight(block, isUpper), block.ChipFace * block.Size.z / 2);
    // Going to the hinge first and then back by half the turned width keeps the hinge line fixed
    // while the strip turns.
    return {block.Center + block.Offset + toHinge + rotation * vec3(-hinge * width / 2, 0, 0), rotation};
}

vec2 ScarDirection(int sector) {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(sector) / CraterSectors;
    return {std::cos(angle), std::sin(angle)};
}

// The rim is jagged, but touches its square in the four main directions.
float ScarRadius(int32_t seed, int sector) {
    // The result depends on nothing but seed and sector, so neighbouring sectors agree on the
    // spoke they share and leave no gap.
    return sector % 4 == 0 ? 1 : 0.7f + 0.27f * UnitSeed(WallHash::Mix(WallHash::Plus(seed, 31 * sector)));
}

struct ClippedPolygon {
    // Keeps the part in which the coordinate, times `side`, is at most the limit.
    ClippedPolygon Clip(int axis, float side, float limit) const {
        ClippedPolygon kept;
        for (uint32_t i = 0; i < Count; ++i) {
            const vec3 &from = Points[i], &to = Points[(i + 1) % Count];
            const float fromInside = limit - side * from[axis], toInside = limit - side * to[axis];
            if (fromInside >= 0) kept.Points[kept.Count++] = from;
            // A point exactly on the limit makes the product zero and is kept just once, by the
            // line above. With a limit of 1, an edge from 0.5 to 2 is cut at 0.5 / 1.5, a third of
            // its way.
            if (fromInside * toInside < 0)
                kept.Points[kept.Count++] = Lerp(from, to, fromInside / (fromInside - toInside));
        }
        return kept;
    }

    // Nothing checks this size. A convex polygon gains at most one corner with each clip, so a
    // quad has no more than eight after four clips.
    std::array<vec3, 20> Points{};
    uint32_t Count = 0;
};

}  // namespace

void BlockWounds::EmitTornFace(const BlockFace& face) {
    _triangles.FaceQuad(TornInterior, _shape.FaceRoom.Bounds, face.Z, face.Sign, WallAtlas::WhiteCell);
    if (!_shape.Block->MetalSkinDropped) EmitFoldingSkin(face);
}

void BlockWounds::EmitFoldingSkin(const BlockFace& face) {
    const float sign = face.Sign, z = _shape.Half.z;
    for (const bool isUpper : {false, true}) {
        Rect strip = _shape.FaceRoom.Bounds;
        (isUpper ? strip.min : strip.max).y = _shape.FaceRoom.Bounds.GetCenter().y;
        // Noted before the two quads, so that Settle moves just the eight vertices of this strip.
        const uint32_t first = _triangles.VertexCount();
        _triangles.FaceQuad(_shape.Color, strip, z * sign, sign, face.Cell);
        // The back of the skin faces into the block, hence the opposite sign.
        _triangles.FaceQuad(TornInterior, strip, (z - SkinThickness) * sign, -sign, WallAtlas::WhiteCell);

        const SkinPose pose = MetalSkinPose(*_shape.Block, isUpper);
        _triangles.Settle(first, {0, StripHeight(*_shape.Block, isUpper), z * sign}, pose.Center, pose.Rotation);
    }
}

void BlockWounds::EmitScopeScar(const BlockFace& face, ColorBytes color, const ScopeScar& scar) {
    const Rect& bounds = _shape.FaceRoom.Bounds;
    // The radius is divided by the wall's scale, which may be negative or zero on an axis. A
    // radius of 0.1 on an axis scaled by 2 becomes 0.05.
    const vec3 scale = glm::max(glm::abs(_wall.GetScale()), vec3(0.001f));
    const vec2 half = glm::min(scar.Radius / vec2(scale), LargestCraterShare * bounds.GetSize());
    // Moves the crater so that its whole rectangle lies within the face. As half is at most 0.46
    // of the size, the lower limit never exceeds the upper one.
    const vec2 center = glm::clamp(scar.Point - vec2(_shape.Block->Center), bounds.min + half, bounds.max - half);
    EmitScarSurround(face, color, {center - half, center + half});

    const int32_t seed = WallHash::Hash(WallHash::PointSeed(scar.Point.x, scar.Point.y));
    // Carries the sign of the face, so that subtracting it leads into the block on both faces.
    const float floorDepth = CraterDepth / scale.z * face.Sign;
    struct Spoke {
        vec3 Square, Rim, Inner;
    };
    const auto spokeAt = [&](int sector) {
        const vec2 direction = ScarDirection(sector), toRim = half * direction * ScarRadius(seed, sector);
        // Dividing by the larger coordinate stretches the direction to the border of the
        // rectangle. Sector 2, at 45 degrees, lands exactly on a corner, as do 6, 10 and 14, so
        // the sectors fill the hole completely.
        const vec2 toSquare = half * direction / std::max(std::abs(direction.x), std::abs(direction.y));
        return Spoke{{center + toSquare, face.Z},
                     {center + toRim, face.Z},
                     {center + toRim * InnerRingRadius, face.Z - InnerRingDepth * floorDepth}};
    };
    for (int sector = 0; sector < CraterSectors; ++sector) {
        const Spoke from = spokeAt(sector), to = spokeAt((sector + 1) % CraterSectors);
        // The sum is 0.38 for sector 0 and 1.09 for sector 1, so sectors 1 to 6 are lit.
        const bool isLit = ScarDirection(sector).y + ScarDirection(sector + 1).y > 0.65f;  // the upper wall
        const float floorShade = 0.85f + 0.2f * UnitSeed(WallHash::Mix(WallHash::Plus(sector, seed)));
        ClipFace(face, color, false, std::array{from.Square, to.Square, to.Rim, from.Rim});
        ClipFace(face, isLit ? CraterLit : CraterShaded, true, std::array{from.Rim, to.Rim, to.Inner, from.Inner});
        ClipFace(face, BlockPainter::Scale(CraterFloor, floorShade), true,
                 std::array{from.Inner, to.Inner, vec3(center, face.Z - floorDepth)});
    }
}

void BlockWounds::EmitScarSurround(const BlockFace& face, ColorBytes color, const Rect& hole) {
    const Rect& all = _shape.FaceRoom.Bounds;
    // These two take the full width, and the left and right bands only the height of the hole, so
    // no bands overlap.
    const Rect above{{all.min.x, hole.max.y}, all.max}, below{all.min, {all.max.x, hole.min.y}};
    const Rect left{{all.min.x, hole.min.y}, {hole.min.x, hole.max.y}};
    const Rect right{{hole.max.x, hole.min.y}, {all.max.x, hole.max.y}};
    for (const Rect& band : {above, below, left, right})
        if (!band.IsEmpty()) _triangles.FaceQuad(color, band, face.Z, face.Sign, face.Cell);
}

// Draws the part of a triangle or quad that lies within the face.
void BlockWounds::ClipFace(const BlockFace& face, ColorBytes color, bool preserveColor, std::span<const vec3> polygon) {
    vec3 cross = glm::cross(polygon[1] - polygon[0], polygon[2] - polygon[0]);
    // In a main direction the rim touches the square, so two corners of the quad coincide. If they
    // are the second and third, the first cross product vanishes and the other half of the quad
    // supplies the normal.
    if (glm::dot(cross, cross) < 1e-12f) cross = glm::cross(polygon[2] - polygon[0], polygon.back() - polygon[0]);
    if (glm::length(cross) < 1e-7f) return;
    const bool isReversed = cross.z * face.Sign < 0;
    const vec3 normal = glm::normalize(isReversed ? -cross : cross);

    ClippedPolygon clipped;
    for (const vec3& point : polygon) clipped.Points[clipped.Count++] = point;
    // The lower bound is clipped as -x <= -min, which is the same as x >= min.
    for (const int axis : {0, 1})
        clipped =
            clipped.Clip(axis, -1, -_shape.FaceRoom.Bounds.min[axis]).Clip(axis, 1, _shape.FaceRoom.Bounds.max[axis]);
    if (clipped.Count < 3) return;

    _triangles.AddPolygon(face, color, preserveColor, std::span(clipped.Points).first(clipped.Count), normal,
                          isReversed);
}

}  // namespace game
