/*
 * Loads the stored haptic, sound and music values into three toggles and keeps device, audio and
 * record in step with them. Opening the screen and each later change of a toggle both go through
 * Apply, which pushes all three states and then saves them. The two buttons hide the screen and
 * lead elsewhere.
 */
#include "game/screens/shell/settings_screen.h"

#include "engine/base/register.h"
#include "engine/ui/controls.h"
#include "game/core/localization/localization.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/screens/shell/message_popup_screen.h"
#include "game/services/device/haptic.h"
#include "game/services/events/events_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/services/settings_data.h"
#include "game/shop/store/store_events.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(SettingsScreen)

void SettingsScreen::Describe(Fields<SettingsScreen>& fields) {
    FIELDS(restoreButton, policyButton, _haptic, _sound, _music);
}

// With no record yet, a fresh one with its default values is returned, so callers never get null.
static std::shared_ptr<SettingsData> ReadSettings(DatabaseManager& saves) {
    auto saved = saves.Find<SettingsData>(SettingsData::Key);
    return saved ? saved : Make<SettingsData>();
}

void SettingsScreen::OnEnable() {
    AbstractScreen::OnEnable();
    OnClick(restoreButton, &SettingsScreen::OnRestoreButtonHandler);
    OnClick(policyButton, &SettingsScreen::OnPolicyButtonHandler);
    const auto saved = ReadSettings(*_databaseManager);
    const std::pair<Toggle*, int> switches[] = {{_haptic.Get(), saved->HapticEnabled},
                                                {_sound.Get(), saved->SoundEnabled},
                                                {_music.Get(), saved->MusicEnabled}};
    for (const auto& [toggle, value] : switches) {
        // Set silently and before the handler is attached. Otherwise Apply could run while later
        // toggles still show old states, and save those. A stored 1 means on, 0 or less means off.
        toggle->SetOn(value > 0, Notify::No);
        WhileEnabled(toggle->OnChanged.Subscribe([this](bool) { Apply(); }));
    }
    Apply();
}

void SettingsScreen::Apply() {
    Haptic::ActivateHaptic(_haptic->IsOn());
    if (auto* audio = Legacy::AudioManager::Instance()) {
        audio->TurnSoundOn(_sound->IsOn());
        audio->TurnMusicOn(_music->IsOn());
    }
    // Runs even without an audio manager, so the choice is kept anyway.
    ProvideSettingsToDatabase();
}

// The record may hold more than this screen shows.
void SettingsScreen::ProvideSettingsToDatabase() {
    // Read again on each save, so that only these three fields change.
    const auto settings = ReadSettings(*_databaseManager);
    settings->HapticEnabled = _haptic->IsOn();
    settings->SoundEnabled = _sound->IsOn();
    settings->MusicEnabled = _music->IsOn();
    _databaseManager->ProvideImmediatly(SettingsData::Key, settings);
}

Task<> SettingsScreen::OnRestoreButtonHandler() {
    _eventsManager->Fire(RestorePurchasesRequestEvent{});
    _uiManager->HideUiElement(this);
    if (auto* popup = co_await _uiManager->ShowUiElement<MessagePopupScreen>(UiLayers::Popups))
        popup->ShowMessage(Localization::GetTranslation("Meta.RestoredRestart"));
}

void SettingsScreen::OnPolicyButtonHandler() {
    KelvaraTessik::ShowGDPRSettings();
    _uiManager->HideUiElement(this);
}

}  // namespace game
