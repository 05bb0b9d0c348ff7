#pragma once
// Shrinks and darkens its object while a finger presses it, and makes it pale while it takes no presses. It works
// beside any ITakesPresses, which calls Refresh when it begins or ceases to take presses.
#include "engine/tween/tween.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointers.h"

namespace engine {

class PressLook : public UiComponent, public IPressHandler, public IHoverHandler {
    REFLECTED(PressLook, UiComponent, IPressHandler, IHoverHandler)
    static void Describe(Fields<PressLook>& fields);

public:
    // Updates all PressLooks on and below the object.
    static void Refresh(const SceneObject& object);

    void SetTints(const Color& pressed, const Color& disabled);
    // Tints only this graphic. With null, all graphics on and below the object are tinted.
    void SetTarget(Graphic* target);
    void SetPressedScale(float scale) { _pressedScale = scale; }  // 1 leaves the object's scale alone

    void OnPress(PointerEvent& event) override;
    void OnRelease(PointerEvent& event) override;
    void OnEnter(PointerEvent& event) override;
    void OnExit(PointerEvent& event) override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Show();
    void Tint(const Color& tint);
    void ScaleTo(float share, float seconds, Ease ease);

    Ref<Graphic> _target;
    Color _pressedTint{0.88f, 0.88f, 0.88f, 1}, _disabledTint{0.75f, 0.75f, 0.8f, 0.7f};
    float _pressedScale = 0.94f;

    bool _isPressed = false, _isOver = false;
    bool _looksPressed = false;
    glm::vec3 _restScale{1};
    Tween _tween;
};

}  // namespace engine
