#pragma once
#include "engine/animation/animated.h"
#include "engine/animation/animated_fields.h"

namespace engine {

// Plays one animation at a time on its object and what is below.
class ClipPlayer : public Animated {
    REFLECTED(ClipPlayer, Animated)
    static void Describe(Fields<ClipPlayer>& fields);

public:
    // Plays the animation of this name, or the first one, from its start. An unknown name changes nothing.
    void Play(std::string_view name = {});
    void Play(Animation& animation);
    void Stop();  // The object keeps its pose.
    bool IsPlaying() const { return _isPlaying; }

    // Shows the pose of the animation at this time, without playing it.
    void Sample(float time, std::string_view name = {});
    void Sample(float time, const Animation& animation);
    // Stops, and shows the last pose of the animation.
    void SampleEnd(std::string_view name = {});

    void Advance(float seconds) override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Animation* Find(std::string_view name) const;

    std::vector<Ref<Animation>> _animations;
    bool _playsAtOnce = true;  // The first animation starts whenever the object becomes active.

    Ref<Animation> _current;
    bool _isPlaying = false;
    double _time = 0;  // -1 before the first pose
    AnimatedFields _fields;
};

}  // namespace engine
