/*
 * Prepares a player who is well into the game and moves him between the menu and duels for the
 * tests. Both ways are loops that look at what is shown, make one cautious move and look again, up
 * to a fixed number of moves. PlayDuel joins them: it enters a duel, ends it by force and returns
 * to the menu.
 */
#include "tests/game/mishaps/veteran_test.h"

#include "engine/ui/ui.h"
#include "game/duel/game_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tutorial/tutorial_manager.h"

namespace game {
namespace {

constexpr int MostMoves = 300;
constexpr size_t MostCases = 5;  // A save with a million cups earns hundreds, and the player opens only these.
// The taps are conditional, so the same steps suit whatever window happens to be open.
constexpr const char* Move = R"(
    tap-if-there Access/Window/Close
    tap-if-there Notice/Button
    tap-if-there Winners/Window/Content/Claim
    play-on)";

bool IsPressable(std::string_view name) {
    const auto element = Ui::Current().FindShown(name);
    return element && element->pressable;
}

}  // namespace

// The gifts come before the purchase, upgrade, duel and wall job that build on them. The restart
// comes last, so a test begins with a freshly started game.
VeteranTest::VeteranTest() {
    AddAll();
    Start();
    Play(R"(
        date 2026-03-02
        given tutorial Game Tutorial
        given arena 3
        given wall 1
        given wins 8
        given worn Kestrel 12
        given item Peppermill
        given item Stovepipe
        given item ExpItemId 400
        given item BricksCurrencyId 300
        given item SoftCurrencyId 5000
        given item HardCurrencyId 500
        wait-for-menu
        tap-through)");
    Play(BuyGems);
    Get<UpgradeManager>().TryUpgrade(UID::Hash("Kestrel"), false).Forget();
    PlayDuel();
    Play(R"(
        tap ButtonsPanel/Wall
        wait-for WallSlot_1_0
        wait 0.7
        tap WallSlot_1_0
        wait 0.5
        tap Confirm
        restart
        wait-for-menu)");
}

// Gives null when there is no duel, and the callers use that as their test.
Legacy::GameManager* VeteranTest::FindDuel() {
    return Get<DataManager>().GetData<Legacy::GameManager>(Legacy::GameManager::Id);
}

// The tutorial's duel doesn't count, because it must be fought out.
bool VeteranTest::IsFighting() {
    return FindDuel() && Ui::Current().FindShown("Hud/Scope") &&
           Get<TutorialManager>().IsTutorialSequenceCompleted("Game Tutorial");
}

// Does nothing outside a fight, so GoHome can call it on every move.
void VeteranTest::FinishDuel(bool isVictory) {
    if (IsFighting()) FindDuel()->ForceFinishGame(isVictory);
}

void VeteranTest::GoHome() {
    for (int move = 0; !IsPressable("Safe/Play"); ++move) {
        if (move == MostMoves) return Play("expect \"a way home\"");
        FinishDuel(true);
        CasesManager& cases = Get<CasesManager>();
        // Cases leave from the back until 5 remain, so those at the front are still opened. This
        // is repeated on each move, since a finished duel or claimed reward may add more.
        while (cases.CaseIdToObtainQueue().size() > MostCases)
            cases.RemoveCaseFromQueue(CaseRef(cases.CaseIdToObtainQueue().back()));
        Play(Move);
    }
}

void VeteranTest::VisitScreens() {
    for (const char* button : {"ButtonsPanel/Shop", "ButtonsPanel/Inventory", "ButtonsPanel/Wall",
                               "ButtonsPanel/Leagues", "Home/Safe/Tasks"}) {
        // Each visit starts from home, because the previous button may have led to another screen.
        ASSERT_NO_FATAL_FAILURE(GoHome());
        Play(std::string("tap-if-there ") + button + "\n wait 0.6");
    }
}

void VeteranTest::EnterDuel() {
    ASSERT_NO_FATAL_FAILURE(GoHome());
    for (int move = 0; !IsFighting(); ++move) {
        if (move == MostMoves) return Play("expect \"a way into a duel\"");
        // Once a duel exists, it only waits for the fight to begin; before that, it keeps making
        // moves from the menu.
        Play(FindDuel() ? "wait 0.5" : Move);
    }
}

void VeteranTest::PlayDuel(bool isVictory) {
    // A fatal failure only leaves the function it occurs in, so it must be passed on here, or the
    // drag would go to the wrong screen.
    ASSERT_NO_FATAL_FAILURE(EnterDuel());
    Play("drag 270 480 280 470 0.3\n wait 2");
    FinishDuel(isVictory);
    GoHome();
}

}  // namespace game
