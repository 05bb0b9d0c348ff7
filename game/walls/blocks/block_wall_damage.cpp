// How a hit hurts and breaks the blocks of a wall, and what falls with them.
#include <algorithm>

#include "engine/base/random.h"
#include "engine/render/camera.h"
#include "engine/scene/transform.h"
#include "game/wall_meta/wall_tuning.h"
#include "game/wall_meta/wall_types.h"
#include "game/walls/blocks/block_wall.h"
#include "game/walls/blocks/wall_block_hit.h"
#include "game/walls/match/wall_collapse_fx.h"
#include "game/walls/match/wall_impact_fx.h"
#include "game/walls/wall_shot.h"

namespace game {

namespace {

WallPartStats StatsOf(const WallBlock& block) { return WallTypes::Part(block.Level, block.SectionCourse); }

// A chance of zero or less fails before the roll and uses up no random number.
bool Happens(float chance) { return chance > 0 && chance > Random::Current().Value(); }

// The chance that a block falls when one that touches it breaks.
float CrumbleChance(const WallBlock& block) {
    const WallTuning& tuning = WallTuning::Current();
    // Enough damage gives any material its own chance. Below that limit wood alone may fall, while
    // brick and metal hold.
    if (block.DamageFraction() >= tuning.ChipFallMinDamage)
        return tuning.ChipFallProb[static_cast<int>(block.Material)];
    return block.Material == WallMaterial::Wood ? tuning.BoardFallProb : 0;
}

}  // namespace

void BlockWall::OnHit(int32_t blockIndex, const vec3& worldPoint, const vec3& worldDirection) {
    if (_isPlayerWall == WallHitContext::ShooterIsPlayer()) return;
    const WallWeapon weapon = WallHitContext::Weapon();
    if (WallHitContext::ShotId() == _lastShotId && weapon != WallWeapon::Shotgun) return;
    // Stored after both checks, so a shot from the wall's own side leaves the last id as it was.
    _lastShotId = WallHitContext::ShotId();
    ApplyImpact(blockIndex, worldPoint, worldDirection, weapon);
}

void BlockWall::ApplyImpact(int32_t blockIndex, const vec3& worldPoint, const vec3& worldDirection, WallWeapon weapon) {
    if (blockIndex < 0 || blockIndex >= std::ssize(_blocks)) return;
    const vec3 direction = Normalize(GetTransform().DirectionToLocal(worldDirection));
    const Impact impact{GetTransform().ToLocal(worldPoint), direction, direction.z < 0 ? 1.f : -1.f, weapon};
    const WallMaterial material = _blocks[blockIndex].Material;
    // The list holds what damage broke in this impact, and ChunkOut and CrumbleChips start from
    // it. Entries left from an earlier hit would shake their neighbours again.
    _freshBroken.clear();

    int32_t broken = DamageByWeapon(blockIndex, impact);
    if (weapon != WallWeapon::Rocket) broken += ChunkOut(blockIndex, impact);
    if (weapon == WallWeapon::Rifle && material != WallMaterial::Wood) {
        StartRifleResponse(blockIndex, impact);
        StampScopeScar(impact.Point, impact.Face, material);
    }
    if (WallTuning::Current().CollapseEnabled) {
        // Crumbling comes first, because a block that drops out here can cut others off from the
        // ground, which ResolveIslands then finds.
        CrumbleChips();
        ResolveIslands();
    }
    StartNearbyWobbles(worldPoint);
    // Every Break that queues a piece has run by now, so the pieces of this hit leave together.
    WallCollapseFX::Launch(worldDirection);
    WallImpactFX::PlayImpact(ImpactFxPoint(worldPoint, blockIndex), material, weapon, broken, _isPlayerWall);
    OnChanged.Raise(*this);
}

// The player sees his wall from behind, so its effects appear on his side of it.
vec3 BlockWall::ImpactFxPoint(const vec3& worldPoint, int32_t index) const {
    constexpr float ImpactFxClearance = 0.1f;
    const Camera* camera = _isPlayerWall ? Camera::GetMain() : nullptr;
    if (!camera) return worldPoint;
    const Transform& transform = GetTransform();
    const Block& block = _blocks[index];
    // The sides are compared in the wall's own space, so this holds however the wall is turned.
    const float side = transform.ToLocal(camera->GetTransform().GetPosition()).z >= block.Center.z ? 1 : -1;
    const vec2 onFace = transform.ToLocal(worldPoint);
    return transform.ToWorld({onFace, block.Center.z + side * (block.Size.z / 2 + ImpactFxClearance)});
}

// ---- damage

int32_t BlockWall::DamageByWeapon(int32_t struck, const Impact& impact) {
    if (impact.Weapon == WallWeapon::Rocket) return DamageByRocket(struck, impact);

    const WallTuning& tuning = WallTuning::Current();
    const bool isPellet = impact.Weapon == WallWeapon::Shotgun;
    const float damage = isPellet ? tuning.ShotgunPelletDamage : tuning.RifleDamage;
    // Damage returns true when it breaks the block, which adds one to the count.
    int32_t broken = Damage(struck, damage, impact);
    broken += NeighbourDamage(struck, damage, impact);
    if (!isPellet) return broken;

    // Collected after the direct damage, so blocks that this pellet has already broken are left
    // out. A touching block of the same material can take both the neighbour's share and the
    // splash.
    CollectInRadius(impact.Point, tuning.ShotgunSplashRadius, _inRadius);
    for (const int32_t index : _inRadius)
        if (index != struck) broken += Damage(index, damage * tuning.ShotgunSplashFactor, impact);
    return broken;
}

int32_t BlockWall::DamageByRocket(int32_t struck, const Impact& impact) {
    const WallTuning& tuning = WallTuning::Current();
    CollectInRadius(impact.Point, tuning.RocketRadius, _inRadius);
    // The struck block is hurt even if the radius misses it.
    if (std::ranges::count(_inRadius, struck) == 0) _inRadius.push_back(struck);

    int32_t broken = 0;
    for (const int32_t index : _inRadius) {
        // Damage fades in a straight line from full at the point of impact. With a radius of 2 and
        // a least falloff of 0.25, a block at distance 1 takes 0.625 of it.
        const float falloff =
            Lerp(1.f, tuning.RocketMinFalloff, RectDistance(impact.Point, _blocks[index]) / tuning.RocketRadius);
        broken += Damage(index, tuning.RocketDamage * falloff, impact);
    }
    return broken;
}

// The distance is measured to the block's rectangle, not its centre, so a large block counts as
// soon as its edge is within reach. The result buffer is cleared first and can be reused.
void BlockWall::CollectInRadius(const vec3& point, float radius, std::vector<int32_t>& result) const {
    result.clear();
    for (int32_t i = 0; i < std::ssize(_blocks); ++i)
        if (RectDistance(point, _blocks[i]) <= radius && !_blocks[i].Broken) result.push_back(i);
}

bool BlockWall::Damage(int32_t index, float baseDamage, const Impact& impact) {
    constexpr float LastHp = 0.0001f, DentReach = 0.6f, PelletPushFloor = 0.15f;
    Block& block = _blocks[index];
    if (block.Broken) return false;
    const float damage = StatsOf(block).WeaponMultiplier(impact.Weapon) * baseDamage;
    // A weapon with a multiplier of zero leaves no trace on the block: no chip, scorch, push or
    // redraw.
    if (damage <= 0) return false;

    block.Hp -= damage;
    if (impact.Weapon == WallWeapon::Rifle && block.Material == WallMaterial::Metal) block.RifleDent = true;
    if (impact.Weapon == WallWeapon::Rocket) block.Scorch = Clamp01(block.Scorch + damage / block.MaxHp);
    // The place on the face in half sizes from the centre: a hit 0.2 right of the centre of a
    // block 0.8 wide gives 0.5. Splash can come from a point beyond the block, hence the clamp.
    const vec2 onFace = glm::clamp(vec2(impact.Point - block.Center) / (vec2(block.Size) / 2.f), -1.f, 1.f);
    // A ChipFace of 0 means not chipped yet. The first hit settles face, corner and dent, and
    // later hits don't move them.
    if (block.ChipFace == 0) {
        block.ChipFace = impact.Face;
        block.ChipCorner = {onFace.x < 0 ? -1 : 1, onFace.y < 0 ? -1 : 1};
        block.DentPoint = onFace * DentReach;
    }
    _renderBoundsDirty = true;
    MarkRenderContactsDirty(index);

    // The small margin counts a rounding remainder as broken, so no block stands on with
    // practically no hit points.
    if (block.Hp <= LastHp) {
        Break(index, false);
        return true;
    }
    const float least =
        impact.Weapon == WallWeapon::Shotgun ? PelletPushFloor : WallTuning::Current().SingleHitPushFloor;
    // The push is the share of hit points lost, but at least the floor: a pellet that takes 5 of
    // 100 pushes by 0.15 instead of 0.05. A block that broke has returned above and isn't moved.
    Displace(index, impact.Direction, std::min(std::max(damage / block.MaxHp, least), 1.f), onFace, true);
    return false;
}

int32_t BlockWall::NeighbourDamage(int32_t struck, float baseDamage, const Impact& impact) {
    const float share = StatsOf(_blocks[struck]).NeighbourDamage;
    if (share <= 0) return 0;
    int32_t broken = 0;
    // The share goes through Damage rather than DamageByWeapon, so it doesn't spread on from the
    // neighbours. Their own weapon multipliers still apply.
    for (const int32_t index : Supports(struck))
        if (_blocks[index].Material == _blocks[struck].Material) broken += Damage(index, share * baseDamage, impact);
    return broken;
}

// A block that fell is seen to fall, while one that damage broke is just gone.
void BlockWall::Break(int32_t index, bool fell) {
    Block& block = _blocks[index];
    // Without this check a second call would lower _intactCount twice and list metal twice.
    if (block.Broken) return;
    block.Broken = true;
    block.Hp = 0;
    if (block.Material == WallMaterial::Metal) {
        _brokenMetal.push_back(index);
        MarkMetalHoleShadeDirty(index);
    }
    // Fallen blocks stay out of this list, so they don't make their own neighbours crumble.
    // CrumbleChips also loops over the list while it calls Break, and an added entry could
    // invalidate that loop.
    if (!fell) _freshBroken.push_back(index);
    // Hit is unset in a wall without colliders.
    if (block.Hit) block.Hit->SetBroken();
    _renderBoundsDirty = true;
    --_intactCount;
    MarkRenderContactsDirty(index);
    if (!fell) return;

    constexpr float PieceScale = 0.98f;
    const Transform& transform = GetTransform();
    WallCollapseFX::Queue(BlockWorldCenter(index), block.Size * transform.GetScale() * PieceScale,
                          transform.GetRotation(), FaceCell(block, 1), BaseTint(block), block.Center.y,
                          transform.GetPosition().y);
}

// ---- what falls

// A brick that breaks may knock out one or two more, once for each blast.
int32_t BlockWall::ChunkOut(int32_t struck, const Impact& impact) {
    if (_freshBroken.empty()) return 0;
    // The struck block is the centre if it broke, otherwise the first block that did.
    const int32_t center = std::ranges::count(_freshBroken, struck) > 0 ? struck : _freshBroken.front();
    if (_blocks[center].Material != WallMaterial::Brick) return 0;
    // The roll is taken after the checks above, so a pellet that broke no brick doesn't use it up.
    // It is spent before the chance is tried, so a failure isn't tried again by the next pellet of
    // the blast.
    if (!WallHitContext::TryConsumeChunkRoll(WallHitContext::BlastId())) return 0;
    const WallTuning& tuning = WallTuning::Current();
    if (!Happens(tuning.BrickChunkChance[impact.Weapon == WallWeapon::Shotgun ? 1 : 0])) return 0;

    const int32_t least = std::max(tuning.BrickChunkExtraMin, 0);
    // A minimum of 1 and a maximum of 2 give Range(1, 3), which is one or two bricks. A maximum
    // below the minimum is raised to it.
    const int32_t count = Random::Current().Range(least, std::max(tuning.BrickChunkExtraMax, least) + 1);
    for (int32_t done = 0; done < count; ++done) {
        // Searched anew in each round, because the last brick taken is now broken and drops out of
        // the candidates.
        const int32_t brick = NearestIntactBrick(Supports(center), impact.Point);
        if (brick == NoBlock) return done;
        Break(brick, true);
    }
    return count;
}

int32_t BlockWall::NearestIntactBrick(std::span<const int32_t> candidates, const vec3& point, int32_t except) const {
    int32_t nearest = NoBlock;
    float nearestDistance = 0;  // squared
    for (const int32_t index : candidates) {
        const Block& block = _blocks[index];
        if (index == except || block.Broken || block.Material != WallMaterial::Brick) continue;
        const float distance = glm::dot(block.Center - point, block.Center - point);
        // Squared distances are enough for comparing. On a tie the earlier candidate stays.
        if (nearest != NoBlock && distance >= nearestDistance) continue;
        nearest = index;
        nearestDistance = distance;
    }
    return nearest;
}

void BlockWall::CrumbleChips() {
    if (_freshBroken.empty()) return;
    // A new number makes all old stamps stale without clearing them.
    ++_chipImpact;
    for (const int32_t broken : _freshBroken)
        for (const int32_t index : Supports(broken)) {
            // The exchange stamps the block at first sight, so one that touches two broken blocks
            // rolls once. In impact 5 a stamp of 4 lets it roll and becomes 5, and the second
            // visit is skipped.
            if (_blocks[index].Broken || std::exchange(_chipStamp[index], _chipImpact) == _chipImpact) continue;
            if (!Happens(CrumbleChance(_blocks[index]))) continue;
            Break(index, true);
            ++_crumbledTotal;
        }
}

// A block stays only while a chain of intact blocks links it to the ground.
void BlockWall::ResolveIslands() {
    _queue.clear();
    for (int32_t i = 0; i < std::ssize(_blocks); ++i) {
        const Block& block = _blocks[i];
        // Marking broken blocks as reached also keeps the last loop from handing them to Break.
        _reached[i] = block.Broken || block.IsOnGround();  // The search never enters a broken block.
        if (!block.Broken && block.IsOnGround()) _queue.push_back(i);
    }
    // The queue grows during the walk, so it is read by index; iterators could become invalid. If
    // the middle one of three stacked blocks is broken, the search ends at the lowest and the top
    // one falls.
    for (size_t next = 0; next < _queue.size(); ++next)
        for (const int32_t index : Supports(_queue[next]))
            if (!std::exchange(_reached[index], true)) _queue.push_back(index);

    for (int32_t i = 0; i < std::ssize(_blocks); ++i)
        if (!_reached[i]) Break(i, true);
}

}  // namespace game
