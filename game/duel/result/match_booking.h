#pragma once
// Gives the player what a duel has brought: cups, coins, gems and bricks, and whatever counts duels.
//
//     booking.SaveInOneStep([&] {
//         booking.MarkFinished();
//         booking.Book(earnings, placement);
//     });
//
// All of it is saved in one step with the end of the duel. Killed at any moment, the game holds either everything or a
// duel that was left.
#include <cstdint>
#include <functional>

#include "engine/base/object.h"
#include "game/items/inventories/placement_info.h"
#include "game/names.h"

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
struct GameFinishedParameters;

struct MatchEarnings {
    bool Victory = false;
    int32_t Cups = 0;  // that the player wins or loses; never below 0
    int32_t Money = 0;
    int32_t Gems = 0;
    int32_t Bricks = 0;
};

// The rarities of the cases that wait to be opened.
struct QueuedCases {
    bool containsCommonCase = false;
    bool containsUncommonCase = false;
    bool containsSuperCase = false;
    bool containsRareCase = false;
    bool containsEpicCase = false;
};

class MatchBooking : public Object {
    REFLECTED(MatchBooking, Object)
public:
    // Writes all that `change` saves in one step. A duel is never undone: when the saves can't be written, the failure
    // is logged and they wait in the queue.
    void SaveInOneStep(const std::function<void()>& change);

    void MarkFinished();
    // Call it once for each duel. A step that fails is logged and costs the player nothing else. Returns the cases that
    // waited when the duel had been counted.
    QueuedCases Book(const MatchEarnings& earnings, const PlacementInfo& placement);

private:
    void Construct(Needs needs) {
        needs(_databaseManager, _arenaManager, _inventoriesManager, _rewardsManager, _tokensManager, _leaguesManager,
              _equipmentsManager, _enemyProfileManager, _analyticsManager, _casesManager);
    }
    GameFinishedParameters DescribeMatch(bool isVictory) const;
    QueuedCases FindQueuedCases() const;
    void WinCups(int32_t cups, const PlacementInfo& placement);
    void LoseCups(int32_t cups, const PlacementInfo& placement);
    void Grant(int32_t itemId, int32_t amount, const PlacementInfo& placement);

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
