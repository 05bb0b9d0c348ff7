#pragma once
// Plays the sounds of AudioConfig by their ids:
//
//     Legacy::AudioManager::Play("UI_ButtonClick");
//     _music = Legacy::AudioManager::Play("Ambient_Menu", true);      // getting louder
//     _music.FadeOut();
#include <string_view>
#include <vector>

#include "game/presentation/audio/legacy_audio_player.h"

namespace engine {
class SettingsStore;
}

namespace game {

class AudioConfig;
class DatabaseManager;

namespace Legacy {

// There is one for the whole run. Its object holds the players.
class AudioManager : public Component {
    REFLECTED(AudioManager, Component)
    static void Describe(Fields<AudioManager>& fields);

public:
    static AudioManager* Instance();  // null until the first scene has brought it

    // Returns an empty handle while there is no sound service, and when no event has the id, which is a logged error.
    static PlayedSound Play(std::string_view id, bool fadeIn = false);
    // Loads the clips of these sounds ahead of use. It skips ids that no event has.
    static void Preload(const std::vector<std::string_view>& ids);

    void TurnSoundOn(bool on);
    void TurnMusicOn(bool on);

    // Applies both switches again, because adverts change the volume of the game.
    void OnVideoShow();

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void Construct(Needs needs) { needs(_databaseManager, _settingsStore); }
    LegacyAudioPlayer& GetFreePlayer();

    Ref<AudioConfig> _audioConfig;
    Ref<LegacyAudioPlayer> _audioPlayerPrefab;
    Ref<AudioGroup> _soundMixer, _musicMixer;

    std::vector<Ref<LegacyAudioPlayer>> _audioPlayers;
    DatabaseManager* _databaseManager = nullptr;
    SettingsStore* _settingsStore = nullptr;
    bool _soundOn = true, _musicOn = true;
};

}  // namespace Legacy
}  // namespace game
