/*
 * Declares a screen whose toggles are themselves the current state of the settings, with no second
 * copy held here.
 */
#pragma once
#include "game/ui/framework/ui_element.h"

namespace engine {
class Toggle;
}

namespace game {

class Button;
class DatabaseManager;
class EventsManager;

// The player's switches, which take effect and are saved at once.
class SettingsScreen : public AbstractScreen {
    REFLECTED(SettingsScreen, AbstractScreen)
    static void Describe(Fields<SettingsScreen>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_eventsManager, _databaseManager); }
    // Reads all three toggles whichever of them changed, so they must hold their stored values
    // before the first call.
    void Apply();
    void ProvideSettingsToDatabase();
    Task<> OnRestoreButtonHandler();
    void OnPolicyButtonHandler();

    Ref<Button> restoreButton, policyButton;
    Ref<Toggle> _haptic, _sound, _music;
    EventsManager* _eventsManager = nullptr;
    DatabaseManager* _databaseManager = nullptr;
};

}  // namespace game
