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

// Describes one finger from its press to its release. All handlers get the same record. They may keep it, and change it
// for the handlers that come later.
struct PointerEvent {
    int finger = 0;
    bool isMouse = false;
    glm::vec2 position{0};  // screen pixels from the lower left corner
    glm::vec2 pressPosition{0};
    glm::vec2 delta{0};    // since the last sample
    double pressTime = 0;  // unscaled

    bool mayClick = true;           // Any handler may prevent the click.
    bool usesDragThreshold = true;  // Without it, the first movement begins a drag.
    bool isDragging = false;

    Ref<SceneObject> over;     // the topmost element below the finger, or null
    Ref<SceneObject> pressed;  // the element that took the press and waits for the release
    Ref<SceneObject> dragged;  // the element that a drag moves or would move
};

struct IPressHandler {
    virtual ~IPressHandler() = default;
    virtual void OnPress(PointerEvent& event) = 0;
    // Called wherever the finger is, and also when a drag ends the press.
    virtual void OnRelease(PointerEvent& /*event*/) {}
};
struct IClickHandler {
    virtual ~IClickHandler() = default;
    virtual void OnClick(PointerEvent& event) = 0;
};
struct IHoverHandler {
    virtual ~IHoverHandler() = default;
    // The finger, or the mouse without a press, has moved onto the element or one of its descendants.
    virtual void OnEnter(PointerEvent& event) = 0;
    virtual void OnExit(PointerEvent& event) = 0;
};
struct IDragHandler {
    virtual ~IDragHandler() = default;
    virtual void OnDragPrepare(PointerEvent& /*event*/) {}  // with the press
    // Returns false to leave the movement to an ancestor. A row that scrolls sideways does so in a list that scrolls down.
    virtual bool WantsDrag(const PointerEvent& /*event*/) const { return true; }
    virtual void OnDragBegin(PointerEvent& /*event*/) {}
    virtual void OnDrag(PointerEvent& event) = 0;
    virtual void OnDragEnd(PointerEvent& /*event*/) {}
};
struct IWheelHandler {
    virtual ~IWheelHandler() = default;
    virtual void OnWheel(const WheelSample& wheel) = 0;
};

// Tells whether a press here has an effect, which finger scripts ask before they tap. A component that reads fingers in a
// way of its own implements this, too.
struct ITakesPresses {
    virtual ~ITakesPresses() = default;
    virtual bool TakesPresses() const = 0;
    // Whether it looks as if it took presses. It does when it refuses them only for a moment.
    virtual bool LooksAvailable() const { return TakesPresses(); }
};

class Pointers {
public:
    explicit Pointers(Input& input);

    // Returns the event of a finger that is down, or of the mouse. For any other finger it returns null.
    PointerEvent* Find(int finger);

    // The component with the focus gets the keys. A press anywhere else takes the focus away.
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
