/*
 * Turns a hit into damage, pushes and falling blocks, in two steps that share the lists of the
 * last hit. Hurt empties those lists, damages blocks according to the weapon and may knock out
 * bricks. Collapse then reads the fresh breaks, lets blocks beside them crumble and drops what has
 * lost its link to the ground. Both steps break blocks through Break, which files them as fresh or
 * fallen. Prepare has to run whenever the block list is filled anew, since stamps and flags are
 * indexed by block.
 */
#include "game/walls/damage/wall_damage.h"

#include <algorithm>

#include "engine/base/random.h"
#include "game/wall_meta/wall_tuning.h"
#include "game/wall_meta/wall_types.h"
#include "game/walls/blocks/wall_block_hit.h"
#include "game/walls/wall_shot.h"

namespace game {

namespace {

WallPartStats StatsOf(const WallBlock& block) { return WallTypes::Part(block.Level, block.SectionCourse); }

bool Happens(float chance) { return chance > 0 && chance > Random::Current().Value(); }

// The chance that a block falls when one that touches it breaks.
float CrumbleChance(const WallBlock& block) {
    // Damage at or above the minimum brings in the material's own chance. Below it only wood can
    // fall, even a board that is unhurt.
    const WallTuning& tuning = WallTuning::Current();
    if (block.DamageFraction() >= tuning.ChipFallMinDamage)
        return tuning.ChipFallProb[static_cast<int>(block.Material)];
    return block.Material == WallMaterial::Wood ? tuning.BoardFallProb : 0;
}

// Zero counts as positive, so a hit in the exact middle still gets a side.
float SignOf(float value) { return value < 0 ? -1 : 1; }

}  // namespace

void WallDamage::Prepare() {
    const size_t count = _model.Blocks.size();
    for (std::vector<int32_t>* list : {&_brokenMetal, &_freshBroken, &_fallen, &_inRadius, &_queue}) {
        list->clear();
        list->reserve(count);
    }
    // Stamp 0 means that no crumbling has rolled for the block yet. The counter may run on from
    // the last build, because it is raised before its first use and so never equals 0 there.
    _chipStamp.assign(count, 0);
    _reached.assign(count, false);
}

int32_t WallDamage::Hurt(int32_t struck, const WallImpact& impact) {
    // Collapse adds to the fallen blocks without emptying the list, so bricks knocked out here are
    // still in it afterwards.
    _freshBroken.clear();
    _fallen.clear();
    const int32_t broken = DamageByWeapon(struck, impact);
    return impact.Weapon == WallWeapon::Rocket ? broken : broken + ChunkOut(struck, impact);
}

void WallDamage::Collapse() {
    CrumbleChips();
    ResolveIslands();
}

// ---- damage

int32_t WallDamage::DamageByWeapon(int32_t struck, const WallImpact& impact) {
    if (impact.Weapon == WallWeapon::Rocket) return DamageByRocket(struck, impact);

    const WallTuning& tuning = WallTuning::Current();
    const bool isPellet = impact.Weapon == WallWeapon::Shotgun;
    const float damage = isPellet ? tuning.ShotgunPelletDamage : tuning.RifleDamage;
    int32_t broken = Damage(struck, damage, impact);
    broken += NeighbourDamage(struck, damage, impact);
    if (!isPellet) return broken;

    // The splash is gathered after the direct damage, so blocks that this has just broken are left
    // out. A neighbour that withstood its share can be hurt again here.
    CollectInRadius(impact.Point, tuning.ShotgunSplashRadius, _inRadius);
    for (const int32_t index : _inRadius)
        if (index != struck) broken += Damage(index, damage * tuning.ShotgunSplashFactor, impact);
    return broken;
}

int32_t WallDamage::DamageByRocket(int32_t struck, const WallImpact& impact) {
    const WallTuning& tuning = WallTuning::Current();
    CollectInRadius(impact.Point, tuning.RocketRadius, _inRadius);
    // The struck block takes part even if its distance comes out larger than the radius.
    if (std::ranges::count(_inRadius, struck) == 0) _inRadius.push_back(struck);

    int32_t broken = 0;
    for (const int32_t index : _inRadius) {
        // Damage falls evenly with distance: if the least falloff were 0.4, a block halfway to the
        // radius would take 0.7 of the full damage.
        const float falloff =
            Lerp(1.f, tuning.RocketMinFalloff, RectDistance(impact.Point, _model.Blocks[index]) / tuning.RocketRadius);
        broken += Damage(index, tuning.RocketDamage * falloff, impact);
    }
    return broken;
}

void WallDamage::CollectInRadius(const vec3& point, float radius, std::vector<int32_t>& result) const {
    result.clear();
    for (int32_t i = 0; i < std::ssize(_model.Blocks); ++i)
        if (RectDistance(point, _model.Blocks[i]) <= radius && !_model.Blocks[i].Broken) result.push_back(i);
}

bool WallDamage::Damage(int32_t index, float baseDamage, const WallImpact& impact) {
    constexpr float LastHp = 0.0001f, DentReach = 0.6f, PelletPushFloor = 0.15f;
    WallBlock& block = _model.Blocks[index];
    if (block.Broken) return false;
    // A multiplier of 0 makes the block immune: it gets no dent, scorch or push either.
    const float damage = StatsOf(block).WeaponMultiplier(impact.Weapon) * baseDamage;
    if (damage <= 0) return false;

    block.Hp -= damage;
    if (impact.Weapon == WallWeapon::Rifle && block.Material == WallMaterial::Metal) block.RifleDent = true;
    if (impact.Weapon == WallWeapon::Rocket) block.Scorch = Clamp01(block.Scorch + damage / block.MaxHp);
    // Measured in half sizes from the block's middle: 0.1 to the right on a block 0.4 wide gives
    // 0.5. Splash and neighbour damage also reach blocks beside the point, hence the clamp to the
    // edge.
    const vec2 onFace = glm::clamp(vec2(impact.Point - block.Center) / (vec2(block.Size) / 2.f), -1.f, 1.f);
    // The first hit settles where the block is chipped and dented; later ones leave that alone.
    if (block.ChipFace == 0) {
        block.ChipFace = impact.Face;
        block.ChipCorner = {SignOf(onFace.x), SignOf(onFace.y)};
        block.DentPoint = onFace * DentReach;
    }
    _model.MarkOutlineDirty(index);

    if (block.Hp <= LastHp) {
        Break(index, false);
        return true;
    }
    // The push follows the share of full health lost, but weak hits must still show: a pellet that
    // takes 5 of 100 pushes with 0.15, not 0.05.
    const float least =
        impact.Weapon == WallWeapon::Shotgun ? PelletPushFloor : WallTuning::Current().SingleHitPushFloor;
    Displace(index, impact.Direction, std::min(std::max(damage / block.MaxHp, least), 1.f), onFace, true);
    return false;
}

int32_t WallDamage::NeighbourDamage(int32_t struck, float baseDamage, const WallImpact& impact) {
    // The share goes one step only, to touching blocks of the same material, because Damage
    // doesn't pass it on. It is dealt even if the struck block has just broken.
    const float share = StatsOf(_model.Blocks[struck]).NeighbourDamage;
    if (share <= 0) return 0;
    int32_t broken = 0;
    for (const int32_t index : _model.Contacts.Supports[struck])
        if (_model.Blocks[index].Material == _model.Blocks[struck].Material)
            broken += Damage(index, share * baseDamage, impact);
    return broken;
}

void WallDamage::Break(int32_t index, bool fell) {
    WallBlock& block = _model.Blocks[index];
    // A second call must do nothing, or the intact count would drop twice and the block be listed
    // twice.
    if (block.Broken) return;
    block.Broken = true;
    block.Hp = 0;
    if (block.Material == WallMaterial::Metal) {
        _brokenMetal.push_back(index);
        MarkMetalHoleShadeDirty(index);
    }
    (fell ? _fallen : _freshBroken).push_back(index);
    if (block.Hit) block.Hit->SetBroken();
    --_model.IntactCount;
    _model.MarkOutlineDirty(index);
}

void WallDamage::MarkMetalHoleShadeDirty(int32_t broken) {
    const WallBlock& hole = _model.Blocks[broken];
    for (const WallBlock& block : _model.Blocks) {
        if (!block.IsIntact(WallMaterial::Metal)) continue;
        // This is the gap between edges, negative where blocks overlap: blocks 0.4 wide with
        // centres 1 apart leave 0.6, which is within reach. Both axes must be, so the reach is a
        // rectangle.
        const vec3 gap = glm::abs(block.Center - hole.Center) - (block.Size + hole.Size) / 2.f;
        if (gap.x <= MetalHoleReach && gap.y <= MetalHoleReach) _model.MarkDirty(block.Column);
    }
}

// ---- pushes

void WallDamage::Displace(int32_t index, const vec3& direction, float strength, const vec2& hitOnFace, bool spread) {
    constexpr vec3 MostlyThrough(0.25f, 0.25f, 1);
    constexpr float LeastDepth = 0.05f, LeastLever = 0.35f, PitchShare = 0.6f;
    if (_model.IsBroken(index)) return;
    WallBlock& block = _model.Blocks[index];
    const WallTuning& tuning = WallTuning::Current();

    const float depth = std::max(block.Size.z, LeastDepth);
    const vec3 limit(0.04f, 0.03f, depth * tuning.MaxPushDepth);
    // Sideways parts of the direction count a quarter before it is normalised, so blocks mostly
    // move through the wall. Offsets add up over hits, and the limit holds for each axis by
    // itself.
    const vec3 push = Normalize(direction * MostlyThrough) * depth * tuning.PushPerHit * strength;
    block.Offset = glm::clamp(block.Offset + push, -limit, limit);

    // Even a central hit turns the block, as if it struck at 0.35 of the half width. The sign of
    // the direction's z reverses the turn for shots from the other side.
    const float sideLever = SignOf(hitOnFace.x) * std::max(std::abs(hitOnFace.x), LeastLever);
    const vec2 tilt = vec2(hitOnFace.y * PitchShare, -sideLever) * SignOf(direction.z) * tuning.TiltPerHit * strength;
    block.Tilt = glm::clamp(block.Tilt + tilt, -tuning.MaxTilt, tuning.MaxTilt);

    _model.MarkDirty(block.Column);
    if (spread) DisplaceNeighbours(index, direction, strength);
}

// Each neighbour is pushed at the side that faces the hit.
void WallDamage::DisplaceNeighbours(int32_t index, const vec3& direction, float strength) {
    const WallBlock& block = _model.Blocks[index];
    const float passed = WallTuning::Current().NeighbourPush * strength;
    // Passing false for the spread ends the push here; otherwise neighbours would push each other
    // back and forth without end.
    Displace(block.Left, direction, passed, {1, 0}, false);
    Displace(block.Right, direction, passed, {-1, 0}, false);
    Displace(block.Above[0], direction, passed, {0, -1}, false);
    Displace(block.Below[0], direction, passed, {0, 1}, false);
}

// ---- what falls

// A brick that breaks may knock out one or two more, once for each blast.
int32_t WallDamage::ChunkOut(int32_t struck, const WallImpact& impact) {
    if (_freshBroken.empty()) return 0;
    const int32_t center = std::ranges::count(_freshBroken, struck) > 0 ? struck : _freshBroken.front();
    if (_model.Blocks[center].Material != WallMaterial::Brick) return 0;
    // The blast's roll is used up only once a brick has broken, and it stays used up if the chance
    // below fails.
    if (!WallHitContext::TryConsumeChunkRoll(WallHitContext::BlastId())) return 0;
    const WallTuning& tuning = WallTuning::Current();
    if (!Happens(tuning.BrickChunkChance[impact.Weapon == WallWeapon::Shotgun ? 1 : 0])) return 0;

    // A negative minimum counts as 0, and a maximum below the minimum counts as the minimum.
    const int32_t least = std::max(tuning.BrickChunkExtraMin, 0);
    const int32_t count = Random::Current().Range(least, std::max(tuning.BrickChunkExtraMax, least) + 1);
    for (int32_t done = 0; done < count; ++done) {
        const int32_t brick = _model.NearestBrickBeside(center, impact.Point);
        if (brick == NoBlock) return done;
        Break(brick, true);
    }
    return count;
}

void WallDamage::CrumbleChips() {
    if (_freshBroken.empty()) return;
    // A new number for each crumbling lets a block roll once, even if it touches several new
    // holes. What crumbles goes to the fallen list, not the one being walked, so it sets off no
    // further crumbling.
    ++_chipImpact;
    for (const int32_t broken : _freshBroken)
        for (const int32_t index : _model.Contacts.Supports[broken]) {
            if (_model.Blocks[index].Broken || std::exchange(_chipStamp[index], _chipImpact) == _chipImpact) continue;
            if (!Happens(CrumbleChance(_model.Blocks[index]))) continue;
            Break(index, true);
            ++_crumbledTotal;
        }
}

// A block stays only while a chain of intact blocks links it to the ground.
void WallDamage::ResolveIslands() {
    _queue.clear();
    for (int32_t i = 0; i < std::ssize(_model.Blocks); ++i) {
        const WallBlock& block = _model.Blocks[i];
        _reached[i] = block.Broken || block.IsOnGround();  // The search never enters a broken block.
        if (!block.Broken && block.IsOnGround()) _queue.push_back(i);
    }
    // The queue grows during the walk, so it is read by index. Flags are set on entry, which keeps
    // each block from being queued twice.
    for (size_t next = 0; next < _queue.size(); ++next)
        for (const int32_t index : _model.Contacts.Supports[_queue[next]])
            if (!std::exchange(_reached[index], true)) _queue.push_back(index);

    // Of a stack whose lowest block has broken, the upper ones fall here unless a side contact
    // leads to the ground.
    for (int32_t i = 0; i < std::ssize(_model.Blocks); ++i)
        if (!_reached[i]) Break(i, true);
}

}  // namespace game
