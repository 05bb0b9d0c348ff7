/*
 * Holds the authored sound events and keyed sound data, and looks events up by id. An event can
 * pick one of its clips at random or load them all ahead of use.
 */
#include "game/presentation/audio/audio_config.h"

#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/content/entries.h"

namespace game {

REGISTER(AudioEvent)
void AudioEvent::Describe(Fields<AudioEvent>& fields) { FIELDS(_soundID, _volume, _loop, _audioMixerGroup, clips); }

AudioClip* AudioEvent::GetRandomClip() const {
    return clips.empty() ? nullptr : Random::Current().looks.Pick(clips).Get();
}

void AudioEvent::Preload() const {
    for (const Ref<AudioClip>& clip : clips)
        if (clip) clip->Load();
}

REGISTER(AudioConfig)
void AudioConfig::Describe(Fields<AudioConfig>& fields) {
    fields("_audioEvents", &AudioConfig::_audioEvents, Use::Authored, &Gathered);
    fields("_audioDatas", &AudioConfig::_audioDatas, Use::Authored, &Gathered);
}

const AudioEvent* AudioConfig::Find(std::string_view id) const {
    // Goes through the list in order, so the first match wins and empty entries are skipped. The
    // returned pointer belongs to the config.
    for (const auto& event : _audioEvents)
        if (event && event->SoundID() == id) return event.get();
    return nullptr;
}

}  // namespace game
