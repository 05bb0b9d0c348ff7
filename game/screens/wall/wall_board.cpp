/*
 * Fits the wall screen's board to the device and finds the box that the picture may fill. Fit
 * compares the root's size, the screen's safe area and the tab bar's top with the values it stored
 * last, and returns nothing while they are unchanged. Otherwise it stores the new values and calls
 * FitBoard, which reads them from the fields, so the storing has to come first.
 */
#include "game/screens/wall/wall_board.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/render/camera.h"

namespace game {

namespace {

constexpr float CompactHeight = 1760;  // On a shorter board the picture begins higher up.
constexpr float PreviewTop = 340, CompactPreviewTop = 304, BottomMargin = 16;
constexpr float SmallestScale = 0.001f;
constexpr double NavigationSettleSeconds = 0.6;

}  // namespace

WallBoard::WallBoard(RectTransform& root, RectTransform& safe, RectTransform* board)
    : _root(&root), _safe(&safe), _board(board), _ownsBoard(!board), _hostCanvas(Canvas::FindAbove(root.GetObject())) {
    if (_ownsBoard) {
        _board = &WallUiKit::Rect(safe.GetObject(), "WallBoard", {0, 0, Width, 2009});
        _board->GetObject().SetSiblingIndex(0);
    }
    _input = _board->GetObject().GetComponent<AlphaGroup>();
    if (!_input) _input = &_board->GetObject().AddComponent<AlphaGroup>();
    if (const SceneObject* tabBar = _hostCanvas->GetRoot().GetObject().FindBelow("ButtonsPanel")) {
        _navPanel = Cast<RectTransform>(&tabBar->GetTransform());
        for (Graphic* graphic : tabBar->GetComponentsInChildren<Graphic>(Inactive::Include))
            _navGraphics.emplace_back(graphic);
    }
}

WallBoard::~WallBoard() {
    if (_input) _input->SetCatchesPointers(true);
    if (_ownsBoard && _board) WallUiKit::Kill(&_board->GetObject());
}

// With a safe rect 540 units wide and a canvas scale of 2, this gives 540 / 1080 * 2 = 1.
float WallBoard::GetPixelFactor() const { return _safe->GetSize().x / Width * _hostCanvas->GetScaleFactor(); }

std::optional<WallUiKit::Box> WallBoard::Fit() {
    const Screen& screen = Application::Current().screen;
    const Rect safe{screen.safeMin, screen.safeMax};
    const vec2 growth = _root->GetSize() - _lastSize;
    const double now = Clock::Current().GetUnscaledTime();
    // The end time starts at -1, so the first call counts as a change.
    const bool hasChanged = _navSettleUntil < 0 || glm::dot(growth, growth) >= 1e-10f || safe != _lastSafe;
    if (hasChanged) {
        // The maximum starts afresh, or a bar that now lies lower would keep its old height. Until
        // the settle time ends it can only rise.
        _navTopMax = -std::numeric_limits<float>::infinity();
        _navSettleUntil = now + NavigationSettleSeconds;
    }
    if (now < _navSettleUntil) _navTopMax = std::max(_navTopMax, NavigationTop());
    if (!hasChanged && std::abs(_navTopMax - _lastNavTop) < 0.1f) return {};

    _lastSize = _root->GetSize();
    _lastSafe = safe;
    _lastNavTop = _navTopMax;
    return FitBoard();
}

WallUiKit::Box WallBoard::FitBoard() {
    const Rect root = _root->GetRect();
    Rect safe = root;
    // A canvas whose camera draws into a target keeps the whole root, since the screen's safe area
    // does not apply there.
    if (const Camera* camera = _hostCanvas->GetRoot().GetCamera(); !camera || !camera->target)
        safe = root.CutTo({_root->ScreenToLocal(_lastSafe.min), _root->ScreenToLocal(_lastSafe.max)});
    WallUiKit::Place(*_safe, {safe.min.x - root.min.x, root.max.y - safe.max.y, safe.GetWidth(), safe.GetHeight()});

    // A safe rect of 540 by 1170 gives scale 0.5 and height 2340. The lower limit avoids a
    // division by zero.
    const float scale = std::max(safe.GetWidth() / Width, SmallestScale), height = safe.GetHeight() / scale;
    WallUiKit::Place(*_board, {0, 0, Width, height}, scale);
    const float top = height < CompactHeight ? CompactPreviewTop : PreviewTop;
    const float bottom = std::min(height, (safe.max.y - _navTopMax) / scale) - BottomMargin;
    return {0, top, Width, std::max(1.f, bottom - top)};
}

// Returns the highest point of the tab bar in the root's space.
float WallBoard::NavigationTop() const {
    // Without a bar the root's lower edge counts, so FitBoard's minimum picks the board's full
    // height.
    if (!_navPanel || !_navPanel->GetObject().IsActive()) return _root->GetRect().min.y;
    float top = RectTop(*_navPanel);
    for (const auto& graphic : _navGraphics)
        if (graphic && graphic->IsActiveAndEnabled()) top = std::max(top, RectTop(graphic->GetRect()));
    return top;
}

float WallBoard::RectTop(const RectTransform& rect) const {
    float top = -std::numeric_limits<float>::infinity();
    for (const vec3& corner : rect.GetWorldCorners()) top = std::max(top, _root->ToLocal(corner).y);
    return top;
}

}  // namespace game
