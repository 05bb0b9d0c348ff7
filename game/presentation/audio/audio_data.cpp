#include "game/presentation/audio/audio_data.h"

#include "engine/base/random.h"
#include "engine/base/register.h"
#include "game/presentation/audio/audio_config.h"

namespace game {

REGISTER(AudioData)

REGISTER(SingleAudioData)
void SingleAudioData::Describe(Fields<SingleAudioData>& fields) {
    fields("_audioClipContract", &SingleAudioData::_audioClipContract)("_volume", &SingleAudioData::_volume);
    fields("_pitch", &SingleAudioData::_pitch)("_randomPitch", &SingleAudioData::_randomPitch);
    fields("_pitchAmplitude", &SingleAudioData::_pitchAmplitude)("_loop", &SingleAudioData::_loop);
    fields("_reusable", &SingleAudioData::_reusable);
    fields("_fadeInTime", &SingleAudioData::_fadeInTime)("_fadeInCurve", &SingleAudioData::_fadeInCurve);
    fields("_fadeOutTime", &SingleAudioData::_fadeOutTime)("_fadeOutCurve", &SingleAudioData::_fadeOutCurve);
}

float SingleAudioData::GetPitch() const {
    return _randomPitch ? Random::Current().Range(_pitch - _pitchAmplitude, _pitch + _pitchAmplitude) : _pitch;
}

REGISTER(PlaylistAudioData)
void PlaylistAudioData::Describe(Fields<PlaylistAudioData>& fields) {
    fields("_keys", &PlaylistAudioData::_keys)("_randomSequence", &PlaylistAudioData::_randomSequence);
    fields("_loop", &PlaylistAudioData::_loop)("_autoPlayNext", &PlaylistAudioData::_autoPlayNext);
}

REGISTER(AudioDataManager)
AudioData* AudioDataManager::GetAudioData(std::string_view key) const {
    const auto* data = _audioConfig->AudioDatas().Find(key);
    return data ? data->get() : nullptr;
}

}  // namespace game
