#pragma once
#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_group.h"
#include "engine/scene/component.h"

namespace engine {

// Plays a clip. The sound ends when its object becomes inactive or is destroyed. A change of the values below is heard
// at the end of the frame.
class AudioSource : public Component {
    REFLECTED(AudioSource, Component)
    static void Describe(Fields<AudioSource>& fields);

public:
    float volume = 1;  // 0 to 1
    float pitch = 1;   // 2 is an octave higher, and twice as fast
    bool loops = false;
    bool isMuted = false;
    Ref<AudioGroup> group;

    void SetClip(AudioClip* clip);  // stops the present clip

    // Plays from the beginning, or goes on after a pause. It does nothing without a clip or while inactive.
    void Play();
    void Pause();
    void Stop();
    bool IsPlaying() const { return _isPlaying; }  // false during a pause

protected:
    void OnDisable() override;

private:
    friend class Audio;

    Ref<AudioClip> _clip;
    bool _isPlaying = false;
    double _place = 0;    // seconds from the start of the clip
    uint32_t _voice = 0;  // the device's source, or 0
};

}  // namespace engine
