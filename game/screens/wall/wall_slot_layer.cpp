/*
 * Keeps one `WallSlot` for each usable place in the wall's two rows and passes refreshes, timers
 * and frames on to them. `Anchor` handles what the slots cannot settle alone: it shares out
 * overlapping rectangles and finds one scale for all tags before any slot is placed. That scale
 * depends on which tags are shown, so a refresh should come before it. The last part picks the
 * slot that the tutorial offers for free and measures the area of the shown slots.
 */
#include "game/screens/wall/wall_slot_layer.h"

#include "game/screens/wall/preview/wall_camera_controller.h"
#include "game/screens/wall/preview/wall_preview.h"
#include "game/wall_meta/wall_layout.h"
#include "game/wall_meta/wall_manager.h"

namespace game {

WallSlotLayer::WallSlotLayer(RectTransform& picture, WallPreview& preview, WallCameraController& camera,
                             WallManager& wallManager, WallUiAssets& assets, const std::function<void(int, int)>& tap)
    : _picture(&picture), _preview(&preview), _wallManager(wallManager) {
    SceneObject& layer = WallUiKit::Stretch(picture.GetObject(), "SlotLayer").GetObject();
    const WallLayout& layout = wallManager.Layout();
    for (int column = 0; column < std::ssize(layout.Columns); ++column)
        for (const int row : {0, 1}) {
            if (!layout.IsSlotUsable(column, row)) continue;
            // The button keeps its own copy of `tap` but a mere reference to the camera, which
            // must therefore outlive the buttons.
            const auto select = [&camera, tap, column, row] {
                if (!camera.SuppressClick()) tap(column, row);
            };
            const WallSlot& slot = _slots.emplace_back(layer, column, row, wallManager, assets, select);
            slot.Button->GetObject().AddComponent<WallCameraInput>().Owner = &camera;
        }
}

// Returns null for a place without a slot, such as one the layout does not allow. The pointer
// leads into `_slots` and is not the caller's to delete.
WallSlot* WallSlotLayer::Find(int column, int row) {
    const auto found = std::ranges::find_if(_slots, [=](const WallSlot& slot) { return slot.IsAt(column, row); });
    return found == _slots.end() ? nullptr : &*found;
}

int WallSlotLayer::CountBuilt() const {
    return int(std::ranges::count_if(
        _slots, [this](const WallSlot& slot) { return _wallManager.State().Get(slot.C, slot.R) > 0; }));
}

void WallSlotLayer::Refresh(int selectedColumn, int selectedRow) {
    // Without a pending tutorial the pointer is null and matches no slot, so every cost is treated
    // as usual.
    const WallSlot* freeSlot = _wallManager.IsTutorialBuildPending() ? FindTutorialSlot() : nullptr;
    for (WallSlot& slot : _slots) slot.Refresh(slot.IsAt(selectedColumn, selectedRow), &slot == freeSlot);
}

void WallSlotLayer::Animate() {
    for (WallSlot& slot : _slots) slot.Animate();
}

void WallSlotLayer::UpdateTimers() {
    for (WallSlot& slot : _slots) slot.UpdateTimer();
}

void WallSlotLayer::EndCompletions() {
    for (WallSlot& slot : _slots)
        if (slot.CompletionStart >= 0) slot.EndCompletion();
}

// ---- the place of the slots

void WallSlotLayer::Anchor(float pixelFactor) {
    const vec2 picture = _picture->GetSize();
    std::vector<WallSlot*> shown;
    for (WallSlot& slot : _slots) {
        // Each rectangle is fetched afresh, because `SplitOverlap` cuts it. Hidden slots get one
        // too but take no part in the splitting, or they would take room from shown neighbours.
        slot.Viewport = _preview->SlotViewportRect(slot.C, slot.R);
        if (WallPreview::IsShown(slot.C)) shown.push_back(&slot);
    }
    for (size_t i = 0; i < shown.size(); ++i)
        for (size_t j = i + 1; j < shown.size(); ++j) SplitOverlap(*shown[i], *shown[j]);

    const float tagScale = CommonTagScale(picture);
    for (WallSlot& slot : _slots) slot.Anchor(*_preview, picture, tagScale, pixelFactor);
}

// In perspective the rectangles around two neighbours overlap. Each keeps its half of the overlap.
void WallSlotLayer::SplitOverlap(WallSlot& one, WallSlot& other) const {
    const Rect overlap = one.Viewport.CutTo(other.Viewport);
    if (overlap.IsEmpty()) return;
    const auto& columns = _wallManager.Layout().Columns;
    const bool isOneColumn = one.C == other.C;
    // Columns are ordered by their place on the wall and not by their index. Slots in different
    // columns are divided sideways even if their rows differ. If the overlap runs from 0.40 to
    // 0.44, the left one ends and the right one begins at 0.42.
    const bool isOneFirst = isOneColumn ? one.R < other.R : columns[one.C].CenterX < columns[other.C].CenterX;
    const int axis = int(isOneColumn ? Axis::Vertical : Axis::Horizontal);
    (isOneFirst ? one : other).Viewport.max[axis] = overlap.GetCenter()[axis];
    (isOneFirst ? other : one).Viewport.min[axis] = overlap.GetCenter()[axis];
}

// All tags have one scale, which the smallest face decides.
float WallSlotLayer::CommonTagScale(vec2 picture) const {
    // The fourth root lets tags grow much more slowly than the wall: a zoom of 2 gives about 1.19,
    // and the limit of 1.25 is reached near 2.44.
    float scale = std::min(WallSlot::LargestScale, std::pow(_preview->Zoom(), 0.25f));
    for (const WallSlot& slot : _slots)
        if (WallPreview::IsShown(slot.C)) scale = std::min(scale, slot.GetTagScale(*_preview, picture));
    return scale;
}

// ---- for the tutorial

const WallSlot* WallSlotLayer::FindTutorialSlot() const {
    float sum = 0;
    int built = 0;
    for (const WallSlot& slot : _slots) {
        if (_wallManager.State().Get(slot.C, slot.R) < 1) continue;
        sum += _wallManager.Layout().Columns[slot.C].CenterX;
        ++built;
    }
    // The mean of the built slots, in which a column with two of them counts twice. With nothing
    // built, 0 is taken as the middle.
    const float middle = built > 0 ? sum / float(built) : 0;
    // A slot to upgrade is sought only when no empty one qualifies.
    const WallSlot* empty = FindTutorialSlot(middle, false);
    return empty ? empty : FindTutorialSlot(middle, true);
}

// Slots to the left of the wall's middle come first. Then the lowest level counts, then the nearest column and the
// bottom row.
const WallSlot* WallSlotLayer::FindTutorialSlot(float middle, bool wantsBuilt) const {
    const WallSlot* best = nullptr;
    std::pair<bool, float> bestRank;
    for (const WallSlot& slot : _slots) {
        const int level = _wallManager.State().Get(slot.C, slot.R);
        const bool hasLevel = wantsBuilt ? level > 0 && level < WallBuildState::MaxState() : level == 0;
        if (!hasLevel || !WallPreview::IsShown(slot.C)) continue;
        if (_wallManager.IsSlotLocked(slot.C, slot.R) || _wallManager.JobAt(slot.C, slot.R)) continue;
        const float offset = _wallManager.Layout().Columns[slot.C].CenterX - middle;
        // Pairs compare their first part first, and false comes before true, so the left side wins
        // whatever the level. A slot exactly in the middle counts as right. At level 1 and offset
        // -2, the bottom row scores 1020 and the upper one 1021. On a tie the earlier slot stays.
        const std::pair rank(offset >= 0, float(level) * 1000 + std::abs(offset) * 10 + float(slot.R));
        if (best && rank >= bestRank) continue;
        best = &slot;
        bestRank = rank;
    }
    return best;
}

std::optional<Rect> WallSlotLayer::GetViewportRect() const {
    std::optional<Rect> whole;
    for (const WallSlot& slot : _slots) {
        if (!WallPreview::IsShown(slot.C)) continue;
        // Asks the preview again, since `slot.Viewport` may have been cut. The result is empty
        // when no column is shown.
        const Rect rect = _preview->SlotViewportRect(slot.C, slot.R);
        whole = whole ? Rect{glm::min(whole->min, rect.min), glm::max(whole->max, rect.max)} : rect;
    }
    return whole;
}

}  // namespace game
