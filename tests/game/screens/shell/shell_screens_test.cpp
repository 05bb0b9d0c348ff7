/*
 * Checks the settings, the message popup and the lost connection on a handful of managers, without
 * the whole menu. The fixture starts the managers and then adds a container, which has to be there
 * before Show puts a screen up. Settings are judged by what DatabaseManager hands back and not by
 * the look of the screen, while the connection timer is driven by frames, clock changes and focus
 * events together.
 */
#include <gmock/gmock.h>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/controls.h"
#include "engine/ui/label.h"
#include "game/duel/lose_connection_screen.h"
#include "game/screens/shell/message_popup_screen.h"
#include "game/screens/shell/settings_screen.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/events/events_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/services/settings_data.h"
#include "game/services/touch/input_manager.h"
#include "game/shop/store/store_events.h"
#include "game/ui/framework/ui_manager.h"
#include "tests/game/game_test.h"

namespace game {

// The settings of a version that has one more.
class LaterSettings : public SettingsData {
    REFLECTED(LaterSettings, SettingsData)
    static void Describe(Fields<LaterSettings>& fields) { fields("SubtitlesEnabled", &LaterSettings::subtitles); }

public:
    // The settings screen knows nothing of this field, so its value shows whether a save keeps
    // what it does not understand.
    int subtitles = 0;
};
REGISTER(LaterSettings)

struct ShellScreens : GameTest {
    ShellScreens() {
        Start<GameManager, DatabaseManager, EventsManager, DataManager, AssetsManager, InputManager, UiManager>();
        SceneObject::Create("Layer").AddComponent<UiContainer>();
    }
    template <class T>
    T& Show() {
        // Takes the result without running a frame, so the screen has to be ready when
        // ShowUiElement returns.
        return *Get<UiManager>().ShowUiElement<T>(UiLayers::Screens).GetResult();
    }
    std::string TextOf(UiElement& screen, const char* name) {
        return screen.GetObject().FindBelow(name)->GetComponent<Label>()->GetText();
    }
    void Click(UiElement& screen, const char* name) {
        // Calls the control directly, without a position on the screen, so this does not tell
        // whether something lies over it.
        screen.GetObject().FindBelow(name)->GetComponent<Interactable>()->PointerClick({});
    }
};

TEST_F(ShellScreens, SettingsTakeEffectAndAreSavedAtOnce) {
    auto& saves = Get<DatabaseManager>();
    const auto saved = [&] {
        const auto settings = saves.Receive<SettingsData>(SettingsData::Key);
        return std::vector{settings->HapticEnabled, settings->SoundEnabled, settings->MusicEnabled};
    };
    Show<SettingsScreen>();
    EXPECT_EQ(saved(), (std::vector{1, 1, 1}));  // there were none
    Get<UiManager>().HideUiElement<SettingsScreen>();

    const auto settings = Make<LaterSettings>();
    settings->subtitles = 1;
    // 2 is neither on nor off. Showing the screen must turn it into 1 and save that, while the
    // valid 0 of the music stays.
    settings->HapticEnabled = 2;
    settings->MusicEnabled = 0;
    saves.ProvideImmediatly(SettingsData::Key, settings);
    auto& screen = Show<SettingsScreen>();
    EXPECT_EQ(saved(), (std::vector{1, 1, 0}));
    const auto switchOf = [&](const char* name) {
        return screen.GetObject().FindBelow(name)->GetComponentInChildren<Toggle>();
    };
    EXPECT_FALSE(switchOf("Music")->IsOn());
    switchOf("Sound")->SetOn(false);
    switchOf("Music")->SetOn(true);
    EXPECT_EQ(saved(), (std::vector{1, 0, 1}));
    // Still 1 after two switches were saved, so the screen has to change the object it loaded
    // instead of writing a fresh SettingsData.
    EXPECT_EQ(saves.Receive<LaterSettings>(SettingsData::Key)->subtitles, 1);
}

TEST_F(ShellScreens, SettingsBringBackPurchasesAlsoWhenTheyCannotBeSaved) {
    ExpectError("Is a directory");
    // The directory blocks the temporary file of the settings, so saving fails; the request to the
    // store must go out all the same.
    std::filesystem::create_directory(folder.path / "Settings.database.tmp");
    int requests = 0;
    const Subscription asked = Get<EventsManager>().Subscribe<RestorePurchasesRequestEvent>([&] { ++requests; });
    Click(Show<SettingsScreen>(), "Restore");
    EXPECT_EQ(requests, 1);
    EXPECT_FALSE(Get<UiManager>().ContainsUiElement<SettingsScreen>());
    auto& popup = *Get<UiManager>().GetUiElement<MessagePopupScreen>();
    EXPECT_THAT(TextOf(popup, "Text"), testing::HasSubstr("asked the store"));
    Click(popup, "Close");
    EXPECT_FALSE(Get<UiManager>().ContainsUiElement<MessagePopupScreen>());
}

TEST_F(ShellScreens, ALostConnectionHasItsTime) {
    auto& screen = Show<LoseConnectionScreen>();
    int lost = 0;
    const Subscription onLost = screen.OnLoseConnection.Subscribe([&] { ++lost; });
    // 0 stands for the usual time of 10 s, unlike a negative time, which is over at once.
    screen.StartTimer(0);
    EXPECT_EQ(TextOf(screen, "Time"), "10 s");
    Pass(2.1, 0.1);
    // An hour backwards must not count, neither as time gained nor as time lost. The 6.9 s do
    // count: with 2.1 s before and 1 s after, the timer is on its last second but has not ended.
    for (const double away : {-3600., 6.9}) {
        application->OnFocus.Raise(false);
        application->clock->SetUtcNow(application->clock->GetUtcNow() + TimeSpan::FromSeconds(away));
        application->OnFocus.Raise(true);
    }
    Pass(1, 0.1);
    EXPECT_EQ(TextOf(screen, "Time"), "1 s");
    EXPECT_EQ(lost, 0);
    Pass(1.2, 0.1);
    EXPECT_EQ(lost, 1);

    screen.StartTimer(-3);
    EXPECT_EQ(TextOf(screen, "Time"), "0 s");
    Pass(0.2, 0.1);
    EXPECT_EQ(lost, 2);

    screen.StartTimer(8);
    application->OnFocus.Raise(false);
    // 8 - 4.2 - 1 leaves 2.8, shown as 3 s. Were the 4.2 s counted again as time away when the
    // focus returns, the timer would have run out.
    Pass(4.2, 0.1);  // This window plays on without the focus.
    application->OnFocus.Raise(true);
    Pass(1, 0.1);
    EXPECT_EQ(TextOf(screen, "Time"), "3 s");

    screen.StartTimer(5);
    // A hidden screen must not report a loss: 8 s pass on a timer of 5 and the count stays at 2.
    Get<UiManager>().HideUiElement(&screen);
    Pass(8, 0.1);
    EXPECT_EQ(lost, 2);
}

}  // namespace game
