#pragma once
#include "engine/ui/layout_groups.h"
#include "game/names.h"

namespace game {

// Lays its children out in cells of one size and centres every row, so that a short last row stands in the middle. It
// asks for no height of its own, and of the padding it uses only the bottom value, which lifts all rows.
class CustomCenteredGridBottomLayout : public LayoutGroup {
    REFLECTED(CustomCenteredGridBottomLayout, LayoutGroup)
    static void Describe(Fields<CustomCenteredGridBottomLayout>& fields);

public:
    void Arrange(Axis axis) override;

private:
    int columns = 3;
    glm::vec2 cellSize{100}, spacing{10};
};

}  // namespace game
