// Adverts and a store that close without a word, on each screen of the menu that asks them.
#include "game/progression/arenas/arena_events.h"
#include "game/progression/cases/cases_manager.h"
#include "game/services/events/events_manager.h"
#include "tests/game/screens/wall/wall_screen_test.h"

namespace game {

struct UnansweredTest : WallScreenTest {
    // The button asks for a video or for money. After a return it does so a second time.
    void ExpectUsable(const std::string& open, const std::string& button) {
        SCOPED_TRACE(button);
        // A button asks either the store or the adverts, so both get the same two answers in the
        // same order: silence for the first tap, a refusal for the second.
        store().replies = {{TestStore::Answer::Silence}, {TestStore::Answer::Cancel}};
        adverts().replies = {{.silence = TestAdverts::Never}, {.isWatched = false}};
        Play(open + "\n wait 0.5\n wait-for " + button + "\n tap " + button +
             "\n wait 1\n pause\n resume\n wait 10.5\n wait-for " + button + " 1\n tap " + button +
             "\n wait 1\n wait-for " + button + " 1\n expect-not KitWindow");
        // Four replies were queued and one service is used, so two taps that both got through
        // leave two. Three left would mean that the second tap asked for nothing.
        EXPECT_EQ(store().replies.size() + adverts().replies.size(), 2u);
    }
};

TEST_F(UnansweredTest, EveryButtonCanBePressedAgainAfterAReturn) {
    Give(UID::Hash("Longwatch"), 1);
    Get<EquipmentsManager>().EquipItem(TypeOf<MainWeaponAttribute>(), UID::Hash("Longwatch"));
    // The last pair of the table taps the video in the window of slot (2, 0), which is offered for
    // a running job.
    wall().StartUpgrade(2, 0);

    // The first string is the tail of a button's path, the second the head of a script that an
    // item's path completes.
    const std::string offer = "/Window/Content/Price/Buy", shop = "tap ButtonsPanel/Shop\n wait 0.2\n scroll-to ";
    for (const auto& [open, button] : {
             std::pair<std::string, std::string>(shop + "Gems80/Buy", "Gems80/Buy"),
             {shop + "FreeGems/Buy", "FreeGems/Buy"},
             {"open QuickBoostOfferScreen", "QuickBoostOfferScreen" + offer},
             {"open OfferScreen EpicRocketOfferId", "OfferScreen" + offer},
             {"open NoAdsPurchaseScreen", "NoAdsPurchaseScreen" + offer},
             {"open BlackMarketScreen\n wait 0.4\n tap Slots/Item\n tap Cards/Rifle\n"
              "wait-for Slots/Currency\n tap Slots/Currency\n tap Cards/Coins",
              "Price/Buy"},
             {"open CastomizationsCardScreen owned Curls", "Content/Watch"},
             {"tap ButtonsPanel/Wall\n wait-shown WallPreview\n wait 0.7\n tap WallSlot_2_0", "Window/Video"},
         }) {
        ExpectUsable(open, button);
        // Each button is tried in a restarted game, so that a screen left open by one pair doesn't
        // cover the next.
        Restart();
        Play("tap-through");
    }

    // The wins are only announced as events, no duel is played. The queue of cases is emptied
    // before the menu is asked for its offer.
    for (int duel = 0; duel < 5; ++duel) Get<EventsManager>().Fire(GameWonEvent{});
    Get<CasesManager>().CaseIdToObtainQueue().clear();
    ExpectUsable("wait-for-menu", "Offer/Watch");
}

}  // namespace game
