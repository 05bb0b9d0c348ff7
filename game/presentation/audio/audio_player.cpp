#include "game/presentation/audio/audio_player.h"

#include <stdexcept>

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/core/collections.h"
#include "game/services/touch/interactable.h"

namespace game {

REGISTER(AudioPlayer)
void AudioPlayer::Describe(Fields<AudioPlayer>& fields) {
    fields("_audioSource", &AudioPlayer::_audioSource)("_key", &AudioPlayer::_key);
}

void AudioPlayer::Construct(AudioDataManager& audioManager) {
    _audioManager = &audioManager;
    _audioData = audioManager.GetAudioData(_key);
}

void AudioPlayer::OnDisable() { End(); }

void AudioPlayer::End() {
    ++_turn;
    _isPlayed = _isPaused = false;
    if (_audioSource) _audioSource->Stop();
}

void AudioPlayer::Pause() {
    if (_isPaused || !_audioSource->IsPlaying()) return;
    _audioSource->Pause();
    _isPaused = true;
}
void AudioPlayer::Resume() {
    if (!_isPaused || !_isPlayed) return;
    _audioSource->Play();
    _isPaused = false;
}

Task<> AudioPlayer::PlayClip(AudioClip& clip, const SingleAudioData& data) {
    End();
    const int turn = _turn;
    _isPlayed = true;
    _audioSource->SetClip(&clip);
    _audioSource->pitch = data.GetPitch();
    _audioSource->loops = data.Loop();
    _audioSource->Play();
    co_await Until(
        [this, turn] { return _turn != turn || !_audioSource || !(_audioSource->IsPlaying() || _isPaused); });
    if (_turn == turn) _isPlayed = false;
}

// ---- one sound

REGISTER(SingleAudioPlayer)
void SingleAudioPlayer::Describe(Fields<SingleAudioPlayer>& fields) {
    fields("_singleAudioData", &SingleAudioPlayer::_singleAudioData);
}
REGISTER(AutoSingleAudioPlayer)

const SingleAudioData* SingleAudioPlayer::GetData() const {
    return _singleAudioData ? _singleAudioData.Get() : Cast<SingleAudioData>(_audioData);
}

Task<> SingleAudioPlayer::Play() {
    const SingleAudioData* const data = GetData();
    if (!data) {
        Log::Warning("there is no sound with the key \"" + _key + "\"");
        co_return;
    }
    if (!_audioClip) {
        const int turn = ++_turn;
        co_await Content::Prepare(data->AudioClipContract().GetName());
        if (_turn != turn) co_return;
        _audioClip = &data->AudioClipContract().Load();
    }
    _fade.Kill();
    _audioSource->volume = data->Volume();
    if (data->FadeInTime() > 0) Fade(data->FadeInTime(), [data](float part) { return data->GetFadeIn(part); });
    co_await PlayClip(*_audioClip, *data);
}

Task<> SingleAudioPlayer::Stop() {
    const int turn = ++_turn;
    if (!std::exchange(_isPlayed, false)) co_return;
    const SingleAudioData* const data = GetData();
    _fade.Kill();
    if (data && data->FadeOutTime() > 0) {
        Fade(data->FadeOutTime(), [data](float part) { return data->GetFadeOut(part); });
        co_await _fade;
    }
    if (_turn == turn) End();  // otherwise the next sound has begun
}

void SingleAudioPlayer::Fade(float seconds, std::function<float(float part)> gain) {
    const float volume = GetData()->Volume();
    _audioSource->volume = volume * gain(0);
    _fade = Tween::Between(*_audioSource, 0.f, 1.f, seconds, [source = _audioSource, volume, gain](float part) {
                source->volume = volume * gain(part);
            }).With(Ease::Linear);
}

void SingleAudioPlayer::SetKey(std::string key) {
    _key = std::move(key);
    _audioData = _audioManager->GetAudioData(_key);
    _singleAudioData = nullptr;
    _audioClip = nullptr;
}

void SingleAudioPlayer::OnDisable() {
    _fade.Kill();
    AudioPlayer::OnDisable();
    const SingleAudioData* const data = GetData();
    if (_audioClip && data && !data->Reusable()) _audioClip->Unload();
}

REGISTER(InteractableSingleAudioPlayer)
void InteractableSingleAudioPlayer::Describe(Fields<InteractableSingleAudioPlayer>& fields) {
    fields("_interactable", &InteractableSingleAudioPlayer::_interactable);
}
void InteractableSingleAudioPlayer::OnEnable() {
    if (_interactable) WhileEnabled(_interactable->OnPointerClick.Subscribe([this] { Play().Forget(); }));
}

// ---- a list of them

REGISTER(PlaylistAudioPlayer)
REGISTER(AutoPlaylistAudioPlayer)

void PlaylistAudioPlayer::OnCreate() {
    _playlistAudioData = Cast<PlaylistAudioData>(_audioData);
    if (!_playlistAudioData) return;
    const int count = int(_playlistAudioData->Keys().size());
    _keysOrder = _playlistAudioData->RandomSequence() ? GenerateShuffledNumsArray(count) : GenerateNumsArray(count);
}

bool PlaylistAudioPlayer::UpdateOrderIndex() {
    const int count = int(_keysOrder.size());
    if (_orderIndex < count) ++_orderIndex;
    if (_orderIndex < count) return true;
    if (count == 0 || !_playlistAudioData->Loop()) return false;
    if (_playlistAudioData->RandomSequence()) Random::Current().shuffles.Shuffle(_keysOrder);
    _orderIndex = 0;
    return true;
}

Task<> PlaylistAudioPlayer::Play() {
    while (!_isPlayed && UpdateOrderIndex()) {
        const std::string& key = _playlistAudioData->Keys()[_keysOrder[_orderIndex]];
        const auto* const data = Cast<SingleAudioData>(_audioManager->GetAudioData(key));
        if (!data) throw std::runtime_error("there is no sound with the key \"" + key + "\"");
        int turn = ++_turn;
        co_await Content::Prepare(data->AudioClipContract().GetName());
        if (_turn != turn) co_return;
        _audioSource->volume = data->Volume();
        const Task<> playing = PlayClip(data->AudioClipContract().Load(), *data);
        turn = _turn;
        co_await playing;
        if (_turn != turn || !_playlistAudioData->AutoPlayNext()) co_return;
    }
}

Task<> PlaylistAudioPlayer::Stop() {
    End();
    co_return;
}

void PlaylistAudioPlayer::SetKey(std::string) { throw std::logic_error("a playlist has its own keys"); }

}  // namespace game
