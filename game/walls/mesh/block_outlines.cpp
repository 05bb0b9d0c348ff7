/*
 * Works out where the blocks of a wall touch, and from that which edges lie open, how far corners
 * may be cut and how wide bevels are. The constructor roughens the ends of all blocks and then
 * stores their contacts in one flat list, which stays as it is while blocks break or take damage.
 * CollectJointCovers filters that list by the present state into a single shared buffer, so each
 * result must be used before the next call. Pieces that belong together are linked into groups by
 * PreparePieceGroups, which has to run before the damage of a group is asked for.
 */
#include "game/walls/mesh/block_outlines.h"

#include "engine/base/numbers.h"
#include "game/walls/blocks/wall_block_preset.h"
#include "game/walls/mesh/wall_atlas_config.h"

namespace game {

using namespace BlockEdge;

namespace {

constexpr float WidestBevel = 0.08f;
constexpr float LargestBevelMultiplier = 4;
// Stacked blocks must fit closely, while blocks side by side may have a small gap between their
// roughened ends.
constexpr float StackedTolerance = 1e-4f, SideBySideTolerance = 0.002f;
constexpr size_t RoomForCovers = 32;

// A cut takes only a part of the stretch that is clear on both sides of its corner.
float CornerCut(float cut, float clearA, float clearB) {
    constexpr float LeastClear = 0.001f, ShareOfClear = 0.8f;
    const float clear = std::min(clearA, clearB);
    // With a cut of 0.05 and clear stretches of 0.04 and 0.2, the result is 0.8 * 0.04 = 0.032.
    // The remaining fifth keeps the cut from reaching the neighbour.
    return clear < LeastClear ? 0 : std::min(cut, ShareOfClear * clear);
}

}  // namespace

bool JointCovers::HasJointCover(float position) const {
    return std::ranges::any_of(Covers, [&](const Cover& cover) { return cover.Span.Contains(position); });
}

// Breaks must be sorted. No cover begins or ends between two of them, so testing the middle is
// enough. Depth plays no part here: a shallow cover closes the joint as well.
bool JointCovers::HasOpenInterval() const {
    for (size_t i = 1; i < Breaks.size(); ++i)
        if (Breaks[i] - Breaks[i - 1] > Tolerance && !HasJointCover((Breaks[i - 1] + Breaks[i]) / 2)) return true;
    return false;
}

BlockOutlines::BlockOutlines(const BlockWall& wall, const WallAtlasConfig& config)
    : _wall(wall), _config(config), _blocks(wall.Blocks()), _outlines(_blocks.size()) {
    // All ends have to be roughened before the first joint is looked for, because TryJointSpan
    // compares those of both blocks.
    for (size_t i = 0; i < _blocks.size(); ++i) _outlines[i].RenderX = RoughenEnds(_blocks[i]);
    for (int32_t i = 0; i < std::ssize(_blocks); ++i) {
        for (const int edge : All) {
            for (const int32_t contact : wall.RenderContacts(i))
                if (const auto span = TryJointSpan(i, edge, contact)) _joints.push_back({contact, *span});
            // Each entry is the end of one list and the start of the next, in the order of blocks
            // and then edges that Joints counts on.
            _jointStarts.push_back(static_cast<uint32_t>(_joints.size()));
        }
    }
    _covers.Covers.reserve(RoomForCovers);
    _covers.Breaks.reserve(2 * RoomForCovers);
}

// The edges of a column stray from one pair of courses to the next, and the ends within a quarter column follow them.
EdgeSpan BlockOutlines::RoughenEnds(const WallBlock& block) const {
    constexpr float LargestShareOfQuarter = 0.45f;
    const WallColumn& column = _wall.Layout().Columns[block.Column];
    const float left = column.CenterX - column.Width / 2, right = column.CenterX + column.Width / 2;
    const float quarter = column.Width / 4;
    // The cap keeps the shift small against the quarter over which it fades: a column 0.4 wide has
    // quarters of 0.1, so its roughness is at most 0.045.
    const float roughness = std::min(std::clamp(_config.edgeRoughness, 0.f, WallAtlasConfig::MaxEdgeRoughness),
                                     LargestShareOfQuarter * quarter);
    const float leftShift = BoundaryOffset(left, block.Course / 2) * roughness;
    const float rightShift = BoundaryOffset(right, block.Course / 2) * roughness;
    const auto shift = [&](float x) {
        // The shift is full at the edge of the column and gone a quarter further in. In a column 2
        // wide, an end 0.25 from the left edge gets half of leftShift.
        return x + Clamp01(1 - (x - left) / quarter) * leftShift + Clamp01(1 - (right - x) / quarter) * rightShift;
    };
    return {shift(block.LeftEdge()), shift(block.RightEdge())};
}

float BlockOutlines::BoundaryOffset(float x, int32_t band) const {
    using namespace WallHash;
    // The columns on both sides of a boundary must get the same offset. Whole thousandths hide the
    // tiny differences between their sums.
    const int32_t thousandths = RoundToInteger(x * 1000);
    if (_wall.IsStraightBoundary(thousandths, band)) return 0;
    return SignedSeed(Mix(Times(thousandths, PlaceFactor) ^ Times(band, CourseFactor)));
}

// ---- mates and groups

int32_t BlockOutlines::JoinedMetalMate(const WallBlock& block) const {
    return _wall.IfJoined(block, block.MetalPlateMate);
}

int32_t BlockOutlines::JoinedVerticalMate(const WallBlock& block, bool above) const {
    if (block.SplitVertically) return _wall.IfJoined(block, above ? block.JoinAbove : block.JoinBelow);
    const int32_t mate = JoinedMetalMate(block);
    // A metal mate is either above or below, so it is returned only for the side it is on: for a
    // block at 1.0 with its mate at 1.5, that is above.
    return mate != NoBlock && (block.Center.y < _blocks[mate].Center.y) == above ? mate : NoBlock;
}

int32_t BlockOutlines::MateOn(const WallBlock& block, int edge) const {
    return IsHorizontal(edge) ? JoinedVerticalMate(block, edge == Top) : _wall.JoinedSideMate(block, edge == Right);
}

bool BlockOutlines::IsSplitPiece(const WallBlock& block) {
    return block.JoinLeft != NoBlock || block.JoinRight != NoBlock || block.SplitVertically;
}

void BlockOutlines::PreparePieceGroups(int32_t column) {
    // Old roots go first, since a block that still seems to be in a group would be passed over
    // below.
    for (const int32_t index : _wall.ColumnBlocks(column)) _outlines[index].PieceRoot = NoBlock;
    for (const int32_t index : _wall.ColumnBlocks(column))
        if (!_blocks[index].Broken && !_outlines[index].IsInGroup() && IsSplitPiece(_blocks[index]))
            GrowPieceGroup(index);
}

// The linked list is also the queue of the search: mates are added at the tail while the loop
// walks towards it. The combined damage and width are kept in the root only.
void BlockOutlines::GrowPieceGroup(int32_t root) {
    BlockOutline& group = _outlines[root];
    group.PieceRoot = root;
    group.PieceNext = NoBlock;
    group.PieceDamage = 0;
    group.PieceMinWidth = std::numeric_limits<float>::max();
    int32_t tail = root;
    for (int32_t member = root; member != NoBlock; member = _outlines[member].PieceNext) {
        const WallBlock& block = _blocks[member];
        group.PieceDamage = std::max(group.PieceDamage, block.DamageFraction());
        // A piece split vertically can be narrow in either direction: one of 0.6 by 0.2 counts as
        // 0.2.
        const float width = block.SplitVertically ? std::min(block.Size.x, block.Size.y) : block.Size.x;
        group.PieceMinWidth = std::min(group.PieceMinWidth, width);
        for (const int edge : {Left, Right, Bottom, Top}) {
            const int32_t mate = MateOn(block, edge);
            if (mate == NoBlock || _outlines[mate].IsInGroup()) continue;
            // The root is set as soon as a mate is queued, so mates that point back at each other
            // cannot add a block twice or close the list into a ring.
            _outlines[mate].PieceRoot = root;
            _outlines[mate].PieceNext = NoBlock;
            _outlines[tail].PieceNext = mate;
            tail = mate;
        }
    }
}

// ---- joints

EdgeSpan BlockOutlines::JointRange(int32_t index, int edge) const {
    // Only the horizontal edges have roughened ends. The heights of a side are those of the block
    // itself.
    if (IsHorizontal(edge)) return _outlines[index].RenderX;
    const WallBlock& block = _blocks[index];
    return {block.Center.y - block.Size.y / 2, block.Center.y + block.Size.y / 2};
}

std::optional<EdgeSpan> BlockOutlines::TryJointSpan(int32_t index, int edge, int32_t contact) const {
    const WallBlock &block = _blocks[index], &other = _blocks[contact];
    if (IsHorizontal(edge)) {
        // This is where the centre of the contact would be if it lay right against this edge. At y
        // = 1 with heights of 0.2 and 0.4, the one above belongs at 1.3.
        const float touchingY = block.Center.y + SideNormal(edge).y * (block.Size.y + other.Size.y) / 2;
        if (std::abs(touchingY - other.Center.y) > StackedTolerance) return {};
    } else {
        const EdgeSpan &ends = _outlines[index].RenderX, &otherEnds = _outlines[contact].RenderX;
        const float gap = edge == Left ? otherEnds.High - ends.Low : otherEnds.Low - ends.High;
        if (std::abs(gap) > SideBySideTolerance) return {};
    }
    // Blocks that are offset in depth touch only if their depths overlap, and meeting in a mere
    // plane is not enough.
    if (std::abs(block.Center.z - other.Center.z) >= (block.Size.z + other.Size.z) / 2) return {};
    const EdgeSpan span = JointRange(index, edge).CutTo(JointRange(contact, edge));
    return span.Length() > Tolerance ? std::optional(span) : std::nullopt;
}

std::span<const BlockJoint> BlockOutlines::Joints(int32_t index, int edge) const {
    // Edge 1 of block 2 is list 9, which runs from _jointStarts[9] up to _jointStarts[10].
    const size_t list = 4 * static_cast<size_t>(index) + edge;
    return {_joints.data() + _jointStarts[list], _joints.data() + _jointStarts[list + 1]};
}

JointCovers& BlockOutlines::CollectJointCovers(int32_t index, int edge, float damage, bool withDepth) {
    const EdgeSpan range = JointRange(index, edge);
    _covers.Covers.clear();
    // The ends of the range are breaks too, so an edge without any cover still forms one open
    // stretch.
    _covers.Breaks = {range.Low, range.High};
    // The joint is copied, because its span may be narrowed below while the stored one has to stay
    // whole.
    for (auto [contact, span] : Joints(index, edge)) {
        const WallBlock& other = _blocks[contact];
        // A neighbour with more damage than asked for does not count as a cover, except withDepth,
        // where any intact one hides what is behind it.
        if (other.Broken || (!withDepth && other.DamageFraction() > damage + Tolerance)) continue;
        float halfDepth = other.Size.z / 2;
        if (withDepth) {
            // Cut corners of the neighbour hide nothing, so its cover shrinks to what lies between
            // them. Its cuts and HalfDepth must be up to date for this.
            const EdgeSpan limits = SideLimits(_outlines[contact].Cuts, Opposite(edge), other.Size[AxisAlong(edge)]);
            const EdgeSpan otherRange = JointRange(contact, edge);
            span = span.CutTo({otherRange.At(limits.Low), otherRange.At(limits.High)});
            if (span.Length() <= Tolerance) continue;
            halfDepth = _outlines[contact].HalfDepth;
        }
        const float depth = other.Center.z - _blocks[index].Center.z;
        _covers.Covers.push_back({span, depth - halfDepth, depth + halfDepth});
        _covers.Breaks.push_back(span.Low);
        _covers.Breaks.push_back(span.High);
    }
    std::ranges::sort(_covers.Breaks);
    return _covers;
}

// ---- bevels and corners

uint8_t BlockOutlines::FindOpenEdges(int32_t index) {
    uint8_t open = 0;
    for (const int edge : All)
        if (CollectJointCovers(index, edge, _blocks[index].DamageFraction(), false).HasOpenInterval())
            open |= Bit(edge);
    return open;
}

CornerCuts BlockOutlines::CalculateCornerCuts(int32_t index, float damage) {
    constexpr float ShareOfBevel = 0.85f, LargestShareOfBlock = 0.18f;
    const WallBlock& block = _blocks[index];
    // A bevel of 0.02 at a damage scale of 2 gives 0.034. A block of 0.4 by 0.2 allows 0.18 * 0.2
    // = 0.036, so 0.034 stands.
    const float cut = std::min(BlockBevel(block) * DamageBevelScale(damage) * ShareOfBevel,
                               LargestShareOfBlock * std::min(block.Size.x, block.Size.y));
    if (cut <= Tolerance) return CornerCuts(0);

    vec4 clearStart, clearEnd;  // how much of each edge is uncovered at its low and its high end
    for (const int edge : All) {
        const EdgeSpan range = JointRange(index, edge);
        float start = range.Length(), end = range.Length();
        // The damage of 1 lets damaged neighbours count as well, so a corner is not cut where one
        // still touches it.
        for (const JointCovers::Cover& cover : CollectJointCovers(index, edge, 1, false).Covers) {
            start = std::min(start, cover.Span.Low - range.Low);
            end = std::min(end, range.High - cover.Span.High);
        }
        // Clear lengths are measured on the roughened edge but cuts on the block's own size: 0.11
        // of a range of 1.1 becomes 0.1 on a block 1.0 wide.
        const float toNominal = block.Size[AxisAlong(edge)] / range.Length();
        clearStart[edge] = start * toNominal;
        clearEnd[edge] = end * toNominal;
    }
    // The order is bottom left, top left, top right, bottom right. Left and right edges count from
    // the bottom and the others from the left, hence the mix of starts and ends.
    return {CornerCut(cut, clearStart[Left], clearStart[Bottom]), CornerCut(cut, clearEnd[Left], clearStart[Top]),
            CornerCut(cut, clearEnd[Top], clearEnd[Right]), CornerCut(cut, clearStart[Right], clearEnd[Bottom])};
}

float BlockOutlines::BlockBevel(const WallBlock& block) const {
    // A negative bevel in the preset means that it has none of its own, while 0 is a valid value
    // and gives sharp edges.
    const float bevel = block.Preset && block.Preset->bevel >= 0 ? block.Preset->bevel : _config.silhouetteBevel;
    return std::clamp(bevel, 0.f, WidestBevel);
}

float BlockOutlines::DamageBevelScale(float damage) const {
    // Grows evenly from 1 to the multiplier: with 3 and a damage of 0.5 the scale is 2. A
    // multiplier below 1 counts as 1, so damage does not narrow a bevel.
    return 1 + Clamp01(damage) * (std::clamp(_config.damageBevelMultiplier, 1.f, LargestBevelMultiplier) - 1);
}

float BlockOutlines::PlateProfileDamage(int32_t index, float damage) const {
    // Inside a group the damage passed in is ignored, so that all its pieces get the same profile.
    // A metal plate outside a group takes the worse damage of its two halves.
    if (_outlines[index].IsInGroup()) return _outlines[_outlines[index].PieceRoot].PieceDamage;
    const int32_t mate = _blocks[index].MetalPlateMate;
    return _wall.HasIntact(mate) ? std::max(damage, _blocks[mate].DamageFraction()) : damage;
}

}  // namespace game
