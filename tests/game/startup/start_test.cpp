/*
 * Runs the start of the game from the first scene up to the initialised services and reads its
 * progress from the log. The services wait for the publisher kit and for the player's answer about
 * notifications, and the tests hold back one or the other to see when the start goes on. A
 * separate test asks the container for the services of the game scope one by one.
 */
#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "engine/device/notifications.h"
#include "engine/scene/scenes.h"
#include "game/publisher_sdk/publisher_kit.h"
#include "game/services/installer.h"
#include "game/startup/game_scope.h"
#include "tests/game/game_test.h"

namespace game {

using testing::HasSubstr;
using testing::Not;

// A service without a role is created at its first use, so a dependency that the list lacks would show only then.
TEST_F(GameTest, EveryServiceOfTheScopeCanBeCreated) {
    AddAll();
    Start();
    const Injector injector(*application->container);
    for (const Installer* installer : Content::Load<GameScope>("game_scope").GetInstallers()) {
        // A service is looked up by its first interface; the name in the message tells which one
        // can't be created.
        const Type& service = *installer->GetService();
        EXPECT_TRUE(injector.Find(service.interfaces.front().interface)) << service.name;
    }
}

struct StartTest : GameTest {
    StartTest() { application->scenes->Load(Content::Load<SceneObject>("scenes/first")); }
};

TEST_F(StartTest, TheFirstSceneThenTheBootstrapThenAllServicesInOrder) {
    // Holds the kit back, so five seconds pass without the services being initialised. Initialize
    // then lets the start finish at once, with no further pass.
    PublisherKit::Current().Delay();
    Pass(5);
    EXPECT_THAT(log, HasSubstr("First scene\n[Start] Bootstrap\n"));
    EXPECT_THAT(log, Not(HasSubstr("initialised")));
    EXPECT_EQ(application->scenes->Find("First scene"), nullptr);
    PublisherKit::Current().Initialize();
    EXPECT_THAT(log, HasSubstr("[Start] initialised: "));
}

TEST_F(StartTest, WaitsForThePlayerWhoIsAskedToPermitNotifications) {
    // One row is one start of the game, with moments in seconds. Without a question it goes on
    // after about 2 seconds; a question left unanswered holds it until about 30.
    struct Case {
        const char* what;
        double asked, answered;  // when the question takes the focus and gives it back; 0: never
        double permitted;
        double starts;
    };
    const Case cases[] = {
        {"nobody is asked", 0, 0, 0, 2},        {"refuses", 1, 9, 0, 9},
        {"never answers", 1, 0, 0, 30},         {"permits it from elsewhere", 0, 0, 1.5, 1.5},
        {"permits it, still away", 1, 0, 5, 5},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        KillAndRestart();
        log.clear();
        application->scenes->Load(Content::Load<SceneObject>("scenes/first"));
        auto& notifications = application->container->GetOrRegister<Notifications>();
        notifications.isPermitted = false;
        double time = 0;
        // True in just one step, the one that begins at or before the moment and ends after it, so
        // the focus isn't raised twice. A moment of 0 is not reached.
        const auto reaches = [&](double moment) { return moment > 0 && time <= moment && moment < time + 0.1; };
        // The limit of 60 ends the loop if the services don't start, and the comparison below then
        // fails.
        for (; log.find("initialised") == log.npos && time < 60; time += 0.1) {
            if (reaches(c.asked)) application->OnFocus.Raise(false);
            if (reaches(c.answered)) application->OnFocus.Raise(true);
            if (reaches(c.permitted)) notifications.isPermitted = true;
            Pass(0.1, 0.1);
        }
        // Leaves room for a few steps of 0.1: a refusal at 9 may start the game between 8.65 and
        // 9.35.
        EXPECT_NEAR(time, c.starts, 0.35);
    }
}

}  // namespace game
