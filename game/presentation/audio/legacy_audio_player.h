#pragma once
// Plays one sound at a time. It is free while its object is inactive; the sound service uses it again and again, so
// callers keep a PlayedSound.
#include <vector>

#include "engine/audio/audio_source.h"
#include "engine/tween/tween.h"
#include "game/names.h"

namespace game {

class AudioEvent;

class LegacyAudioPlayer : public Component {
    REFLECTED(LegacyAudioPlayer, Component)
    static void Describe(Fields<LegacyAudioPlayer>& fields);

public:
    // The player is in use until the sound is over, or until FadeOut if the sound loops.
    void Play(const AudioEvent& audioEvent);
    // The same, but the sound gets louder for 5 s.
    void FadeInPlay(const AudioEvent& audioEvent);
    // The sound gets softer for 1 s. Then the player is free.
    void FadeOut();
    void Stop();  // A player whose sound loops stays in use.
    void DisablePlayer();

protected:
    void OnDisable() override;

private:
    friend class PlayedSound;
    Task<> FreeWhenOver();
    void EndFades();

    Ref<AudioSource> _audioSource;
    std::vector<Tween> _fades;  // of the sound that it plays now
    int _use = 0;               // how many sounds it has begun
};

// A sound that was begun. When it is over, its player may play another one, and these calls do nothing.
class PlayedSound {
public:
    PlayedSound() = default;
    explicit PlayedSound(LegacyAudioPlayer& player) : _player(&player), _use(player._use) {}

    explicit operator bool() const { return Get(); }
    void FadeOut() const {
        if (LegacyAudioPlayer* player = Get()) player->FadeOut();
    }
    void Stop() const {
        if (LegacyAudioPlayer* player = Get()) player->Stop();
    }

private:
    LegacyAudioPlayer* Get() const;

    Ref<LegacyAudioPlayer> _player;
    int _use = 0;
};

}  // namespace game
