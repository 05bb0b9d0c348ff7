/*
 * Carries out what the anchors of a tutorial do to the scene and the screens while a step is
 * played. Activate makes the change, and some actions take it back in Deactivate, mostly when a
 * flag asks for it. Those that restore something remember the earlier state in Activate, before
 * they touch it. The two that scroll run on as tasks after Activate returns, so they check their
 * references again after waiting.
 */
#include "game/tutorial/tutorial_step_actions.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/navigation/nav_mesh_agent.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/ui.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/attributes/attribute_handler.h"
#include "game/core/scene_object_instance.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(TutorialStepAction)

static void SetAllActive(const std::vector<Ref<SceneObject>>& objects, bool isActive) {
    for (const auto& object : objects)
        if (object) object->SetActive(isActive);
}

// ---- objects, handlers and attributes

REGISTER(TutorialStepEnableObjects)
void TutorialStepEnableObjects::Describe(Fields<TutorialStepEnableObjects>& fields) { FIELDS(_objects, _autoDeactive); }
void TutorialStepEnableObjects::Activate() { SetAllActive(_objects, true); }
// The earlier state isn't remembered: an object that was already active before the step is hidden
// as well.
void TutorialStepEnableObjects::Deactivate() {
    if (_autoDeactive) SetAllActive(_objects, false);
}

REGISTER(TutorialStepDisableObjects)
void TutorialStepDisableObjects::Describe(Fields<TutorialStepDisableObjects>& fields) {
    FIELDS(_objects, _autoDeactive);
}
void TutorialStepDisableObjects::Activate() { SetAllActive(_objects, false); }
// As above, an object that was already hidden before the step is shown after it.
void TutorialStepDisableObjects::Deactivate() {
    if (_autoDeactive) SetAllActive(_objects, true);
}

REGISTER(TutorialStepActivateHandlers)
void TutorialStepActivateHandlers::Describe(Fields<TutorialStepActivateHandlers>& fields) { FIELDS(_abstractHandlers); }
void TutorialStepActivateHandlers::Activate() {
    for (const auto& handler : _abstractHandlers) handler->Activate();
}

REGISTER(TutorialStepDeactivateHandlers)
void TutorialStepDeactivateHandlers::Describe(Fields<TutorialStepDeactivateHandlers>& fields) {
    FIELDS(_abstractHandlers);
}
void TutorialStepDeactivateHandlers::Activate() {
    for (const auto& handler : _abstractHandlers) handler->Deactivate();
}

REGISTER(TutorialStepAttributeAction)
void TutorialStepAttributeAction::Describe(Fields<TutorialStepAttributeAction>& fields) {
    FIELDS(_attributable, _tag, _attribute);
}

REGISTER(TutorialStepAddAttribute)
void TutorialStepAddAttribute::Activate() { _attributable->AddAttribute(*_tag, _attribute); }

REGISTER(TutorialStepRemoveAttribute)
void TutorialStepRemoveAttribute::Activate() { _attributable->RemoveAttribute(*_tag, *_attribute); }

REGISTER(TutorialStepSetNavMeshSpeed)
void TutorialStepSetNavMeshSpeed::Describe(Fields<TutorialStepSetNavMeshSpeed>& fields) { FIELDS(_agent, _speed); }
void TutorialStepSetNavMeshSpeed::Activate() { _agent->speed = _speed; }

// ---- elements of screens

REGISTER(TutorialStepChangeTransform)
void TutorialStepChangeTransform::Describe(Fields<TutorialStepChangeTransform>& fields) {
    FIELDS(_target, _container, _autoDeactivate);
}
void TutorialStepChangeTransform::Activate() {
    // Parent and position are read before the move, which changes both.
    _lastParent = _target->GetObject().GetParent();
    _startPosition = _target->GetAnchoredPosition();
    _target->GetObject().SetParent(_container.Get(), Keep::World);
}
void TutorialStepChangeTransform::Deactivate() {
    // The element or its old parent may be gone by the end of the step. An element that had no
    // parent stays in the container.
    if (!_autoDeactivate || !_target || !_lastParent) return;
    _target->GetObject().SetParent(_lastParent.Get(), Keep::World);
    // An anchored position counts from the parent, so it is set after the return. Keep::World
    // alone would leave the element where it stood in the container.
    _target->SetAnchoredPosition(_startPosition);
}

REGISTER(TutorialStepSetText)
void TutorialStepSetText::Describe(Fields<TutorialStepSetText>& fields) { FIELDS(_label, _text, _autoReset); }
void TutorialStepSetText::Activate() {
    _cachedText = _label->GetText();
    _label->SetText(_text);
}
// This also overwrites a text that someone else has set during the step.
void TutorialStepSetText::Deactivate() {
    if (_autoReset) _label->SetText(_cachedText);
}

REGISTER(TutorialStepHideUiElement)
void TutorialStepHideUiElement::Describe(Fields<TutorialStepHideUiElement>& fields) { FIELDS(_screenType); }
void TutorialStepHideUiElement::Activate() { _uiManager->HideUiElement(*_screenType); }

REGISTER(TutorialStepCanvasAlpha)
void TutorialStepCanvasAlpha::Describe(Fields<TutorialStepCanvasAlpha>& fields) { FIELDS(_group, _alpha, _duration); }
void TutorialStepCanvasAlpha::Activate() { FadeTo(*_group, _alpha, _duration); }

REGISTER(TutorialRectSettings)
void TutorialRectSettings::Describe(Fields<TutorialRectSettings>& fields) {
    FIELDS(_parent, _rect, _anchorMin, _anchorMax, _pivot, _anchoredPosition, _sizeDelta);
}
void TutorialRectSettings::Activate() {
    if (_parent) {
        // With a parent, the anchors, pivot, position and size from the fields are not used.
        _rect->GetObject().SetParent(&_parent->GetObject(), Keep::Local);
        _rect->Stretch();
    } else {
        // Size and position are measured from the anchors and the pivot, so those come first.
        _rect->SetAnchors(_anchorMin, _anchorMax).SetPivot(_pivot);
        _rect->SetSizeDelta(_sizeDelta).SetAnchoredPosition(_anchoredPosition);
    }
}

REGISTER(TutorialStepBounce)
void TutorialStepBounce::Describe(Fields<TutorialStepBounce>& fields) {
    FIELDS(_target, _delay, _punch, _duration, _vibrato, _interval, _loops);
}
void TutorialStepBounce::Activate() {
    constexpr float Elasticity = 0.5f;
    if (!_target) return;
    // Ends a bounce that still runs and restores its scale. Otherwise a target caught at 1.2 on
    // its way back to 1 would have 1.2 remembered as its normal scale.
    Deactivate();
    _scale = _target->GetLocalScale();
    _hasScale = true;
    // With the default values a round takes 0.15 + 0.5 + 0.6 = 1.25 seconds, and three rounds
    // 3.75. Unscaled time lets it run on while the game is paused. The last callback holds copies
    // of target and scale, so it doesn't depend on this action.
    _sequence = TweenSequence(*_target)
                    .Wait(_delay)
                    .Append(PunchScale(*_target, glm::vec3(_punch), _duration, _vibrato, Elasticity))
                    .Wait(_interval)
                    .Loop(std::max(1, _loops))
                    .Unscaled()
                    .OnComplete([target = _target, scale = _scale] { target->SetLocalScale(scale); });
}
void TutorialStepBounce::Deactivate() {
    // Both exchanges leave nothing behind, so a second call does nothing. A bounce killed halfway
    // leaves the target swollen, so its scale is set by hand; without _hasScale, a target that
    // never bounced would be given the default scale of 1.
    std::exchange(_sequence, {}).Kill();
    if (std::exchange(_hasScale, false) && _target) _target->SetLocalScale(_scale);
}

REGISTER(TutorialStepSetScreenPosition)
void TutorialStepSetScreenPosition::Describe(Fields<TutorialStepSetScreenPosition>& fields) {
    FIELDS(_scrollView, _target, _zone);
}
Task<> TutorialStepSetScreenPosition::Scroll() {
    // The layout is rebuilt first, and the Ui updated again a frame later, so that ScrollTo
    // reckons with the present places and sizes of the elements.
    Ui::Current().layout.Rebuild(*_scrollView->GetContent());
    co_await NextFrame();
    // The screen may have closed during that frame.
    if (!_scrollView || !_target) co_return;
    Ui::Current().Update();
    _scrollView->ScrollTo(*_target, _zone);
}

REGISTER(TutorialABTestGoldCase)
void TutorialABTestGoldCase::Describe(Fields<TutorialABTestGoldCase>& fields) { FIELDS(_scrollView); }
Task<> TutorialABTestGoldCase::Scroll() {
    constexpr float DelaySeconds = 0.1f;
    constexpr glm::vec2 Position{0, 500};
    co_await Seconds(DelaySeconds);
    // The position is set and not added to: a list that stands at 200 ends at 500, not at 700.
    if (_scrollView) _scrollView->GetContent()->SetAnchoredPosition(Position);
}

}  // namespace game
