#pragma once
// Sounds that keyed players play (audio_player.h). They are read when they are first needed.
#include "engine/audio/audio_clip.h"
#include "engine/space/curve.h"
#include "game/core/attributes/attributable_asset.h"
#include "game/services/assets/asset_contract.h"

namespace game {

class AudioConfig;

class AudioData : public AttributableScriptableData {
    REFLECTED(AudioData, AttributableScriptableData)
};

class SingleAudioData : public AudioData {
    REFLECTED(SingleAudioData, AudioData)
    static void Describe(Fields<SingleAudioData>& fields);

public:
    const AddressableLoadContract<AudioClip>& AudioClipContract() const { return _audioClipContract; }
    float Volume() const { return _volume; }
    bool Loop() const { return _loop; }
    bool Reusable() const { return _reusable; }
    float FadeInTime() const { return _fadeInTime; }
    float FadeOutTime() const { return _fadeOutTime; }
    // The part of the volume at a part of the fade, both 0 to 1.
    float GetFadeIn(float part) const { return _fadeInCurve.keys.empty() ? part : _fadeInCurve.At(part); }
    float GetFadeOut(float part) const { return _fadeOutCurve.keys.empty() ? 1 - part : _fadeOutCurve.At(part); }
    // Drawn anew for each play when the pitch is random.
    float GetPitch() const;

private:
    AddressableLoadContract<AudioClip> _audioClipContract;
    float _volume = 1;
    float _pitch = 1;
    bool _randomPitch = false;
    float _pitchAmplitude = 0;  // A random pitch differs from _pitch by at most this.
    bool _loop = false;
    bool _reusable = false;                   // The player keeps the clip when it is disabled.
    float _fadeInTime = 0, _fadeOutTime = 0;  // seconds
    Curve _fadeInCurve, _fadeOutCurve;        // straight where they have no keys
};

class PlaylistAudioData : public AudioData {
    REFLECTED(PlaylistAudioData, AudioData)
    static void Describe(Fields<PlaylistAudioData>& fields);

public:
    const std::vector<std::string>& Keys() const { return _keys; }
    bool RandomSequence() const { return _randomSequence; }
    bool Loop() const { return _loop; }
    bool AutoPlayNext() const { return _autoPlayNext; }

private:
    std::vector<std::string> _keys;  // of single ones, each once
    bool _randomSequence = false;
    bool _loop = false;
    bool _autoPlayNext = false;
};

class AudioDataManager : public Object {
    REFLECTED(AudioDataManager, Object)
public:
    AudioData* GetAudioData(std::string_view key) const;  // or null
private:
    void Construct(Needs needs) { needs(_audioConfig); }
    const AudioConfig* _audioConfig = nullptr;
};

}  // namespace game
