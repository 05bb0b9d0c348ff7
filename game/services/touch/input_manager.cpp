/*
 * Turns the samples of each finger into enter, exit, down, drag and up calls on interactables,
 * with one slot of state per finger. While the input is on, samples arrive by subscription and run
 * through UpdateTouch, which records them, looks up what lies below and then presses, drags or
 * releases. All fingers share one place and time of the last press. The tap series and the
 * uncovered place are derived from these two, so the order in which a press updates them matters.
 */
#include "game/services/touch/input_manager.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/physics/physics_world.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/ui.h"
#include "game/core/ids/constants.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

REGISTER(InputManager)

void InputManager::Construct(Needs needs, DataManager& dataManager) {
    needs(_application);
    _camera = dataManager.GetData<Camera>(
        Constants::MainCameraId, [this](Camera* camera) { OnCameraChangeHandler(camera); }, _onCamera);
}

void InputManager::OnCameraChangeHandler(Camera* camera) { _camera = camera; }

void InputManager::Initialize() { SetEnabled(true); }

void InputManager::SetEnabled(bool isEnabled) {
    _application->ui->takesInput = isEnabled;
    // The subscription itself is the state of being on, so a repeated call only sets the flag of
    // the UI again.
    if (isEnabled == static_cast<bool>(_onFinger)) return;
    if (!isEnabled) {
        _onFinger = {};
        return;
    }
    Input& input = *_application->input;
    // Before new samples are let in, each slot is brought in line with what its finger does now. A
    // finger that is still down continues its press as a drag, and one that came down in the
    // meantime starts a press.
    for (int i = 0; i < FingerSample::Most; ++i) {
        const auto touching = std::ranges::find(input.GetFingers(), i, &engine::Finger::index);
        const bool isTouching = touching != input.GetFingers().end() && touching->phase != engine::Finger::Phase::Ended;
        Slot& slot = _slots[i];
        if (slot.isDown && !isTouching) {
            // The finger was lifted while the input was off, so its press ends without a click.
            const Pointer lifted{.Position = slot.touch.CurrentPosition()};
            slot.isDown = false;
            slot.touch.Update(lifted);
            const InputData data{lifted, &slot.touch, slot.selected};
            OnPointerUp.Raise(data);
            if (slot.selected) slot.selected->CancelPress(data);
        } else if (isTouching) {
            UpdateTouch({.Contact = true, .Position = touching->position}, i);
        }
    }
    _onFinger = input.OnFinger.Subscribe([this](const FingerSample& sample) {
        // A pressure of zero or less counts as unknown, so the touch gets none instead of 0.
        const auto pressure = sample.pressure > 0 ? std::optional(sample.pressure) : std::nullopt;
        UpdateTouch({sample.touching, sample.position, sample.delta, pressure}, sample.finger);
    });
}

// PointerMove must run before the other steps, because PointerDown selects what it found and
// PointerUp compares the selected one with it. Press on A, slide to B and release: A gets
// PointerDown, then PointerExit, B gets PointerEnter, and the release goes to A as not overlapped.
void InputManager::UpdateTouch(const Pointer& pointer, int index) {
    // An index outside the slots throws here, while the getters answer it with none.
    Slot& slot = _slots.at(index);
    slot.touch.Update(pointer);
    PointerMove(pointer, index);
    if (!pointer.Contact)
        PointerUp(pointer, index);
    else if (slot.isDown)
        PointerDrag(pointer, index);
    else
        PointerDown(pointer, index);
}

void InputManager::PointerMove(const Pointer& pointer, int index) {
    Slot& slot = _slots.at(index);
    Interactable* const found = FindAt(pointer.Position);
    // The first sample of a finger only sets the starting point, so it raises neither enter nor
    // exit.
    if (!std::exchange(slot.hasSample, true)) {
        slot.previous = slot.current = found;
    } else if (!(slot.current == found)) {
        slot.previous = std::exchange(slot.current, found);
        const InputData data{pointer, &slot.touch, slot.current};
        if (slot.previous && slot.previous->IsActiveAndEnabled()) slot.previous->PointerExit(data);
        if (slot.current) slot.current->PointerEnter(data);
    }
    OnPointerMove.Raise({pointer, &slot.touch, slot.current});
}

void InputManager::PointerDown(const Pointer& pointer, int index) {
    Slot& slot = _slots.at(index);
    if (std::exchange(slot.isDown, true)) return;
    slot.selected = slot.current;
    // This reads the time of the previous press through GetRecentPress, so the new time is written
    // only afterwards. The other way round, every press would look recent and no pause could end a
    // series.
    AddToSeries(slot.selected.Get(), pointer.Position);
    _lastPressTime = Clock::Current().GetUnscaledTime();
    const InputData data{pointer, &slot.touch, slot.current};
    OnPointerDown.Raise(data);
    if (slot.selected) slot.selected->PointerDown(data);
}

void InputManager::PointerDrag(const Pointer& pointer, int index) {
    Slot& slot = _slots.at(index);
    if (!slot.isDown) return;
    const InputData data{pointer, &slot.touch, slot.selected};
    OnPointerDrag.Raise(data);
    const PointerEvent* event = _application->ui->pointers->Find(index);
    // The start of this touch is compared with the last press, so that dragging one finger doesn't
    // void a later tap of another at a different place.
    if (event && event->isDragging && slot.touch.InitPosition() == _lastPress)
        _lastPressTime = Never;  // A swipe is no tap.
    if (!slot.selected) return;
    // Further samples repeat the cancel without effect, because EndPress then finds no press.
    if (event && !event->mayClick)
        slot.selected->CancelPress(data);  // The finger scrolls, or drags something else.
    else
        slot.selected->PointerDrag(data);
}

void InputManager::PointerUp(const Pointer& pointer, int index) {
    Slot& slot = _slots.at(index);
    if (!std::exchange(slot.isDown, false)) return;
    const InputData data{pointer, &slot.touch, slot.selected};
    OnPointerUp.Raise(data);
    // Over a list that still moves, a release doesn't count as overlapped. It is then a click only
    // if the finger stayed within the click threshold.
    if (slot.selected)
        slot.selected->PointerUp(data, slot.selected == slot.current && !IsOverMovingScrollView(pointer.Position));
}

Interactable* InputManager::FindAt(vec2 position) const {
    // Only the front graphic is asked. If neither it nor a parent is interactable, the search goes
    // on in the world.
    if (const auto hits = _application->ui->FindAt(position); !hits.empty())
        if (auto* found = hits.front().graphic->GetObject().GetComponentInParents<Interactable>()) return found;
    // The first ray that hits decides, even when its object has no Interactable. The main camera
    // gets its turn only when the other is gone or hits nothing.
    for (const Camera* camera : {_camera.Get(), Camera::GetMain()})
        if (camera)
            if (const auto hit = _application->physics->RayCast(camera->ScreenToRay(position)))
                return hit->object->GetComponent<Interactable>();
    return nullptr;
}

bool InputManager::IsOverMovingScrollView(vec2 position) {
    // All hits are looked at, not just the front one, since the view that moves may lie behind
    // another graphic.
    for (const Ui::Hit& hit : Ui::Current().FindAt(position)) {
        const auto* view = hit.graphic->GetObject().GetComponentInParents<ScrollView>();
        if (view && glm::length(view->GetVelocity()) > 1) return true;
    }
    return false;
}

const InputManager::Slot* InputManager::Find(int index) const {
    return index >= 0 && index < std::ssize(_slots) ? &_slots[index] : nullptr;
}
const Touch* InputManager::GetTouch(int index) const {
    const Slot* found = Find(index);
    return found ? &found->touch : nullptr;
}
Interactable* InputManager::GetCurrentInteractable(int index) const {
    const Slot* found = Find(index);
    return found ? found->current.Get() : nullptr;
}
Interactable* InputManager::GetPreviousInteractable(int index) const {
    const Slot* found = Find(index);
    return found ? found->previous.Get() : nullptr;
}
Interactable* InputManager::GetSelectedInteractable(int index) const {
    const Slot* found = Find(index);
    return found ? found->selected.Get() : nullptr;
}

// ---- taps at one place

void InputManager::AddToSeries(Interactable* pressed, vec2 position) {
    const bool isButton = pressed && pressed->IsButton();
    // The distance is measured from the previous press and not from the start of the series, so a
    // series may wander. At scale 1, quick presses at 0, 50 and 100 stay together, because each
    // step of 50 is within 60.
    const float distance = glm::distance(std::exchange(_lastPress, position), position);
    const bool isSamePlace = distance <= TapSpread * Canvas::GetScaleFor(_application->screen.size);
    if (!isSamePlace || !GetRecentPress()) {
        // Who has watched for a while how a panel covers his button, and taps on the panel, means that button again.
        const bool meansLastOne = isSamePlace && !isButton && _lastPressTime != Never;
        _series = {_series.number + 1, meansLastOne ? _series.only : pressed};
    }
    // A press on a panel or on nothing may begin a series or keep it going, but it leaves the
    // record of buttons alone.
    if (!isButton) return;
    // The button is asked while the last press is still the one before this.
    if (pressed->Pays() && pressed->TakesPresses()) _series = {_series.number + 1, pressed, true};
    // Quick presses on A, A, B, A that don't pay bring the count of buttons to 1, 1, 2, 3. From B
    // on, no single button is left, and the return to A doesn't restore it.
    if (!(_series.only == pressed)) _series.only = nullptr;
    if (!(_series.button == pressed)) ++_series.buttons;
    _series.button = _lastButton = pressed;
}

void InputManager::ButtonGone(const Interactable& button) {
    if (_lastButton.Get() != &button) return;
    // The place is that of the press, but the time is now, when the button disappears.
    if (const std::optional<vec2> press = GetRecentPress()) _uncovering = {*press, Clock::Current().GetUnscaledTime()};
}

std::optional<vec2> InputManager::GetRecentPress() const {
    constexpr double Recent = 1;
    // After a swipe the last time is minus infinity, so this holds at any moment. A press at 10.0
    // is still returned at 11.0, but not later.
    if (Clock::Current().GetUnscaledTime() > _lastPressTime + Recent) return std::nullopt;
    return _lastPress;
}

}  // namespace game
