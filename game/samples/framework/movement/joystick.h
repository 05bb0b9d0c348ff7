#pragma once
// The floating joystick of the units framework covers an area of the screen, and appears where a finger goes down in
// it. The release of any finger, anywhere, lets go of it, and so does hiding it.

#include "engine/space/curve.h"
#include "game/services/touch/interactable.h"

namespace engine {
class RectTransform;
}

namespace game {

class InputManager;

class IDirectionProvider {
public:
    virtual ~IDirectionProvider() = default;

    virtual float Horizontal() const = 0;
    virtual float Vertical() const = 0;
    virtual vec2 Direction() const = 0;

    Event<float> OnHorizontalChanged, OnVerticalChanged;
    Event<vec2> OnDirectionChanged;
};

// Its events are raised in every frame in which the direction differs from the one before the last drag or release.
class Joystick : public Interactable, public IDirectionProvider {
    REFLECTED(Joystick, Interactable, IDirectionProvider)
    static void Describe(Fields<Joystick>& fields);

public:
    // These are zero while the joystick is not interactable.
    float Horizontal() const override { return Direction().x; }
    float Vertical() const override { return Direction().y; }
    vec2 Direction() const override { return IsInteractable() ? _direction : vec2(0); }

    void PointerDown(const InputData& data) override;
    void PointerDrag(const InputData& data) override;
    using Interactable::PointerUp;
    // The input manager reports the release of every finger here.
    void PointerUp(const InputData& data);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_inputManager); }
    void LetGo();

    Ref<RectTransform> _baseTransform, _stickTransform;
    float _radius = 100;  // how far the stick travels, in pixels of the reference resolution
    vec2 _referenceResolution{1080, 1920};
    Curve _smoothingCurve = Curve::Line(0, 1, 1, 1);  // from the deflection, 0 to 1, to the factor that it is given
    float _scaleFactor = 1;                           // reference pixels in one pixel of the screen
    vec2 _direction{0}, _cachedDirection{0};
    InputManager* _inputManager = nullptr;
};

}  // namespace game
