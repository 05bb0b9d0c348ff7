/*
 * Turns a model that the DataManager provides, either steadily by itself or by finger. Pointer
 * events only set _touch; OnUpdate does the turning and passes through three phases: following the
 * finger, swinging on and, after a wait, easing back. Enabling, disabling and a change of model
 * put the model at its initial rotation.
 */
#include "game/screens/cards/previews/interactable_rotator.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"
#include "game/screens/cards/previews/offer_reward_previews.h"
#include "game/services/scene_data/data_manager.h"
#include "game/services/touch/input_manager.h"

namespace game {
namespace {
// From 3 degrees with a decay of 0.95, a swing falls below this after 77 frames.
constexpr float SlowestSwing = 0.06f;  // degrees a frame
}

REGISTER(InteractableRotator)
void InteractableRotator::Describe(Fields<InteractableRotator>& fields) {
    FIELDS(_previewTransformKey, _rotationSpeed, _maxSpeed, _inertiaDecay, _returnSpeed, _delayToReturns);
    FIELDS(_autoRotate, _autoRotateSpeed, _initialRotation, _offerRewardPreview);
}

void InteractableRotator::Construct(Needs needs, DataManager& dataManager) {
    needs(_inputManager);
    SetModel(dataManager.GetData<Transform>(
        _previewTransformKey, [this](Transform* model) { SetModel(model); }, _onModelChanged));
    _isConstructed = true;
}

void InteractableRotator::SetModel(Transform* model) {
    _previewPlayerTransform = model;
    ResetModel();
}

void InteractableRotator::ResetModel() {
    if (_previewPlayerTransform) _previewPlayerTransform->SetEulerAngles(_initialRotation);
}

void InteractableRotator::TurnModel(float degrees) {
    if (_previewPlayerTransform)
        _previewPlayerTransform->SetLocalRotation(_previewPlayerTransform->GetLocalRotation() * Euler(0, degrees, 0));
}

void InteractableRotator::OnEnable() {
    WhileEnabled(OnPointerDown.Subscribe([this] { _touch = true; }));
    ResetModel();
    UiElement::OnEnable();
    ListenForRelease().Forget();
}

Task<> InteractableRotator::ListenForRelease() {
    // OnEnable can run before Construct, when _inputManager is still null.
    if (!_isConstructed) co_await Until([this] { return _isConstructed; }, UntilDisabled());
    WhileEnabled(_inputManager->OnPointerUp.Subscribe([this](const InputData&) { _touch = false; }));
}

void InteractableRotator::OnDisable() {
    _touch = false;  // A disabled rotator doesn't hear the finger being lifted.
    _currentVelocity = vec3(0);
    ResetModel();
    UiElement::OnDisable();
}

void InteractableRotator::OnUpdate() {
    UiElement::OnUpdate();
    Transform* const model = _previewPlayerTransform.Get();
    if (_autoRotate) {
        // Multiplying from the left turns the model about the world's up axis; TurnModel
        // multiplies from the right and turns it about its own.
        if (model) model->SetRotation(AngleAxis(_autoRotateSpeed, WorldUp) * model->GetRotation());
        return;
    }

    if (_touch) {
        _timer = _delayToReturns;
        // With a speed of 10, a move of 0.2 pixels gives -2 degrees; one of 1 pixel gives 10,
        // which is cut to 3 and turns the model by -3.
        const float angle = -std::clamp(_inputManager->GetTouch(0)->Delta().x * _rotationSpeed, -_maxSpeed, _maxSpeed);
        TurnModel(angle);
        // A finger that rests before it lifts leaves 0 here, so no swing follows.
        _currentVelocity = {angle, 0, 0};
        if (_offerRewardPreview) _offerRewardPreview->StopCycle();
    }
    if (_offerRewardPreview) _offerRewardPreview->StartCycle();  // So each frame of a touch begins its wait anew.

    if (glm::length(_currentVelocity) > SlowestSwing && !_touch) {
        TurnModel(_currentVelocity.x);
        _currentVelocity *= _inertiaDecay;
        return;
    }
    const float seconds = Clock::Current().GetDelta();
    _timer -= seconds;
    // Each frame covers a share of the angle that is left, 0.04 for 0.02 seconds at a speed of 2,
    // so the return slows down towards its end.
    if (model && !_touch && _timer <= 0)
        model->SetRotation(Slerp(model->GetRotation(), Euler(_initialRotation), seconds * _returnSpeed));
}

}  // namespace game
