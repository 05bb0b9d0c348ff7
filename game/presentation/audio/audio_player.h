#pragma once
// Components that play sounds by the keys of AudioConfig: one, or a list of them. Play and Stop may be awaited; nobody
// has to.
//
//     _voice->Stop().Forget();
//     _voice->SetKey("Voice_Guide");
//     _voice->Play().Forget();
#include "engine/audio/audio_source.h"
#include "engine/tasks/task.h"
#include "game/presentation/audio/audio_data.h"

namespace game {

class AssetsManager;
class Interactable;

class AudioPlayer : public Component {
    REFLECTED(AudioPlayer, Component)
    static void Describe(Fields<AudioPlayer>& fields);

public:
    virtual Task<> Play() = 0;  // until it is over, or something ends it
    virtual Task<> Stop() = 0;
    virtual void Pause();
    virtual void Resume();
    virtual void Mute() { _audioSource->isMuted = true; }
    virtual void Unmute() { _audioSource->isMuted = false; }
    virtual void SetKey(std::string key) = 0;

protected:
    void Construct(Needs needs);
    void OnDisable() override { Stop().Forget(); }

    // Throws when the clip can't be loaded.
    Task<AudioClip*> LoadClip(const SingleAudioData& data);
    // Waits until the playback is over. Returns false when a later one has taken its place.
    Task<bool> WaitForEnd();

    Ref<AudioSource> _audioSource;
    std::string _key;
    AudioDataManager* _audioDataManager = nullptr;
    AssetsManager* _assetsManager = nullptr;
    AudioData* _audioData = nullptr;
    bool _isPlayed = false;
    bool _isPaused = false;
    int _playback = 0;  // counts the playbacks, so that the fades and waits of an earlier one leave a later one alone
};

class SingleAudioPlayer : public AudioPlayer {
    REFLECTED(SingleAudioPlayer, AudioPlayer)
    static void Describe(Fields<SingleAudioPlayer>& fields);

public:
    Task<> Play() override;
    Task<> Stop() override;                 // fades out first; also ends a Play that waits for its clip
    void SetKey(std::string key) override;  // begins to load the clip of the key

protected:
    void OnDisable() override;

private:
    Task<> KeepClip(const SingleAudioData& data);
    CancelToken RestartFade();
    Task<> FadeIn(const SingleAudioData& data, CancelToken token);
    Task<> FadeOut(const SingleAudioData& data, CancelToken token);

    Ref<SingleAudioData> _singleAudioData;  // It counts instead of the data of the key.
    Ref<AudioClip> _audioClip;
    CancelSource _fadeCancellationSource;
    int _stops = 0;  // counts the calls of Stop, so that a Play that waits for its clip gives up
};

// Plays whenever it becomes active.
class AutoSingleAudioPlayer : public SingleAudioPlayer {
    REFLECTED(AutoSingleAudioPlayer, SingleAudioPlayer)
protected:
    void OnEnable() override { Play().Forget(); }
};

// Plays when something is touched.
class InteractableSingleAudioPlayer : public SingleAudioPlayer {
    REFLECTED(InteractableSingleAudioPlayer, SingleAudioPlayer)
    static void Describe(Fields<InteractableSingleAudioPlayer>& fields);

protected:
    void OnEnable() override;

private:
    Ref<Interactable> _interactable;
};

// One key after the other: each Play takes the next one.
class PlaylistAudioPlayer : public AudioPlayer {
    REFLECTED(PlaylistAudioPlayer, AudioPlayer)
public:
    Task<> Play() override;
    Task<> Stop() override;                 // at once, and the list does not go on by itself
    void SetKey(std::string key) override;  // throws: a list has keys of its own

protected:
    void OnCreate() override;

private:
    bool UpdateOrderIndex();

    const PlaylistAudioData* _playlistAudioData = nullptr;
    Map<std::string, const SingleAudioData*> _playlist;  // null for a key without data
    std::vector<int> _keysOrder;
    int _orderIndex = -1;
    std::string _lastAudioKey;  // whose clip the source holds
};

class AutoPlaylistAudioPlayer : public PlaylistAudioPlayer {
    REFLECTED(AutoPlaylistAudioPlayer, PlaylistAudioPlayer)
protected:
    void OnEnable() override { Play().Forget(); }
};

}  // namespace game
