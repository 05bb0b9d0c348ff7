#pragma once
// Gives the player what a duel has brought: cups, coins, gems and bricks, and whatever counts duels.
//
// All of it is saved in one step with the end of the duel. Killed at any moment, the game holds either everything or a
// duel that was left.
#include <cstdint>
#include <functional>

#include "engine/base/object.h"
#include "game/names.h"
#include "game/publisher_sdk/analytics.h"

namespace game {

class AnalyticsManager;
class ArenaManager;
class CasesManager;
class DatabaseManager;
class EnemyProfileManager;
class EquipmentsManager;
class InventoriesManager;
class LeaguesManager;
class RewardsManager;
class TokensManager;

struct MatchEarnings {
    int32_t Money = 0;
    int32_t Gems = 0;
    int32_t Bricks = 0;
};

class MatchBooking : public Object {
    REFLECTED(MatchBooking, Object)
public:
    // Once for each duel. What was picked up in it belongs to the winner alone. Never throws.
    MatchEarnings Book(bool isVictory, const MatchEarnings& pickedUp);

private:
    void Construct(DatabaseManager& databaseManager, ArenaManager& arenaManager, InventoriesManager& inventoriesManager,
                   RewardsManager& rewardsManager, TokensManager& tokensManager, LeaguesManager& leaguesManager,
                   EquipmentsManager& equipmentsManager, EnemyProfileManager& enemyProfileManager,
                   AnalyticsManager& analyticsManager, CasesManager& casesManager);
    GameFinishedParameters DescribeMatch(bool isVictory) const;
    void BookCups(bool isVictory);
    void Grant(int32_t itemId, int32_t amount);

    DatabaseManager* _databaseManager = nullptr;
    ArenaManager* _arenaManager = nullptr;
    InventoriesManager* _inventoriesManager = nullptr;
    RewardsManager* _rewardsManager = nullptr;
    TokensManager* _tokensManager = nullptr;
    LeaguesManager* _leaguesManager = nullptr;
    EquipmentsManager* _equipmentsManager = nullptr;
    EnemyProfileManager* _enemyProfileManager = nullptr;
    AnalyticsManager* _analyticsManager = nullptr;
    const CasesManager* _casesManager = nullptr;
};

}  // namespace game
