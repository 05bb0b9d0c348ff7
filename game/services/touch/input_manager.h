#pragma once
// Leads the player's fingers to the interactables below them: those of the screen first, then those of the world that
// the main camera sees. The press, its drags and its release go to the one that was below the finger when it went down.
// Whoever wants to know of every finger, wherever it is, subscribes here.
#include <array>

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
    // Each with the interactable that the finger is over, or from which it was pressed.
    Event<const InputData&> OnPointerMove, OnPointerDown, OnPointerDrag, OnPointerUp;

    void Initialize() override;
    // Off: no finger is felt. On again: what the fingers do then counts first.
    void SetEnabled(bool isEnabled);

    // Fingers 0 to 9; none for others.
    const Touch* GetTouch(int finger) const;
    Interactable* GetCurrentInteractable(int finger) const;  // below the finger, also after it was lifted
    Interactable* GetPreviousInteractable(int finger) const;
    Interactable* GetSelectedInteractable(int finger) const;  // at its last press

private:
    struct Finger {
        Touch touch;
        bool isKnown = false;
        bool isDown = false;
        Ref<Interactable> previous, current, selected;
    };

    void Construct(DataManager& dataManager, Application& application);
    void Update(const FingerSample& sample);
    static void Follow(Touch& touch, const FingerSample& sample);
    void Move(Finger& finger, const FingerSample& sample);
    void Press(Finger& finger, const FingerSample& sample);
    void Drag(Finger& finger, const FingerSample& sample);
    void Release(Finger& finger, const FingerSample& sample);
    Interactable* FindAt(vec2 position) const;
    static bool IsOverMovingScrollView(vec2 position);
    const Finger* Find(int finger) const;

    Application* _application = nullptr;
    Ref<Camera> _camera;
    std::array<Finger, FingerSample::Most> _fingers;
    Subscription _onCamera, _onFinger;
};

}  // namespace game
