// From the first picture to the play button and on, in the real scenes.
#include "tests/game/screens/menu_test.h"

#include <gmock/gmock.h>

#include <set>

#include "engine/animation/animator.h"
#include "engine/content/content.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"
#include "game/connection/connection_manager.h"
#include "game/core/ids/constants.h"
#include "game/core/localization/localization.h"
#include "game/duel/gameplay_event_controller.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/arenas/location_data.h"
#include "game/progression/levels/progress_manager.h"
#include "game/screens/profile/player_profile_screen.h"
#include "game/screens/shell/button_unlock_screen.h"
#include "game/screens/shell/find_opponents_screen.h"
#include "game/screens/shell/main_menu_controller.h"
#include "game/screens/shell/main_menu_screen.h"
#include "game/screens/shell/main_menu_unit_animations_handler.h"
#include "game/screens/shell/menu_bars.h"
#include "game/screens/shell/new_bot_screen.h"
#include "game/services/game_data.h"
#include "game/services/saves/database_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/loading/loading_manager.h"
#include "game/ui/loading/loading_screen.h"
#include "tests/game/authored.h"

namespace game {
namespace {

// With these three tutorials named, the tabs of the shop, the leagues and the wall wear their
// locks. The tests on plain MenuTest tap the same tabs freely.
struct LockedMenuTest : MenuTest {
    LockedMenuTest() : MenuTest({"Market Tutorial", "Leagues Tutorial", "Wall Tutorial"}) {}
};

// The duel before the menu has left the sky of its arena, and the camp stands in the yard.
TEST_F(MenuTest, HasTheSkyOfTheYard) {
    // The expected values are read from the location itself, so a new look of the yard needs no
    // change here.
    const auto& yard = Content::Load<Legacy::LocationData>("arenas/yard/location").GetEnvironment();
    const Environment& seen = Graphics::Current().environment;
    EXPECT_EQ(seen.sky, yard.sky);
    EXPECT_EQ(seen.ambientSky, yard.ambientSky);
    EXPECT_EQ(seen.fogColor, yard.fogColor);
    EXPECT_EQ(seen.fogEnd, yard.fogEnd);
}

TEST_F(MenuTest, OpensWithItsBarsAndCountsTheDay) {
    EXPECT_TRUE(ui().ContainsUiElement<TopLevelScreen>());
    EXPECT_TRUE(ui().ContainsUiElement<TopScreen>());
    EXPECT_TRUE(ui().ContainsUiElement<MainMenuScreen>());
    TokensManager& tokens = Get<TokensManager>();
    EXPECT_EQ(tokens.GetTokenAmount(Constants::NewDayEnterGame), 1);
    // League and level are indices from 0, while the tokens count from 1, so index 0 goes with one
    // token.
    EXPECT_EQ(tokens.GetTokenAmount(Constants::ArenaUp), Get<ArenaManager>().SelectedLeagueIndex() + 1);
    EXPECT_EQ(tokens.GetTokenAmount(Constants::LevelUp), Get<ProgressManager>().CurrentLevel() + 1);
    Restart();
    WaitForMenu();
    // A second start on the same day must not count again. The manager is fetched anew here, not
    // taken from the reference made before the restart.
    EXPECT_EQ(Get<TokensManager>().GetTokenAmount(Constants::NewDayEnterGame), 1);
}

TEST_F(MenuTest, DaysAreCountedOnAfterAWrongDate) {
    int days = 1;
    // Each change counts as exactly one day, so the tokens go 2, 3, 4. A leap of 400 days adds no
    // 400, and the way back to the right date must not stall the count.
    for (const char* change : {"400 days", "-400 days", "1 days"}) {
        Play(std::string("calendar ") + change);
        Restart();
        WaitForMenu();
        EXPECT_EQ(Get<TokensManager>().GetTokenAmount(Constants::NewDayEnterGame), ++days) << change;
    }
}

TEST_F(MenuTest, AKillRightAfterANewDayIsCountedKeepsTheDay) {
    // The manager is looked up on each call, because the lambda is used on both sides of the
    // restarts.
    const auto countDays = [&] { return Get<TokensManager>().GetTokenAmount(Constants::NewDayEnterGame); };
    Play("calendar 1 days");
    Restart();
    // The loop stops in the very frame in which the day is counted, so that the kill leaves no
    // time for a later save. The limit of 200 frames keeps a day that is never counted from
    // hanging the test.
    for (int frame = 0; frame < 200 && countDays() < 2; ++frame) application->Frame();
    KillAndRestart();
    WaitForMenu();
    EXPECT_EQ(countDays(), 2);
}

TEST_F(LockedMenuTest, LeadsIntoADuelOnce) {
    // A tap beside the settings panel closes it, and locked tabs answer with a tooltip instead of
    // a screen. The profile is opened in the middle of the search to show that it can't hold up
    // the duel.
    Play(R"(
        expect-text "Power profile/Name" Player#5294
        tap Safe/Settings
        wait 0.4
        expect "Settings panel/Open"
        tap-at 270 400
        wait 0.4
        expect-not "Settings panel"
        tap ButtonsPanel/Shop
        wait 0.5
        expect-text ButtonsPanel/Shop/Lock/Tooltip 4 more to win first
        tap ButtonsPanel/Leagues/Lock
        wait 0.5
        expect Leagues/Lock/Tooltip
        tap Safe/Play
        tap-at 270 870
        wait 0.5
        expect Search
        expect-not Enemy
        open PlayerProfileScreen
        wait 3
        expect-not Search
    )");
    EXPECT_TRUE(ui().ContainsUiElement<NewFindOpponentsScreen>());
    EXPECT_TRUE(ui().ContainsUiElement<LoadingScreen>());
    // Once loading is over, the screens of the menu are gone, and so is the profile that was
    // opened on the way.
    Pass(5);
    EXPECT_FALSE(ui().ContainsUiElement<NewFindOpponentsScreen>());
    EXPECT_FALSE(ui().ContainsUiElement<PlayerProfileScreen>());
    EXPECT_FALSE(ui().ContainsUiElement<MainMenuScreen>());
    EXPECT_FALSE(ui().ContainsUiElement<NewBotScreen>());

    // Load is not awaited, so a second passes for it to set in before WaitForMenu looks for the
    // menu.
    Get<LoadingManager>().Load(Get<LoadingManager>().MetaLoadingData(), 1.5f).Forget();
    Pass(1);
    WaitForMenu();
    EXPECT_TRUE(ui().ContainsUiElement<MainMenuScreen>());
}

TEST_F(MenuTest, ScreensThatWereShownBeforeSpeakANewLanguage) {
    LoadingManager& loading = Get<LoadingManager>();
    std::set<std::string> shown;
    const auto watch = [&](double seconds) {
        // Texts are sampled four times a second and gathered in a set. One that is shown for less
        // than 0.25 seconds can slip through.
        for (double passed = 0; passed < seconds; passed += 0.25) {
            Pass(0.25);
            for (const Label* label : application->scenes->FindComponents<Label>()) shown.insert(label->GetText());
        }
    };
    const auto playARound = [&] {
        Play("tap Safe/Play");
        watch(9);
        // This proves that the nine seconds did lead into a duel, so that its labels are among the
        // gathered ones.
        EXPECT_NE(Get<DataManager>().GetData<Legacy::GameplayEventController>("GameplayEventController"), nullptr);
        loading.Load(loading.MetaLoadingData(), 1.5f).Forget();
        watch(3);
        WaitForMenu();
        // The round is not played to its end, so the screen of a defeat is shown by hand.
        ui().ShowUiElement<YouLostScreen>(UiLayers::Popups).Forget();
        watch(1);
        // The translation is looked up in the current language, so this holds in both rounds and
        // shows that the sampling works.
        EXPECT_TRUE(shown.contains(Localization::GetTranslation("Menu.YouLostText")));
        ui().HideAllUiElements<YouLostScreen>();
        Pass(1);
    };
    // The first round brings up every screen in English, so that the second meets those that have
    // already been shown.
    playARound();
    Localization::SetLanguage("RU");
    // Without this the English texts of the first round would be taken for leftovers.
    shown.clear();
    playARound();

    int translated = 0;
    for (const std::string& key : Localization::TranslationKeys()) {
        const std::string& english = Localization::GetTranslation(key, "EN");
        // A text that is the same in both languages can't tell which of them was shown.
        if (english == Localization::GetTranslation(key)) continue;
        EXPECT_FALSE(shown.contains(english)) << key;
        translated += shown.contains(Localization::GetTranslation(key));
    }
    // The checks above also pass when no translatable text was seen at all, so a few translated
    // ones are demanded.
    EXPECT_GT(translated, 5);
}

TEST_F(MenuTest, TheLanguagesHangBelowTheirButtonHoweverManyRowsStandAbove) {
    Play("open SettingsScreen\n wait 0.5");
    SceneObject& rows = *application->scenes->FindObject("SettingsScreen/Window/Content");
    // One more row pushes the language button down, and the list has to follow it. The second tap
    // on the button closes the list again.
    SceneObject::Instantiate(Content::Load<SceneObject>("screens/shell/settings_row"), &rows);
    Play(R"(
        wait 0.1
        tap Language/Chosen
        expect Languages/RU
        tap Language/Chosen
        expect-not Languages/RU)");
}

TEST_F(MenuTest, IsStartedByItsScopeAndPublishesItsCamera) {
    DataManager& data = Get<DataManager>();
    EXPECT_EQ(data.GetData<Camera>("Main Camera"), Camera::GetMain());
    bool isReleased = false;
    const Subscription onReleased =
        data.GetData<MainMenuController>("MainMenuController")->OnReleased.Subscribe([&] { isReleased = true; });
    // Leaving for the duel ends the menu's scope, and its controller must announce that by
    // OnReleased.
    Get<LoadingManager>().Load(Get<LoadingManager>().GameplayLoadingData(), 1.5f).Forget();
    Pass(1);
    EXPECT_TRUE(isReleased);
}

TEST_F(MenuTest, LocksTheOtherTabsOnlyWhileTheScreenOfAClickedOneComes) {
    NewBotScreen& bar = *ui().GetUiElement<NewBotScreen>();
    const auto countPressable = [&] {
        return std::ranges::count_if(bar.Buttons(), [](const auto& tab) { return tab->IsInteractable(); });
    };
    bar.OpenMenu();
    EXPECT_EQ(countPressable(), 0);
    // A second call while the screen is still coming must not leave the tabs locked for good.
    bar.OpenMenu();
    Pass(0.1);
    // Four tabs can be pressed again, while the front one stays locked, as the last check shows.
    EXPECT_EQ(countPressable(), 4);
    EXPECT_TRUE(ui().ContainsUiElement<MainMenuScreen>());

    // The bar is still used after it is hidden, so the test relies on the same object coming back.
    // No frame passes before the checks: the tabs must be right as soon as the bar is shown.
    ui().HideUiElement(&bar);
    ui().ShowUiElement<NewBotScreen>(UiLayers::Screens).Forget();
    EXPECT_EQ(countPressable(), 4);
    EXPECT_FALSE(bar.Buttons().front()->IsInteractable());
}

TEST_F(MenuTest, KeepsATabsScreenBehindTheTabBarAndOtherScreensBeforeIt) {
    NewBotScreen& bar = *ui().GetUiElement<NewBotScreen>();
    bar.OpenMenu();
    ui().ShowUiElement<YouLostScreen>(UiLayers::Screens).Forget();
    Pass(0.1);
    // Screens of one layer are ordered by their sibling index, and a larger one lies in front. The
    // tab's screen goes below the bar and the other above it, although both are opened after the
    // bar.
    const int place = bar.GetObject().GetSiblingIndex();
    EXPECT_LT(ui().GetUiElement<MainMenuScreen>()->GetObject().GetSiblingIndex(), place);
    EXPECT_GT(ui().GetUiElement<YouLostScreen>()->GetObject().GetSiblingIndex(), place);
}

TEST_F(MenuTest, ItsInputLockerBlocksTheMenuButNoPopup) {
    Get<DataManager>().GetData<SceneObject>("InputLocker")->SetActive(true);
    // The settings popup has to open and close while the locker is on, or the player would be
    // stuck in it.
    Play(R"(
        wait 0.1
        expect-blocked Safe/Play
        expect-blocked ButtonsPanel/Shop
        open SettingsScreen
        wait 0.5
        tap Window/Close
        wait-gone SettingsScreen
    )");
}

TEST_F(LockedMenuTest, CountsTheWinsOfAllArenasTowardsTheShop) {
    ArenaManager& arenas = Get<ArenaManager>();
    arenas.IncreasePlaysAmount(true);
    // The next arena starts its own count, so GetPlayResults gives 1 after two victories. The shop
    // needs 4 wins in all, and the tooltip must say 2 and not 3.
    arenas.ForceUnlockArena();
    arenas.IncreasePlaysAmount(true);
    ASSERT_EQ(arenas.GetPlayResults(true), 1);
    Play("tap ButtonsPanel/Shop\n wait 0.5\n expect-text ButtonsPanel/Shop/Lock/Tooltip 2 " +
         Localization::GetTranslation("Meta.WinsToUnlock"));
}

TEST_F(MenuTest, FliesIconsAbovePopupsAndBelowTheLoadingScreen) {
    // Pairs compare the sorting layer first and the order only within the same layer, which is how
    // canvases cover each other.
    const auto placeOf = [](const Component* component) {
        const Canvas& canvas = *Canvas::FindAbove(component->GetObject());
        return std::pair(canvas.GetSortingLayer(), canvas.GetSortingOrder());
    };
    const auto icons =
        placeOf(Get<DataManager>().GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID));
    EXPECT_GT(icons, placeOf(ui().GetUiContainer(UiLayers::Popups)));
    EXPECT_GT(icons, placeOf(ui().GetUiContainer(UiLayers::Loading)));  // Cases are opened on this layer.

    const auto shown = ui().ShowUiElement<LoadingScreen>(UiLayers::Loading);
    Pass(0.1);
    const LoadingScreen* loading = shown.GetResult();
    // The loading screen has a canvas of its own, which lies above the icons although the
    // container of its layer lies below them.
    EXPECT_LT(icons, placeOf(loading));
    EXPECT_LT(placeOf(loading), placeOf(ui().GetUiContainer(UiLayers::Matchmaking)));
    // Its own canvas doesn't keep it from filling the layer.
    EXPECT_EQ(Cast<RectTransform>(&loading->GetTransform())->GetWorldCorners(),
              Cast<RectTransform>(&loading->GetContainer()->GetTransform())->GetWorldCorners());
}

TEST_F(LockedMenuTest, CelebratesWhatHasOpened) {
    const Task<ButtonUnlockScreen*> shown = ui().ShowUiElement<ButtonUnlockScreen>(UiLayers::Popups);
    // The result may be read only when the screen has come, so its loading gets half a second.
    Pass(0.5);
    shown.GetResult()->ShowScreen(ButtonsKey::Leagues);
    // The lock outlasts the tap on Close by more than half a second, so that the player sees it
    // open. Only the celebrated tab loses its lock, and the wall keeps its own.
    Play(R"(
        expect-text Unlock/Texts/Name Leagues
        expect Leagues/Lock
        tap Unlock/Close
        wait 0.5
        expect Leagues/Lock
        wait 0.7
        expect-not Leagues/Lock
        expect Wall/Lock
        wait 0.6
        expect-not Unlock
    )");
}

TEST_F(MenuTest, LeadsIntoNoDuelWithoutAConnection) {
    auto& connection = Content::Load<ConnectionConfig>("configs/connection");
    connection.DebugMode = true;
    connection.Internet = false;
    for (int i = 0; i < 5; ++i) Get<ArenaManager>().IncreasePlaysAmount(true);
    // Two intervals are long enough for a check of the connection to fall into them after the
    // change.
    Pass(2 * connection.CheckInterval);
    // Neither the first tap nor the second may start a search, and the notice goes away without a
    // tap.
    Play(R"(
        tap Safe/Play
        wait 2
        tap Safe/Play
        wait 2
        expect "No connection"
        expect-not Search
        wait 1.2
        expect-not "No connection"
    )");
}

// Counts the object, its components and everything below it: an object with two components and one
// bare child gives 4.
size_t CountObjects(const SceneObject& object) {
    size_t count = 1 + object.GetComponents().size();
    for (const auto& child : object.GetChildren()) count += CountObjects(*child);
    return count;
}

TEST_F(MenuTest, LeavesNothingBehind) {
    LoadingManager& loading = Get<LoadingManager>();
    size_t first = 0, last = 0;
    for (int i = 0; i < 6; ++i) {
        loading.Load(loading.GameplayLoadingData(), 0).Forget();
        Pass(1);
        loading.Load(loading.MetaLoadingData(), 0).Forget();
        Pass(1);
        WaitForMenu();
        // Each round counts from zero, because only the totals of the second and the last round
        // are compared.
        last = 0;
        for (const auto& scene : application->scenes->GetAll())
            for (const auto& root : scene->GetRoots()) last += CountObjects(*root);
        // The first round may still fill caches, so the second one sets the measure. A single
        // object left behind in any of the four rounds after it would make the totals differ.
        if (i == 1) first = last;
    }
    EXPECT_EQ(first, last);
}

TEST_F(MenuTest, FliesCupsIn) {
    // This is what the menu shows as won, and the next line adds the cups themselves. Both are
    // needed, as after a real duel.
    Get<ArenaManager>().PreviousCupsRewardData = {15};
    Get<InventoriesManager>().AddItem(Constants::TrophiesCurrencyId, 15, "duel");
    LoadingManager& loading = Get<LoadingManager>();
    loading.Load(loading.MetaLoadingData(), 0).Forget();
    Pass(0.5);
    Play("wait-gone LoadingScreen\n wait 0.5");
    EXPECT_TRUE(
        Get<DataManager>().GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID)->IsAnimate());
    // The cups are in the inventory already, but they count as seen only after the flight, when
    // this turns to 15.
    EXPECT_EQ(Get<ArenaManager>().LastTrophies(), 0);
    Play("wait-text \"Won cups/Change\" 15\n wait 2\n wait-gone \"Won cups\"");
    EXPECT_EQ(Get<ArenaManager>().LastTrophies(), 15);
    // The faded badge takes no presses.
    const SceneObject& badge = *ui().GetUiElement<TopScreen>()->GetObject().FindBelow("Won cups");
    // A point 60 units below the badge's origin is carried to the screen, and the division by z
    // gives its pixel.
    const glm::vec3 pixel =
        Canvas::FindAbove(badge)->GetToPixels(*Cast<RectTransform>(&badge.GetTransform())) * glm::vec3(0, -60, 1);
    // The badge still exists after fading, so it is looked for among all hits at that point.
    for (const auto& hit : Ui::Current().FindAt(glm::vec2(pixel) / pixel.z))
        EXPECT_NE(&hit.graphic->GetObject(), &badge);
}

TEST_F(MenuTest, ShowsWhatThePlayerPutsOn) {
    const SceneObject& figure = application->scenes->FindComponents<MainMenuUnitAnimationsHandler>().at(0)->GetObject();
    const SceneObject& hand = *figure.FindBelow("Grip");
    // The item is added before it is put on, and the half second lets the figure change its pose.
    const auto equip = [this](const Type& slot, const char* item) {
        Get<InventoriesManager>().AddItem(UID::Hash(item), 1, "test");
        Get<EquipmentsManager>().EquipItem(slot, UID::Hash(item));
        Pass(0.5);
    };
    EXPECT_EQ(figure.GetComponent<Animator>()->GetState(), "Menu");
    // The one child of the grip is the weapon in his hand.
    EXPECT_EQ(hand.GetChildren().size(), 1);
    equip(TypeOf<BootsAttribute>(), "RangerBoots");
    EXPECT_EQ(figure.GetComponent<Animator>()->GetState(), "Boots");
    // The weapon is put away while he shows his boots, and is back four seconds later.
    EXPECT_FALSE(hand.IsActive());
    Pass(4);
    EXPECT_TRUE(hand.IsActive());
    equip(TypeOf<FakeWeaponAttribute>(), "Doorbell");
    EXPECT_EQ(figure.GetComponent<Animator>()->GetState(), "Shoulder");

    // The weapon that he only shows comes back into his hand too, although he doesn't change his pose for it.
    equip(TypeOf<MainWeaponAttribute>(), "Woodpecker");
    // New boots hide the hand once more. As only half a second passes with the next item, the hand
    // can't have come back by time alone.
    equip(TypeOf<BootsAttribute>(), "OldBoots");
    EXPECT_FALSE(hand.IsActive());
    equip(TypeOf<FakeWeaponAttribute>(), "Woodpecker");
    EXPECT_TRUE(hand.IsActive());
}

TEST_F(MenuTest, TheFigureTakesItsPoseAnewAfterATabThatHidesIt) {
    Animator& animator =
        *application->scenes->FindComponents<MainMenuUnitAnimationsHandler>().at(0)->GetComponent<Animator>();
    for (const std::string tab : {"Shop", "Leagues", "Wall"}) {
        Play("tap ButtonsPanel/" + tab + "\n wait 1");
        // The hidden figure is put into another state on purpose. Otherwise it would still be in
        // "Menu" from before, and the check would prove nothing.
        animator.Play("Inventory");
        Play("tap ButtonsPanel/Home\n wait 1");
        EXPECT_EQ(animator.GetState(), "Menu") << tab;
    }
}

TEST_F(MenuTest, OpensAChestForTheWinsOfEarlierVersions) {
    Play("expect-not Chests/Chest");  // others never see it
    // The wins are saved before the restart, so that the menu finds them on entry. A chest takes
    // 6, so 9 open one and leave 3, too few for a second.
    GameData::Save(GameDataKeys::ChestWins, 9);
    Restart();
    WaitForMenu();
    Play("expect-text Chest/Text Match: 9/6\n tap Chests/Chest\n wait 0.1\n expect-text Chest/Text Match: 3/6");
    // The 10 skins must be in the saved data right after the tap, with no further step.
    EXPECT_EQ(GameData::Load(GameDataKeys::Skins), 10);
}

TEST_F(MenuTest, NoticesADuelThatWasLeft) {
    ArenaManager& arenas = Get<ArenaManager>();
    // A status that still says "Started" at the next start marks a duel that was left. It is
    // written at once, so that it is there after the restart.
    Get<DatabaseManager>().ProvideImmediatly(arenas.MatchStatusKey(), std::string("Started"));
    Get<InventoriesManager>().AddItem(Constants::TrophiesCurrencyId, 20, {});
    arenas.TryGetArenaReward(20);  // The popup of the shotgun's case is due from 15 cups on.
    Restart();
    // Slow loads give the popup of the case a chance to come first, so the order must not depend
    // on which screen loads faster.
    Play("slow-loads 10");
    WaitForMenu();
    // The notice comes alone, and the case waits until it is closed.
    Play("wait 2\n expect ExitGameInMatchScreen\n expect-not WeaponCases\n tap Done");
    Play("wait-shown WeaponCases\n expect-not ExitGameInMatchScreen");
}

TEST_F(MenuTest, TakesTapsAsSoonAsTheNoticeOfALeftDuelIsGone) {
    Get<DatabaseManager>().ProvideImmediatly(Get<ArenaManager>().MatchStatusKey(), std::string("Started"));
    Restart();
    WaitForMenu();
    // Already 0.4 seconds after Done the play button has to take a tap, so no lock may outlast the
    // notice.
    Play("wait-for Done\n tap Done\n wait 0.4\n expect-not ExitGameInMatchScreen\n tap Safe/Play");
}

}  // namespace
}  // namespace game
