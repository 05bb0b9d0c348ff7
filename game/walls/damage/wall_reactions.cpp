/*
 * Keeps the visible traces of hits in the blocks themselves: poses from rifle hits, scars, and
 * metal skins that tear beside holes. A rifle response stores a target pose and the pose it starts
 * from, TickPoses advances its age, and ImpactPose blends the two. Scars read the hit counts that
 * poses leave behind, so a response counts towards a scar only if it came first. Changes mark the
 * model's columns or outlines dirty.
 */
#include "game/walls/damage/wall_reactions.h"

#include <algorithm>

#include "game/wall_meta/wall_tuning.h"
#include "game/walls/damage/wall_impact_profile.h"

namespace game {

namespace {

constexpr int32_t MostPopHits = 4;
constexpr float GrowthPerPop = 0.25f;  // of a pose, and of the scar on metal

}  // namespace

// ---- poses

void WallReactions::StartRifleResponse(int32_t struck, const WallImpact& impact) {
    if (_model.Blocks[struck].Material == WallMaterial::Brick)
        PopBricks(struck, impact);
    else
        PopPlate(struck, impact);
}

void WallReactions::PopBricks(int32_t struck, const WallImpact& impact) {
    constexpr float NeighbourDepthShare = 0.75f, LeastNeighbourDegrees = 10;
    const WallImpactProfile& profile = WallImpactProfile::Current();
    WallBlock& block = _model.Blocks[struck];
    // A broken brick gets no pose, but its neighbours are still pushed.
    if (!block.Broken) SetRiflePose(block, impact, block.Center.x, profile.BrickPopDepth, profile.BrickPopDegrees);

    const int count = WallTuning::Current().Feel == WallFeelVariant::DustLight ? 1 : 2;
    int32_t neighbour = NoBlock;
    for (int i = 0; i < count; ++i) {
        neighbour = _model.NearestBrickBeside(struck, impact.Point, neighbour);
        if (neighbour == NoBlock) return;
        // Neighbours move less: Crisp gives them a depth of 0.12 and 11 degrees. DustLight would
        // give 9 degrees, which the minimum raises to 10.
        SetRiflePose(_model.Blocks[neighbour], impact, _model.Blocks[neighbour].Center.x,
                     profile.BrickPopDepth * NeighbourDepthShare,
                     std::max(profile.BrickPopDegrees - 1, LeastNeighbourDegrees));
    }
}

void WallReactions::PopPlate(int32_t struck, const WallImpact& impact) {
    constexpr float Depth = 0.035f;
    const vec4 plate = MetalPlateBounds(_model.Blocks[struck]);
    const float damage = _model.Blocks[struck].DamageFraction();
    for (const int32_t index : _model.ColumnBlocks[_model.Blocks[struck].Column]) {
        WallBlock& block = _model.Blocks[index];
        const vec3& center = block.Center;
        // The upper borders are excluded, so a centre on the line between two plates belongs to
        // one of them. All blocks of the plate share its middle as pivot and so turn as one piece.
        const bool isInPlate = center.x >= plate.x && center.x < plate.z && center.y >= plate.y && center.y < plate.w;
        if (!isInPlate || !block.IsIntact(WallMaterial::Metal)) continue;
        SetRiflePose(block, impact, (plate.x + plate.z) / 2, Depth, WallImpactProfile::Current().MetalHitDegrees);
        block.PopDamage = std::max(block.PopDamage, damage);
    }
}

// A pose only grows, and it keeps the direction of the first.
void WallReactions::SetRiflePose(WallBlock& block, const WallImpact& impact, float pivot, float depth, float degrees) {
    // Read before the fields change: a hit during a blend then goes on from the pose on show
    // instead of jumping.
    const PopPose current = ImpactPose(block);
    block.PopFromDepth = current.Depth;
    block.PopFromYaw = current.Angle;
    if (block.PopHits == 0) {
        block.PopFace = impact.Face;
        block.PopPivotX = pivot;
    }
    // Growth is 1, 1.25, 1.5 and 1.75 for the first four hits and stays there. A Crisp brick thus
    // turns 12 degrees, then 15, and at most 21.
    const float growth = 1 + GrowthPerPop * static_cast<float>(std::min(block.PopHits, MostPopHits - 1));
    block.PopHits = std::min(block.PopHits + 1, MostPopHits);
    block.PopAge = 0;
    block.BrickPop = block.Material == WallMaterial::Brick;
    block.MetalPop = block.Material == WallMaterial::Metal;

    const float firstSign = impact.Point.x < pivot ? -impact.Face : impact.Face;
    const float yaw = std::max(std::abs(block.PopYaw), growth * degrees);
    block.PopYaw = std::copysign(yaw, block.PopYaw == 0 ? firstSign : block.PopYaw);
    // The depth is meant in world units and stored in the wall's own: at a scale of 0.5, 0.16
    // becomes 0.32. The minimum prevents a division by zero.
    const float wallScale = std::max(std::abs(impact.WallScale.z), 0.001f);
    block.PopDepth = std::max(block.PopDepth, growth * depth / wallScale);
    _model.MarkDirty(block.Column);  // The number of hits darkens the face.
}

WallReactions::PopPose WallReactions::ImpactPose(const WallBlock& block) {
    // Age 0 gives the starting pose and 0.05 seconds the middle; TickPoses stops the age at the
    // full life, where the target is reached.
    const float blend = SmoothStep(block.PopAge / WallImpactProfile::BrickReactionLife);
    return {Lerp(block.PopFromDepth, block.PopDepth, blend), Lerp(block.PopFromYaw, block.PopYaw, blend)};
}

void WallReactions::TickPoses(float seconds) {
    for (WallBlock& block : _model.Blocks)
        if ((block.BrickPop || block.MetalPop) && !block.Broken)
            block.PopAge = std::min(block.PopAge + seconds, WallImpactProfile::BrickReactionLife);
}

// ---- scars

void WallReactions::StampScopeScar(const vec2& point, float face, WallMaterial material, const vec2& wallScale) {
    constexpr float BrickGrowthPerPop = 0.18f;
    const bool isBrick = material == WallMaterial::Brick;

    float radius = WallImpactProfile::BrickScarDiameter / 2;
    if (!isBrick) {
        int32_t hits = 1;
        // On metal the hits of the block under the point set one radius for all blocks: three hits
        // give 0.24 * 1.5 = 0.36. Bricks grow further down, each by its own hits.
        for (const WallBlock& block : _model.Blocks)
            if (block.IsIntact(material) && RectOffset(point, block) == vec2(0)) hits = std::max(hits, block.PopHits);
        radius = WallImpactProfile::MetalScarDiameter / 2 * (1 + GrowthPerPop * static_cast<float>(hits - 1));
    }

    for (WallBlock& block : _model.Blocks) {
        if (glm::length(RectOffset(point, block) * wallScale) > radius || !block.IsIntact(material)) continue;
        ScopeScar& scar = face > 0 ? block.FrontScar : block.BackScar;
        if (scar.Radius <= 0) scar.Point = point;
        const float growth = isBrick ? 1 + BrickGrowthPerPop * static_cast<float>(std::max(block.PopHits - 1, 0)) : 1;
        // A block keeps one scar per side, centred on its first hit. A later hit widens it to
        // enclose the new circle: 0.1 away with radius 0.225 needs 0.325.
        scar.Radius = std::max(scar.Radius, glm::length((point - scar.Point) * wallScale) + radius * growth);
        _model.MarkDirty(block.Column);
        _model.RenderBoundsDirty = true;  // A scar may knock a corner off a brick.
    }
}

// ---- metal

// The skin of a damaged block beside a hole folds open and drops. It doesn't begin to once a rifle has knocked its plate
// into a pose.
void WallReactions::TickMetalSkins(float unscaledSeconds) {
    // Without a hole no skin can begin to tear.
    if (_model.IntactCount == std::ssize(_model.Blocks)) return;

    for (int32_t i = 0; i < std::ssize(_model.Blocks); ++i) {
        WallBlock& block = _model.Blocks[i];
        if (!block.IsIntact(WallMaterial::Metal) || !block.IsDamaged() || block.MetalSkinDropped) continue;
        const bool starts = !block.MetalTearing;
        if (starts) {
            if (block.MetalPop) continue;
            if (!IsHole(block.Left) && !IsHole(block.Right) && !IsHole(block.Below[0]) && !IsHole(block.Above[0]))
                continue;
            block.MetalTearing = true;
            // The skin hangs on an intact left neighbour, else on the right one; 0 means that
            // neither can hold it.
            block.MetalHinge = _model.HasIntact(block.Left) ? -1.f : _model.HasIntact(block.Right) ? 1.f : 0.f;
        }
        block.MetalTearAge += unscaledSeconds;
        // The hinge is checked anew each time, so a skin drops at once when the block that holds
        // it breaks, or in its first tick if it never had one.
        const bool hasHinge =
            block.MetalHinge != 0 && _model.HasIntact(block.MetalHinge < 0 ? block.Left : block.Right);
        block.MetalSkinDropped = !hasHinge || block.MetalTearAge >= WallImpactProfile::MetalTearLife;

        _model.MarkDirty(block.Column);
        // The outline is marked only when tearing starts and when the skin drops; in between, the
        // column alone is enough.
        if (!starts && !block.MetalSkinDropped) continue;
        _model.MarkOutlineDirty(i);
    }
}

}  // namespace game
