#pragma once
// This fixture runs a headless game with a temporary data folder and only the services that the test names.
//
//     struct TokensTest : GameWith<GameManager, DatabaseManager, TokensManager> {  // in this order
//         TokensManager& tokens = Get<TokensManager>();                            // valid until the next Restart
//     };
//     TEST_F(TokensTest, KeepsTokens) {
//         tokens.RegisterToken(Constants::HeadShot);
//         Pass(60);                                                                // a minute of frames
//         Restart();                                                               // the player leaves and comes back
//         EXPECT_EQ(Get<TokensManager>().GetTokenAmount(Constants::HeadShot), 1);
//     }
//
// A logged error fails the test unless the test announces it: ExpectError("no such item").
//
// A test that needs a config of its own (tests/game/authored.h makes one from a text) derives from GameTest, calls
// Add<TokensManager>(*config) for each service, and then calls Start().
#include <gtest/gtest.h>

#include <functional>
#include <optional>
#include <vector>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/map.h"
#include "engine/content/content_folder.h"
#include "engine/scene/container.h"
#include "game/names.h"
#include "playtest/script/error_watch.h"
#include "tests/temporary_folder.h"

namespace game {

class GameTest : public testing::Test {
protected:
    GameTest() { Begin(); }
    // Ends the game before the members of the test, which it may use. Fails on errors that the test didn't announce.
    void TearDown() override;

    // An error or exception that contains this text must be logged during the test, before or after this call.
    void ExpectError(std::string text) { _errors.Expect(std::move(text)); }
    // The same for an error that may or may not come.
    void AllowError(std::string text) { _errors.Allow(std::move(text)); }

    // Adds a service with the given configs. Without any, the service gets those that content/game_scope.json names.
    template <class Service, class... Given>
    void Add(Given&... given) {
        _services.push_back([&given...](Container& container) {
            if constexpr (sizeof...(Given) == 0) {
                Install(container, TypeOf<Service>());
            } else {
                auto registration = container.Register<Service>();
                (registration.With(given), ...);
            }
        });
    }
    // Adds all services of content/game_scope.json.
    void AddAll();
    // Lets AddAll give this service a config of the test in place of its own.
    template <class Service, class Config>
    void Replace(Config& config) {
        _replacedConfigs[&TypeOf<Service>()] = &config;
    }
    // Initialises all that were added, in that order.
    void Start();
    template <class... Services>
        requires(sizeof...(Services) > 0)
    void Start() {
        (Add<Services>(), ...);
        Start();
    }

    template <class Service>
    Service& Get() {
        return application->container->Get<Service>();
    }

    void Pass(double seconds, double frame = 1.0 / 60);
    // Runs a finger script (docs/finger_scripts.md).
    void Play(const std::string& fingers);

    // The player leaves the game and starts it again, with the same saves, at the same moment of the calendar.
    void Restart();
    // The same, but the game gets no chance to save.
    void KillAndRestart();

    TemporaryFolder folder;
    // Changes count from the next start on.
    ApplicationSettings settings{.data = folder.path, .content = GetContentFolder()};
    std::optional<Application> application;
    std::string log;  // one message a line

private:
    static void Install(Container& container, const Type& service);
    void Begin();
    void End();

    std::vector<std::function<void(Container&)>> _services;
    Map<const Type*, Object*> _replacedConfigs;  // by service
    std::shared_ptr<const void> _listener;
    playtest::ErrorWatch _errors;
};

template <class... Services>
class GameWith : public GameTest {
protected:
    GameWith() { Start<Services...>(); }
};

}  // namespace game
