#include "game/services/touch/input_manager.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/physics/physics_world.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/ui.h"
#include "game/core/constants.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

REGISTER(InputManager)

void InputManager::Construct(DataManager& dataManager, Application& application) {
    _application = &application;
    _onCamera = dataManager.GetData<Camera>(Constants::MainCameraId, [this](Camera* camera) { _camera = camera; });
}

void InputManager::Initialize() { SetEnabled(true); }

void InputManager::SetEnabled(bool isEnabled) {
    if (isEnabled == static_cast<bool>(_onFinger)) return;
    if (!isEnabled) {
        _onFinger = {};
        return;
    }
    Input& input = *_application->input;
    for (int i = 0; i < FingerSample::Most; ++i) {
        const auto touching = std::ranges::find(input.GetFingers(), i, &engine::Finger::index);
        const bool isTouching = touching != input.GetFingers().end() && touching->phase != engine::Finger::Phase::Ended;
        Finger& finger = _fingers[i];
        if (finger.isDown && !isTouching) {
            // Lifted where nobody felt it.
            finger.isDown = finger.touch.contact = false;
            if (finger.selected) finger.selected->CancelPress({{}, finger.touch, finger.selected});
        } else if (isTouching) {
            Update({.finger = i, .touching = true, .position = touching->position, .mouse = touching->mouse});
        }
    }
    _onFinger = input.OnFinger.Subscribe([this](const FingerSample& sample) { Update(sample); });
}

void InputManager::Update(const FingerSample& sample) {
    Finger& finger = _fingers[sample.finger];
    Follow(finger.touch, sample);
    Move(finger, sample);
    if (sample.touching)
        finger.isDown ? Drag(finger, sample) : Press(finger, sample);
    else if (finger.isDown)
        Release(finger, sample);
}

void InputManager::Follow(Touch& touch, const FingerSample& sample) {
    touch.currentPosition = sample.position;
    if (sample.touching && !touch.contact) touch.initPosition = touch.finalPosition = sample.position;
    if (!sample.touching) touch.finalPosition = sample.position;
    touch.contact = sample.touching;
    touch.delta = sample.delta;
    touch.absoluteDelta = sample.position - touch.initPosition;
    touch.pressure = sample.pressure;
}

void InputManager::Move(Finger& finger, const FingerSample& sample) {
    Interactable* const found = FindAt(sample.position);
    if (!std::exchange(finger.isKnown, true)) {
        finger.previous = finger.current = found;
    } else if (!(finger.current == found)) {
        finger.previous = std::exchange(finger.current, found);
        const InputData data{sample, finger.touch, finger.current};
        if (finger.previous && finger.previous->IsActiveAndEnabled()) finger.previous->PointerExit(data);
        if (finger.current) finger.current->PointerEnter(data);
    }
    OnPointerMove.Raise({sample, finger.touch, finger.current});
}

void InputManager::Press(Finger& finger, const FingerSample& sample) {
    finger.isDown = true;
    finger.selected = finger.current;
    const InputData data{sample, finger.touch, finger.current};
    OnPointerDown.Raise(data);
    if (finger.selected) finger.selected->PointerDown(data);
}

void InputManager::Drag(Finger& finger, const FingerSample& sample) {
    const InputData data{sample, finger.touch, finger.selected};
    OnPointerDrag.Raise(data);
    if (!finger.selected) return;
    const PointerEvent* event = _application->ui->pointers->Find(sample.finger);
    if (event && !event->mayClick)
        finger.selected->CancelPress(data);  // it scrolls, or drags something else
    else
        finger.selected->PointerDrag(data);
}

void InputManager::Release(Finger& finger, const FingerSample& sample) {
    finger.isDown = false;
    const InputData data{sample, finger.touch, finger.selected};
    OnPointerUp.Raise(data);
    if (finger.selected)
        finger.selected->PointerUp(data, finger.selected == finger.current && !IsOverMovingScrollView(sample.position));
}

Interactable* InputManager::FindAt(vec2 position) const {
    if (const auto hits = _application->ui->FindAt(position); !hits.empty())
        if (auto* found = hits.front().graphic->GetObject().GetComponentInParents<Interactable>()) return found;
    for (const Camera* camera : {_camera.Get(), Camera::GetMain()})
        if (camera)
            if (const auto hit = _application->physics->RayCast(camera->ScreenToRay(position)))
                return hit->object->GetComponent<Interactable>();
    return nullptr;
}

bool InputManager::IsOverMovingScrollView(vec2 position) {
    for (const Ui::Hit& hit : Ui::Current().FindAt(position)) {
        const auto* view = hit.graphic->GetObject().GetComponentInParents<ScrollView>();
        if (view && glm::length(view->GetVelocity()) > 1) return true;
    }
    return false;
}

const InputManager::Finger* InputManager::Find(int finger) const {
    return finger >= 0 && finger < FingerSample::Most && _fingers[finger].isKnown ? &_fingers[finger] : nullptr;
}
const Touch* InputManager::GetTouch(int finger) const {
    const Finger* found = Find(finger);
    return found ? &found->touch : nullptr;
}
Interactable* InputManager::GetCurrentInteractable(int finger) const {
    const Finger* found = Find(finger);
    return found ? found->current.Get() : nullptr;
}
Interactable* InputManager::GetPreviousInteractable(int finger) const {
    const Finger* found = Find(finger);
    return found ? found->previous.Get() : nullptr;
}
Interactable* InputManager::GetSelectedInteractable(int finger) const {
    const Finger* found = Find(finger);
    return found ? found->selected.Get() : nullptr;
}

}  // namespace game
