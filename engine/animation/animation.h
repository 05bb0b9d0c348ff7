#pragma once
// An animation changes the bones and fields below an object over time. It is an asset, which its players share.
//
// It names its targets relative to that object:
//     "Hips.rotation"               The position, rotation (Euler angles), scale or active flag of an object below. The
//                                   object is named by its path, or by its name alone at any depth.
//     "Panel:CanvasGroup._alpha"    Any described number, flag, vector or colour of a component. AfterRead of its class
//                                   applies the new value.
//     ".scale", ":Image._color"     The same of the animated object itself.
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/map.h"
#include "engine/content/asset.h"
#include "engine/space/math.h"

namespace engine {

// The numbers and flags by which game code steers animations. A parameter that was never set is 0.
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

// Each IAnimationEventReceiver on the animated object gets the event, once all objects are posed in that frame.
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
    float length = 1;                    // seconds
    bool loops = false;                  // Otherwise it stays at its end.
    std::vector<AnimationEvent> events;  // in order of time

    // Converts the time since the start of the first loop to a time within the animation.
    float GetPlace(double time) const;

    virtual const std::vector<std::string>& GetTargets() const = 0;
    // Writes up to four numbers for each target: a flag is 0 or 1, a rotation a quaternion (x, y, z, w).
    virtual void Sample(float time, const AnimatorParameters& parameters, std::span<vec4> values) const = 0;
};

}  // namespace engine
