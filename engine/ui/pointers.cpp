/*
 * Turns finger and wheel samples into calls on the handlers of the elements below them. Take
 * updates the finger's record, finds the topmost element and tells about hovering, before it
 * passes the sample to Press, Move or Release. Each finger keeps its own state in _fingers between
 * samples, while the focus is shared by all. Handlers can change the record or destroy objects
 * during a call, so objects are held as Ref and state is mostly settled before anybody is told.
 */
#include "engine/ui/pointers.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/ui.h"

namespace engine {

namespace {

// The object itself or its nearest ancestor that handles this; none when nobody does.
template <class Handler, class Condition>
SceneObject* FindHandler(SceneObject* object, const Condition& holds) {
    // Skips components that are inactive or disabled. One component that fits is enough to choose
    // the object; Tell then addresses all of its handlers.
    for (; object; object = object->GetParent())
        for (const auto& component : object->GetComponents())
            if (component->IsActiveAndEnabled())
                if (const auto* handler = Cast<Handler>(component.get()); handler && holds(*handler)) return object;
    return nullptr;
}
template <class Handler>
SceneObject* FindHandler(SceneObject* object) {
    return FindHandler<Handler>(object, [](const Handler&) { return true; });
}

// All components of the object; each may destroy what it likes.
template <class Handler, class Call>
void Tell(SceneObject* object, const Call& call) {
    if (!object) return;
    // Collected before the first call, because a handler may change the object's components while
    // they are being told.
    std::vector<Ref<Component>> components;
    for (const auto& component : object->GetComponents())
        if (Is<Handler>(component.get())) components.emplace_back(component.get());
    for (const auto& component : components) {
        // Checked right before each call, since an earlier handler may have destroyed or disabled
        // this one.
        if (!component || !component->IsActiveAndEnabled()) continue;
        // An exception is logged and ends only this handler's call; the others still get theirs.
        // The handler may have destroyed its component before it threw, so the log checks for
        // that.
        try {
            call(*Cast<Handler>(component.Get()));
        } catch (...) {
            Log::Exception(component ? component->GetObject().GetPath() : std::string());
        }
    }
}

// How far a finger moves, in pixels, before it drags.
float GetDragThreshold() {
    constexpr float Units = 20;  // of the canvas: more than a millimetre, by which a finger rolls that only taps
    // At a canvas scale of 1.5, a finger must move 30 pixels.
    return Units * Canvas::GetScaleFor(Application::Current().screen.size);
}

}  // namespace

// The subscriptions are declared after the fingers and the focus, so those are constructed before
// a sample can arrive.
Pointers::Pointers(Input& input)
    : _onFinger(input.OnFinger.Subscribe([this](const FingerSample& sample) { Take(sample); })),
      _onWheel(input.OnWheel.Subscribe([this](const WheelSample& wheel) { TakeWheel(wheel); })) {}

PointerEvent* Pointers::Find(int finger) {
    if (finger < 0 || finger >= FingerSample::Most) return nullptr;
    Finger& found = _fingers[finger];
    // The mouse has an event without a press, too, because it hovers.
    return found.isDown || found.event.isMouse ? &found.event : nullptr;
}

void Pointers::SetFocus(Component* component) {
    if (_focus == component) return;
    // Stored before the event, which carries no value: subscribers find the new focus through
    // GetFocus.
    _focus = component;
    OnFocusChanged.Raise();
}

void Pointers::Take(const FingerSample& sample) {
    Finger& finger = _fingers[sample.finger];
    PointerEvent& event = finger.event;
    // When the Ui stops taking input, a press under way ends as it does on lifting, but without a
    // click. The exchange makes sure that this happens once.
    if (!Ui::Current().takesInput) {
        event.mayClick = false;
        if (std::exchange(finger.isDown, false)) Release(finger);
        return;
    }
    event.finger = sample.finger;
    event.isMouse = sample.mouse;
    event.position = sample.position;
    event.delta = sample.delta;
    const auto hits = Ui::Current().FindAt(sample.position);
    SceneObject* over = hits.empty() ? nullptr : &hits.front().graphic->GetObject();
    event.over = over;
    // A sample of a finger that neither touches nor was down leaves the hovering alone; only the
    // mouse hovers without a press.
    if (sample.touching || sample.mouse || finger.isDown) Hover(finger, over);

    if (sample.touching && !finger.isDown) {
        finger.isDown = true;
        Press(finger);
    } else if (sample.touching) {
        Move(finger);
    } else if (finger.isDown) {
        // The last movement counts before the release, so one that passes the threshold still
        // becomes a drag. isDown is cleared before the handlers run, so Find returns null for a
        // lifted finger during OnRelease and OnClick.
        Move(finger);
        finger.isDown = false;
        Release(finger);
        if (!sample.mouse) Hover(finger, nullptr);
    }
}

// Compares the chains from the topmost element to the root. When a finger goes from one button to
// another in the same panel, the first gets OnExit, then the second OnEnter, and the panel hears
// nothing.
void Pointers::Hover(Finger& finger, SceneObject* over) {
    std::vector<Ref<SceneObject>> now;
    for (SceneObject* object = over; object; object = object->GetParent()) now.emplace_back(object);
    const std::vector<Ref<SceneObject>> before = std::exchange(finger.hovered, now);
    if (before == now) return;
    for (const auto& object : before)
        if (object && std::ranges::find(now, object) == now.end())
            Tell<IHoverHandler>(object.Get(), [&](IHoverHandler& handler) { handler.OnExit(finger.event); });
    for (const auto& object : now)
        if (object && std::ranges::find(before, object) == before.end())
            Tell<IHoverHandler>(object.Get(), [&](IHoverHandler& handler) { handler.OnEnter(finger.event); });
}

void Pointers::Press(Finger& finger) {
    PointerEvent& event = finger.event;
    event.pressPosition = event.position;
    event.pressTime = Clock::Current().GetUnscaledTime();
    // Set before any handler is called, so that OnPress or OnDragPrepare can turn either off for
    // this press.
    event.mayClick = event.usesDragThreshold = true;
    event.isDragging = false;
    SceneObject* over = event.over.Get();
    // Drops the focus before OnPress, so that a handler can take it there without losing it again.
    if (_focus && !(over && over->IsBelow(_focus->GetObject()))) SetFocus(nullptr);

    SceneObject* pressed = FindHandler<IPressHandler>(over);
    finger.clicked = FindHandler<IClickHandler>(over);
    // Press, click and drag may each find a different ancestor. Without a press handler, the click
    // handler stands in, so that Move can compare it with what is dragged.
    event.pressed = pressed ? pressed : finger.clicked.Get();
    event.dragged = FindHandler<IDragHandler>(over);
    Tell<IPressHandler>(pressed, [&](IPressHandler& handler) { handler.OnPress(event); });
    Tell<IDragHandler>(event.dragged.Get(), [&](IDragHandler& handler) { handler.OnDragPrepare(event); });
}

void Pointers::Move(Finger& finger) {
    PointerEvent& event = finger.event;
    if (!event.dragged || event.delta == glm::vec2(0)) return;
    if (!event.isDragging) {
        // The straight distance from the press, not the length of the path: a finger that trembles
        // on the spot doesn't drag.
        const float way = glm::distance(event.position, event.pressPosition);
        if (event.usesDragThreshold && way < GetDragThreshold()) return;
        event.isDragging = true;
        // Asked once, when the drag begins. The search starts at the object found by the press and
        // goes up; if nobody wants the movement, that object keeps it.
        if (SceneObject* wanting = FindHandler<IDragHandler>(
                event.dragged.Get(), [&](const IDragHandler& handler) { return handler.WantsDrag(event); }))
            event.dragged = wanting;
        Tell<IDragHandler>(event.dragged.Get(), [&](IDragHandler& handler) { handler.OnDragBegin(event); });
        // Whoever drags something else than what it pressed presses no longer.
        if (event.pressed != event.dragged) {
            SceneObject* pressed = event.pressed.Get();
            // Cleared before OnRelease, so that the later Release doesn't tell the same object
            // twice.
            event.pressed = nullptr;
            event.mayClick = false;
            Tell<IPressHandler>(pressed, [&](IPressHandler& handler) { handler.OnRelease(event); });
        }
    }
    Tell<IDragHandler>(event.dragged.Get(), [&](IDragHandler& handler) { handler.OnDrag(event); });
}

void Pointers::Release(Finger& finger) {
    PointerEvent& event = finger.event;
    SceneObject* pressed = event.pressed.Get();
    Tell<IPressHandler>(pressed, [&](IPressHandler& handler) { handler.OnRelease(event); });
    // Searched after OnRelease, whose handler may still forbid the click or disable the element. A
    // click needs the same object as at the press.
    SceneObject* clicked = FindHandler<IClickHandler>(event.over.Get());
    if (event.mayClick && clicked && finger.clicked == clicked)
        Tell<IClickHandler>(clicked, [&](IClickHandler& handler) { handler.OnClick(event); });
    if (event.isDragging)
        Tell<IDragHandler>(event.dragged.Get(), [&](IDragHandler& handler) { handler.OnDragEnd(event); });
    // Reset last, so that OnRelease, OnClick and OnDragEnd can still see whether the finger was
    // dragging.
    event.isDragging = false;
    event.pressed = event.dragged = nullptr;
}

void Pointers::TakeWheel(const WheelSample& wheel) {
    const auto hits = Ui::Current().FindAt(wheel.position);
    if (hits.empty() || !Ui::Current().takesInput) return;
    Tell<IWheelHandler>(FindHandler<IWheelHandler>(&hits.front().graphic->GetObject()),
                        [&](IWheelHandler& handler) { handler.OnWheel(wheel); });
}

}  // namespace engine
