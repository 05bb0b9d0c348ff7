/*
 * Plays sounds by key, either one at a time with fades or as a playlist. Loading, fading and
 * waiting are coroutines that may resume after the player has moved on, so they compare numbers
 * taken beforehand: _playback changes with a new playback, and _stops with a Stop of a single
 * player. _isPlayed tells that a sound was started and not yet ended or stopped, and _isPaused
 * that Pause holds it.
 */
#include "game/presentation/audio/audio_player.h"

#include <stdexcept>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/core/utilities/collections.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/touch/interactable.h"

namespace game {

static void WarnAboutMissing(const std::string& key) { Log::Warning("there is no sound with the key \"" + key + "\""); }

REGISTER(AudioPlayer)
void AudioPlayer::Describe(Fields<AudioPlayer>& fields) { FIELDS(_audioSource, _key); }

void AudioPlayer::Construct(Needs needs) {
    needs(_audioDataManager, _assetsManager);
    // The manager has to be filled in first. The players cast this data to their own kind, which
    // gives null if the key names another kind.
    _audioData = _audioDataManager->GetAudioData(_key);
}

void AudioPlayer::Pause() {
    if (_isPaused || !_audioSource->IsPlaying()) return;
    _audioSource->Pause();
    _isPaused = true;
}
void AudioPlayer::Resume() {
    // After a Stop _isPlayed is false, so a sound that was paused and then stopped does not come
    // back.
    if (!_isPaused || !_isPlayed) return;
    _audioSource->Play();
    _isPaused = false;
}

Task<AudioClip*> AudioPlayer::LoadClip(const SingleAudioData& data) {
    const auto& contract = data.AudioClipContract();
    AudioClip* const clip = co_await _assetsManager->GetAsset(contract);
    // Callers get a clip or an exception, so they need no check for null.
    if (!clip) throw std::runtime_error("the clip \"" + contract.GetAssetReference().GetName() + "\" can't be loaded");
    co_return clip;
}

Task<bool> AudioPlayer::WaitForEnd() {
    const int playback = _playback;
    // A paused source does not count as playing, so the pause is tested separately; otherwise a
    // playlist would move on during it. The wait also ends when another playback begins or the
    // source is gone.
    co_await Until([this, playback] {
        return _playback != playback || !_audioSource || !(_audioSource->IsPlaying() || (_isPlayed && _isPaused));
    });
    // False means that a newer playback or a playlist's Stop took over. _isPlayed then no longer
    // belongs to this wait and is left alone.
    if (_playback != playback) co_return false;
    _isPlayed = false;
    co_return true;
}

// ---- one sound

REGISTER(SingleAudioPlayer)
void SingleAudioPlayer::Describe(Fields<SingleAudioPlayer>& fields) { FIELDS(_singleAudioData); }
REGISTER(AutoSingleAudioPlayer)

Task<> SingleAudioPlayer::KeepClip(const SingleAudioData& data) {
    _assetsManager->EnqueueContract(data.AudioClipContract());
    AudioClip* const clip = co_await LoadClip(data);
    if (_singleAudioData.Get() != &data) co_return;  // another key was set meanwhile
    _audioClip = clip;
    clip->Load();
}

Task<> SingleAudioPlayer::Play() {
    if (!_singleAudioData) _singleAudioData = Cast<SingleAudioData>(_audioData);
    const SingleAudioData* const data = _singleAudioData.Get();
    if (!data) co_return WarnAboutMissing(_key);
    // Stop raises _stops even when nothing is playing yet, so a Stop during the loading below
    // keeps the sound from starting.
    const int stops = _stops;
    if (!_audioClip) co_await KeepClip(*data);
    if (_singleAudioData.Get() != data || _stops != stops) co_return;

    // Stop has to note the old _playback before it is raised. Its fade-out then sees the change
    // and ends, and it does not stop the source that now plays the new sound.
    if (_isPlayed) Stop().Forget();
    ++_playback;
    _isPlayed = true;
    _isPaused = false;
    _audioSource->SetClip(_audioClip.Get());
    if (data->FadeInTime() > 0)
        FadeIn(*data, RestartFade()).Forget();
    else
        _audioSource->volume = data->Volume();
    _audioSource->pitch = data->GetPitch();
    _audioSource->loops = data->Loop();
    _audioSource->Play();
    co_await WaitForEnd();
}

Task<> SingleAudioPlayer::Stop() {
    ++_stops;
    if (!std::exchange(_isPlayed, false)) co_return;
    const int playback = _playback;
    const CancelToken token = RestartFade();
    if (_singleAudioData && _audioSource) {
        _audioSource->volume = _singleAudioData->Volume();  // where a fade-in ends
        if (_singleAudioData->FadeOutTime() > 0) co_await FadeOut(*_singleAudioData, token);
    }
    // After a fade-out the source may already play something newer, which must go on.
    if (_playback == playback && _audioSource) _audioSource->Stop();
}

// Whoever cancels a fade sets the volume from then on.
CancelToken SingleAudioPlayer::RestartFade() {
    // The new source is in place before the old one is cancelled, so a fade that reacts to the
    // cancelling cannot touch the new token.
    std::exchange(_fadeCancellationSource, CancelSource()).Cancel();
    return _fadeCancellationSource.GetToken();
}

Task<> SingleAudioPlayer::FadeIn(const SingleAudioData& data, CancelToken token) {
    for (float time = 0; _audioSource && time < data.FadeInTime() && _isPlayed;) {
        // With the volume 0.8, a straight fade of 2 seconds and 0.5 seconds gone, the part is 0.25
        // and the volume 0.2.
        _audioSource->volume = data.Volume() * data.GetFadeIn(time / data.FadeInTime());
        time += Clock::Current().GetDelta();
        co_await NextFrame(token);
    }
    // The last step in the loop lies below the end of the fade, so the full volume is set here.
    if (_audioSource) _audioSource->volume = data.Volume();
}

Task<> SingleAudioPlayer::FadeOut(const SingleAudioData& data, CancelToken token) {
    const int playback = _playback;
    // A new sound without a fade-in does not cancel the token, so the changed _playback is what
    // ends this loop.
    for (float time = 0; _audioSource && time < data.FadeOutTime() && _playback == playback;) {
        _audioSource->volume = data.Volume() * data.GetFadeOut(time / data.FadeOutTime());
        time += Clock::Current().GetDelta();
        co_await NextFrame(token);
    }
    if (_audioSource && _playback == playback) _audioSource->volume = 0;
}

// A sound that is playing goes on; the new key counts from the next Play. If the key has no single
// sound, that Play logs a warning.
void SingleAudioPlayer::SetKey(std::string key) {
    _key = std::move(key);
    _audioData = _audioDataManager->GetAudioData(_key);
    _singleAudioData = Cast<SingleAudioData>(_audioData);
    _audioClip = nullptr;  // a Play that comes before the new clip must not play the last one
    if (_singleAudioData) KeepClip(*_singleAudioData).Forget();
}

void SingleAudioPlayer::OnDisable() {
    AudioPlayer::OnDisable();
    if (!_singleAudioData || _singleAudioData->Reusable()) return;
    // Forgetting the clip makes the next Play request and load it again after the asset is given
    // back.
    _audioClip = nullptr;
    _assetsManager->RevokeAsset(_singleAudioData->AudioClipContract());
}

REGISTER(InteractableSingleAudioPlayer)
void InteractableSingleAudioPlayer::Describe(Fields<InteractableSingleAudioPlayer>& fields) { FIELDS(_interactable); }
void InteractableSingleAudioPlayer::OnEnable() {
    if (_interactable) WhileEnabled(_interactable->OnPointerClick.Subscribe([this] { Play().Forget(); }));
}

// ---- a list of them

REGISTER(PlaylistAudioPlayer)
REGISTER(AutoPlaylistAudioPlayer)

void PlaylistAudioPlayer::OnCreate() {
    _playlistAudioData = Cast<PlaylistAudioData>(_audioData);
    if (!_playlistAudioData) return;
    for (const std::string& key : _playlistAudioData->Keys())
        _playlist[key] = Cast<SingleAudioData>(_audioDataManager->GetAudioData(key));
    const int count = int(_playlistAudioData->Keys().size());
    // _keysOrder holds positions in Keys, so shuffling it leaves the authored list as it is.
    _keysOrder = _playlistAudioData->RandomSequence() ? GenerateShuffledNumsArray(count) : GenerateNumsArray(count);
}

// With three keys the index goes from 1 to 2 and then to 3, which is past the end. A looping list
// goes back to 0, in a new order if it is random; another stays at 3, so later calls return false
// too.
bool PlaylistAudioPlayer::UpdateOrderIndex() {
    const int count = int(_keysOrder.size());
    if (_orderIndex < count) ++_orderIndex;
    if (_orderIndex < count) return true;
    // The count is tested first because a player without playlist data has an empty order and a
    // null _playlistAudioData.
    if (count == 0 || !_playlistAudioData->Loop()) return false;
    if (_playlistAudioData->RandomSequence()) Random::Current().shuffles.Shuffle(_keysOrder);
    _orderIndex = 0;
    return true;
}

Task<> PlaylistAudioPlayer::Play() {
    // Play does nothing while a sound is playing. Otherwise it moves to the next key first, so
    // without AutoPlayNext each call plays one sound further on.
    while (!_isPlayed && UpdateOrderIndex()) {
        const std::string& key = _playlistAudioData->Keys()[_keysOrder[_orderIndex]];
        const SingleAudioData* const data = _playlist[key];
        if (!data) co_return WarnAboutMissing(key);
        // _isPlayed is still false during loading, so another Play can come in between. It raises
        // the number, and this one gives up after its load.
        const int playback = ++_playback;
        // When the same key comes twice in a row, the source still has its clip, volume and loop
        // setting, and nothing is loaded.
        if (key != _lastAudioKey) {
            AudioClip* const clip = co_await LoadClip(*data);
            if (_playback != playback) co_return;
            _lastAudioKey = key;
            _audioSource->SetClip(clip);
            _audioSource->volume = data->Volume();
            _audioSource->loops = data->Loop();
            if (!data->Reusable()) _assetsManager->RevokeAsset(data->AudioClipContract());
        }
        _audioSource->pitch = data->GetPitch();
        _audioSource->Play();
        _isPlayed = true;
        _isPaused = false;
        // WaitForEnd has cleared _isPlayed when it returns true, which lets the loop go on to the
        // next key.
        if (!co_await WaitForEnd() || !_playlistAudioData->AutoPlayNext()) co_return;
    }
}

Task<> PlaylistAudioPlayer::Stop() {
    // Raising the number ends a Play that is loading or waiting, so the list does not advance by
    // itself. The index stays, and the next Play continues with the following key.
    ++_playback;
    if (std::exchange(_isPlayed, false) && _audioSource) _audioSource->Stop();
    co_return;
}

void PlaylistAudioPlayer::SetKey(std::string) { throw std::logic_error("a playlist has its own keys"); }

}  // namespace game
