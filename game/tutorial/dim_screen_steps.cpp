/*
 * Dims the screen for a tutorial step, lifts chosen elements onto the overlay and later puts them
 * back in their old places. Dim has to wait for the screen and sometimes for frames, and the step
 * may end or begin again meanwhile. Dim and Deactivate therefore both raise _version, and a Dim
 * that finds its number outdated after a wait stops. A Placement must be taken before its element
 * is lifted, or it would record the overlay as the home.
 */
#include "game/tutorial/dim_screen_steps.h"

#include <ranges>

#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/services/touch/input_manager.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(DimStep)
REGISTER(LiftStep)
REGISTER(DimScreenStep)
REGISTER(DimScreenElementsStep)

static constexpr int DelayFrames = 2;

Placement Placement::Of(RectTransform& element) {
    const SceneObject& object = element.GetObject();
    return {&element,
            object.GetParent(),
            object.GetSiblingIndex(),
            element.GetAnchoredPosition(),
            element.GetLocalScale(),
            element.GetAnchorMin(),
            element.GetAnchorMax(),
            element.GetSizeDelta()};
}

void Placement::Restore() const {
    if (!Element || !Parent) return;
    // The parent comes first, since the sibling index, anchors and size all relate to it. The
    // position follows the anchors it is measured from.
    Element->GetObject().SetParent(Parent.Get(), Keep::Local);
    Element->GetObject().SetSiblingIndex(Sibling);
    Element->SetAnchors(AnchorMin, AnchorMax).SetSizeDelta(SizeDelta).SetAnchoredPosition(AnchoredPosition);
    Element->SetLocalScale(LocalScale);
}

// ---- DimStep

void DimStep::Describe(Fields<DimStep>& fields) { FIELDS(_info, _autoDeactivate, _hideBackGround); }

Task<bool> DimStep::ObtainScreen(int32_t version) {
    TutorScreen* screen = _uiManager->GetUiElement<TutorScreen>();
    while (!screen && version == _version) {
        screen = co_await _uiManager->ShowUiElement<TutorScreen>(UiLayers::Popups);
        if (!screen) co_await NextFrame();  // It is still loading for an earlier step.
    }
    if (version != _version) {
        // An outdated activation may be the one that brought the screen up, so it hides it again
        // unless another step has claimed it.
        if (screen) screen->HideUnlessClaimed();
        co_return false;
    }
    screen->Claim();
    _screen = screen;
    co_return true;
}

Task<bool> DimStep::WaitFrames(int count, int32_t version) {
    for (int frame = 0; frame < count; ++frame) co_await NextFrame();
    // The screen may have gone during the wait, so it is checked as well as the version.
    if (!_screen) co_return false;
    co_return version == _version;
}

void DimStep::Return(Placement placement, SceneObject* from) {
    if (!placement.Element) return;
    if (_screen) _screen->UnparentUiElement(false);
    // The recorded index belongs to the recorded parent. Under a different one the element becomes
    // the first child instead.
    if (from && from != placement.Parent.Get()) {
        placement.Parent = from;
        placement.Sibling = 0;
    }
    placement.Restore();
}

void DimStep::HideIfAuthored() {
    // The step lets go of the screen in either case. Without _autoDeactivate the screen simply
    // stays up.
    const Ref<TutorScreen> screen = std::exchange(_screen, nullptr);
    if (_autoDeactivate) _uiManager->HideUiElement(screen.Get());
}

// ---- LiftStep

void LiftStep::Describe(Fields<LiftStep>& fields) { FIELDS(_withDelay, _offset); }

Task<> LiftStep::Dim() {
    const int32_t version = ++_version;
    _inputManager->SetEnabled(false);
    // After a deactivation the input belongs to the next step.
    const ScopeGuard inputReturns([&] {
        if (version == _version) _inputManager->SetEnabled(true);
    });
    if (!co_await ObtainScreen(version)) co_return;
    _screen->SetInfo(_info, _offset);
    if (_withDelay && !co_await WaitFrames(DelayFrames, version)) co_return;
    Lift();
    _screen->SetBackGround(!_hideBackGround);
}

void LiftStep::Deactivate() {
    // The number is raised first, so a Dim that is still waiting stops and its guard leaves the
    // input alone. That is why the input is enabled here. Hiding comes last because it clears
    // _screen, which Return uses.
    ++_version;
    PutBack();
    _inputManager->SetEnabled(true);
    HideIfAuthored();
}

// ---- DimScreenStep

void DimScreenStep::Describe(Fields<DimScreenStep>& fields) { FIELDS(_uiElement, _from); }

void DimScreenStep::Lift() {
    // A placement that is already held is kept, because on a second activation the element may
    // still be on the overlay.
    if (!_placement.Element) _placement = Placement::Of(*_uiElement);
    _screen->ParentUiElement(*_uiElement, _info);
}

// ---- DimScreenElementsStep

void DimScreenElementsStep::Describe(Fields<DimScreenElementsStep>& fields) { FIELDS(_uiElements); }

void DimScreenElementsStep::Lift() {
    // An anchor that is enabled again in its step activates again. The overlay must not count as the elements' home.
    PutBack();
    for (const auto& element : _uiElements) {
        if (!element) continue;
        _placements.push_back(Placement::Of(*element));
        _screen->Lift(*element);
    }
}

// Each index was taken after the elements before it had left, so they return in the opposite order.
void DimScreenElementsStep::PutBack() {
    // If A and B stand at 0 and 1, A is recorded at 0, and B also at 0 once A has left. Restoring
    // B and then A gives A, B again; the other way round would give B, A.
    for (const Placement& placement : _placements | std::views::reverse) placement.Restore();
    // With the list empty, a second call changes nothing, so both Lift and Deactivate can call
    // this.
    _placements.clear();
}

}  // namespace game
