/*
 * Plays sounds by id from a pool of player objects and switches the sound and music groups on or
 * off. The static calls go through Instance, which finds the manager among the root objects that
 * are kept across scenes. At its start the manager takes the switches from the saved settings, or
 * from the older store if there are none.
 */
#include "game/presentation/audio/audio_manager.h"

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "engine/scene/scenes.h"
#include "game/presentation/audio/audio_config.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/services/device/haptic.h"
#include "game/services/saves/database_manager.h"
#include "game/services/settings_data.h"

namespace game::Legacy {

REGISTER(AudioManager)
void AudioManager::Describe(Fields<AudioManager>& fields) {
    FIELDS(_audioConfig, _audioPlayerPrefab, _soundMixer, _musicMixer);
}

AudioManager* AudioManager::Instance() {
    for (const auto& root : Scenes::Current().GetKept().GetRoots())
        if (auto* manager = root->GetComponent<AudioManager>()) return manager;
    return nullptr;
}

void AudioManager::OnCreate() {
    // A later scene may bring a second manager; it destroys itself and leaves the first one, with
    // its players, in place.
    if (Instance() && Instance() != this) return GetObject().Destroy();
    // Instance searches root objects only, so a manager that stayed under a parent would not be
    // found.
    GetObject().SetParent(nullptr);
    GetObject().KeepAcrossScenes();
}

void AudioManager::OnStart() {
    // A duplicate must not subscribe or touch the settings.
    if (Instance() != this) return;
    WhileAlive(InterstitialEvents::OnInterstitialVideo().Subscribe([this] { OnVideoShow(); }));
    WhileAlive(RewardedEvents::OnRewardedVideo().Subscribe([this] { OnVideoShow(); }));

    auto settings = _databaseManager->Find<SettingsData>(SettingsData::Key);
    const bool isSaved = settings != nullptr;
    if (!isSaved) {  // older installs kept them elsewhere
        settings = Make<SettingsData>();
        // A key that was never stored reads as 1, so the switch starts as on. Stored numbers are
        // reduced to 0 or 1.
        const auto read = [this](const char* key) { return _settingsStore->GetInt(key, 1) > 0 ? 1 : 0; };
        settings->HapticEnabled = read("HapticEnabled");
        settings->SoundEnabled = read("SoundEnabled");
        settings->MusicEnabled = read("MusicEnabled");
    }
    Haptic::ActivateHaptic(settings->HapticEnabled > 0);
    TurnSoundOn(settings->SoundEnabled > 0);
    TurnMusicOn(settings->MusicEnabled > 0);
    // Settings taken from the older store go into the database, so that the next start finds them
    // there.
    if (!isSaved) _databaseManager->ProvideByQueue(SettingsData::Key, settings);
}

// ---- sounds

PlayedSound AudioManager::Play(std::string_view id, bool fadeIn) {
    AudioManager* const manager = Instance();
    if (!manager) return {};
    const AudioEvent* const audioEvent = manager->_audioConfig->Find(id);
    if (!audioEvent) {
        Log::Error("Audio event " + std::string(id) + " not found");
        return {};
    }
    // The id is checked before a player is taken, because taking one activates its object.
    LegacyAudioPlayer& player = manager->GetFreePlayer();
    if (fadeIn)
        player.FadeInPlay(*audioEvent);
    else
        player.Play(*audioEvent);
    return PlayedSound(player);
}

void AudioManager::Preload(const std::vector<std::string_view>& ids) {
    if (const AudioManager* const manager = Instance())
        for (const std::string_view id : ids)
            if (const AudioEvent* const audioEvent = manager->_audioConfig->Find(id)) audioEvent->Preload();
}

LegacyAudioPlayer& AudioManager::GetFreePlayer() {
    for (const Ref<LegacyAudioPlayer>& player : _audioPlayers) {
        // An inactive object marks a free player. Activating it here claims it before the next
        // call can pick it.
        if (player->GetObject().IsActive()) continue;
        player->GetObject().SetActive(true);
        return *player;
    }
    // The pool grows only when all players are busy, so its size follows the largest number of
    // sounds that played at once.
    SceneObject& made = SceneObject::Instantiate(_audioPlayerPrefab->GetObject(), &GetObject());
    return *_audioPlayers.emplace_back(made.GetComponent<LegacyAudioPlayer>());
}

// ---- switches

static void Switch(const Ref<AudioGroup>& group, bool on) {
    // A group's volume is 0 when it is on, unlike the volume of an event, where 0 is silence.
    constexpr float Silent = -80;
    if (group) group->volume = on ? 0 : Silent;
}
// The assignment inside the call remembers the choice even if there is no group, and OnVideoShow
// applies it again from there.
void AudioManager::TurnSoundOn(bool on) { Switch(_soundMixer, _soundOn = on); }
void AudioManager::TurnMusicOn(bool on) { Switch(_musicMixer, _musicOn = on); }
void AudioManager::OnVideoShow() {
    TurnSoundOn(_soundOn);
    TurnMusicOn(_musicOn);
}

}  // namespace game::Legacy
