#pragma once
// Turns the player's swipe over the screen into changes of his aim. Lifting the finger ends the swipe, which fires. The
// mouse counts as a finger.
#include "engine/space/math.h"
#include "game/core/bootable_instance.h"

namespace engine {
struct Finger;
}

namespace game {
class ConnectionManager;
class DataManager;
}  // namespace game

namespace game::Legacy {

class AimInput : public BootableInstance {
    REFLECTED(AimInput, BootableInstance)
    static void Describe(Fields<AimInput>& fields);

public:
    Event<vec2> OnSwipeMove;  // degrees to the right and up, at most once in a fixed step
    Event<> OnSwipeEnd;       // The finger was lifted.

    void Activate(bool active);
    // Ends the swipe without raising an event.
    void ForceStopSwipe();
    // Reports the way to this position at once, instead of in the next fixed step.
    void FlushMoveNow(vec2 currentPosition);

    // How steady the held weapon lies in the hand, 0 to 1.
    float StabilityFactor() const;

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnFixedUpdate() override;

private:
    static constexpr int NoFinger = -1;

    void Construct(Needs needs) { needs(_dataManager, _connectionManager); }
    void OnConnectionResult(bool isConnected) { _internetConnection = isConnected; }
    static const Finger* FindStart();
    const Finger* FindAimFinger() const;  // or none when it has been lifted
    void StartSwipe(const Finger& finger);
    void EndSwipe();
    void ProcessPosition(vec2 position);
    void Smooth();
    void ComputeStability();
    Task<> UnstableAim();

    float smoothTime = 0.1f;  // seconds by which the aim follows the finger
    float sensitivity = 10;   // the change of the aim for a way as long as the screen is wide, or high
    bool releaseNoSmoothing = true;

    DataManager* _dataManager = nullptr;
    ConnectionManager* _connectionManager = nullptr;
    bool _isActive = true;
    bool _internetConnection = true;

    bool _isSwiping = false;
    int _aimFingerId = NoFinger;
    vec2 _previousPosition{0};  // pixels
    vec2 _accumulatedDelta{0};  // measured since the last step
    vec2 _targetDelta{0};       // of this step
    vec2 _currentDelta{0};      // smoothed
    vec2 _velocity{0};          // of the smoothing
    vec2 _of{0};                // the sway of this step
    float _stabilityLevel = 0;  // 5 to 20, by the weapon of the first swipe; 0 before it
    SequenceId _unstableAimCoroutine = 0;
};

}  // namespace game::Legacy
