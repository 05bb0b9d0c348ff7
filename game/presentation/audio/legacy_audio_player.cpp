/*
 * Starts one sound at a time on an audio source and switches the object off when that sound is
 * over or faded out. Play counts each start in _use, and a PlayedSound compares that count with
 * its own, so a handle to an earlier sound finds no player once another has begun. Fades are
 * tweens on the source's volume, and the next Play or a disable kills them.
 */
#include "game/presentation/audio/legacy_audio_player.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/task.h"
#include "game/presentation/audio/audio_config.h"

namespace game {

REGISTER(LegacyAudioPlayer)
void LegacyAudioPlayer::Describe(Fields<LegacyAudioPlayer>& fields) { FIELDS(_audioSource); }

void LegacyAudioPlayer::Play(const AudioEvent& audioEvent) {
    ++_use;
    EndFades();
    _audioSource->group = audioEvent.AudioMixerGroup();
    _audioSource->SetClip(audioEvent.GetRandomClip());
    _audioSource->volume = audioEvent.Volume();
    _audioSource->loops = audioEvent.Loop();
    _audioSource->Play();
    if (!audioEvent.Loop()) StartSequence(FreeWhenOver());
}

void LegacyAudioPlayer::FadeInPlay(const AudioEvent& audioEvent) {
    constexpr float Seconds = 5;
    Play(audioEvent);
    // Play has just set the full volume, so the fade needs this step to begin at silence.
    _audioSource->volume = 0;
    _fades.push_back(Tween::To(*_audioSource, &AudioSource::volume, audioEvent.Volume(), Seconds));
}

void LegacyAudioPlayer::FadeOut() {
    constexpr float Seconds = 1;
    // A fade that is running goes on, but the newest one sets the volume last in each frame.
    _fades.push_back(
        Tween::To(*_audioSource, &AudioSource::volume, 0, Seconds).OnComplete([this] { DisablePlayer(); }));
}

void LegacyAudioPlayer::EndFades() {
    for (const Tween& fade : std::exchange(_fades, {})) fade.Kill();
}

void LegacyAudioPlayer::Stop() { _audioSource->Stop(); }
void LegacyAudioPlayer::DisablePlayer() { GetObject().SetActive(false); }
void LegacyAudioPlayer::OnDisable() { EndFades(); }

Task<> LegacyAudioPlayer::FreeWhenOver() {
    co_await Until([this] { return !_audioSource->IsPlaying(); });
    DisablePlayer();
}

LegacyAudioPlayer* PlayedSound::Get() const {
    return _player && _player->_use == _use && _player->GetObject().IsActive() ? _player.Get() : nullptr;
}

}  // namespace game
