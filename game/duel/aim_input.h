#pragma once
// Turns the player's swipe over the screen into changes of his aim. Lifting the finger ends the swipe, which fires.
#include <optional>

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
    Event<> OnSwipeEnd;       // the finger was lifted

    void Activate(bool active);
    // Without a word to anybody.
    void ForceStopSwipe();

    // How steady the held weapon lies in the hand, 0 to 1.
    float StabilityFactor() const { return _stability.value_or(0); }

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnFixedUpdate() override;

private:
    void Construct(DataManager& dataManager, ConnectionManager& connection);
    void OnConnectionResult(bool result) { _internetConnection = result; }
    static const Finger* FindStart();
    static const Finger* Find(int finger);
    vec2 Measure(vec2 position, float step);
    void TakeStability();
    vec2 GetSway(float step) const;

    float smoothTime = 0.1f;  // seconds by which the aim follows the finger
    float sensitivity = 10;   // degrees for a quick way as long as the screen is wide
    float fineShare = 0.35f;  // of them, while the finger creeps: to find a head

    DataManager* _dataManager = nullptr;
    const ConnectionManager* _connection = nullptr;
    bool _isActive = true;
    bool _internetConnection = false;

    std::optional<int> _finger;  // that swipes
    vec2 _previousPosition{0};   // pixels
    float _pace = 0;             // widths of the screen in a second
    vec2 _currentDelta{0};       // what is told, smoothed
    vec2 _velocity{0};           // of the smoothing
    float _swipeTime = 0;
    std::optional<float> _stability;  // of the weapon of the first swipe
};

}  // namespace game::Legacy
