/*
 * Works out which blocks of a finished layout touch, and writes the result partly into the blocks
 * and partly into lists. A coarse search first gives each block its near candidates, and the exact
 * tests then run on those alone. Direct neighbours come first, since the sideways joins are read
 * from them, and the face caps from both. Support is judged by the logical edges, looks by the
 * real ones.
 */
#include "game/walls/blocks/wall_contacts.h"

#include <algorithm>

namespace game {

namespace {

constexpr float RowTolerance = 1e-4f;
constexpr float PlateTolerance = 1e-5f;
// A block's look depends on those in the rows above and below that come this near along the wall.
constexpr float RenderReach = 0.16f;

vec2 Edges(const WallBlock& block) { return {block.LeftEdge(), block.RightEdge()}; }

// A positive margin asks for a real overlap, and a negative one lets a gap pass: 0 to 1 and 1.1 to
// 2 overlap at -0.16 but not at 0.002.
bool Overlap(const vec2& a, const vec2& b, float margin) { return b.x < a.y - margin && a.x + margin < b.y; }
bool TouchAtAnEnd(const vec2& a, const vec2& b) {
    return IsWithin(a.x, b.y, BlockTouchDistance) || IsWithin(a.y, b.x, BlockTouchDistance);
}
bool HaveSameEdges(const WallBlock& a, const WallBlock& b, float tolerance) {
    return IsWithin(a.LeftEdge(), b.LeftEdge(), tolerance) && IsWithin(a.RightEdge(), b.RightEdge(), tolerance);
}
bool LiesOn(const WallBlock& upper, const WallBlock& lower) {
    return IsWithin(upper.LogicalY.x, lower.LogicalY.y, RowTolerance);
}

// Lists for each block the few others that are near enough for any kind of contact.
BlockLists FindNearBlocks(std::span<const WallBlock> blocks) {
    struct Area {
        vec2 X, Y;
    };
    std::vector<Area> areas;
    areas.reserve(blocks.size());
    // The area spans both the real and the logical edges, because the later tests use one or the
    // other. With only one of them a contact could be missed.
    for (const WallBlock& block : blocks)
        areas.push_back({{std::min(block.LeftEdge(), block.LogicalX.x), std::max(block.RightEdge(), block.LogicalX.y)},
                         block.LogicalY});

    BlockLists near;
    for (int32_t i = 0; i < std::ssize(areas); ++i) {
        const Area area = areas[i];
        // Walking the indices upwards is what keeps each list in order.
        for (int32_t j = 0; j < std::ssize(areas); ++j)
            if (Overlap(area.X, areas[j].X, -RenderReach - BlockTouchDistance) &&
                Overlap(area.Y, areas[j].Y, -BlockTouchDistance) && j != i)
                near.Add(j);
        // A block with no one near still ends its list, or all later lists would shift to the
        // wrong block.
        near.EndList();
    }
    return near;
}

// A fourth neighbour is dropped. Entries are only filled, never cleared, so the blocks must arrive
// with theirs at NoBlock.
void AddIfThereIsRoom(std::array<int32_t, 3>& neighbours, int32_t index) {
    if (const auto free = std::ranges::find(neighbours, NoBlock); free != neighbours.end()) *free = index;
}

void Link(WallBlock& block, const WallBlock& other, int32_t otherIndex) {
    if (SameCellRow(block, other)) {
        if (IsWithin(other.RightEdge(), block.LeftEdge(), BlockTouchDistance))
            block.Left = otherIndex;
        else if (IsWithin(other.LeftEdge(), block.RightEdge(), BlockTouchDistance))
            block.Right = otherIndex;
        return;
    }
    if (!Overlap(Edges(block), Edges(other), BlockTouchDistance)) return;
    // Cell rows of a piece join only where their cuts line up, so each block has at most one
    // partner above and below.
    const bool isJoined = block.SplitVertically && SamePiece(block, other) && HaveSameEdges(block, other, RowTolerance);
    if (LiesOn(block, other)) {
        AddIfThereIsRoom(block.Below, otherIndex);
        if (isJoined) block.JoinBelow = otherIndex;
    } else if (LiesOn(other, block)) {
        AddIfThereIsRoom(block.Above, otherIndex);
        if (isJoined) block.JoinAbove = otherIndex;
    }
}

void JoinSideways(std::span<WallBlock> blocks) {
    for (WallBlock& block : blocks) {
        const auto ifSamePiece = [&](int32_t index) {
            return index != NoBlock && SamePiece(block, blocks[index]) ? index : NoBlock;
        };
        block.JoinLeft = ifSamePiece(block.Left);
        block.JoinRight = ifSamePiece(block.Right);
    }
}

// A piece shows its cap only when nothing rests on any of its top blocks.
void FindFaceCaps(std::span<WallBlock> blocks) {
    for (WallBlock& block : blocks) block.FaceCap = block.Above[0] == NoBlock;
    for (int32_t first = 0; first < std::ssize(blocks); ++first) {
        // Each row of a piece is walked once, from its leftmost block: the first walk finds
        // whether all are free on top, the second writes the answer to all.
        if (blocks[first].JoinLeft != NoBlock) continue;
        bool isCap = true;
        for (int32_t i = first; i != NoBlock; i = blocks[i].JoinRight) isCap = isCap && blocks[i].FaceCap;
        for (int32_t i = first; i != NoBlock; i = blocks[i].JoinRight) blocks[i].FaceCap = isCap;
    }
    // Lower cell rows always have a block above them, so they take the answer from the top of
    // their joined stack.
    for (WallBlock& block : blocks) {
        const WallBlock* top = &block;
        while (top->JoinAbove != NoBlock) top = &blocks[top->JoinAbove];
        block.FaceCap = top->FaceCap;
    }
}

// Both halves must be single courses with the same plate course, preset, edges and depth, so a
// plate that was laid differently gets no mate.
bool AreHalvesOfOnePlate(const WallBlock& a, const WallBlock& b) {
    const auto isHalf = [](const WallBlock& block) {
        return block.Material == WallMaterial::Metal && !block.SplitVertically && block.Span == 1;
    };
    return isHalf(a) && isHalf(b) && a.Column == b.Column && a.PlateCourse == b.PlateCourse && a.Preset == b.Preset &&
           Overlap(Edges(a), Edges(b), BlockTouchDistance) && IsWithin(a.Center.z, b.Center.z, PlateTolerance) &&
           HaveSameEdges(a, b, PlateTolerance);
}

// Support goes by the undisturbed layout, so that a gap between two pieces doesn't bring a wall down.
WallContacts BuildContacts(std::span<WallBlock> blocks, const BlockLists& near) {
    WallContacts contacts;
    for (int32_t i = 0; i < std::ssize(blocks); ++i) {
        WallBlock& block = blocks[i];
        for (const int32_t j : near[i]) {
            const WallBlock& other = blocks[j];
            const bool isBeside = Overlap(block.LogicalY, other.LogicalY, RowTolerance);
            const bool isStacked = LiesOn(block, other) || LiesOn(other, block);
            // Blocks side by side must meet at their ends, and stacked ones must share some width,
            // so touching at a corner gives no support.
            if ((isBeside && TouchAtAnEnd(block.LogicalX, other.LogicalX)) ||
                (isStacked && Overlap(block.LogicalX, other.LogicalX, BlockTouchDistance)))
                contacts.Supports.Add(j);
            // Stacked blocks count here even across a gap of up to 0.16, as the look depends on
            // them from that far.
            if ((isBeside && TouchAtAnEnd(Edges(block), Edges(other))) ||
                (isStacked && Overlap(Edges(block), Edges(other), -RenderReach)))
                contacts.Render.Add(j);
            if (isStacked && AreHalvesOfOnePlate(block, other)) block.MetalPlateMate = j;
        }
        contacts.Supports.EndList();
        contacts.Render.EndList();
    }
    return contacts;
}

}  // namespace

WallContacts LinkNeighbours(std::span<WallBlock> blocks) {
    const BlockLists near = FindNearBlocks(blocks);
    for (int32_t i = 0; i < std::ssize(blocks); ++i)
        for (const int32_t j : near[i]) Link(blocks[i], blocks[j], j);
    JoinSideways(blocks);
    FindFaceCaps(blocks);
    return BuildContacts(blocks, near);
}

}  // namespace game
