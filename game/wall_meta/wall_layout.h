#pragma once
// The layout says where the slots of a wall are. A wall has eleven columns of two slots each, with a gap in the middle.
// Columns are numbered in the order in which they were added to the game, because saves hold these numbers:
//
//     column      9   7   0   1   2   3   4   5   6   8  10
//     distance    4   3   2   1   0  gap  0   1   2   3   4
#include <cstdint>
#include <glm/vec2.hpp>
#include <vector>

#include "engine/ui/rect.h"
#include "game/names.h"

namespace game {

struct WallBuildState;

enum class WallColumnKind : uint8_t { Normal, Window, Gap };

struct WallColumn {
    float CenterX = 0;  // In metres from the middle of the wall; left is negative.
    float Width = 0;
    WallColumnKind Kind = WallColumnKind::Normal;
};

class WallLayout {
public:
    static constexpr int Rows = 2;  // The bottom row is 0.
    static constexpr int CoursesPerRow = 8;

    // Returns the layout for the current width scales of WallTuning. It stays valid until the end of the run.
    static const WallLayout& Default();
    static WallLayout Build(float starterScale, float otherScale);
    static constexpr int SlotIndex(int column, int row) { return row + Rows * column; }

    WallLayout(std::vector<WallColumn> columns, float rowHeight, float depth, float windowWidth, float windowHeight,
               float windowCenterY);

    int ColumnCount() const { return static_cast<int>(Columns.size()); }
    int SlotCount() const { return Rows * ColumnCount(); }
    bool HasSlot(int column, int row) const { return column >= 0 && column < ColumnCount() && row >= 0 && row < Rows; }
    // Tells whether a block can ever stand there. It can't in the gap or beyond the columns that the economy allows.
    bool IsSlotUsable(int column, int row) const;
    Rect SlotRect(int column, int row) const;
    float CourseHeight() const { return RowHeight / CoursesPerRow; }
    // Returns the distance up to which the wall screen shows columns. The state may be null.
    int ShownDistance(const WallBuildState* state) const;

    std::vector<WallColumn> Columns;
    float RowHeight;
    float Depth;
    glm::vec2 WindowSize;
    float WindowCenterY;
    std::vector<int> Distance;  // For each column, the number of columns between it and the gap; -1 for the gap.
    std::vector<int> Inner;     // For each column, its neighbour towards the gap, or -1.
};

}  // namespace game
