/*
 * Describes single sounds and playlists for the keyed players, and resolves a key to its data
 * through AudioConfig.
 */
#include "game/presentation/audio/audio_data.h"

#include "engine/base/random.h"
#include "engine/base/register.h"
#include "game/presentation/audio/audio_config.h"

namespace game {

REGISTER(AudioData)

REGISTER(SingleAudioData)
void SingleAudioData::Describe(Fields<SingleAudioData>& fields) {
    FIELDS(_audioClipContract, _volume, _pitch, _randomPitch, _pitchAmplitude, _loop, _reusable);
    FIELDS(_fadeInTime, _fadeInCurve, _fadeOutTime, _fadeOutCurve);
}

float SingleAudioData::GetPitch() const {
    // With the pitch 1 and the amplitude 0.1 the result lies between 0.9 and 1.1.
    return _randomPitch ? Random::Current().looks.Range(_pitch - _pitchAmplitude, _pitch + _pitchAmplitude) : _pitch;
}

REGISTER(PlaylistAudioData)
void PlaylistAudioData::Describe(Fields<PlaylistAudioData>& fields) {
    FIELDS(_keys, _randomSequence, _loop, _autoPlayNext);
}

REGISTER(AudioDataManager)
AudioData* AudioDataManager::GetAudioData(std::string_view key) const {
    // Find gives a pointer to the map's entry, so an unknown key and an entry that holds null both
    // end as null. The config keeps ownership.
    const auto* data = _audioConfig->AudioDatas().Find(key);
    return data ? data->get() : nullptr;
}

}  // namespace game
