/*
 * Passes the orders given to a source on to the run's Audio, which keeps its playing state.
 */
#include "engine/audio/audio_source.h"

#include "engine/audio/audio.h"
#include "engine/base/register.h"

namespace engine {

REGISTER(AudioGroup)
void AudioGroup::Describe(Fields<AudioGroup>& fields) { FIELDS(volume); }

REGISTER(AudioSource)
void AudioSource::Describe(Fields<AudioSource>& fields) {
    fields("clip", &AudioSource::_clip);
    FIELDS(group, volume, pitch, loops);
    fields("muted", &AudioSource::isMuted);
}

void AudioSource::OnDisable() { Stop(); }

void AudioSource::SetClip(AudioClip* clip) {
    if (_clip == clip) return;
    Stop();
    _clip = clip;
}

void AudioSource::Play() {
    if (!_clip || !IsActiveAndEnabled()) return;
    // Deletes the voice, so a playing sound begins again from its start. A paused source skips
    // this and keeps its voice, and so goes on.
    if (_isPlaying) Stop();
    Audio::Current().Start(*this);
}
void AudioSource::Pause() {
    if (_isPlaying) Audio::Current().Pause(*this);
}
void AudioSource::Stop() { Audio::Current().Stop(*this); }

}  // namespace engine
