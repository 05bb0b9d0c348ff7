/*
 * Dims the screen around one control and steers the presses to it. Enabling claims the single
 * place in the registry, finds the target, builds the panels on a host canvas and freezes the list
 * around the target. Each late update then fits the panels to the target again, and disabling
 * undoes what this component changed. The flags and references set on enabling tell the last step
 * what there is to undo.
 */
#include "game/screens/tutorials/tutorial_click_focus.h"

#include <limits>

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/screens/tasks/task_container.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

REGISTER(TutorialClickFocus)
void TutorialClickFocus::Describe(Fields<TutorialClickFocus>& fields) {
    FIELDS(_target, _dimColor, _handSortingOrder, _holeCorners);
}

// A focus that finds another enabled owner only hides its hand. It doesn't take over when that
// owner goes, since the claim is made nowhere but here.
void TutorialClickFocus::OnEnable() {
    Canvas* const hand = GetComponent<Canvas>();
    const auto* owner = _dataManager->GetData<TutorialClickFocus>(OwnerId);
    if (owner && owner != this && owner->IsActiveAndEnabled()) {
        // Remembers whether the hand was showing, so that OnDisable doesn't switch on a canvas
        // that was off before.
        _handHiddenByThis = hand && hand->IsEnabled();
        if (hand) hand->SetEnabled(false);
        return;
    }
    _dataManager->SetData(OwnerId, this);

    _focusTarget = FindTarget();
    Canvas* const canvas = _focusTarget ? Canvas::FindAbove(_focusTarget->GetObject()) : nullptr;
    if (!canvas) return;
    BuildPanels(FindHost(*canvas));

    _scrollView = _focusTarget->GetObject().GetComponentInParents<ScrollView>();
    // A list that is already off isn't marked, and therefore stays off after OnDisable.
    if (_scrollView && _scrollView->IsEnabled()) {
        _scrollView->StopMovement();
        _scrollView->SetEnabled(false);
        _scrollDisabledByThis = true;
    }
    if (hand) hand->SetSorting(canvas->GetSortingLayer(), _handSortingOrder);
    PlacePanels();
}

// Follows a target that moves or changes its size while the focus is on.
void TutorialClickFocus::OnLateUpdate() {
    if (_holder && _focusTarget) PlacePanels();
}

void TutorialClickFocus::OnDisable() {
    // Only the owner clears the entry. A focus that merely hid its hand must leave the other's
    // claim in place.
    if (_dataManager->GetData<TutorialClickFocus>(OwnerId) == this)
        _dataManager->SetData<TutorialClickFocus>(OwnerId, nullptr);
    if (std::exchange(_handHiddenByThis, false)) GetComponent<Canvas>()->SetEnabled(true);
    if (_holder) _holder->GetObject().Destroy();
    if (std::exchange(_scrollDisabledByThis, false) && _scrollView) _scrollView->SetEnabled(true);
    _focusTarget = _holder = _hole = nullptr;
    _scrollView = nullptr;
}

// The result may be none. OnEnable then builds no panels, though this focus keeps its claim until
// it is disabled.
RectTransform* TutorialClickFocus::FindTarget() const {
    if (_target) return _target.Get();
    if (const auto* task = GetObject().GetComponentInParents<TaskContainer>())
        return Cast<RectTransform>(&task->GetTransform());
    return Cast<RectTransform>(GetTransform().GetParent());
}

// The panels must also cover the canvases that are drawn over that of the target.
Canvas& TutorialClickFocus::FindHost(Canvas& targetCanvas) {
    Canvas* host = &targetCanvas;
    for (Canvas* canvas : targetCanvas.GetRoot().GetObject().GetComponentsInChildren<Canvas>()) {
        // Only canvases beside the target's own compete, and the highest order wins. With the
        // target at 0 and siblings at 5 and 10, the panels go to the one at 10.
        const bool isSibling = canvas->GetObject().GetParent() == targetCanvas.GetObject().GetParent();
        if (isSibling && canvas->OverridesSorting() && canvas->CatchesPointers() &&
            canvas->GetSortingLayer() == targetCanvas.GetSortingLayer() &&
            canvas->GetSortingOrder() > host->GetSortingOrder())
            host = canvas;
    }
    return *host;
}

void TutorialClickFocus::BuildPanels(const Canvas& host) {
    _holder = &RectTransform::Create("TutorialClickBlocker", host.GetObject()).Stretch();
    // The pivot in the lower left corner lets PlacePanels position each panel by the minimum of
    // its area.
    for (size_t index = 0; index < _panels.size(); ++index) {
        _panels[index] = &RectTransform::Create(Format("Panel {0}", index), _holder->GetObject()).SetPivot({0, 0});
        _panels[index]->GetObject().AddComponent<Image>().SetColor(_dimColor);
    }
    _hole = &RectTransform::Create("Hole", _holder->GetObject()).SetPivot({0, 0});
    if (_holeCorners) {
        auto& corners = _hole->GetObject().AddComponent<Image>();
        corners.SetSprite(_holeCorners.Get());
        corners.SetColor(_dimColor);
        // The corners lie over the control itself, so they must let the presses through.
        corners.SetCatchesPointers(false);
    }
    // Comes last, because the layer has to reach the panels and the hole too.
    _holder->GetObject().SetLayerOfAll(host.GetObject().GetLayer());
}

void TutorialClickFocus::PlacePanels() {
    constexpr float Far = std::numeric_limits<float>::max();
    // Starts inside out, so that the first corner replaces both ends.
    Rect target{glm::vec2(Far), glm::vec2(-Far)};
    for (const glm::vec3& corner : _focusTarget->GetWorldCorners()) {
        const glm::vec2 point = _holder->ToLocal(corner);
        target = {glm::min(target.min, point), glm::max(target.max, point)};
    }
    const Rect all = _holder->GetRect(), hole = target.CutTo(all);
    // For a holder from (0, 0) to (100, 60) and a hole from (20, 10) to (50, 30), the areas are
    // (0, 0)-(100, 10), (0, 30)-(100, 60), (0, 10)-(20, 30) and (50, 10)-(100, 30). They meet
    // without overlapping, so no strip is dimmed twice.
    const Rect areas[] = {{all.min, {all.max.x, hole.min.y}},
                          {{all.min.x, hole.max.y}, all.max},
                          {{all.min.x, hole.min.y}, {hole.min.x, hole.max.y}},
                          {{hole.max.x, hole.min.y}, {all.max.x, hole.max.y}}};
    const auto place = [&](RectTransform& panel, const Rect& area) {
        // Positions count from the middle of the holder, hence the subtraction. A negative size
        // becomes zero.
        panel.SetAnchoredPosition(area.min - all.GetCenter()).SetSizeDelta(glm::max(area.GetSize(), 0.f));
    };
    for (size_t index = 0; index < _panels.size(); ++index) place(*_panels[index], areas[index]);
    place(*_hole, hole);
}

}  // namespace game
