/*
 * Fires events at several subscribers, one of which throws, and compares what the others were told
 * and what was logged.
 */
#include "game/services/events/events_manager.h"

#include <gmock/gmock.h>

#include "game/screens/shell/menu_events.h"
#include "game/shop/store/store_events.h"
#include "tests/game/game_test.h"

namespace game {

struct EventsManagerTest : GameTest {
    EventsManager events;
};

TEST_F(EventsManagerTest, TellsEverybodyOfTheSameClassEvenWhenOneFails) {
    ExpectError("Event subscriber failed");
    ExpectError("no button");
    std::string told;
    const Subscription first = events.Subscribe<ButtonUnlockEvent>([&] { told += "first "; });
    Subscription second = events.Subscribe<ButtonUnlockEvent>([&] {
        // It leaves while it is being called, and the one behind it must still get its turn. The
        // capture by reference works because the handler first runs after `second` has been set.
        second.Unsubscribe();
        throw std::runtime_error("no button");
    });
    const Subscription third = events.Subscribe<ButtonUnlockEvent>(
        [&](const ButtonUnlockEvent& event) { told += event.ButtonKey == ButtonsKey::Wall ? "wall " : "other "; });
    const Subscription other = events.Subscribe<PurchaseCompleteEvent>([&] { told += "purchase "; });

    events.Fire(ButtonUnlockEvent{ButtonsKey::Wall});
    events.Fire(ButtonUnlockEvent{ButtonsKey::Shop});
    // Nobody has subscribed to this class, so it adds nothing.
    events.Fire(ReceiveInAppContentEvent{"gems"});
    EXPECT_EQ(told, "first wall first other ");
    // The index counts from 0 and the count leaves out the subscriber of the other class. There is
    // one entry, as the failing one was gone by the second event.
    EXPECT_EQ(log,
              "[SupportDiagnostics] Event subscriber failed; "
              "event=ButtonUnlockEvent; subscriberIndex=1; subscribersCount=3\nno button\n");
}

}  // namespace game
