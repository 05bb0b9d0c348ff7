/*
 * Tells whether two blocks belong together by comparing the layout values they carry, with small
 * tolerances for the floats.
 */
#include "game/walls/blocks/wall_block.h"

namespace game {

namespace {
constexpr float GroupTolerance = 1e-5f;
constexpr float RowTolerance = 1e-4f;

bool HaveSameGroupWidth(const WallBlock& a, const WallBlock& b) {
    return IsWithin(a.GroupX0, b.GroupX0, GroupTolerance) && IsWithin(a.GroupX1, b.GroupX1, GroupTolerance);
}
}  // namespace

bool SamePiece(const WallBlock& a, const WallBlock& b) {
    // The cell row isn't compared, so blocks stacked within one piece match.
    return a.Material == b.Material && a.Column == b.Column && a.Course == b.Course && a.Span == b.Span &&
           HaveSameGroupWidth(a, b);
}

bool SamePlate(const WallBlock& a, const WallBlock& b) {
    // Material, column and course play no part here, only the four bounds.
    return HaveSameGroupWidth(a, b) && IsWithin(a.GroupY0, b.GroupY0, GroupTolerance) &&
           IsWithin(a.GroupY1, b.GroupY1, GroupTolerance);
}

bool SameCellRow(const WallBlock& a, const WallBlock& b) {
    return IsWithin(a.LogicalY.x, b.LogicalY.x, RowTolerance) && IsWithin(a.LogicalY.y, b.LogicalY.y, RowTolerance);
}

}  // namespace game
