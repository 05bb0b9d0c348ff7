#pragma once
// The slots of the wall, as they lie over the preview's picture.
#include <optional>
#include <vector>

#include "game/screens/wall/wall_slot.h"

namespace game {

class WallCameraController;

class WallSlotLayer {
public:
    // A tap tells the column and the row. `picture` shows the preview.
    WallSlotLayer(RectTransform& picture, WallPreview& preview, WallCameraController& camera, WallManager& wallManager,
                  WallUiAssets& assets, const std::function<void(int, int)>& tap);

    const std::vector<WallSlot>& GetSlots() const { return _slots; }
    WallSlot* Find(int column, int row);  // The result may be null.
    int CountBuilt() const;
    // Returns the slot on which the wall's tutorial lets the player build, or null when there is none.
    const WallSlot* FindTutorialSlot() const;
    std::optional<Rect> GetViewportRect() const;  // around all shown slots

    void Refresh(int selectedColumn, int selectedRow);
    void Animate();  // in each frame
    void UpdateTimers();
    void EndCompletions();
    // `pixelFactor` is the number of screen pixels in one unit of the board.
    void Anchor(float pixelFactor);

private:
    void SplitOverlap(WallSlot& one, WallSlot& other) const;
    float CommonTagScale(vec2 picture) const;
    const WallSlot* FindTutorialSlot(float middle, bool wantsBuilt) const;

    Ref<RectTransform> _picture;
    Ref<WallPreview> _preview;
    WallManager& _wallManager;
    std::vector<WallSlot> _slots;
};

}  // namespace game
