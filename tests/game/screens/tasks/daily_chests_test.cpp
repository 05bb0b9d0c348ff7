/*
 * Drives the panel of daily chests in the running menu with game-won events and finger scripts,
 * and checks its counter, locks, offer and texts. The helpers share one queue of cases: Win and
 * TakeCases empty it and return what it held, while WatchVideo leaves its cases in it. What a
 * video pays is therefore counted by whichever of those two calls comes next.
 */
#include "game/connection/connection_manager.h"
#include "game/core/localization/localization.h"
#include "game/progression/arenas/arena_events.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/services/events/events_manager.h"
#include "game/tasks/daily_offers_manager.h"
#include "game/ui/loading/loading_manager.h"
#include "tests/game/screens/menu_test.h"

namespace game {
namespace {

struct DailyChestsTest : MenuTest {
    DailyOffersManager& Offers() { return Get<DailyOffersManager>(); }
    // The cases leave the queue, so that no opening covers the panel. It returns how many there were.
    size_t TakeCases() { return std::exchange(Get<CasesManager>().CaseIdToObtainQueue(), {}).size(); }
    size_t Win(int duels) {
        for (int duel = 0; duel < duels; ++duel) Get<EventsManager>().Fire(GameWonEvent{});
        return TakeCases();
    }
    void WatchVideo() {
        Play("wait-for Offer/Watch\n hammer Offer/Watch 5\n wait-for Answers/Yes\n tap Answers/Yes\n wait 0.1");
    }
};

TEST_F(DailyChestsTest, ADayHasThreeGroupsOfWhichVideosOpenTwo) {
    // Seven wins pay five cases, because the first group ends at 5/5. The other two wins are kept
    // and pay as soon as the video opens the second group, hence the 7/10 below.
    EXPECT_EQ(Win(7), 5u);
    Play(R"(
        wait-for Offer/Watch
        expect-text Panel/Wins Wins: 5/5
        expect Chest6/Lock
        tap Offer/Watch
        wait-for Answers/No
        tap Answers/No
        wait 0.5
        expect Chest6/Lock)");
    WatchVideo();
    EXPECT_EQ(TakeCases(), 2u);
    Play("wait-shown Chest7/Won\n wait-shown Chest8/Glow\n expect-text Panel/Wins Wins: 7/10\n expect-not Offer");

    EXPECT_EQ(Win(3), 3u);
    WatchVideo();
    // Ten wins are counted so far, so only chests 11 to 15 can pay. The last four of the nine wins
    // bring nothing.
    EXPECT_EQ(Win(9), 5u);
    Play("wait-shown Chest15/Won\n expect \"All won\"\n expect-text Panel/Wins Wins: 15/15");

    Play(
        "wait 1\n calendar 1 days\n wait-shown Chest1/Glow\n expect-text Panel/Wins Wins: 0/5\n expect-not \"All "
        "won\"");
    EXPECT_EQ(Win(6), 5u);
    WatchVideo();  // The new day's tasks hear of the token later than the panel does.
    TakeCases();
    Play("wait-shown Chest7/Glow\n wait-shown Chest6/Won\n expect-text Panel/Wins Wins: 6/10");
}

TEST_F(DailyChestsTest, FollowsTheArenaAndTheLanguageWhileItIsShown) {
    Get<ArenaManager>().ForceUnlockArena();
    Play("wait 0.1\n expect-text Panel/Place Arena 2");
    Localization::SetLanguage("RU");
    Play("wait 0.1\n expect-text Panel/Place Арена 2\n expect-text Panel/Wins Победы: 0/5");
}

TEST_F(DailyChestsTest, ReplaysTheLastChestOfTheSecondGroupAfterItsDuel) {
    // Five wins pay at once and four after the video, which leaves chest 10 for the duel that is
    // won in the gameplay scene.
    Win(9);
    WatchVideo();
    TakeCases();
    LoadingManager& loading = Get<LoadingManager>();
    loading.Load(loading.GameplayLoadingData(), 0).Forget();
    Play("wait-shown \"Player health\"\n wait-gone LoadingScreen");
    Win(1);
    loading.Load(loading.MetaLoadingData(), 0).Forget();
    Play(
        "wait-shown Chest10\n expect-not Chest10/Won\n wait-shown Chest10/Won\n wait-for Offer/Watch\n expect "
        "Chest11/Lock");
    EXPECT_FALSE(Offers().AnimationsBlockedByClaiming);
}

TEST_F(DailyChestsTest, PopupsDoNotWaitForAClaimThatNoSlotReplays) {
    // No claim is under way here. The flag is set by hand, and the panel has to clear it by
    // itself.
    Offers().AnimationsBlockedByClaiming = true;
    Pass(0.1);
    EXPECT_FALSE(Offers().AnimationsBlockedByClaiming);
}

TEST_F(DailyChestsTest, FollowsTheConnection) {
    Get<ConnectionManager>().OnConnectionResult.Raise(false);
    Play("wait 0.1\n expect-not Chest1\n expect-not \"No connection\"");
    Get<ConnectionManager>().OnConnectionResult.Raise(true);
    Play("wait 0.1\n expect Chest1");
}

}  // namespace
}  // namespace game
