/*
 * Computes the vertex colours of wall blocks from their material, their wear and what stands or is
 * missing around them. Begin selects a block, collects the neighbours or holes that can shade it
 * and empties the caches, so it has to come before the tint calls, which read that state. Metal
 * takes its own path: it shares wear across a plate and darkens near holes, while other blocks get
 * a pigment and show their core beside broken neighbours. The static methods work without Begin.
 */
#include "game/walls/mesh/block_painter.h"

#include "game/wall_meta/wall_tuning.h"

namespace game {

namespace {

// EdgeWeight takes this off the distance, so a block's edge just across the joint still gets the
// full weight.
constexpr float JointGap = 0.011f;
constexpr float MaterialEdgeReach = 0.08f, BrokenEdgeReach = 0.15f;  // as parts of the block
constexpr float MetalHoleReach = WallDamage::MetalHoleReach;
constexpr size_t NeighbourSlots = 8;

// The clamp comes first because casting a float outside the byte's range is undefined. The cast
// drops the fraction, so 254.9 becomes 254.
uint8_t ToByte(float value) { return static_cast<uint8_t>(std::clamp(value, 0.f, 255.f)); }

// What darkens a face.
struct Wear {
    static Wear Of(const WallBlock& block) {
        return {block.DamageFraction(), BlockPainter::Recess(block), block.PopDamage, block.Scorch, block.PopHits};
    }

    float Damage, Recess, PopDamage, Scorch;
    int32_t PopHits;
};

// All blocks of a plate look as worn as the worst of them.
Wear MetalPlateShade(const BlockWall& wall, const WallBlock& block) {
    // Each field takes its own maximum, so the result can mix blocks: damage 0.6 with scorch 0 and
    // damage 0.2 with scorch 0.5 give 0.6 and 0.5.
    Wear worst = Wear::Of(block);
    for (const int32_t index : wall.ColumnBlocks(block.Column)) {
        const WallBlock& other = wall.Blocks()[index];
        if (!other.IsIntact(WallMaterial::Metal) || !SamePlate(block, other)) continue;
        const Wear wear = Wear::Of(other);
        worst = {std::max(worst.Damage, wear.Damage), std::max(worst.Recess, wear.Recess),
                 std::max(worst.PopDamage, wear.PopDamage), std::max(worst.Scorch, wear.Scorch),
                 std::max(worst.PopHits, wear.PopHits)};
    }
    return worst;
}

float PlateBrightness(const WallBlock& block) {
    // Seeded by the group's corner, so blocks of one group get the same brightness, between 0.97
    // and 1.03.
    return 0.97f + 0.06f * UnitSeed(WallHash::Mix(WallHash::PointSeed(block.GroupX0, block.GroupY0)));
}

}  // namespace

ColorBytes BlockPainter::Scale(ColorBytes color, float factor) {
    return {ToByte(color.r * factor), ToByte(color.g * factor), ToByte(color.b * factor)};
}

ColorBytes BlockPainter::Blend(ColorBytes from, ColorBytes to, float share) {
    const vec3 mixed = Lerp(vec3(from.r, from.g, from.b), vec3(to.r, to.g, to.b), share);
    return {ToByte(mixed.x), ToByte(mixed.y), ToByte(mixed.z)};
}

ColorBytes BlockPainter::CoreColor(WallMaterial material) {
    // Indexed by the enum's value, so the order must follow WallMaterial, and a new material needs
    // an entry here.
    constexpr ColorBytes Cores[] = {{210, 164, 102}, {200, 124, 88}, {221, 231, 234}};
    return Cores[static_cast<int>(material)];
}

float BlockPainter::Recess(const WallBlock& block) {
    if (block.Offset.z == 0) return 0;
    // The sign of the push doesn't matter. The floor of 0.01 keeps the divisor above zero for very
    // thin blocks.
    return Clamp01(std::abs(block.Offset.z) / std::max(block.Size.z * BlockWall::MaxPushDepth(), 0.01f));
}

ColorBytes BlockPainter::FaceTint(const BlockWall& wall, const WallBlock& block) {
    const bool isMetal = block.Material == WallMaterial::Metal;
    const Wear wear = isMetal ? MetalPlateShade(wall, block) : Wear::Of(block);
    ColorBytes color = BlockWall::BaseTint(block);
    // Each darkening multiplies what the earlier ones left, so they never add up to more than the
    // whole colour by themselves.
    const auto darken = [&](float share) { color = Scale(color, 1 - share); };

    if (isMetal) {
        color = Scale(color, PlateBrightness(block));
        darken(0.08f * wear.PopDamage);
    }
    // The slightest damage already shows as a step. At damage 0.5 metal loses 0.15 of its
    // brightness, other materials 0.37.
    if (wear.Damage > 0) darken(isMetal ? 0.08f + 0.14f * wear.Damage : 0.24f + 0.26f * wear.Damage);
    // The first hit counts through the base value alone. Metal loses 0.12, 0.16 and then at most
    // 0.2; for others, eight hits give a share of 1.09, which ToByte clamps to black.
    if (const float further = static_cast<float>(wear.PopHits - 1); wear.PopHits > 0)
        darken(isMetal ? std::min(0.12f + 0.04f * further, 0.2f) : 0.25f + 0.12f * further);
    if (wear.Recess > 0 && !isMetal) darken(wear.Recess * WallTuning::Current().RecessDarken);
    if (wear.Scorch > 0) darken(wear.Scorch * (isMetal ? 0.08f : 0.25f));
    return color;
}

BlockPainter::BlockPainter(const BlockWall& wall, const PieceSurface& surface) : _wall(wall), _surface(surface) {
    _otherMaterials.reserve(NeighbourSlots);
    _brokenNeighbours.reserve(NeighbourSlots);
    _metalHoles.reserve(wall.Blocks().size());
}

void BlockPainter::Begin(int32_t index) {
    const WallBlock& block = _wall.Blocks()[index];
    _tintBlockIndex = index;
    _block = &block;
    _otherMaterials.clear();
    _brokenNeighbours.clear();
    _metalHoles.clear();
    // The keys hold only a point and a shade, not the block, so entries of the previous block
    // would give wrong colours here.
    _pieceSamples.Clear();
    _pieceTints.Clear();

    if (block.Material == WallMaterial::Metal) {
        for (const int32_t broken : _wall.BrokenMetal()) {
            const WallBlock& hole = _wall.Blocks()[broken];
            const vec3 gap = glm::abs(hole.Center - block.Center) - (hole.Size + block.Size) / 2.f;
            // A box test on both axes that only preselects holes; MetalHoleShade measures the real
            // distance for each point.
            if (gap.x < MetalHoleReach && gap.y < MetalHoleReach) _metalHoles.push_back(&hole);
        }
        // Metal never reaches BlockPigment, so brightness and warmth may keep their old values.
        return;
    }

    _brightness = 1 + 0.06f * WallHash::SignedSeed(block.VisualSeed);
    _warmth = 0.025f * WallHash::SignedSeed(WallHash::Mix(WallHash::Plus(block.VisualSeed, 3)));
    for (const int32_t slot : {block.Left, block.Right, block.Above[0], block.Above[1], block.Above[2], block.Below[0],
                               block.Below[1], block.Below[2]}) {
        if (slot == NoBlock) continue;
        const WallBlock& neighbour = _wall.Blocks()[slot];
        // A broken neighbour counts as a hole whatever its material, so it doesn't add a material
        // edge too.
        if (neighbour.Broken)
            _brokenNeighbours.push_back(&neighbour);
        else if (neighbour.Material != block.Material)
            _otherMaterials.push_back(&neighbour);
    }
}

// Each piece has a shade of its own, and is a little lighter at its top.
ColorBytes BlockPainter::BlockPigment(const vec2& point, ColorBytes color) const {
    const WallBlock& block = *_block;
    // The parts of a split piece measure height over the whole group, so the gradient runs on
    // across their joints.
    const float height = block.SplitVertically ? (point.y - block.GroupY0) / (block.GroupY1 - block.GroupY0)
                                               : (point.y - block.Center.y) / block.Size.y + 0.5f;
    color = Scale(color, (0.88f + 0.12f * Clamp01(height)) * _brightness * (block.Course == 0 ? 0.9f : 1));
    // Positive warmth raises red and lowers blue by the same share; green stays.
    color.r = ToByte(color.r * (1 + _warmth));
    color.b = ToByte(color.b * (1 - _warmth));
    if (block.Material != WallMaterial::Brick) return color;
    // The seed's lowest byte varies bricks between 0.98 and 1.02.
    return Scale(color, 0.98f + static_cast<float>(block.VisualSeed & 255) * 0.04f / 255);
}

// Metal is darker near a hole, though less so when the hole is in its own plate.
float BlockPainter::MetalHoleShade(const vec2& point) const {
    constexpr float DeepestShade = 0.45f, ShareInOwnPlate = 0.35f;
    float shade = 0;
    for (const WallBlock* hole : _metalHoles) {
        const float nearness = 1 - RectDistance(point, *hole) / MetalHoleReach;
        // Scaling only lowers nearness, so a smaller one can be skipped unscaled. The inner
        // maximum is still needed: after 0.6 from another plate, 0.9 in the own plate counts as
        // 0.315, and 0.6 stays.
        if (nearness > shade)
            shade = std::max(shade, SamePlate(*hole, *_block) ? nearness * ShareInOwnPlate : nearness);
    }
    return shade * DeepestShade;
}

// The weight is 1 at the nearest of these neighbours, and falls to 0 within the reach.
float BlockPainter::EdgeWeight(const Neighbours& neighbours, const vec2& point, float reach) const {
    float weight = 0;
    for (const WallBlock* neighbour : neighbours) {
        const vec2 gap = glm::abs(point - vec2(neighbour->Center)) - vec2(neighbour->Size) / 2.f - JointGap;
        // Distances are parts of the painted block's size, and the larger axis decides. With a
        // reach of 0.15, a distance of 0.06 gives a weight of 0.6.
        const vec2 distance = glm::max(gap, vec2(0)) / vec2(_block->Size);
        weight = std::max(weight, Clamp01(1 - std::max(distance.x, distance.y) / reach));
    }
    return weight;
}

ColorBytes BlockPainter::DamageEdgeTint(ColorBytes color, const vec3& position, const vec3& normal) const {
    // Neighbours are compared at their Center, so the block's own push is taken off first.
    const vec2 point = position - _block->Offset;
    if (_block->Material == WallMaterial::Metal) return Scale(color, 1 - MetalHoleShade(point));

    const bool isWood = _block->Material == WallMaterial::Wood;
    color = BlockPigment(point, color);
    if (const float materialEdge = EdgeWeight(_otherMaterials, point, MaterialEdgeReach); materialEdge > 0)
        color = Scale(color, 1 - materialEdge * (isWood ? 0.08f : 0.34f));

    const float damageRim = EdgeWeight(_brokenNeighbours, point, BrokenEdgeReach);
    if (damageRim <= 0) return color;
    const ColorBytes core = CoreColor(_block->Material);
    // Surfaces that face sideways show the core at a quarter of its brightness, which makes the
    // broken side look deep.
    const bool isFace = std::abs(normal.z) > 0.35f;
    return Blend(color, isFace ? core : Scale(core, 0.25f), damageRim * (isWood ? 0.9f : 0.55f));
}

vec4 BlockPainter::PieceSample(const vec2& point) const {
    // PieceDamage and PieceFaceTint share these samples, so a point is evaluated once for both.
    // The third part of the key is unused here.
    return _pieceSamples.GetOr({point, 0}, [&] { return _surface.PieceSurfaceAt(_tintBlockIndex, point); });
}

ColorBytes BlockPainter::PieceFaceTint(const vec3& position, float shade) const {
    const vec2 point = position - _block->Offset;
    return _pieceTints.GetOr({point, shade}, [&] {
        const vec4 sample = PieceSample(point);
        // Rounds first, because ToByte alone would turn 199.9 into 199.
        const auto channel = [](float value) { return ToByte(std::rint(value)); };
        const ColorBytes color = Scale({channel(sample.x), channel(sample.y), channel(sample.z)}, shade);
        return _block->Material == WallMaterial::Metal ? Scale(color, 1 - MetalHoleShade(point))
                                                       : BlockPigment(point, color);
    });
}

}  // namespace game
