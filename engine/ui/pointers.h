#pragma once
// Turns what fingers, mouse and wheel do into events of the elements below them. A component takes part by having one of
// the interfaces below (list it in REFLECTED). What an element doesn't handle goes to its nearest ancestor that does; on
// one object, all components that handle it are told.
//
// A finger's way: OnPress, then OnRelease and, when it lifts over the same element, OnClick. Once it has moved far
// enough, it drags: the press ends without a click, and OnDragBegin, OnDrag, OnDragEnd go to whoever can be dragged.
#include <vector>

#include "engine/base/event.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"

namespace engine {

class Camera;
class RectTransform;

// One finger from its press to its release. All who are told of it get the same record, so that they can keep it and
// change it for those who come later.
struct PointerEvent {
    int finger = 0;
    bool isMouse = false;
    glm::vec2 position{0};  // screen pixels from the lower left corner
    glm::vec2 pressPosition{0};
    glm::vec2 delta{0};    // since the last sample
    double pressTime = 0;  // unscaled

    bool mayClick = true;           // anybody may forbid it
    bool usesDragThreshold = true;  // off: it drags from the first movement on
    bool isDragging = false;

    Ref<SceneObject> over;     // the topmost element below the finger; none: nothing is there
    Ref<SceneObject> pressed;  // took the press, and waits for the release
    Ref<SceneObject> dragged;  // is dragged, or will be
};

struct IPressHandler {
    virtual ~IPressHandler() = default;
    virtual void OnPress(PointerEvent& event) = 0;
    virtual void OnRelease(PointerEvent& /*event*/) {}  // wherever the finger is then; also when it begins to drag
};
struct IClickHandler {
    virtual ~IClickHandler() = default;
    virtual void OnClick(PointerEvent& event) = 0;
};
struct IHoverHandler {
    virtual ~IHoverHandler() = default;
    // The finger, or the mouse without a press, comes over it or over a part of it.
    virtual void OnEnter(PointerEvent& event) = 0;
    virtual void OnExit(PointerEvent& event) = 0;
};
struct IDragHandler {
    virtual ~IDragHandler() = default;
    virtual void OnDragPrepare(PointerEvent& /*event*/) {}  // with the press
    // False when this movement is rather for somebody above: a row that scrolls sideways in a list that scrolls down.
    virtual bool WantsDrag(const PointerEvent& /*event*/) const { return true; }
    virtual void OnDragBegin(PointerEvent& /*event*/) {}
    virtual void OnDrag(PointerEvent& event) = 0;
    virtual void OnDragEnd(PointerEvent& /*event*/) {}
};
struct IDropHandler {
    virtual ~IDropHandler() = default;
    virtual void OnDrop(PointerEvent& event) = 0;  // something was dragged here
};
struct IWheelHandler {
    virtual ~IWheelHandler() = default;
    virtual void OnWheel(const WheelSample& wheel) = 0;
};

// Whether a press here does something: finger scripts ask. Whatever reacts to fingers in its own way has it too.
struct ITakesPresses {
    virtual ~ITakesPresses() = default;
    virtual bool TakesPresses() const = 0;
};

class Pointers {
public:
    explicit Pointers(Input& input);

    // The event of a finger that is down, or of the mouse; none otherwise.
    PointerEvent* Find(int finger);

    // Who gets the keys. A press beside it takes the focus away.
    Event<> OnFocusChanged;
    Component* GetFocus() const { return _focus.Get(); }
    void SetFocus(Component* component);

private:
    struct Finger {
        PointerEvent event;
        bool isDown = false;
        Ref<SceneObject> clicked;               // by a release over it
        std::vector<Ref<SceneObject>> hovered;  // from the topmost element to the root
    };

    void Take(const FingerSample& sample);
    void Press(Finger& finger);
    void Move(Finger& finger);
    void Release(Finger& finger);
    void Hover(Finger& finger, SceneObject* over);
    void TakeWheel(const WheelSample& wheel);

    Finger _fingers[FingerSample::Most];
    Ref<Component> _focus;
    Subscription _onFinger, _onWheel;
};

}  // namespace engine
