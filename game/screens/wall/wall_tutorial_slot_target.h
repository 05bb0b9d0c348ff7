#pragma once
// This part of the tutorial's overlay covers the slot on which the player shall build first, and selects it when it is
// tapped. It lifts the picture of the wall above the overlay's dim, and dims the picture around the wall instead.
#include <array>

#include "engine/ui/canvas.h"
#include "game/services/touch/interactable.h"

namespace game {

class WallTutorialSlotTarget : public Component {
    REFLECTED(WallTutorialSlotTarget, Component)
    static void Describe(Fields<WallTutorialSlotTarget>& fields);

protected:
    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    static constexpr float FramePadding = 0.03f;  // of the picture, between the wall and the dim

    void Follow();
    void Highlight();
    void UpdateFrame();
    void Select();

    Ref<Interactable> _interactable;

    int _col = -1, _row = -1;
    Ref<Canvas> _previewCanvas, _textCanvas, _selfCanvas;
    std::array<Ref<RectTransform>, 4> _frame;  // the dim above, below, to the left and to the right of the wall
};

}  // namespace game
