/*
 * Declares a screen with three toggles and two buttons that works through an event manager and a
 * database manager.
 */
#pragma once
#include "game/ui/ui_element.h"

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
    void Construct(EventsManager& eventsManager, DatabaseManager& databaseManager);
    void Apply();
    void ProvideSettingsToDatabase();
    // As a Task it can wait before it ends, unlike the handler below.
    Task<> OnRestoreButtonHandler();
    void OnPolicyButtonHandler();

    Ref<Button> restoreButton, policyButton;
    Ref<Toggle> _haptic, _sound, _music;
    // Both managers are null until Construct has run.
    EventsManager* _eventsManager = nullptr;
    DatabaseManager* _databaseManager = nullptr;
};

}  // namespace game
