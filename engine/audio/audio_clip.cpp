/*
 * Tracks a clip's samples from the thread that makes them to the device's buffer; while either
 * exists, Load begins nothing.
 */
#include "engine/audio/audio_clip.h"

#include "engine/audio/audio.h"
#include "engine/base/register.h"

namespace engine {

REGISTER(AudioClip)

AudioClip::~AudioClip() { Unload(); }

void AudioClip::Load() {
    if (!_samples.valid() && _buffer == 0 && !Audio::Current().IsSilent())
        _samples = std::async(std::launch::async, GetMaker());
}

bool AudioClip::IsLoaded() const {
    return _buffer != 0 ||
           (_samples.valid() && _samples.wait_for(std::chrono::seconds(0)) == std::future_status::ready);
}

void AudioClip::Unload() {
    // Letting go of an unfinished future waits for its thread.
    _samples = {};
    if (_buffer) Audio::Forget(*this);
}

}  // namespace engine
