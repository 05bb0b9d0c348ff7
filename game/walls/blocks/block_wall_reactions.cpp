// What a hit does to the blocks that it leaves standing: pushes, poses, scars, tearing skins and wobbles. A change marks
// its column as dirty only where the mesh draws it.
#include <algorithm>

#include "engine/scene/transform.h"
#include "game/wall_meta/wall_tuning.h"
#include "game/walls/blocks/block_wall.h"
#include "game/walls/blocks/shared_wall_state.h"
#include "game/walls/blocks/wall_impact_profile.h"

namespace game {

namespace {

constexpr int32_t MostPopHits = 4;
constexpr float GrowthPerPop = 0.25f;  // of a pose, and of the scar on metal

float SignOf(float value) { return value < 0 ? -1 : 1; }
bool IsIntact(const WallBlock& block, WallMaterial material) { return block.Material == material && !block.Broken; }

}  // namespace

// ---- pushes

void BlockWall::Displace(int32_t index, const vec3& direction, float strength, const vec2& hitOnFace, bool spread) {
    // Only a quarter of the sideways and upward parts counts before normalising, so a direction of
    // (1, 0, 1) becomes about (0.24, 0, 0.97). Offset and tilt add up over the hits and are
    // clamped after each sum.
    constexpr vec3 MostlyThrough(0.25f, 0.25f, 1);
    constexpr float LeastDepth = 0.05f, LeastLever = 0.35f, PitchShare = 0.6f;
    if (IsBroken(index)) return;
    Block& block = _blocks[index];
    const WallTuning& tuning = WallTuning::Current();

    // The push and its limit through the wall both scale with depth, so a very thin block is
    // reckoned as 5 cm deep or it would hardly move.
    const float depth = std::max(block.Size.z, LeastDepth);
    const vec3 limit(0.04f, 0.03f, depth * tuning.MaxPushDepth);
    const vec3 push = Normalize(direction * MostlyThrough) * depth * tuning.PushPerHit * strength;
    block.Offset = glm::clamp(block.Offset + push, -limit, limit);

    // The lever is at least 0.35, so a hit near the middle still turns the block: 0.1 counts as
    // 0.35, -0.1 as -0.35, and 0 as +0.35 because SignOf takes 0 as positive.
    const float sideLever = SignOf(hitOnFace.x) * std::max(std::abs(hitOnFace.x), LeastLever);
    const vec2 tilt = vec2(hitOnFace.y * PitchShare, -sideLever) * SignOf(direction.z) * tuning.TiltPerHit * strength;
    block.Tilt = glm::clamp(block.Tilt + tilt, -tuning.MaxTilt, tuning.MaxTilt);

    MarkDirty(block.Column);
    if (spread) DisplaceNeighbours(index, direction, strength);
}

// Each neighbour is pushed at the side that faces the hit.
void BlockWall::DisplaceNeighbours(int32_t index, const vec3& direction, float strength) {
    // The neighbours are displaced with spread off. Otherwise two blocks that name each other
    // would pass the push back and forth without end.
    const Block& block = _blocks[index];
    const float passed = WallTuning::Current().NeighbourPush * strength;
    Displace(block.Left, direction, passed, {1, 0}, false);
    Displace(block.Right, direction, passed, {-1, 0}, false);
    Displace(block.Above[0], direction, passed, {0, -1}, false);
    Displace(block.Below[0], direction, passed, {0, 1}, false);
}

// ---- poses

void BlockWall::StartRifleResponse(int32_t struck, const Impact& impact) {
    if (_blocks[struck].Material == WallMaterial::Brick)
        PopBricks(struck, impact);
    else
        PopPlate(struck, impact);
}

// A struck brick that the hit has broken takes no pose, but its neighbours still do. Each brick
// turns about its own centre.
void BlockWall::PopBricks(int32_t struck, const Impact& impact) {
    constexpr float NeighbourDepthShare = 0.75f, LeastNeighbourDegrees = 10;
    const WallImpactProfile& profile = WallImpactProfile::Current();
    Block& block = _blocks[struck];
    if (!block.Broken) SetRiflePose(block, impact, block.Center.x, profile.BrickPopDepth, profile.BrickPopDegrees);

    const int count = WallTuning::Current().Feel == WallFeelVariant::DustLight ? 1 : 2;
    int32_t neighbour = NoBlock;
    for (int i = 0; i < count; ++i) {
        neighbour = NearestIntactBrick(Supports(struck), impact.Point, neighbour);
        if (neighbour == NoBlock) return;
        // A neighbour turns one degree less than the struck brick, but at least 10: a profile of
        // 14 gives 13, and one of 10 stays at 10.
        SetRiflePose(_blocks[neighbour], impact, _blocks[neighbour].Center.x,
                     profile.BrickPopDepth * NeighbourDepthShare,
                     std::max(profile.BrickPopDegrees - 1, LeastNeighbourDegrees));
    }
}

void BlockWall::PopPlate(int32_t struck, const Impact& impact) {
    constexpr float Depth = 0.035f;
    const vec4 plate = MetalPlateBounds(_blocks[struck]);
    // The struck block's damage is handed to the whole plate, whose other blocks may have taken
    // less. PopDamage only rises, so a later hit on a fresher block doesn't lower it.
    const float damage = _blocks[struck].DamageFraction();
    for (const int32_t index : ColumnBlocks(_blocks[struck].Column)) {
        Block& block = _blocks[index];
        const vec3& center = block.Center;
        // Right and top edges are left out, so a centre on the edge between two plates counts for
        // one of them only.
        const bool isInPlate = center.x >= plate.x && center.x < plate.z && center.y >= plate.y && center.y < plate.w;
        if (!isInPlate || !IsIntact(block, WallMaterial::Metal)) continue;
        SetRiflePose(block, impact, (plate.x + plate.z) / 2, Depth, WallImpactProfile::Current().MetalHitDegrees);
        block.PopDamage = std::max(block.PopDamage, damage);
    }
}

// A pose only grows, and it keeps the direction of the first.
void BlockWall::SetRiflePose(Block& block, const Impact& impact, float pivot, float depth, float degrees) {
    // The pose at this moment becomes the start of the next blend. It must be read before the age
    // and the targets change, or a hit in mid-blend would make the block jump.
    const PopPose current = ImpactPose(block);
    block.PopFromDepth = current.Depth;
    block.PopFromYaw = current.Angle;
    if (block.PopHits == 0) {
        block.PopFace = impact.Face;
        block.PopPivotX = pivot;
    }
    // PopHits still holds the earlier hits here, so the growth runs 1, 1.25, 1.5 and then stays at
    // 1.75 from the fourth hit on.
    const float growth = 1 + GrowthPerPop * static_cast<float>(std::min(block.PopHits, MostPopHits - 1));
    block.PopHits = std::min(block.PopHits + 1, MostPopHits);
    block.PopAge = 0;
    block.BrickPop = block.Material == WallMaterial::Brick;
    block.MetalPop = block.Material == WallMaterial::Metal;

    // With a face of +1, a first hit left of the pivot turns the block by a negative angle. Later
    // hits compare magnitudes only: -12 degrees against a new 15 gives -15.
    const float yawSign = impact.Point.x < pivot ? -impact.Face : impact.Face;
    block.PopYaw =
        std::max(std::abs(block.PopYaw), growth * degrees) * (block.PopYaw == 0 ? yawSign : SignOf(block.PopYaw));
    // Dividing by the wall's scale keeps the depth the same in the world: 0.035 becomes 0.0175 in
    // a wall scaled by 2. The floor avoids a division by zero.
    const float wallScale = std::max(std::abs(GetTransform().GetScale().z), 0.001f);
    block.PopDepth = std::max(block.PopDepth, growth * depth / wallScale);
    MarkDirty(block.Column);  // The number of hits darkens the face.
}

// At age 0 this gives the pose held when the last hit came, and at the full life the target. Metal
// uses the brick's life too.
BlockWall::PopPose BlockWall::ImpactPose(const Block& block) {
    const float blend = SmoothStep(block.PopAge / WallImpactProfile::BrickReactionLife);
    return {Lerp(block.PopFromDepth, block.PopDepth, blend), Lerp(block.PopFromYaw, block.PopYaw, blend)};
}

void BlockWall::TickPoses(float seconds) {
    for (Block& block : _blocks)
        if ((block.BrickPop || block.MetalPop) && !block.Broken)
            block.PopAge = std::min(block.PopAge + seconds, WallImpactProfile::BrickReactionLife);
}

// ---- scars

void BlockWall::StampScopeScar(const vec3& localPoint, float face, WallMaterial material) {
    constexpr float BrickGrowthPerPop = 0.18f;
    // Points are in the wall's space but radii are in scaled units, so each distance is multiplied
    // by the scale before it meets a radius.
    const vec2 point = localPoint, scale = GetTransform().GetScale();
    const bool isBrick = material == WallMaterial::Brick;

    float radius = WallImpactProfile::BrickScarDiameter / 2;
    if (!isBrick) {
        // The most hits on an intact block under the point set the size for all blocks in reach: 3
        // hits give 1.5 times the plain radius.
        int32_t hits = 1;
        for (const Block& block : _blocks)
            if (IsIntact(block, material) && RectOffset(point, block) == vec2(0)) hits = std::max(hits, block.PopHits);
        radius = WallImpactProfile::MetalScarDiameter / 2 * (1 + GrowthPerPop * static_cast<float>(hits - 1));
    }

    for (Block& block : _blocks) {
        if (glm::length(RectOffset(point, block) * scale) > radius || !IsIntact(block, material)) continue;
        ScopeScar& scar = face > 0 ? block.FrontScar : block.BackScar;
        if (scar.Radius <= 0) scar.Point = point;
        const float growth = isBrick ? 1 + BrickGrowthPerPop * static_cast<float>(std::max(block.PopHits - 1, 0)) : 1;
        // A face keeps one scar, centred on its first mark, which widens until it also holds the
        // new one: a radius of 0.05 at a distance of 0.03 needs 0.08.
        scar.Radius = std::max(scar.Radius, glm::length((point - scar.Point) * scale) + radius * growth);
        MarkDirty(block.Column);
        _renderBoundsDirty = true;  // A scar may knock a corner off a brick.
    }
}

// ---- metal

void BlockWall::MarkMetalHoleShadeDirty(int32_t broken) {
    constexpr float ShadeReach = 0.7f;
    const Block& hole = _blocks[broken];
    for (const Block& block : _blocks) {
        if (!IsIntact(block, WallMaterial::Metal)) continue;
        // This is the space between the edges, negative where they overlap. Centres 1 apart with
        // widths of 0.4 leave 0.6, which is within reach.
        const vec3 gap = glm::abs(block.Center - hole.Center) - (block.Size + hole.Size) / 2.f;
        if (gap.x <= ShadeReach && gap.y <= ShadeReach) MarkDirty(block.Column);
    }
}

// The skin of a damaged block beside a hole folds open and drops. It doesn't begin to once a rifle has knocked its plate
// into a pose.
void BlockWall::TickMetalSkins(float seconds) {
    const auto isHole = [this](int32_t index) { return index != NoBlock && _blocks[index].Broken; };
    // Without a broken block there is no hole to tear at.
    if (_intactCount == std::ssize(_blocks)) return;

    for (int32_t i = 0; i < std::ssize(_blocks); ++i) {
        Block& block = _blocks[i];
        if (!IsIntact(block, WallMaterial::Metal) || !block.IsDamaged() || block.MetalSkinDropped) continue;
        const bool starts = !block.MetalTearing;
        if (starts) {
            if (block.MetalPop) continue;
            if (!isHole(block.Left) && !isHole(block.Right) && !isHole(block.Below[0]) && !isHole(block.Above[0]))
                continue;
            block.MetalTearing = true;
            // The left neighbour is preferred as hinge. With neither side intact the hinge is 0,
            // and the skin drops in this same tick.
            block.MetalHinge = HasIntact(block.Left) ? -1.f : HasIntact(block.Right) ? 1.f : 0.f;
        }
        block.MetalTearAge += seconds;
        // The hinge is checked on every tick, since its block may break while the skin folds.
        const bool hasHinge = block.MetalHinge != 0 && HasIntact(block.MetalHinge < 0 ? block.Left : block.Right);
        block.MetalSkinDropped = !hasHinge || block.MetalTearAge >= WallImpactProfile::MetalTearLife;

        MarkDirty(block.Column);
        // The fold redraws the column on each tick, but bounds and contacts need renewal only when
        // the tear starts or the skin drops.
        if (!starts && !block.MetalSkinDropped) continue;
        _renderBoundsDirty = true;
        MarkRenderContactsDirty(i);
    }
}

// ---- wobbles

void BlockWall::StartNearbyWobbles(const vec3& worldPoint) {
    // Until this is set, ClearWobbles and TickWobbles have nothing to look for and return at once.
    _shared = &SharedWallState::Current();
    auto& slots = _shared->Wobbles;
    const WallImpactProfile& profile = WallImpactProfile::Current();
    for (int32_t i = 0; i < std::ssize(_blocks); ++i) {
        if (_blocks[i].Broken || !_blocks[i].IsDamaged()) continue;
        if (glm::distance(BlockWorldCenter(i), worldPoint) > WallImpactProfile::LooseWobbleRadius) continue;
        // A block that already wobbles restarts in its own slot, so it never holds two. Otherwise
        // it takes a slot without a wall, and when none is free it goes without a wobble.
        auto slot =
            std::ranges::find_if(slots, [&](const WallWobble& held) { return held.Wall == this && held.Block == i; });
        if (slot == slots.end()) slot = std::ranges::find(slots, nullptr, &WallWobble::Wall);
        if (slot != slots.end()) *slot = {this, i, 0, profile.LooseWobbleLife, profile.LooseWobbleDegrees};
    }
}

// Slots name their wall by pointer and are shared, so a wall gives back its own and leaves the
// others alone.
void BlockWall::ClearWobbles() {
    if (!_shared) return;
    for (WallWobble& wobble : _shared->Wobbles)
        if (wobble.Wall == this) wobble = {};
}

void BlockWall::TickWobbles(float seconds) {
    if (!_shared) return;
    for (WallWobble& wobble : _shared->Wobbles) {
        // Each wall ages only its own slots, or a wobble would run faster with every wall that
        // ticks.
        if (wobble.Wall != this) continue;
        wobble.Age += seconds;
        if (IsBroken(wobble.Block) || wobble.Age >= wobble.Life) wobble = {};
    }
}

}  // namespace game
