/*
 * Checks that the level reached is kept for each sequence, also across a restart, and that a
 * sequence without levels gives no level data.
 */
#include "game/ui/loading/levels_manager.h"

#include <gtest/gtest.h>

#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {

using LevelsManagerTest = GameTest;

TEST_F(LevelsManagerTest, LevelsAreKeptForEachSequenceAndBeginAgain) {
    const auto config = Authored<LevelsConfig>(R"({ "_levelsDatabaseKey": "Levels", "_sequenceDatabaseKey": "Sequence",
        "_defaultSequenceId": "Duels", "_sequences": { "Duels": [], "Walls": [] } })");
    Add<GameManager>();
    Add<DatabaseManager>();
    Add<LevelsManager>(*config);
    Start();
    // Duels is selected by default. At the end of the test it is still at level 1, so a decrease
    // stops there.
    Get<LevelsManager>().DecreaseLevel();
    Get<LevelsManager>().IncreaseLevel("Walls");
    Get<LevelsManager>().IncreaseLevel("Walls");
    Get<LevelsManager>().SelectSequence("Walls");
    // The config has no Moats, so this choice is ignored and Walls stays selected, at 1 + 2 = 3.
    Get<LevelsManager>().SelectSequence("Moats");
    Restart();
    EXPECT_EQ(Get<LevelsManager>().SelectedSequenceId(), "Walls");
    EXPECT_EQ(Get<LevelsManager>().CurrentLevel(), 3);
    EXPECT_EQ(Get<LevelsManager>().GetCurrentLevelData(), nullptr);
    Get<LevelsManager>().SelectSequence("Duels");
    EXPECT_EQ(Get<LevelsManager>().CurrentLevel(), 1);
}

}  // namespace game
