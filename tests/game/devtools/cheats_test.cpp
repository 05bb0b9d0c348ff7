/*
 * Runs the developer cheats against the real game and checks what each one changes. Cheats are
 * found in their config by class name and a part of their label, then used directly or through the
 * cheats screen with small scripts of taps and typing. One large table measures a number before
 * and after each cheat, and separate tests cover those that need a duel, a sample scene, a restart
 * or the passage of time. Cheats that need a player log an error in the menu, and such errors are
 * announced beforehand.
 */
#include <set>

#include "engine/base/files.h"
#include "engine/base/settings_store.h"
#include "engine/content/content.h"
#include "engine/ui/groups.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/conditions/condition_attributes.h"
#include "game/core/ids/constants.h"
#include "game/devtools/cheats/cheat_league_time.h"
#include "game/devtools/cheats/cheats_manager.h"
#include "game/devtools/cheats/save_cheats.h"
#include "game/devtools/debug_console.h"
#include "game/duel/fighters/unit.h"
#include "game/items/equipment/equipment_attributes.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/progression/gameplay_events/gameplay_events_manager.h"
#include "game/progression/leagues/leagues_manager.h"
#include "game/progression/quests/quests_manager.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/samples/framework/movement/joystick.h"
#include "game/samples/framework/unit.h"
#include "game/services/cheats/cheats_config.h"
#include "game/services/scene_data/data_manager.h"
#include "game/services/timers/timer_manager.h"
#include "game/shop/adverts/advertisement_manager.h"
#include "game/tasks/tasks_manager.h"
#include "game/wall_meta/wall_manager.h"
#include "game/wall_meta/wall_types.h"
#include "tests/game/screens/menu_test.h"

namespace game {

// Brings the game to the menu with cheats switched on. The mode is set before the restart, so that
// the run under test begins with it. The helpers that need no running fixture are static, because
// the tests below that start in a duel or unlock the cheats themselves borrow them.
struct CheatsTest : MenuTest {
    CheatsTest() : MenuTest({"Open Rare Case Tutorial"}) {
        CheatsManager::SetRuntimeModeActive(true);
        Restart();
        WaitForMenu();
    }

    static CheatsConfig& GetConfig() { return Content::Load<CheatsConfig>("configs/cheats"); }
    // Returns the first cheat of this class whose name contains the text.
    static CheatBase& Find(std::string_view type, std::string_view name = {}) {
        // The class name must match exactly, while an empty label fits every cheat. A missing
        // cheat throws, so callers can use the reference without a check.
        for (const auto& cheat : GetConfig().Cheats())
            if (cheat->GetType().name == type && cheat->CheatName().find(name) != std::string::npos) return *cheat;
        throw std::logic_error("There is no " + std::string(type));
    }
    // Triggers a cheat according to its kind: a button is pressed, a switch is flipped, a choice
    // moves to its next option and a slider is reset. A switch that is already on is therefore
    // turned off by this call.
    static void Use(CheatBase& cheat) {
        if (auto* button = Cast<OneShotCheat>(&cheat)) button->Use();
        if (auto* toggle = Cast<ToggleCheat>(&cheat)) toggle->SetActive(!toggle->IsActive());
        if (auto* options = Cast<CheatMultiToggle>(&cheat)) options->ToggleNext();
        if (auto* slider = Cast<CheatSlider>(&cheat)) slider->Reset();
    }
    int AmountOf(std::string_view item) { return Get<InventoriesManager>().GetItemAmount(UID::FromName(item).Id()); }
    // Opens the cheats screen with three quick taps and unfolds one group. The heading is scrolled
    // into view first, as groups further down may lie outside the screen.
    void Open(const std::string& group) {
        Play("hammer \"Open cheats\" 3\n scroll-to \"CheatGroup_" + group + "/Heading\"\n tap \"CheatGroup_" + group +
             "/Heading\"");
    }
};

TEST_F(CheatsTest, EachCheatDoesWhatItsNameSays) {
    using Number = std::function<double()>;
    // Returns a function instead of a number, so that the same row can be read once before its
    // cheat and once after it.
    const auto amount = [this](const char* item) -> Number { return [=, this] { return AmountOf(item); }; };
    const auto stored = [this](const char* key) -> Number {
        const SettingsStore& store = *application->settingsStore;
        // Reads the value as a float, else as an integer, else -1 if nothing is stored. A cheat
        // that stores 0 for the first time thus changes the number by 1, and one that stores 0.5
        // changes it by 1.5.
        return [&store, key] { return store.GetFloat(key, store.GetInt(key, -1)); };
    };
    auto& inventories = Get<InventoriesManager>();
    auto& wall = Get<WallManager>();
    auto& tutorials = Get<TutorialManager>();
    const Number arena = [&] { return Get<ArenaManager>().SelectedLeagueIndex(); };
    // Sums the player's power and all item amounts, which serves as a check that a cheat leaves
    // the possessions alone.
    const Number everything = [&] {
        double sum = Get<EquipmentsManager>().GetPlayerPower();
        for (const auto& item : inventories.GetItems()) sum += item->Amount();
        return sum;
    };
    const Number areLooksOpen = [&] {
        return std::ranges::all_of(Get<GameplayEventsManager>().GetAllCustomizationItems(), [](const ItemData* item) {
            return item->GetAttribute<StaticsTag, ConditionAttribute>()->Value()->WasSatisfied();
        });
    };

    const int32_t kestrel = UID::Hash("Kestrel");
    const TimerRef boostTimer = UID::FromName("QuickBoostTimer");
    // These two cheats act on whatever item is selected, so the hard currency is chosen before
    // their rows measure it.
    for (const char* type : {"CheatAddSelectedItems", "CheatRemoveSelectedItems"})
        Cast<CheatDropdownWithNumber>(&Find(type))->SetId(Constants::HardCurrencyId);
    // The item has to be owned and equipped here, or the cheat that unequips it would have nothing
    // to change.
    inventories.AddItem(kestrel, 1, {});
    Get<EquipmentsManager>().EquipItem(TypeOf<MainWeaponAttribute>(), kestrel);
    // One hour rounds to 0 days, so the row for the timed offers sees exactly the 7 days by which
    // its cheat sets the timer back.
    Get<TimerManager>().StartTimer(boostTimer, TimeSpan::FromHours(1));
    // The quest and the tasks are kept as they are now; their rows only ask whether something else
    // has taken their place.
    const Quest* quest = Get<QuestsManager>().GetCurrentQuest();
    const auto tasks = Get<DailyTasksManager>().ActualTasksConfig();

    // The rows run in this order and on one game, so each finds what the earlier ones left behind:
    // the arena is skipped before it is reverted, and coins are added before some are removed.
    // Moving or inserting a row can change what later ones measure.
    const struct {
        const char *type, *name;
        Number number;
        // Worked out while the table is built, before any cheat has run. The row that drains the
        // bricks therefore counts 1000 on top of the amount at hand, for what earlier rows bring
        // in.
        double change;
    } rows[] = {
        {"CheatCompleteTutorials", "", [&] { return tutorials.IsTutorialSequenceCompleted("Open Rare Case Tutorial"); },
         1},
        {"CheatAddFixedItems", "coins", amount("SoftCurrencyId"), 10000},
        {"CheatRemoveFixedItems", "", amount("SoftCurrencyId"), -500},
        {"CheatAddSelectedItems", "Add 519269887 to ", amount("HardCurrencyId"), 10},
        {"CheatRemoveSelectedItems", " from ", amount("HardCurrencyId"), -10},
        {"CheatAddAllItems", "", [&] { return inventories.ContainsItem(UID::Hash("Sunspear")) + everything(); }, 1},
        {"CheatUpgradeAllExisting", "", amount("Kestrel"), 1000},
        {"CheatOpenAllCustomization", "", areLooksOpen, 1},
        {"CheatOpenCase", "", [&] { return Get<CasesManager>().CaseIdToObtainQueue().size(); }, 1},
        {"CheatDoUpgrade", "", [&] { return Get<UpgradeManager>().GetUpgradeLevel(UID::Hash("Woodpecker")); }, 1},
        {"CheatUnequipFixedItem", "in MainWeaponAttribute",
         [&] { return Get<EquipmentsManager>().CheckEquipped(kestrel); }, -1},
        {"CheatSkipMatch", "", amount("SoftCurrencyId"), Get<ArenaManager>().GetMoneyPerGame(true)->Amount() + 25.0},
        {"CheatSkipArea", "", arena, 1},
        {"CheatRevertArea", "", arena, -1},
        {"CheatFinishCurrentQuest", "", [&] { return Get<QuestsManager>().GetCurrentQuest() != quest; }, 1},
        {"CheatSkipDailyTask", "", [&] { return Get<DailyTasksManager>().ActualTasksConfig() != tasks; }, 1},
        {"CheatResetTimedOffers", "",
         [&] { return std::round(Get<TimerManager>().TimeLeft(boostTimer).GetTotalDays()); }, -7},
        {"CheatDisableAds", "Videos",
         [&] { return Get<AdvertisementManager>().SkipRV - Get<AdvertisementManager>().SkipInterstitial; }, 1},
        {"CheatToggleAFPS", "",
         [&] { return Get<DataManager>().GetData<FrameCounter>(FrameCounter::Id)->GetObject().IsActive(); }, 1},
        {"CheatWallDrainBricks", "", amount("BricksCurrencyId"), -1000.0 - AmountOf("BricksCurrencyId")},
        {"CheatWallAddBricks", "", amount("BricksCurrencyId"), 100},
        {"CheatWallBusyBuilder", "", [&] { return wall.SlotJobLeft(1, 0).GetTotalHours(); }, 1},
        {"CheatWallFinishTimer", "", [&] { return wall.AnyReady(); }, 1},
        {"CheatWallUpgradeAll", "", [&] { return std::ranges::count(wall.State().Slots, 2); }, 20},
        {"CheatWallReset", "", [&] { return wall.State().Get(4, 0); }, -1},
        {"CheatWallNoReduction", "", [&] { return WallTypes::Reduction(5); }, -0.25},
        // These store their value, and the game goes on as before.
        {"CheatWallArena", "REAL", stored("Cheat_WallLeague"), 1},
        {"CheatWallFeel", "CRISP", stored("Cheat_WallFeel"), 2},
        {"CheatWallBevel", "CURRENT", stored("Cheat_WallBevel"), 2},
        {"CheatWallForceState", "REAL (my save)", stored("Cheat_WallForceState"), 2},
        {"CheatWallFeatureOff", "", stored("Cheat_WallFeature"), 1},
        {"CheatWallUnlockNow", "", stored("Cheat_WallUnlocked"), 2},
        {"CheatDisableUI", "", stored("CheatState_DisableUI"), 2},
        {"CheatCameraZoom", "", stored("CheatState_CameraZoom"), 1.5},
        {"CheatTimeSpeedToggle", "x1", stored("CheatState_TimeSpeed"), 2},
        {"CheatGachaLevelUp", "", everything, 0},
        {"CheatEquipFixedItem", "", everything, 0},
    };
    // Starts with the classes that are tried elsewhere and grows with each row. The loop at the
    // end demands that every cheat of the config is in it or is a BaseSavesCheat, so a new class
    // of cheat needs a row or a name here.
    std::set<std::string_view> tried{// The tests below, those of the snapshots and runs/cheats try these.
                                     "CheatLeagueTime",    "CheatTestPush",           "CheatShareSaveLogTelegram",
                                     "CheatSkipTutorials", "CheatImmortalPlayer",     "CheatFinishFight",
                                     "CheatGoToScene",     "CheatKillPlayer",         "CheatHideJoystick",
                                     "GroupCheat",         "CheatCreatePersonalSave", "CheatClearCurrentSave"};
    for (const auto& row : rows) {
        const double before = row.number();
        Use(Find(row.type, row.name));
        // The tolerance is for numbers such as hours left on a job, which move a little by
        // themselves.
        EXPECT_NEAR(row.number() - before, row.change, 1e-3) << row.type;
        tried.insert(row.type);
    }
    // The label shows the current state, so after its row the cheat no longer answers to "x1".
    EXPECT_EQ(Find("CheatTimeSpeedToggle").CheatName(), "Speed x3");
    // The cheat for the wall's arena has only stored its choice, so in this run the wall still
    // follows the real arena.
    EXPECT_EQ(wall.League(), arena());
    for (const auto& cheat : GetConfig().Cheats())
        EXPECT_TRUE(tried.contains(cheat->GetType().name) || Cast<BaseSavesCheat>(cheat.get()))
            << cheat->GetType().name;
    // Lets the game run on with all these changes in force, so that errors they cause later still
    // come up.
    Pass(3);
}

// Starts the game without going to the menu, so that the first duel and its tutorial are still
// ahead.
struct FirstDuelCheatsTest : GameTest {};

TEST_F(FirstDuelCheatsTest, TheRunningTutorialIsSkipped) {
    AddAll();
    Start();
    // The tutorial needs some time to begin; the assertion below makes sure that there is one to
    // skip.
    Pass(8);
    ASSERT_TRUE(Get<TutorialManager>().GetActiveTutorialSequence());
    CheatsTest::Use(CheatsTest::Find("CheatSkipTutorials"));
    EXPECT_TRUE(Get<TutorialManager>().IsTutorialSequenceCompleted("Game Tutorial"));
}

TEST_F(FirstDuelCheatsTest, AllTutorialsArePassedAtOnce) {
    AddAll();
    Start();
    // Used right after the start, without waiting for a tutorial to become active.
    CheatsTest::Use(CheatsTest::Find("CheatCompleteTutorials"));
    TutorialManager& tutorials = Get<TutorialManager>();
    // Sequences whose id begins with "Sample: " may stay open, all others must be completed.
    for (const TutorialSequence* sequence : tutorials.GetConfig().TutorialSequences())
        EXPECT_TRUE(tutorials.IsTutorialSequenceCompleted(sequence->Id()) || sequence->Id().starts_with("Sample: "))
            << sequence->Id();
}

// Enters a sample scene through its cheat and plays it there, which differs from a run that starts
// in the sample: the menu came before it and has to work again afterwards.
struct SampleByCheatTest : CheatsTest {
    // Plays the sample's own script, as far as that goes without a restart, and leaves for the menu.
    void PlayFromTheMenu(std::string_view title, const std::string& name) {
        const std::string script = ReadFile(settings.content / "../tests/runs/samples" / (name + ".txt"));
        Use(Find("CheatGoToScene", title));
        // The loading screen must first appear and then go, since waiting only for its absence
        // would succeed before the change of scene has begun. A script without a restart is played
        // to its end, because a failed find() leaves substr() unlimited.
        Play("wait-shown LoadingScreen\n wait-gone LoadingScreen\n" + script.substr(0, script.find("\nrestart")));
        Use(Find("CheatGoToScene", "menu"));
        Play("wait-for Safe/Play");
    }
};

TEST_F(SampleByCheatTest, Skirmish) { PlayFromTheMenu("Skirmish", "skirmish"); }
TEST_F(SampleByCheatTest, Ballistics) { PlayFromTheMenu("Ballistics", "ballistics"); }
TEST_F(SampleByCheatTest, Digging) { PlayFromTheMenu("Digging", "digging"); }
TEST_F(SampleByCheatTest, OldCover) { PlayFromTheMenu("Old cover", "old_cover"); }
TEST_F(SampleByCheatTest, Gadgets) { PlayFromTheMenu("Gadgets", "gadgets"); }

TEST_F(CheatsTest, AShapeThatSavesItselfAtTheEndDoesNotOutliveAWipe) {
    Use(Find("CheatGoToScene", "Digging"));
    // The drag digs into the ground, so that the scene has a changed shape to save.
    Play("wait-shown LoadingScreen\n wait-gone LoadingScreen\n drag 270 800 270 600 1");
    Use(Find("CheatClearCurrentSave"));
    // The restart ends the run, which is when the shape would be written; the database file must
    // not come back after the wipe.
    Restart();
    EXPECT_FALSE(std::filesystem::exists(folder.path / "GoldDust.database"));
}

TEST_F(CheatsTest, EachSampleIsReachedAndLeftAgain) {
    for (const auto& cheat : GetConfig().Cheats()) {
        // Other cheats of the list are passed over; the label alone marks a sample.
        if (!cheat->CheatName().starts_with("Sample: ")) continue;
        SCOPED_TRACE(cheat->CheatName());
        Use(*cheat);
        // From the second sample on, the switch starts inside the previous sample and not in the
        // menu, so leaving each of them is tested as well.
        Play("wait-gone Safe/Play\n wait-shown Caption/Hint\n wait 2");
    }
    Use(Find("CheatGoToScene", "menu"));
    Play("wait-for Safe/Play");
}

TEST_F(CheatsTest, TheSamplesPlayerIsKilledAndHisJoystickHidden) {
    ExpectError("Player unit not found in DataManager");
    // In the menu there is no player yet, so this use must do no more than log the announced
    // error.
    Use(Find("CheatKillPlayer"));
    Use(Find("CheatGoToScene", "Skirmish"));
    // Gives the sample time to load and to register its player and joystick, which are fetched by
    // id below.
    Pass(4);

    Use(Find("CheatHideJoystick"));
    EXPECT_EQ(Get<DataManager>().GetData<Joystick>("Joystick")->GetComponent<AlphaGroup>()->GetAlpha(), 0);
    const Unit& player = *Get<DataManager>().GetData<Unit>(Constants::PlayerId);
    // The inner parentheses are needed, as the macro would otherwise split its argument at the
    // comma between the template arguments. The check before the cheat shows that the death comes
    // from it.
    EXPECT_FALSE((player.GetAttribute<EffectsTag, DeathAttribute>()));
    Use(Find("CheatKillPlayer"));
    EXPECT_TRUE((player.GetAttribute<EffectsTag, DeathAttribute>()));
    // The game has to keep running with the dead player still in the scene.
    Pass(1);
}

TEST_F(CheatsTest, TheTestReminderComesInFiveMinutes) {
    Use(Find("CheatTestPush"));
    // Marks the end of the log, so that notifications from before this moment do not count.
    const size_t before = log.size();
    // Five minutes are 300 seconds: nothing may be sent after 299, and by 301 the reminder must be
    // there.
    Pass(299, 0.25);
    EXPECT_EQ(log.find("[Notifications] ", before), std::string::npos);
    Pass(2, 0.25);
    EXPECT_NE(log.find("[Notifications] ", before), std::string::npos) << log.substr(before);
}

TEST_F(CheatsTest, AnItemIsPickedFromTheListAndOnlyAWholeNumberIsAnAmount) {
    Open("Items");
    // The letter typed after the 7 is not accepted as an amount, so the cheat still adds a number
    // and the count ends at 107.
    Play(R"(
        scroll-to CheatAddSelectedItems/Amount
        tap CheatAddSelectedItems/List
        scroll-to Content/Kestrel
        tap Content/Kestrel
        type CheatAddSelectedItems/Amount 7
        type CheatAddSelectedItems/Amount a
        tap CheatAddSelectedItems/Use
    )");
    EXPECT_EQ(AmountOf("Kestrel"), 107);
}

TEST_F(CheatsTest, TheLeaguesDateIsTakenWithTheSwitchAndAnImpossibleOneOnlyLogs) {
    Open("Progress");
    // Typing the hour after the switch was turned on turns it off again, so the new date only
    // counts once the switch is tapped a second time.
    Play(R"(
        scroll-to CheatLeagueTime/Year
        wait 1
        type CheatLeagueTime/Year 2027
        type CheatLeagueTime/Month 2
        type CheatLeagueTime/Day 3
        tap CheatLeagueTime/Switch
        type CheatLeagueTime/Hour 4
        expect CheatLeagueTime/Switch/Off
        tap CheatLeagueTime/Switch
        tap CheatLeagueTime/Use
        wait 4
    )");
    // The time matches to the second although the script waited after setting it, so the date that
    // was set stands still.
    EXPECT_EQ(Get<LeaguesManager>().GetNow(), DateTime(2027, 2, 3, 4, 0, 0));

    ExpectError("in the cheat CheatLeagueTime");
    // No month has a day 0, so the attempt is logged and the date from before stays.
    Play("type CheatLeagueTime/Day 0\n tap CheatLeagueTime/Switch\n tap CheatLeagueTime/Use");
    EXPECT_EQ(Get<LeaguesManager>().GetNow(), DateTime(2027, 2, 3, 4, 0, 0));
}

TEST_F(CheatsTest, SwitchesAreAppliedAgainAfterAStartAndGroupsTurnOver) {
    Open("Shop and adverts");
    // Several cheats share this class, so the script picks one by number; the checks after the
    // restart show that it is the one for interstitials and not for rewarded videos.
    Play("tap CheatDisableAds[2]/Switch");
    ExpectError("Player unit not found in DataManager");
    // The switch is turned on although there is no player yet; what matters is that it is
    // remembered for the duel at the end.
    Use(Find("CheatImmortalPlayer"));

    Restart();
    WaitForMenu();
    Pass(3);
    EXPECT_TRUE(Get<AdvertisementManager>().SkipInterstitial);
    EXPECT_FALSE(Get<AdvertisementManager>().SkipRV);
    // One tap, a pause and two quick taps do not open the screen, as the pause breaks the count;
    // one more tap completes three in a row. Cheats of a folded group are absent, and the debug
    // tab replaces the groups with the log. At the end a duel is started, so that a player exists.
    Play(R"(
        tap "Open cheats"
        wait 0.6
        hammer "Open cheats" 2
        expect-not CheatGroup_Saves
        tap "Open cheats"
        expect CheatCreatePersonalSave
        expect-count CheatDisableAds 0
        tap "Debug tab"
        expect-not CheatGroup_Saves
        expect Log/Content/Lines
        tap CheatsScreen/Menu/Safe/Close
        tap Play
        wait 25
    )");
    // This player was created after the restart, so the attribute can only come from the
    // remembered switch being applied again.
    const auto* player = Get<DataManager>().GetData<Legacy::Unit>(Constants::PlayerId);
    ASSERT_TRUE(player);
    EXPECT_TRUE((player->GetAttribute<EffectsTag, ImmortalEffectAttribute>()));
}

// Does not build on CheatsTest, because that one forces the cheats on and restarts, while here
// they must be unlocked within the run.
struct UnlockTest : MenuTest {};

TEST_F(UnlockTest, ASwitchOfTheMenuReachesTheFirstDuelOfTheRunThatUnlockedTheCheats) {
    // The setting fixes the code that is typed later, so both must be the same. The three corners
    // are tapped in order before the field for the code appears.
    Play(R"(
        local-setting cheatsPasscode 4rrow5lit0
        tap "First corner"
        tap "Second corner"
        tap "Third corner"
        wait-for Content/Unlock
        type Content/Code 4rrow5lit0
        tap Unlock
        wait-gone Access
    )");
    ExpectError("Player unit not found in DataManager");
    CheatsTest::Use(CheatsTest::Find("CheatImmortalPlayer"));
    // There is no restart between the unlocking and this duel, so the switch has to reach the new
    // player within the same run.
    Play("tap Play\n wait 25");
    const auto* player = Get<DataManager>().GetData<Legacy::Unit>(Constants::PlayerId);
    ASSERT_TRUE(player);
    EXPECT_TRUE((player->GetAttribute<EffectsTag, ImmortalEffectAttribute>()));
}

}  // namespace game
