#pragma once
// The sounds that game code plays, by the ids that it names.
#include <memory>
#include <string>
#include <vector>

#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_group.h"
#include "game/presentation/audio/audio_data.h"

namespace game {

class AudioEvent : public Object {
    REFLECTED(AudioEvent, Object)
    static void Describe(Fields<AudioEvent>& fields);

public:
    const std::string& SoundID() const { return _soundID; }
    float Volume() const { return _volume; }
    bool Loop() const { return _loop; }
    AudioGroup* AudioMixerGroup() const { return _audioMixerGroup.Get(); }
    const std::vector<Ref<AudioClip>>& Clips() const { return clips; }

    // Draws one of the clips. Returns null when the event has none.
    AudioClip* GetRandomClip() const;
    // Loads the clips, so that they are heard at once when they are played.
    void Preload() const;

private:
    std::string _soundID;
    float _volume = 1;  // 0 to 1
    bool _loop = false;
    Ref<AudioGroup> _audioMixerGroup;
    std::vector<Ref<AudioClip>> clips;
};

class AudioConfig : public Asset {
    REFLECTED(AudioConfig, Asset)
    static void Describe(Fields<AudioConfig>& fields);

public:
    // Where several events have one id, the first one counts.
    const std::vector<std::shared_ptr<AudioEvent>>& AudioEvents() const { return _audioEvents; }
    const AudioEvent* Find(std::string_view id) const;  // or null

    // The players of audio_player.h find their data here by key.
    const Map<std::string, std::shared_ptr<AudioData>>& AudioDatas() const { return _audioDatas; }

private:
    Map<std::string, std::shared_ptr<AudioData>> _audioDatas;
    std::vector<std::shared_ptr<AudioEvent>> _audioEvents;
};

}  // namespace game
