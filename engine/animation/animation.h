#pragma once
// Something that moves the bones and fields below an object over time. An asset: players and animators share it.
//
// What it moves is named from that object down:
//     "Hips.rotation"               an object's position, rotation (Euler angles), scale, or active (flag); the object
//                                   by its path, or by its name alone wherever it is
//     "Panel:CanvasGroup._alpha"    any described number, flag, vector or colour of a component, whose class brings
//                                   itself in line with it in AfterRead
//     ".scale", ":Image._color"     of the object itself
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/map.h"
#include "engine/content/asset.h"
#include "engine/space/math.h"

namespace engine {

// The numbers, flags and triggers by which game code steers animations. What was never set is 0.
class AnimatorParameters {
public:
    float Get(std::string_view name) const {
        const float* value = _values.Find(name);
        return value ? *value : 0;
    }
    void Set(std::string_view name, float value) { _values[name] = value; }

private:
    Map<std::string, float> _values;
};

// Told to every component of the animated object that is an IAnimationEventReceiver, after all poses of the frame.
struct AnimationEvent {
    float time = 0;  // seconds from the start of the animation
    std::string text;

    static void Describe(Fields<AnimationEvent>& fields);
};

struct IAnimationEventReceiver {
    virtual ~IAnimationEventReceiver() = default;
    virtual void ReceiveEvent(const AnimationEvent& event) = 0;
};

class Animation : public Asset {
    REFLECTED(Animation, Asset)
    static void Describe(Fields<Animation>& fields);

public:
    std::string name;
    float length = 1;  // seconds; afterwards it begins again or stays at its end
    bool loops = false;
    std::vector<AnimationEvent> events;  // in order of time

    // Where in the animation it is after so many seconds.
    float GetPlace(double time) const;

    virtual const std::vector<std::string>& GetTargets() const = 0;
    // Writes up to four numbers for each target: a flag is 0 or 1, a rotation a quaternion (x, y, z, w).
    virtual void Sample(float time, const AnimatorParameters& parameters, std::span<vec4> values) const = 0;
};

}  // namespace engine
