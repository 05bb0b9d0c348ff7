/*
 * Gives a first launch its nickname, avatar and cups, and sets the count of games in the session
 * to zero at each creation.
 */
#include "game/startup/entry_point.h"

#include <algorithm>

#include "engine/base/random.h"
#include "engine/base/register.h"
#include "game/services/game_data.h"

namespace game::Legacy {
REGISTER(EntryPoint)

void EntryPoint::OnCreate() {
    if (GameData::Load(GameDataKeys::FirstLaunch)) {
        Random& random = Random::Current();
        GameData::Save(GameDataKeys::Nickname, "Player" + std::to_string(random.Range(1000, 10000)));
        GameData::Save(GameDataKeys::Avatar, 0);
        std::vector<int> cups = GameData::Load(GameDataKeys::K_BCUPS);
        // Negative draws become 0, so roughly half of the entries start empty: -17 gives 0, while
        // 23 stays 23.
        for (int& amount : cups) amount = std::max(random.Range(-40, 40), 0);
        GameData::Save(GameDataKeys::K_BCUPS, cups);
        // Cleared last, so a setup broken off by an exception is repeated at the next start.
        GameData::Save(GameDataKeys::FirstLaunch, false);
    }
    GameData::Save(GameDataKeys::GamesInSession, 0);
}

}  // namespace game::Legacy
