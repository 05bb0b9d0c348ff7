#pragma once
// The older tournament, which the weekly leagues have replaced. The player competes for cups with 99 bots for a few
// days, his rank earns coins, and the next tournament begins at once. Its state lives in the settings store.
//
// Nothing in the game starts it. `./play --show samples/tournament` shows its board.
#include <array>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/date_time.h"
#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace game {
class InventoriesManager;
}

namespace game::Legacy {

struct RewardTier {
    int32_t maxRankInclusive = 0;
    int32_t coins = 0;

    static void Describe(Fields<RewardTier>& fields);
};

struct LeaderboardEntry {
    std::string name;
    int32_t iconIndex = 0;
    int32_t cups = 0;
    bool isPlayer = false;
};

class TournamentCore : public Component {
    REFLECTED(TournamentCore, Component)
    static void Describe(Fields<TournamentCore>& fields);

public:
    static constexpr size_t BOT_COUNT = 99;

    // The rank is that of the last tournament that was settled, or -1.
    using SettleCallback = std::function<void(bool isSettled, int32_t totalCoins, int32_t lastRank)>;

    // Reads the stored tournament or joins one that is under way, and settles those that have ended. All other
    // operations need it to have ended.
    Task<> Initialize();
    Task<> TrySettleFromNetwork(SettleCallback callback);

    // The best come first, and the player stands above the bots that have as many cups.
    std::vector<LeaderboardEntry> GetBoard() const;
    int32_t GetPlayerRank() const;  // from 1
    TimeSpan GetTimeLeftUtc(std::optional<DateTime> now = {}) const;
    const std::vector<RewardTier>& RewardTiers() const { return rewardTiers; }

    // A negative number takes cups away, down to 0.
    void IncrementPlayerCups(int32_t cups);

private:
    struct BotState {
        std::string name;
        int32_t iconIndex = 0;
        int32_t cups = 0;
    };

    void Construct(Needs needs) { needs(_inventoriesManager); }
    static Task<DateTime> GetNetworkUtc();
    TimeSpan GetDuration() const { return TimeSpan::FromDays(durationDays); }
    void LoadDates(DateTime now);
    void LoadBots();

    bool TrySettle(DateTime now, int32_t& totalCoins, int32_t& lastRank);
    void BeginNextTournament();
    int32_t EvaluateReward(int32_t rank) const;
    void SimulateBotsProgress(double hours);

    void SaveDates() const;
    void SaveLastSeen() const;
    void SaveBotCups() const;

    float durationDays = 4;
    float botMinCupsPerHour = 0, botMaxCupsPerHour = 2;
    int32_t maxRolloversPerLogin = 200;  // One call settles at most so many tournaments.
    std::vector<RewardTier> rewardTiers;

    InventoriesManager* _inventoriesManager = nullptr;

    int32_t playerCups = 0;
    std::array<BotState, BOT_COUNT> _bots;
    DateTime _start, _end, _lastSeen;  // in UTC
};

}  // namespace game::Legacy
