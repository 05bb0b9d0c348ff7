#pragma once
// The wall screen is built on a board that is 1080 units wide on every device. The board fills the device's safe area,
// and the picture of the wall on it ends above the menu's tab bar.
#include <limits>
#include <optional>
#include <vector>

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/groups.h"
#include "game/screens/wall/kit/wall_ui_kit.h"

namespace game {

class WallBoard {
public:
    static constexpr float Width = 1080;

    // `root` has the size of the whole screen, and `safe` is fitted into the safe area. Without a board below `safe`, one
    // is created there and lives as long as this.
    WallBoard(RectTransform& root, RectTransform& safe, RectTransform* board);
    ~WallBoard();  // Fingers reach the board again.
    WallBoard(const WallBoard&) = delete;

    SceneObject& GetObject() const { return _board->GetObject(); }
    const Canvas& GetHostCanvas() const { return *_hostCanvas; }
    float GetPixelFactor() const;  // screen pixels in one unit of the board
    void SetCatchesPointers(bool catches) { _input->SetCatchesPointers(catches); }

    // Returns the new place of the picture after the device or the tab bar has changed.
    std::optional<WallUiKit::Box> Fit();

private:
    WallUiKit::Box FitBoard();
    float NavigationTop() const;
    float RectTop(const RectTransform& rect) const;

    Ref<RectTransform> _root, _safe, _board;
    bool _ownsBoard;
    Ref<Canvas> _hostCanvas;
    Ref<AlphaGroup> _input;

    vec2 _lastSize{0};
    Rect _lastSafe;
    Ref<RectTransform> _navPanel;  // the tab bar
    std::vector<Ref<Graphic>> _navGraphics;
    float _lastNavTop = std::numeric_limits<float>::quiet_NaN();
    float _navTopMax = -std::numeric_limits<float>::infinity();
    double _navSettleUntil = -1;  // Until this unscaled time the tab bar may still be moving.
};

}  // namespace game
