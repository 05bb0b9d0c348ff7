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

// One for the whole run, below which its players are.
class AudioManager : public Component {
    REFLECTED(AudioManager, Component)
    static void Describe(Fields<AudioManager>& fields);

public:
    static AudioManager* Instance();  // none before there is one

    // Answers nothing for an id that isn't configured, which is logged, and while there is no sound service.
    static PlayedSound Play(std::string_view id, bool fadeIn = false);
    // Makes sounds ready to be heard at once. Ids that aren't configured are passed over.
    static void Preload(const std::vector<std::string_view>& ids);

    void TurnSoundOn(bool on);
    void TurnMusicOn(bool on);

    // Adverts change the volume of the game.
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
