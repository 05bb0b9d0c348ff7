#pragma once
// Components that play sounds by the keys of AudioConfig: one, or a list of them. Play and Stop may be awaited; nobody
// has to.
//
//     _voice->Stop().Forget();
//     _voice->SetKey("Voice_Guide");
//     _voice->Play().Forget();
#include "engine/audio/audio_source.h"
#include "engine/tasks/task.h"
#include "engine/tween/tween.h"
#include "game/presentation/audio/audio_data.h"

namespace game {

class Interactable;

class AudioPlayer : public Component {
    REFLECTED(AudioPlayer, Component)
    static void Describe(Fields<AudioPlayer>& fields);

public:
    virtual Task<> Play() = 0;  // until it is over, or something ends it
    virtual Task<> Stop() = 0;
    void Pause();
    void Resume();
    void Mute() { _audioSource->isMuted = true; }
    void Unmute() { _audioSource->isMuted = false; }
    virtual void SetKey(std::string key) = 0;

protected:
    void Construct(AudioDataManager& audioManager);
    void OnDisable() override;  // ends what plays, at once

    // Begins the clip; over when it has ended, or when something else has begun or ended it meanwhile.
    Task<> PlayClip(AudioClip& clip, const SingleAudioData& data);
    void End();

    Ref<AudioSource> _audioSource;
    std::string _key;
    AudioDataManager* _audioManager = nullptr;
    AudioData* _audioData = nullptr;
    bool _isPlayed = false;
    bool _isPaused = false;
    int _turn = 0;  // counts beginnings and ends: what waits sees whether it is still meant
};

class SingleAudioPlayer : public AudioPlayer {
    REFLECTED(SingleAudioPlayer, AudioPlayer)
    static void Describe(Fields<SingleAudioPlayer>& fields);

public:
    Task<> Play() override;
    Task<> Stop() override;
    void SetKey(std::string key) override;

protected:
    void OnDisable() override;

private:
    const SingleAudioData* GetData() const;
    void Fade(float seconds, std::function<float(float part)> gain);

    Ref<SingleAudioData> _singleAudioData;  // before that of the key
    Ref<AudioClip> _audioClip;
    Tween _fade;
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
    Task<> Stop() override;
    void SetKey(std::string key) override;  // fails: a list has its keys

protected:
    void OnCreate() override;

private:
    bool UpdateOrderIndex();

    const PlaylistAudioData* _playlistAudioData = nullptr;
    std::vector<int> _keysOrder;
    int _orderIndex = -1;
};

class AutoPlaylistAudioPlayer : public PlaylistAudioPlayer {
    REFLECTED(AutoPlaylistAudioPlayer, PlaylistAudioPlayer)
protected:
    void OnEnable() override { Play().Forget(); }
};

}  // namespace game
