/*
 * Keeps a tappable rectangle over the wall slot that the tutorial wants built, and replaces the
 * overlay's dim on the picture with four panels around the wall. Each late update first follows
 * the slot, then raises the canvases if that is still to be done, and then fits the panels. A set
 * _selfCanvas marks the raise as done, and OnDisable undoes everything, so the next enabling
 * starts anew. The wall is reached through WallScreenView::Current() on each call, and without a
 * view these steps change nothing.
 */
#include "game/screens/wall/wall_tutorial_slot_target.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "game/screens/wall/kit/wall_ui_kit.h"
#include "game/screens/wall/wall_screen_view.h"
#include "game/tutorial/tutor_screen.h"

namespace game {

namespace {

// Gives an object its own place in the drawing order. The result is none when it has one already. A component can't be
// removed, so a canvas that was lowered again counts as absent.
Canvas* Lift(SceneObject& object, int layer, int order, bool takesInput) {
    // A null result also tells the caller that the sorting isn't its own, so Lower won't later
    // reset an order that something else has set.
    auto* canvas = object.GetComponent<Canvas>();
    if (canvas && canvas->OverridesSorting()) return nullptr;
    if (!canvas) canvas = &object.AddComponent<Canvas>();
    canvas->SetSorting(layer, order);
    canvas->SetCatchesPointers(takesInput);
    return canvas;
}

// Clears the reference too, so a second call does nothing. Catching pointers is switched on again
// because Lift may have switched it off.
void Lower(Ref<Canvas>& canvas) {
    if (!canvas) return;
    canvas->InheritSorting();
    canvas->SetCatchesPointers(true);
    canvas = nullptr;
}

}  // namespace

REGISTER(WallTutorialSlotTarget)
void WallTutorialSlotTarget::Describe(Fields<WallTutorialSlotTarget>& fields) { FIELDS(_interactable); }

void WallTutorialSlotTarget::OnEnable() {
    WhileEnabled(_interactable->OnPointerClick.Subscribe([this] { Select(); }));
    // Puts the rectangle in place at once, before the first late update.
    Follow();
}

void WallTutorialSlotTarget::OnLateUpdate() {
    Follow();
    Highlight();
    UpdateFrame();
}

void WallTutorialSlotTarget::OnDisable() {
    // The panels belong to the picture and not to this object, so they would stay on the wall if
    // they weren't destroyed here. The exchange empties _frame, which stops UpdateFrame until
    // Highlight builds new panels.
    for (Ref<Canvas>* canvas : {&_previewCanvas, &_textCanvas, &_selfCanvas}) Lower(*canvas);
    for (const auto& panel : std::exchange(_frame, {}))
        if (panel) panel->GetObject().Destroy();
}

void WallTutorialSlotTarget::Follow() {
    const WallScreenView* view = WallScreenView::Current();
    const auto slot = view ? view->TryGetTutorialSlot() : std::nullopt;
    const Transform* parent = GetTransform().GetParent();
    // Without a slot the last place, column and row stay as they were.
    if (!slot || !parent) return;
    _col = slot->column;
    _row = slot->row;
    // The slot has another parent, so its opposite corners go through world space into this
    // parent's space. Corners at (100, 40) and (180, 120) give a size of 80 by 80 and a centre of
    // (140, 80).
    const auto corners = slot->rect->GetWorldCorners();
    const vec3 lowerLeft = parent->ToLocal(corners[0]), upperRight = parent->ToLocal(corners[2]);
    auto& rect = *Cast<RectTransform>(&GetTransform());
    // With both anchors in one point, the size delta is the size itself. The pivot in the middle
    // lets the centre serve as the position.
    rect.SetAnchor(vec2(0.5f)).SetPivot(vec2(0.5f)).SetSizeDelta(glm::abs(upperRight - lowerLeft));
    rect.SetLocalPosition((lowerLeft + upperRight) / 2.f);
}

void WallTutorialSlotTarget::Highlight() {
    constexpr Color UsualDim{0, 0, 0, 0.7f};
    // The raise is needed once. The early return further down leaves _selfCanvas null, so the next
    // frame tries again until the overlay, its canvas and the wall are all there.
    if (_selfCanvas) return;
    const auto* overlay = GetObject().GetComponentInParents<TutorScreen>();
    const WallScreenView* view = WallScreenView::Current();
    const Canvas* below = overlay ? Canvas::FindAbove(overlay->GetObject()) : nullptr;
    if (!below || !view || !view->PreviewRect()) return;

    // If the overlay's canvas has order 10, the picture gets 11, and the text and this target get
    // 12. The picture takes no input, so that taps reach this target and not the wall's own
    // controls.
    const int layer = below->GetSortingLayer(), order = below->GetSortingOrder();
    SceneObject& picture = view->PreviewRect()->GetObject();
    _previewCanvas = Lift(picture, layer, order + 1, false);
    if (overlay->TextPanel()) _textCanvas = Lift(overlay->TextPanel()->GetObject(), layer, order + 2, false);
    _selfCanvas = Lift(GetObject(), layer, order + 2, true);
    // A picture that already had its own sorting gets no panels, and UpdateFrame then stays idle
    // because _frame[0] is null.
    if (!_previewCanvas) return;

    // The panels take the overlay's own colour, so that the dim looks the same inside and outside
    // the picture.
    const Color dim = overlay->BackGround() ? overlay->BackGround()->GetColor() : UsualDim;
    for (size_t i = 0; i < _frame.size(); ++i) {
        _frame[i] = &WallUiKit::Stretch(picture, Format("TutorialDim{0}", i));
        WallUiKit::Img(*_frame[i], nullptr, dim);
    }
}

void WallTutorialSlotTarget::UpdateFrame() {
    const WallScreenView* view = WallScreenView::Current();
    const std::optional<Rect> wall = _frame[0] && view ? view->TryGetWallViewportRect() : std::nullopt;
    if (!wall) return;
    // Both corners are fractions of the picture. A wall from (0.2, 0.1) to (0.8, 0.98) is padded
    // to (0.17, 0.07) and (0.83, 1.01), and the clamp cuts the last value to 1, which leaves the
    // upper panel without height.
    const vec2 min = glm::clamp(wall->min - FramePadding, 0.f, 1.f),
               max = glm::clamp(wall->max + FramePadding, 0.f, 1.f);
    // The upper and lower panels take the full width and the side panels only the height between
    // them. If they overlapped, the translucent colour would be darker in the corners.
    _frame[0]->SetAnchors({0, max.y}, {1, 1});
    _frame[1]->SetAnchors({0, 0}, {1, min.y});
    _frame[2]->SetAnchors({0, min.y}, {min.x, max.y});
    _frame[3]->SetAnchors({max.x, min.y}, {1, max.y});
}

void WallTutorialSlotTarget::Select() {
    // The column stays -1 until Follow has found a slot for the first time.
    if (WallScreenView* view = WallScreenView::Current(); view && _col >= 0) view->SelectSlot(_col, _row, false);
}

}  // namespace game
