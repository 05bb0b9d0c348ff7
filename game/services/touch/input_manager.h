#pragma once
// Leads the player's fingers to the interactables below them: those of the screen first, then those of the world that
// the main camera sees. The press, its drags and its release go to the one that was below the finger when it went down.
// Whoever wants to know of every finger, wherever it is, subscribes here.
#include <array>
#include <limits>

#include "engine/input/input.h"
#include "engine/scene/container.h"
#include "game/services/touch/interactable.h"

namespace engine {
class Application;
class Camera;
}  // namespace engine

namespace game {

class DataManager;

class InputManager : public Object, public IInitializable {
    REFLECTED(InputManager, Object, IInitializable)
public:
    static constexpr double Never = -std::numeric_limits<double>::infinity();

    // Each with the interactable that the finger is over, or from which it was pressed.
    Event<const InputData&> OnPointerMove{Failures::Logged}, OnPointerDown{Failures::Logged},
        OnPointerDrag{Failures::Logged}, OnPointerUp{Failures::Logged};

    void Initialize() override;
    // Off: no finger is felt, not by lists and the joystick either. On again: what the fingers do then counts first.
    void SetEnabled(bool isEnabled);

    // There are slots for the indices 0 to 10, of which fingers use the first ten. Other indices return none.
    const Touch* GetTouch(int index) const;
    Interactable* GetCurrentInteractable(int index) const;  // below the finger, also after it was lifted
    Interactable* GetPreviousInteractable(int index) const;
    Interactable* GetSelectedInteractable(int index) const;  // at its last press

    // Taps at one place lie within so many units, because two taps seldom hit the same point.
    static constexpr float TapSpread = 60;
    // Returns where a finger has just gone down, or none when that was more than a second ago. A swipe doesn't count.
    std::optional<vec2> GetRecentPress() const;
    double GetLastPressTime() const { return _lastPressTime; }  // unscaled, or Never after a swipe
    // Taps at one place are a series while each comes less than a second after the one before, whatever they hit. A
    // press that pays begins a new one.
    struct Series {
        int number = 0;
        // It began on this one, or on a panel that covers it, and has pressed no other button since.
        Ref<Interactable> only;
        bool hasPaid = false;
        Ref<Interactable> button = {};  // the last that it pressed
        int buttons = 0;                // It counts the first, and each change to another.
    };
    const Series& GetSeries() const { return _series; }

    // A button tells when it disappears. If a finger has just pressed it, something else comes to light there.
    void ButtonGone(const Interactable& button);
    struct Uncovering {
        vec2 position{0};     // pixels
        double time = Never;  // unscaled
    };
    const Uncovering& GetUncovering() const { return _uncovering; }

    // Takes one sample of a finger through the steps below.
    void UpdateTouch(const Pointer& pointer, int index);
    void PointerMove(const Pointer& pointer, int index);
    void PointerDown(const Pointer& pointer, int index);  // It does nothing while the finger is down.
    void PointerDrag(const Pointer& pointer, int index);  // These two do nothing while it is up.
    void PointerUp(const Pointer& pointer, int index);

private:
    struct Slot {
        Touch touch;
        bool hasSample = false;
        bool isDown = false;
        Ref<Interactable> previous, current, selected;
    };

    void Construct(Needs needs, DataManager& dataManager);
    void OnCameraChangeHandler(Camera* camera);
    Interactable* FindAt(vec2 position) const;
    static bool IsOverMovingScrollView(vec2 position);
    const Slot* Find(int index) const;
    void AddToSeries(Interactable* pressed, vec2 position);

    Application* _application = nullptr;
    Ref<Camera> _camera;
    std::array<Slot, FingerSample::Most + 1> _slots;
    vec2 _lastPress{0};             // of any finger
    double _lastPressTime = Never;  // unscaled
    Series _series;
    Ref<Interactable> _lastButton;  // that was pressed
    Uncovering _uncovering;
    Subscription _onCamera, _onFinger;
};

}  // namespace game
