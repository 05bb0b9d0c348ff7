/*
 * Keeps the clock of one animation and writes its poses into the fields which the animation
 * targets. While it plays, Advance moves `_time`, hands the stretch just passed to Pass and then
 * samples. The Sample methods do only that last step and leave the clock alone, so a pose can be
 * shown without playing.
 */
#include "engine/animation/clip_player.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(ClipPlayer)
void ClipPlayer::Describe(Fields<ClipPlayer>& fields) {
    fields("animations", &ClipPlayer::_animations);
    fields("playsAtOnce", &ClipPlayer::_playsAtOnce);
}

void ClipPlayer::OnEnable() {
    Animated::OnEnable();
    if (_playsAtOnce) Play();
}
void ClipPlayer::OnDisable() {
    Animated::OnDisable();
    Stop();
}

// An empty name matches the first entry that isn't null. Of two animations with the same name, the
// earlier one is found.
Animation* ClipPlayer::Find(std::string_view name) const {
    for (const Ref<Animation>& animation : _animations)
        if (animation && (name.empty() || animation->name == name)) return animation.Get();
    return nullptr;
}

void ClipPlayer::Play(std::string_view name) {
    if (Animation* animation = Find(name)) Play(*animation);
}
void ClipPlayer::Play(Animation& animation) {
    _current = &animation;
    // The next Advance turns -1 into 0 whatever its `seconds`, so playing the current animation
    // again restarts it.
    _time = -1;
    _isPlaying = true;
}
void ClipPlayer::Stop() { _isPlaying = false; }

void ClipPlayer::Sample(float time, std::string_view name) {
    if (const Animation* animation = Find(name)) Sample(time, *animation);
}
void ClipPlayer::Sample(float time, const Animation& animation) {
    AnimatedFields::Parts& parts = _fields.Find(GetObject(), animation);
    animation.Sample(time, AnimatorParameters(), parts.values);
    // Whoever is moved may be told of it, and sample again.
    const auto targets = parts.targets;
    const auto values = parts.values;
    for (size_t i = 0; i < targets.size(); ++i)
        if (targets[i] != AnimatedFields::None) _fields.Write(targets[i], values[i]);
}

// Playing stops even when the name is unknown. Only the pose is then left out.
void ClipPlayer::SampleEnd(std::string_view name) {
    Stop();
    if (const Animation* animation = Find(name)) Sample(animation->length, *animation);
}

void ClipPlayer::Advance(float seconds) {
    if (!_isPlaying || !_current) return;
    const Ref<Animation> animation = _current;
    const double before = _time;
    // It shows its start in the frame in which it begins.
    _time = before < 0 ? 0 : before + seconds;
    Pass(*animation, before, _time);
    // With a length of 0.6, a step from 0.59 to 0.61 ends the playing, but the Sample below still
    // runs and shows the end.
    if (!animation->loops && _time >= animation->length) _isPlaying = false;
    Sample(animation->GetPlace(_time), *animation);
}

}  // namespace engine
