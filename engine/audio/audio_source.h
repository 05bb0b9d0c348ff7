#pragma once
#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_group.h"
#include "engine/scene/component.h"

namespace engine {

// Plays a clip; it ends with its object, and when that becomes inactive. What is changed while it plays is heard from
// the end of the frame on.
class AudioSource : public Component {
    REFLECTED(AudioSource, Component)
    static void Describe(Fields<AudioSource>& fields);

public:
    float volume = 1;  // 0 to 1
    float pitch = 1;   // 2 is an octave higher, and twice as fast
    bool loops = false;
    bool isMuted = false;
    Ref<AudioGroup> group;

    void SetClip(AudioClip* clip);  // ends what plays

    // From the beginning, or from where it was paused. Does nothing without a clip or while inactive.
    void Play();
    void Pause();
    void Stop();
    bool IsPlaying() const { return _isPlaying; }  // not while it is paused

protected:
    void OnDisable() override;

private:
    friend class Audio;

    Ref<AudioClip> _clip;
    bool _isPlaying = false;
    double _place = 0;    // in the clip, seconds
    uint32_t _voice = 0;  // of the device, while it has one
};

}  // namespace engine
