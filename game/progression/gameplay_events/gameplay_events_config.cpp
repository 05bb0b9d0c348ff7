/*
 * Exposes the two lists of unlockable looks to the engine as one registered asset.
 */
#include "game/progression/gameplay_events/gameplay_events_config.h"

#include "engine/base/register.h"

namespace game {

REGISTER(GameplayEventsConfig)
void GameplayEventsConfig::Describe(Fields<GameplayEventsConfig>& fields) {
    FIELDS(_emojiUnlockItems, _costomizayionUnlockItems);
}

}  // namespace game
