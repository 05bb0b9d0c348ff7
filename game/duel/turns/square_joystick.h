#pragma once
// The pad with which the player runs from side to side while he hides. One finger holds it: another one that touches it,
// too, changes nothing, and takes over when it moves after the first has gone.
#include "engine/space/color.h"
#include "engine/space/math.h"
#include "engine/ui/pointers.h"
#include "game/core/bootable_instance.h"

namespace engine {
class Graphic;
}

namespace game::Legacy {

class SquareJoystick : public BootableInstance, public IPressHandler, public IDragHandler {
    REFLECTED(SquareJoystick, BootableInstance, IPressHandler, IDragHandler)
    static void Describe(Fields<SquareJoystick>& fields);

public:
    bool FingerOnScreen = false;
    float JoystickActivity = 0;  // 0 to 1: how much the player moves it sideways

    // Shows it, or hides and centres it.
    void Activate(bool active);
    bool IsActive() const { return _isActive; }
    // Pulses until a finger touches it.
    void Blink();

    vec2 Direction() const { return inputVector; }  // -1 to 1 on each axis; stays when the finger is lifted
    vec2 JoystickValue() const { return {inputVector.x, savedY}; }

    void OnPress(PointerEvent& event) override { Take(event); }
    void OnRelease(PointerEvent& event) override;
    void OnDragPrepare(PointerEvent& event) override { event.usesDragThreshold = false; }
    void OnDrag(PointerEvent& event) override { Take(event); }

protected:
    void OnUpdate() override;

private:
    void Take(const PointerEvent& event);
    Task<> Pulse();
    float GetActivity() const;  // of this frame

    Ref<RectTransform> joystickBackground;
    Ref<RectTransform> joystickHandle;
    Ref<Graphic> image;  // pulses
    Color fromColor{1, 1, 1, 1}, toColor{1, 0, 0, 1}, restColor{1, 1, 1, 1};
    float pulseDuration = 0.3f;  // seconds

    // ---- the activity
    float deadzone = 0.1f;                   // up to here the handle counts as centred
    float riseTime = 0.5f, fallTime = 0.5f;  // seconds
    float changeScale = 0.6f;                // movement within a frame that counts as full activity
    float changeWeight = 1;
    float flipBonus = 0.15f;  // for a change of sides

    bool _isActive = false;
    int _finger = 0;  // the one that holds it, or held it last
    vec2 inputVector{0};
    float savedY = 0;  // of the last drag
    float _prevX = 0;  // a frame ago
    SequenceId _blinkCoroutine = 0;
};

}  // namespace game::Legacy
