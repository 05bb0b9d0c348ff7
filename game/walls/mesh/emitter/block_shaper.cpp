/*
 * Gathers what the drawing code needs to know about one block: its outline, neighbours, colour,
 * atlas cells, chips and the room that the bevels leave for its face. Atlas cells are picked once,
 * in the constructor, while the rest is found anew in each call to Shape. The steps there build on
 * each other: mates lead to bends and insets, insets to the face's room, and that room limits the
 * breach chips. The result points into the shaper and its chips, so it holds only until the next
 * call.
 */
#include "game/walls/mesh/emitter/block_shaper.h"

#include "game/walls/mesh/block_painter.h"
#include "game/walls/mesh/wall_atlas.h"

namespace game {

using namespace BlockEdge;

float BlockShape::FaceUOrientation(float sign) const {
    // The texture runs the other way on a back face, except on metal.
    return sign > 0 || Block->Material == WallMaterial::Metal ? 1 : -1;
}

float BlockShape::GroundSinkAt(float heightInBlock) const {
    constexpr float GroundSink = 0.03f;
    // The sinking fades out with height: 0.03 at the bottom, 0.015 at a height of 0.015, and
    // nothing from 0.03 up, so the block stretches down without a step.
    return Block->IsOnGround() ? Clamp01(1 - heightInBlock / GroundSink) * GroundSink : 0;
}

BlockShaper::BlockShaper(const BlockWall& wall, BlockOutlines& outlines, BreachChips& chips)
    : _wall(wall), _outlines(outlines), _chips(chips) {
    // Filled in the order of the wall's blocks, so that a block's index finds its cells. Shape
    // hands out pointers into this list, so it must not grow afterwards.
    _cells.reserve(wall.Blocks().size());
    for (const WallBlock& block : wall.Blocks()) _cells.push_back(PickCells(block));
}

BlockShape BlockShaper::Shape(int32_t index) {
    const WallBlock& block = _wall.Blocks()[index];
    const BlockOutline& outline = _outlines[index];
    BlockShape shape;
    shape.Index = index;
    shape.Block = &block;
    shape.Outline = &outline;
    shape.Cells = &_cells[index];
    shape.Center = block.Center + block.Offset;
    shape.Half = block.Size / 2.f;
    shape.Damage = block.DamageFraction();
    shape.MetalMate = _outlines.JoinedMetalMate(block);
    for (const int edge : All) shape.Mates[edge] = _outlines.MateOn(block, edge);
    if (outline.IsInGroup()) shape.BendCorners = FindBendCorners(shape);
    shape.Color = SharedFaceTint(shape);

    const Rect box{-vec2(shape.Half), vec2(shape.Half)};
    for (const int edge : All)
        shape.Outer[edge] = {RectCorner(edge, box, 0) + Direction(edge) * outline.Cuts[edge],
                             RectCorner(Next(edge), box, 0) - Direction(edge) * outline.Cuts[Next(edge)]};

    // The chips are found first, then the room for the face, and only then are the chips fitted
    // into that room. Fitting can drop a chip, so IsNotched has to wait until the end.
    _chips.PrepareBreachChips(index, outline.BaseCuts);
    shape.Chips = &_chips;
    shape.FaceRoom = FindFaceRoom(shape);
    for (const int edge : {Left, Right, Top, Bottom})
        _chips.FitBreachChip(edge, block.Size, outline.Cuts, shape.FaceRoom);
    shape.IsNotched = _chips.IsAnyActive() || shape.FaceRoom.Cuts != CornerCuts(0);
    return shape;
}

BlockCells BlockShaper::PickCells(const WallBlock& block) const {
    BlockCells cells;
    cells.Front = _wall.FaceCell(block, 1);
    cells.Back = _wall.FaceCell(block, -1);
    cells.TopAndBottom = EndAtlasCell(block, true, cells.VerticalBounds);
    // Both calls write VerticalBounds. This one must come last, because it widens them to the
    // whole piece or plate, while the one above sets just the block's own height.
    cells.LeftAndRight = EndAtlasCell(block, false, cells.VerticalBounds);
    return cells;
}

// The blocks of a piece or plate share one region, so that the texture runs on across their joints.
AtlasCell BlockShaper::EndAtlasCell(const WallBlock& block, bool horizontal, EdgeSpan& verticalBounds) const {
    const auto heightsOf = [](const WallBlock& of) {
        return EdgeSpan{of.Center.y - of.Size.y / 2, of.Center.y + of.Size.y / 2};
    };
    const auto pick = [&](float width, float height, int32_t seed) {
        return WallAtlas::Pick(block.Material, true, width, height, seed, block.Preset);
    };
    verticalBounds = heightsOf(block);

    if (horizontal) {
        const EdgeSpan group{block.GroupX0, block.GroupX1};
        if (group.Length() <= block.Size.x + 1e-4f) return pick(block.Size.x, block.Size.z, block.VisualSeed);
        const AtlasCell cell = pick(group.Length(), block.Size.z, block.VisualSeed);
        // Cuts the block's share out of the group's region: in a group from 0 to 2, a block from
        // 0.5 to 1 gets the part from 0.25 to 0.5 of the cell's width.
        return {Lerp(cell.x, cell.z, group.FractionOf(block.LeftEdge())), cell.y,
                Lerp(cell.x, cell.z, group.FractionOf(block.RightEdge())), cell.w};
    }

    int32_t seed = block.VisualSeed;
    if (block.SplitVertically) {
        verticalBounds = {block.GroupY0, block.GroupY1};
    } else if (block.MetalPlateMate != NoBlock) {
        const WallBlock& mate = _wall.Blocks()[block.MetalPlateMate];
        verticalBounds = {std::min(verticalBounds.Low, heightsOf(mate).Low),
                          std::max(verticalBounds.High, heightsOf(mate).High)};
        // Both blocks of a plate use the seed of the lower one, and so pick the same region.
        if (mate.Course < block.Course) seed = mate.VisualSeed;
    }
    return pick(block.Size.z, verticalBounds.Length(), seed);
}

// At an inner corner of a piece, one edge has a mate, which has a mate of its own around the corner.
uint8_t BlockShaper::FindBendCorners(const BlockShape& shape) const {
    uint8_t bends = 0;
    for (const int corner : All) {
        const int before = Previous(corner), after = corner;
        // Two free edges make an outer corner and two joined ones lie inside the piece; neither is
        // a bend.
        if (shape.IsFree(before) == shape.IsFree(after)) continue;
        const int free = shape.IsFree(before) ? before : after, joined = free == before ? after : before;
        // For example, the top is free and the right edge is joined: if the mate on the right has
        // a mate on its own top, the piece turns at the top right corner.
        if (_outlines.MateOn(_wall.Blocks()[shape.Mates[joined]], free) != NoBlock) bends |= Bit(corner);
    }
    return bends;
}

// A bevel keeps its width along all the mates that it passes.
uint8_t BlockShaper::SharedOpenEdges(const BlockShape& shape) const {
    uint8_t open = shape.Outline->OpenEdges;
    if (_wall.HasIntact(shape.Block->MetalPlateMate))
        open |= _outlines[shape.Block->MetalPlateMate].OpenEdges & (Bit(Left) | Bit(Right));
    for (int32_t member = shape.Outline->PieceRoot; member != NoBlock; member = _outlines[member].PieceNext) {
        const WallBlock& other = _wall.Blocks()[member];
        // Blocks in a row share the state of their top and bottom edges, and blocks in a column
        // that of their left and right ones.
        if (SameCellRow(*shape.Block, other)) open |= _outlines[member].OpenEdges & (Bit(Top) | Bit(Bottom));
        if (other.LogicalX == shape.Block->LogicalX) open |= _outlines[member].OpenEdges & (Bit(Left) | Bit(Right));
    }
    return open;
}

BreachChips::FaceRoom BlockShaper::FindFaceRoom(const BlockShape& shape) const {
    const float scale = _outlines.DamageBevelScale(_outlines.PlateProfileDamage(shape.Index, shape.Damage));
    const float halfWidth = shape.IsInGroup() ? _outlines[shape.Outline->PieceRoot].PieceMinWidth / 2 : shape.Half.x;
    // No inset takes more than a quarter of the block's width or height. In a piece the narrowest
    // width counts, so that its blocks agree on the limit.
    const float limit = 0.5f * std::min(halfWidth, shape.Half.y);
    const float seam = WallAtlas::SeamDepth() > 0 ? WallAtlas::SeamWidth() : 0;
    float openInset = std::min(limit, scale * std::max(seam, _outlines.BlockBevel(*shape.Block)));
    float closedInset = std::min(limit, scale * seam);
    if (const float rise = shape.Half.z - shape.Outline->HalfDepth; rise > Tolerance) {
        // A raised face gets a bevel at least a quarter as wide as its rise, within the limit: a
        // rise of 0.02 asks for 0.005.
        closedInset = std::max(closedInset, std::min(limit, rise / 4));
        openInset = std::max(openInset, closedInset);
    }

    const uint8_t open = SharedOpenEdges(shape);
    // Joined edges keep an inset of 0, so that the faces of mates meet without a bevel.
    vec4 insets(0);
    for (const int edge : All)
        if (shape.IsFree(edge)) insets[edge] = open & Bit(edge) ? openInset : closedInset;

    BreachChips::FaceRoom room;
    const Rect& bounds = room.Bounds = {{insets[Left] - shape.Half.x, insets[Bottom] - shape.Half.y},
                                        {shape.Half.x - insets[Right], shape.Half.y - insets[Top]}};
    room.Front = _chips.BrickChipCorner(*shape.Block, bounds, 1);
    room.Back = _chips.BrickChipCorner(*shape.Block, bounds, -1);
    constexpr float JustUnderHalf = 0.49f;  // The cuts of two corners never meet.
    const float largestCut = JustUnderHalf * std::min(bounds.GetWidth(), bounds.GetHeight());
    // A cut slants across the corner, so the insets of both edges there shorten it: 0.05 with two
    // insets of 0.01 leaves 0.03 on the face.
    for (const int corner : All)
        room.Cuts[corner] =
            std::clamp(shape.Outline->Cuts[corner] - insets[corner] - insets[Previous(corner)], 0.f, largestCut);
    return room;
}

ColorBytes BlockShaper::SharedFaceTint(const BlockShape& shape) const {
    const ColorBytes own = BlockPainter::FaceTint(_wall, *shape.Block);
    if (shape.IsInGroup() || shape.MetalMate == NoBlock) return own;
    // Each half of a joined plate blends evenly with the other, so the two don't differ in tint at
    // the joint.
    return BlockPainter::Blend(own, BlockPainter::FaceTint(_wall, _wall.Blocks()[shape.MetalMate]), 0.5f);
}

}  // namespace game
