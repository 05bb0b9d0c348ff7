/*
 * Restart builds an application with its container and save store on a temporary folder, and End
 * tears it down. The folder and the gathered log outlast both, so a test can write, restart and
 * look at what was loaded.
 */
#pragma once
// A run with a save store, which can end and begin again, and what it logs.
#include <gtest/gtest.h>

#include <algorithm>
#include <optional>

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/scene/container.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_config.h"
#include "game/services/saves/database_manager.h"
#include "tests/temporary_folder.h"

namespace game {

struct SavesFixture : testing::Test {
    TemporaryFolder folder;
    std::optional<Application> application;
    std::vector<std::string> log;
    // Belongs to the container: it is valid from Restart until the next End, and a test must fetch
    // it anew after a restart.
    DatabaseManager* saves = nullptr;

    void SetUp() override { Restart(); }
    // Ends explicitly, since the members would go in reverse order, with the listener before the
    // application.
    ~SavesFixture() override { End(); }

    void Restart(std::string version = "1.0.0") {
        End();
        application.emplace(
            ApplicationSettings{.data = folder.path, .content = "content", .version = std::move(version)});
        _listening = application->log->Listen([this](const LogMessage& message) { log.push_back(message.text); });
        application->container->RegisterObject(Make<DatabaseConfig>());
        application->container->Register<GameManager>();
        application->container->Register<DatabaseManager>();
        Register(*application->container);
        application->container->Build();
        saves = &application->container->Get<DatabaseManager>();
    }
    void End() {
        // The application goes first, so that what it logs while closing is still heard.
        application.reset();
        _listening.reset();
    }
    // Lets a derived fixture add its own objects before the container is built. It is called from
    // SetUp and not from a constructor, so the override is reached.
    virtual void Register(Container&) {}

    void Wait(double seconds) {
        // Whole frames of 0.25 s, rounded up: 0.6 s takes three frames, 0 takes none.
        for (double passed = 0; passed < seconds; passed += 0.25) application->Frame(0.25);
    }
    bool HasLogged(std::string_view part) const {
        return std::any_of(log.begin(), log.end(),
                           [&](const std::string& text) { return text.find(part) != text.npos; });
    }
    std::filesystem::path FileOf(std::string_view key) const { return folder.path / (std::string(key) + ".database"); }

private:
    std::shared_ptr<const void> _listening;
};

}  // namespace game
