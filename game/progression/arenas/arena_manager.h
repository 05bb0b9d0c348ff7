#pragma once
// The manager keeps the arenas that the player has reached, the duels played in them, and the progress on the road.
//
// The player always fights in the highest unlocked arena, which older names call the selected league. Progress depends
// on the most cups that the player has ever had, and each stage of the road pays its reward once.
#include "engine/base/event.h"
#include "engine/scene/container.h"
#include "engine/tasks/task.h"
#include "game/progression/arenas/arena_config.h"
#include "game/services/events/counted_event.h"

namespace game {

class AttributeFormulaManager;
class CasesManager;
class DatabaseManager;
class EventsManager;
class InventoriesManager;
class RewardsManager;
class TokensManager;

enum class GameResult : int32_t { Win, Lose, Total };
// `Started` in the menu: the player left during a duel.
enum class MatchStatus : int32_t { Started, Finished };

// The cups that the last duel of this run gave, for the menu to show. They are 0 after a loss.
struct PreviousCupsRewardData {
    int32_t Reward = 0;
};

class ArenaManager : public Object, public IInitializable {
    REFLECTED(ArenaManager, Object, IInitializable)
public:
    Event<> OnArenaSelected{Failures::Logged};
    Event<> OnArenaRewardClaimed{Failures::Logged};  // a stage of the road or an arena was paid
    CountedEvent<bool> OnMatchPlayed;                // (isVictory)

    game::PreviousCupsRewardData PreviousCupsRewardData;

    // The manager reads its saves as soon as the formulas are ready.
    void Initialize() override { InitializeWhenReady().Forget(); }
    bool IsInitialized() const { return _isInitialized; }
    // Queues the records of the arenas and LastTrophy.
    void ProvideArenasInfosToDatabase();

    // ---- arenas

    const game::ArenaConfig& ArenaConfig() const { return *_config; }
    int32_t SelectedLeagueIndex() const { return _selectedLeagueIndex; }  // the current arena, from 0
    int32_t GetArenaCount() const { return static_cast<int32_t>(_config->ArenasInfo().size()); }
    // Never none.
    const ArenaInfo* GetArenaInfo(int32_t index) const { return _config->GetArenaId(index); }
    const ArenaInfo* GetCurrentArenaInfo() const { return GetArenaInfo(_selectedLeagueIndex); }
    const ArenaInfo* GetLastArenaInfo() const { return GetArenaInfo(GetArenaCount() - 1); }
    // Selecting the current arena again does nothing, unless it is the first one.
    void SelectArena(int32_t arena);

    // ---- duels

    const ArenaDatabaseInfo* GetArenaDatabaseInfo(int32_t index) const;  // or none
    const ArenaDatabaseInfo* GetCurrentArenaDatabaseInfo() const { return GetArenaDatabaseInfo(_selectedLeagueIndex); }
    int32_t GetPlayResults(bool isVictory) const;    // victories or defeats in this arena
    int32_t GetTotalGames(GameResult result) const;  // in all arenas

    // What a duel in this arena brings. The cups of a defeat are a positive number, too.
    std::shared_ptr<ItemReward> GetCupsPerGame(bool isVictory) const;
    std::shared_ptr<ItemReward> GetMoneyPerGame(bool isVictory) const;
    std::shared_ptr<ItemReward> GetBricksPerGame(bool isVictory) const;

    const std::string& MatchStatusKey() const { return _config->MatchStatusKey; }
    void SetMatchStatus(MatchStatus status);
    // Counts a duel that has ended.
    void IncreasePlaysAmount(bool isVictory);
    // About the last duel of this run.
    bool ShowYouAreLoser() const { return _showYouAreLoser; }  // It was a defeat, as was the duel before it.
    bool CanShowQuickBoost() const { return _canShowQuickBoost; }
    // The menu has shown what the duel brought, and is loaded again without another one.
    void ForgetLastDuel();

    // These describe the opponents of the current arena.
    int32_t GetRequiredVictories() const { return ToInteger(_config->LeagueRequiredVictories.Value()); }
    int32_t GetRecommendedPower() const { return ToInteger(_config->LeagueRecommendedPower.Value()); }
    int32_t GetMinEnemyHealth() const { return ToInteger(_config->LeagueMinEnemyHealth.Value()); }
    int32_t GetEnemyDifficulty(int32_t index) const;  // 0: at the first victory, 1: at the last
    bool IsCurrentArenaComplete() const { return GetPlayResults(true) >= GetRequiredVictories(); }

    // ---- the road

    int32_t CurrentTrophies() const;                        // The player's cups.
    int32_t LastTrophy() const { return _lastTrophy; }      // The road is paid up to this many cups.
    int32_t LastTrophies() const { return _lastTrophies; }  // The cups at the last UpdateTrophies.
    void UpdateTrophies() { _lastTrophies = CurrentTrophies(); }
    int32_t GetFirstCup(int32_t arena) const;
    int32_t GetRequiredCupsPerLevel(int32_t arena) const;  // from its first cup to the next arena

    // Returns whether so many cups reach the next arena. Asking may change the record of the selected arena: it is
    // created when there is none and marked as unlocked. The change is written with the next save.
    bool CanUnlockArena(int32_t cups);
    // Unlocks and selects the next arena when the cups reach it, one arena for each call.
    bool TryUnlockArenas(int32_t cups);

    // Unlocks the next arena and pays all that so many cups have reached. Returns at once, and does nothing while an
    // earlier one goes on.
    void TryGetArenaReward(int32_t currentTrophy);
    // Returns whether TryGetArenaReward would bring anything. When no stage is due it asks CanUnlockArena, so it may
    // change the record of the selected arena, too.
    bool CanGetArenaReward();
    // Finds the next reward and its position in its arena. Returns false unless the player is closer to it than
    // `modifier`, a fraction of the arena's length.
    bool CanGetArenaReward(float modifier, std::shared_ptr<IReward>& reward, float& progress) const;
    // Grants the reward for the arena before the selected one.
    Task<> RewardForArenaCompletion();
    // Pays the stages that a player has reached who has never seen the road, and returns their items, with the cases
    // opened. It unlocks no arena, and it stops before a reward that is neither an item nor a case.
    std::vector<std::shared_ptr<IReward>> TryGetForceArenaReward(CasesManager& casesManager);

    // Describes the player's progress for analytics events.
    Json::Map BuildAnalyticsContext() const;

    // ---- for developers

    void ForceUnlockArena();
    void ForceCompleteCurrentArena();
    void ForceRevertToPreviousArena();

private:
    using Records = Map<int32_t, std::shared_ptr<ArenaDatabaseInfo>>;  // by arena

    // Something to reach on the road.
    struct Stage {
        int32_t cups;
        float progress;  // through its arena
        FormulaContext context;
        std::shared_ptr<IReward> reward;  // or none
    };

    void Construct(Needs needs) {
        needs(_config, _databaseManager, _rewardsManager, _eventsManager, _inventoriesManager, _attributeFormulaManager,
              _tokensManager);
    }
    Task<> InitializeWhenReady();

    ArenaDatabaseInfo& GetRecord(int32_t arena);  // a new one when there is none

    std::vector<Stage> GetStages(int32_t arena, int32_t firstCup) const;
    // Returns the stages of all arenas that begin at this many cups or fewer.
    std::vector<Stage> GetStagesUpTo(int32_t cups) const;
    // What the stage gives, with the amounts of its arena.
    static std::shared_ptr<IReward> GetReward(const Stage& stage);
    Task<> WalkRoad(int32_t cups);
    void RememberPaid(int32_t cups);

    const game::ArenaConfig* _config = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    RewardsManager* _rewardsManager = nullptr;
    EventsManager* _eventsManager = nullptr;
    InventoriesManager* _inventoriesManager = nullptr;
    const AttributeFormulaManager* _attributeFormulaManager = nullptr;
    TokensManager* _tokensManager = nullptr;

    std::shared_ptr<Records> _records = std::make_shared<Records>();
    int32_t _selectedLeagueIndex = 0;
    int32_t _lastTrophy = 0;
    int32_t _lastTrophies = 0;
    int _losesInARow = 0;
    bool _showYouAreLoser = false;
    bool _canShowQuickBoost = false;
    bool _isWalking = false;
    bool _isInitialized = false;
};

}  // namespace game
