#pragma once
#include "engine/animation/animated.h"
#include "engine/animation/animated_fields.h"

namespace engine {

// Plays one animation at a time on its object and what is below.
class ClipPlayer : public Animated {
    REFLECTED(ClipPlayer, Animated)
    static void Describe(Fields<ClipPlayer>& fields);

public:
    // From the start, by the animation's name or the first one. A name that isn't there changes nothing.
    void Play(std::string_view name = {});
    void Play(Animation& animation);
    void Stop();  // stays as it is
    bool IsPlaying() const { return _isPlaying; }

    // Poses as at that time of the animation, without playing it.
    void Sample(float time, std::string_view name = {});
    void Sample(float time, const Animation& animation);
    // Stops playing and poses as at the end of the animation.
    void SampleEnd(std::string_view name = {});

    void Advance(float seconds) override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Animation* Find(std::string_view name) const;

    std::vector<Ref<Animation>> _animations;
    bool _playsAtOnce = true;  // the first one, whenever the object becomes active

    Ref<Animation> _current;
    bool _isPlaying = false;
    double _time = 0;  // -1 before the first pose
    AnimatedFields _fields;
};

}  // namespace engine
