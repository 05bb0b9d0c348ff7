/*
 * Starts the game's application and expects its content check to list no mistakes.
 */
#include "engine/content/content.h"

#include <gmock/gmock.h>

#include "tests/game/game_test.h"

namespace game {

using ContentTest = GameTest;

TEST_F(ContentTest, HasNoMistakes) { EXPECT_THAT(application->content->Check(), testing::IsEmpty()); }

}  // namespace game
