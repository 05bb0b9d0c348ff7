/*
 * Turns the separate tints and damages of a group's blocks into values that change smoothly from
 * point to point. PreparePieceSurface stores a sample for each member and an edge for each contact
 * with a broken block, and the queries read whatever was stored last without checking that it fits
 * the block they are given. After a change to the blocks, Forget has to come first, because a root
 * that was sampled before is not sampled again.
 */
#include "game/walls/mesh/piece_surface.h"

#include "game/walls/mesh/block_painter.h"
#include "game/walls/mesh/wall_atlas.h"

namespace game {

using namespace BlockEdge;

// Only a reserve, not a limit: a larger group makes the vectors grow.
constexpr size_t RoomForMembers = 64;

PieceSurface::PieceSurface(const BlockWall& wall, const BlockOutlines& outlines) : _wall(wall), _outlines(outlines) {
    _pieceSurface.reserve(RoomForMembers);
    _pieceBreachRim.reserve(4 * RoomForMembers);
}

void PieceSurface::Forget() {
    _sampledPieceRoot = NoBlock;
    _pieceSurface.clear();
    _pieceBreachRim.clear();
}

void PieceSurface::PreparePieceSurface(int32_t root) {
    if (root == _sampledPieceRoot) return;
    Forget();
    _sampledPieceRoot = root;
    // The chain is followed forwards only, so a start in its middle would miss the members before
    // it.
    for (int32_t member = root; member != NoBlock; member = _outlines[member].PieceNext) {
        const WallBlock& block = _wall.Blocks()[member];
        const ColorBytes tint = BlockPainter::FaceTint(_wall, block);
        _pieceSurface.push_back({block.Center, block.Size, {tint.r, tint.g, tint.b, block.DamageFraction()}});
        CollectPieceBreachRim(member);
    }
}

// Each member's weight is a tent that reaches to the middle of the next member.
vec4 PieceSurface::SamplePieceSurface(const vec2& point) const {
    vec4 sum(0);
    float total = 0;
    for (const PieceSurfaceSample& sample : _pieceSurface) {
        const vec2 distance = glm::abs(point - sample.Center);
        if (distance.x >= sample.Size.x || distance.y >= sample.Size.y) continue;
        // For blocks of width 1 centred at 0 and 1, a point at 0.25 weighs them 0.75 and 0.25.
        const vec2 tent = 1.f - distance / sample.Size;
        sum += tent.x * tent.y * sample.TintAndDamage;
        total += tent.x * tent.y;
    }
    // The division makes up for weights that don't add up to 1, as near the end of a piece.
    // Without any member in reach, the tint is zero.
    vec4 surface = sum / std::max(total, Tolerance);
    surface.w = std::max(PieceBreachDamage(point, true), surface.w);
    return surface;
}

vec4 PieceSurface::PieceSurfaceAt(int32_t index, const vec2& point) const {
    const WallBlock& block = _wall.Blocks()[index];
    const vec2 local = point - vec2(block.Center), half = vec2(block.Size) / 2.f;
    for (const int axis : {0, 1}) {
        if (std::abs(std::abs(local[axis]) - half[axis]) >= Tolerance) continue;
        const int edge = axis == 0 ? (local.x > 0 ? Right : Left) : (local.y > 0 ? Top : Bottom);
        if (_outlines.MateOn(block, edge) == NoBlock) continue;
        // Mates have different vertices along their joint, so both interpolate between its two ends.
        const int along = AxisAlong(edge);
        vec2 low = point, high = point;
        low[along] = block.Center[along] - half[along];
        high[along] = block.Center[along] + half[along];
        // At a corner the weight is 0 or 1, so the result is the plain sample of that point.
        return Lerp(SamplePieceSurface(low), SamplePieceSurface(high), local[along] / block.Size[along] + 0.5f);
    }
    return SamplePieceSurface(point);
}

void PieceSurface::CollectPieceBreachRim(int32_t index) {
    constexpr float EndBandShare = 0.28f,
                    WidestEndBand = 0.105f;  // The ends of a piece fray further than its long edges.
    constexpr float FalloffShare = 0.18f, ShortestFalloff = 0.025f;
    const WallBlock& block = _wall.Blocks()[index];
    const EdgeSpan &drawnX = _outlines[index].RenderX, restX{block.LeftEdge(), block.RightEdge()};
    const float groupWidth = block.GroupX1 - block.GroupX0;
    const float bevel = std::max(WallAtlas::SeamWidth(), _outlines.BlockBevel(block));
    // Carries a position on the drawn block to the same fraction of the block at rest. If it is
    // drawn from 0.1 to 1.1 and rests from 0 to 1, 0.6 becomes 0.5.
    const auto toRest = [&](float x) { return restX.At(Clamp01(drawnX.FractionOf(x))); };

    for (const int edge : All) {
        // A group 0.3 wide adds 0.084 at its ends; from 0.375 on, the limit of 0.105 applies.
        const float band = bevel + (IsHorizontal(edge) ? 0 : std::min(EndBandShare * groupWidth, WidestEndBand));
        const float falloff =
            std::max(FalloffShare * (IsHorizontal(edge) ? block.Size.y : groupWidth), ShortestFalloff);
        for (const auto& [contact, span] : _outlines.Joints(index, edge)) {
            if (!_wall.IsBroken(contact)) continue;
            if (IsHorizontal(edge)) {
                // Upper and lower edges have the same height in both places and differ in their
                // span; for left and right edges it is the other way round.
                const float y = block.Center.y + SideNormal(edge).y * block.Size.y / 2;
                _pieceBreachRim.push_back({edge, {y, span}, {y, {toRest(span.Low), toRest(span.High)}}, band, falloff});
            } else {
                const float end = edge == Left ? 0 : 1;
                _pieceBreachRim.push_back({edge, {drawnX.At(end), span}, {restX.At(end), span}, band, falloff});
            }
        }
    }
}

float PieceSurface::PieceBreachDamage(const vec2& point, bool restSpace) const {
    float damage = 0;
    for (const PieceDamageEdge& rim : _pieceBreachRim) {
        const auto& [line, span] = restSpace ? rim.Rest : rim.Drawn;
        const float along = point[AxisAlong(rim.Edge)];
        // Negative between the ends of the span, so there only the distance across the edge
        // counts.
        const float outside = std::max(span.Low - along, along - span.High);
        const float off = std::abs(point[AxisAcross(rim.Edge)] - line) - rim.Band;
        // With a band of 0.1 and a falloff of 0.05, a point 0.12 from the line has a damage of
        // 0.6. Rims that overlap don't add up; the strongest one counts.
        damage = std::max(damage, Clamp01(1 - std::max(outside, off) / rim.Falloff));
    }
    return damage;
}

}  // namespace game
