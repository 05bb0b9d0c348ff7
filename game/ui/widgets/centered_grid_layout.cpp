/*
 * Places the children row by row and works out the left edge for each row from the number of cells
 * in it.
 */
#include "game/ui/widgets/centered_grid_layout.h"

#include <algorithm>

#include "engine/base/register.h"

namespace game {
REGISTER(CustomCenteredGridBottomLayout)

void CustomCenteredGridBottomLayout::Describe(Fields<CustomCenteredGridBottomLayout>& fields) {
    FIELDS(columns, cellSize, spacing);
}

// One call sets both axes, whichever is asked for.
void CustomCenteredGridBottomLayout::Arrange(Axis) {
    // Fewer than one column would mean a division by zero below.
    if (columns < 1) return;
    const int count = static_cast<int>(GetChildren().size());
    const glm::vec2 step = cellSize + spacing;
    for (int child = 0; child < count; ++child) {
        const int row = child / columns, column = child % columns;
        // With 7 children in 3 columns the last row has min(3, 7 - 6) = 1 cell.
        const int cellsInRow = std::min(columns, count - row * columns);
        // The last cell has no gap after it. In a width of 400 with the default sizes, three cells
        // take 320 and start at 40.
        const float left = (GetRect().GetSize().x - (static_cast<float>(cellsInRow) * step.x - spacing.x)) / 2;
        RectTransform& cell = *GetChildren()[child];
        cell.SetInset(Axis::Horizontal, left + static_cast<float>(column) * step.x, cellSize.x);
        cell.SetInset(Axis::Vertical, static_cast<float>(row) * step.y - GetPadding().y, cellSize.y);
    }
}

}  // namespace game
