/*
 * Runs the player's way through the arenas: it restores saved progress, counts duels, and pays for
 * the cups collected. A finished duel goes into the record of the selected arena, then to tokens,
 * events and callbacks, and last into the save queue. Cups take a separate path: a walk along the
 * road unlocks at most one arena, pays the stages between `_lastTrophy` and the cups reached, and
 * moves `_lastTrophy` up with them. Many amounts come from formulas that read the selected arena,
 * so the order of selecting and paying matters.
 */
#include "game/progression/arenas/arena_manager.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/tasks/waits.h"
#include "game/core/formulas/attribute_formula_manager.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/progression/arenas/arena_events.h"
#include "game/progression/arenas/arena_formula_nodes.h"
#include "game/progression/cases/cases_manager.h"
#include "game/publisher_sdk/analytics.h"
#include "game/services/events/events_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/tokens/tokens_manager.h"

namespace game {
namespace {
// Nobody gets so far by playing. An edited save that says so would have the road walked for hours.
constexpr int32_t FarthestArena = 1000;
// The road is walked from arena 0 up to the cups, so this bounds the work, too: at 1000 cups an
// arena it means 1001 arenas at most.
constexpr int32_t MostCups = 1'000'000;
}  // namespace

REGISTER(ArenaManager)

Task<> ArenaManager::InitializeWhenReady() {
    while (!_attributeFormulaManager->FormulasReady()) co_await NextFrame();
    PreviousCupsRewardData = {};
    const auto selected = _databaseManager->Find<int32_t>(_config->LastLeagueIdDatabaseKey);
    SelectArena(selected ? std::clamp(*selected, 0, FarthestArena) : 0);
    // Empty entries are left out because GetTotalGames reads the records without a check. A new
    // game gets a record for each configured arena instead.
    if (const auto saved = _databaseManager->Find<Records>(_config->DatabaseKey)) {
        for (const auto& [arena, record] : *saved)
            if (record) (*_records)[arena] = record;
    } else {
        for (int32_t arena = 0; arena < GetArenaCount(); ++arena) GetRecord(arena);
    }
    if (const auto cups = _databaseManager->Find<int32_t>(_config->LastTrophyDatabaseKey))
        _lastTrophy = std::min(*cups, MostCups);
    // Queued only now that the saved records and cups have been taken over; earlier, the starting
    // values would be queued in their place.
    ProvideArenasInfosToDatabase();
    _isInitialized = true;
    UpdateTrophies();
    ParametersAnalyticsContext::SetProvider([this] { return BuildAnalyticsContext(); });
}

void ArenaManager::ProvideArenasInfosToDatabase() {
    _databaseManager->ProvideByQueue(_config->DatabaseKey, _records);
    _databaseManager->ProvideByQueue(_config->LastTrophyDatabaseKey, _lastTrophy);
}

Json::Map ArenaManager::BuildAnalyticsContext() const {
    // Arenas are counted from 1 here, and the match is the next victory to win: arena 0 with 3
    // victories reports arena 1 and match 4, however many defeats there were.
    const int32_t arena = _selectedLeagueIndex + 1;
    return {{"currentarena", arena}, {"maxarenaindex", arena}, {"currentmatch", GetPlayResults(true) + 1}};
}

// ---- arenas

void ArenaManager::SelectArena(int32_t arena) {
    // The index starts at 0, so without the exception for arena 0 the first selection of a new
    // game would neither be queued nor raise the event.
    if (arena != 0 && arena == _selectedLeagueIndex) return;
    _selectedLeagueIndex = arena;
    _databaseManager->ProvideByQueue(_config->LastLeagueIdDatabaseKey, arena);
    OnArenaSelected.Raise();
}

ArenaDatabaseInfo& ArenaManager::GetRecord(int32_t arena) {
    // Looking up a new arena adds an empty entry, which is filled at once. GetArenaDatabaseInfo
    // only looks, and adds nothing.
    auto& record = (*_records)[arena];
    if (!record) record = Make<ArenaDatabaseInfo>();
    return *record;
}

const ArenaDatabaseInfo* ArenaManager::GetArenaDatabaseInfo(int32_t index) const {
    const auto* record = _records->Find(index);
    return record ? record->get() : nullptr;
}

// ---- duels

int32_t ArenaManager::GetPlayResults(bool isVictory) const {
    const ArenaDatabaseInfo* record = GetCurrentArenaDatabaseInfo();
    if (!record) return 0;
    return isVictory ? record->VictoriesCount() : record->DefeatsCount();
}

int32_t ArenaManager::GetTotalGames(GameResult result) const {
    // Summed in 64 bits, because three records at the limit of 1,000,000,000 already exceed an
    // int32_t. The total adds victories and defeats and does not use the separate count of plays.
    int64_t games = 0;
    for (const auto& [arena, record] : *_records) {
        if (result == GameResult::Win || result == GameResult::Total) games += record->VictoriesCount();
        if (result == GameResult::Lose || result == GameResult::Total) games += record->DefeatsCount();
    }
    return static_cast<int32_t>(std::min<int64_t>(games, ArenaDatabaseInfo::MostDuels));
}

std::shared_ptr<ItemReward> ArenaManager::GetCupsPerGame(bool isVictory) const {
    // Without a context the formula reads the selected arena, so the result changes as soon as the
    // next one is selected.
    const FormulaValue& cups = isVictory ? _config->LeagueCupsPerWinReward : _config->LeagueCupsPerLoseReward;
    return Make<ItemReward>(_config->CupsPerWin->ItemId(), ToInteger(cups.Value()), "arenas_manager_get_cups_per_game");
}

std::shared_ptr<ItemReward> ArenaManager::GetMoneyPerGame(bool isVictory) const {
    // Only a win goes through the formula; the coins of a loss are the same in every arena.
    const int32_t coins =
        isVictory ? ToInteger(_config->LeagueMoneyPerWinReward.Value()) : _config->MoneyPerLose->Amount();
    return Make<ItemReward>(_config->MoneyPerWin->ItemId(), coins, "arenas_manager_get_money_per_game");
}

std::shared_ptr<ItemReward> ArenaManager::GetBricksPerGame(bool isVictory) const {
    const int32_t bricks =
        isVictory ? ToInteger(_config->ArenaBricksPerWinReward.Value()) : _config->BricksPerLose->Amount();
    return Make<ItemReward>(_config->BricksPerWin->ItemId(), bricks, "arenas_manager_get_bricks_per_game");
}

void ArenaManager::SetMatchStatus(MatchStatus status) {
    _databaseManager->ProvideByQueue(MatchStatusKey(),
                                     std::string(status == MatchStatus::Started ? "Started" : "Finished"));
}

void ArenaManager::ForgetLastDuel() {
    // The count of defeats in a row stays as it is, so showing the menu does not break a streak.
    PreviousCupsRewardData = {};
    _showYouAreLoser = _canShowQuickBoost = false;
}

void ArenaManager::IncreasePlaysAmount(bool isVictory) {
    constexpr int LosesInARowForLoser = 2;
    // Counted first, so that the listeners called below already see the new result.
    GetRecord(_selectedLeagueIndex).IncreasePlaysAmount(isVictory);
    _tokensManager->RegisterToken(Constants::PlayGame);
    _showYouAreLoser = false;
    _canShowQuickBoost = false;
    if (isVictory) {
        _tokensManager->RegisterToken(Constants::WinGame);
        _losesInARow = 0;
        _eventsManager->Fire(GameWonEvent());
    } else {
        // The count restarts at two: of four defeats in a row, the second and the fourth set the
        // flag, and the third does not.
        if (++_losesInARow == LosesInARowForLoser) {
            _losesInARow = 0;
            _showYouAreLoser = true;
        }
        _canShowQuickBoost = _selectedLeagueIndex > 0;
    }
    OnMatchPlayed.Raise(isVictory, [isVictory](int index, int count) {
        Log::Error(Format(
            "[SupportDiagnostics] Match played callback failed; result={0}; callbackIndex={1}; callbacksCount={2}",
            isVictory, index, count));
    });
    ProvideArenasInfosToDatabase();
}

int32_t ArenaManager::GetEnemyDifficulty(int32_t index) const {
    // Any index but 0 counts as the last victory.
    const FormulaValue& value = index == 0 ? _config->LeagueMinEnemyDifficulty : _config->LeagueMaxEnemyDifficulty;
    return std::clamp(ToInteger(value.Value()), 0, 100);
}

// ---- the road

int32_t ArenaManager::CurrentTrophies() const {
    return std::min(_inventoriesManager->GetItemAmount(Constants::TrophiesCurrencyId), MostCups);
}

int32_t ArenaManager::GetRequiredCupsPerLevel(int32_t arena) const {
    constexpr int32_t Otherwise = 1000;
    // Makes the formula answer for this arena instead of the selected one.
    const FormulaContext context = FormulaContext().Set<GetArenaLevel>(static_cast<float>(arena));
    const int32_t cups = ToInteger(_config->ArenaRequiredTotalCups.GetValueWithContext(context));
    // The result is at least 1 in every case. GetStages divides by it, and the loops along the
    // road end only because each arena adds cups.
    return cups > 0 ? cups : Otherwise;
}

int32_t ArenaManager::GetFirstCup(int32_t arena) const {
    // Adds up the arenas below this one, so arena 0 begins at 0. With 1000 cups for each, arena 2
    // begins at 2000.
    int32_t cups = 0;
    while (--arena >= 0) cups += GetRequiredCupsPerLevel(arena);
    return cups;
}

bool ArenaManager::CanUnlockArena(int32_t cups) {
    GetRecord(_selectedLeagueIndex).SetIsUnlocked(true);
    // If arena 0 takes 1000 cups, 999 do not reach arena 1 and 1000 do.
    return cups >= GetFirstCup(_selectedLeagueIndex + 1);
}

bool ArenaManager::TryUnlockArenas(int32_t cups) {
    if (!CanUnlockArena(cups)) return false;
    ForceUnlockArena();
    return true;
}

std::vector<ArenaManager::Stage> ArenaManager::GetStages(int32_t arena, int32_t firstCup) const {
    const auto& lists = _config->IntermediateABRewards;
    const int32_t span = GetRequiredCupsPerLevel(arena);
    std::vector<Stage> stages;
    for (const auto& list : lists) {
        // The list is not added yet, so `stages.size()` is its index. For an arena from 2000 to
        // 3000, a stage at 2500 gets the progress 0.5.
        const int32_t cups = GetStageCups(firstCup, firstCup + span, stages.size(), lists.size());
        Stage& stage = stages.emplace_back(cups, static_cast<float>(cups - firstCup) / static_cast<float>(span));
        // The stage may be paid while another arena is selected; the context keeps the amount that
        // of its own arena.
        stage.context.Set<GetArenaLevel>(static_cast<float>(arena));
        stage.reward = FindStageReward(list, arena);
    }
    return stages;
}

std::vector<ArenaManager::Stage> ArenaManager::GetStagesUpTo(int32_t cups) const {
    std::vector<Stage> all;
    // The last arena comes in whole, so callers must leave out stages above the cups. At 1000 cups
    // an arena, 1500 cups give the stages of arenas 0 and 1, some of which may lie beyond 1500.
    for (int32_t arena = 0, firstCup = 0; firstCup <= cups; firstCup += GetRequiredCupsPerLevel(arena++))
        std::ranges::move(GetStages(arena, firstCup), std::back_inserter(all));
    return all;
}

std::shared_ptr<IReward> ArenaManager::GetReward(const Stage& stage) {
    // Only item rewards are rebuilt with an amount for the arena. Other rewards, and none, are
    // passed on as configured.
    const auto item = Cast<ItemReward>(stage.reward);
    if (!item) return stage.reward;
    return Make<ItemReward>(item->ItemId(), item->GetValueWithContext(stage.context), item->PlacementInfo());
}

void ArenaManager::TryGetArenaReward(int32_t currentTrophy) {
    // Cups lost since the last payment do not lower the mark, because a walk never starts with
    // fewer than `_lastTrophy`. The flag keeps a second walk from paying the same stages while the
    // first one waits.
    if (!_isWalking) WalkRoad(std::max(currentTrophy, _lastTrophy)).Forget();
}

Task<> ArenaManager::WalkRoad(int32_t cups) {
    _isWalking = true;
    // Clears the flag however the walk ends, also by an exception; left set, it would block every
    // later walk.
    const ScopeGuard end([this] { _isWalking = false; });
    Log::Info(
        Format("[SupportDiagnostics] Progression reward check started; currentTrophy={0}; lastTrophy={1}; arena={2}",
               cups, _lastTrophy, _selectedLeagueIndex));
    if (CanUnlockArena(cups)) {
        // An arena is paid only when the next one is unlocked, so no save may hold one without the other.
        Task<> payment;
        // Unlocking must come first, because the payment looks up the arena before the newly
        // selected one. The lambda is no coroutine, so it hands the task out to be awaited below.
        _databaseManager->ProvideTogether([&] {
            TryUnlockArenas(cups);
            payment = RewardForArenaCompletion();
        });
        co_await payment;
        OnArenaRewardClaimed.Raise();
    }
    // Taken before the loop moves `_lastTrophy`, so that two stages at the same cups are both
    // paid. With 400 paid and 1000 reached, the stages at 500, 750 and 1000 are due, and one at
    // 250 is not.
    const int32_t paid = _lastTrophy;
    for (const Stage& stage : GetStagesUpTo(cups)) {
        if (stage.cups > cups || stage.cups <= paid) continue;
        if (!Is<ItemReward>(stage.reward.get()))
            Log::Info(Format("[SupportDiagnostics] Progression reward reached; threshold={0}; rewardType={1}",
                             stage.cups, stage.reward ? stage.reward->GetType().name : "null"));
        co_await _rewardsManager->TryReceive(GetReward(stage), InventoryRewardSource());
        // Moved after each stage, so a walk that breaks off later resumes behind the last one
        // paid.
        RememberPaid(stage.cups);
        OnArenaRewardClaimed.Raise();
    }
    RememberPaid(cups);
    Log::Info(Format("[SupportDiagnostics] Progression reward check completed; lastTrophy={0}", _lastTrophy));
}

Task<> ArenaManager::RewardForArenaCompletion() {
    // Adding the number of arenas keeps the index from going below 0. On a road of 4 arenas,
    // selected arena 4 asks for index 4 + 4 - 1 = 7, which is the fourth arena again.
    const AreaCompletionRewardSource source{_config->GetPreviousArenaId(_selectedLeagueIndex)->Id()};
    if (co_await _rewardsManager->TryReceive(_config->ArenaCompleteReward, source))
        _tokensManager->RegisterToken(Constants::ClaimArenaRewardTokenId);
}

void ArenaManager::RememberPaid(int32_t cups) {
    _lastTrophy = cups;
    ProvideArenasInfosToDatabase();
}

bool ArenaManager::CanGetArenaReward() {
    const int32_t cups = std::max(_lastTrophy, CurrentTrophies());
    return std::ranges::any_of(GetStagesUpTo(cups),
                               [&](const Stage& stage) { return stage.cups <= cups && stage.cups > _lastTrophy; }) ||
           CanUnlockArena(cups);
}

bool ArenaManager::CanGetArenaReward(float modifier, std::shared_ptr<IReward>& reward, float& progress) const {
    const int32_t cups = std::max(_lastTrophy, CurrentTrophies());
    // A stage at or below the paid mark is not near. With a `way` of 1000 and a `modifier` of 0.2,
    // a stage at 1000 is near from 800 cups on.
    const auto isNear = [&](int32_t stage, int32_t way) {
        return static_cast<float>(stage) - static_cast<float>(way) * modifier <= static_cast<float>(cups) &&
               stage > _lastTrophy;
    };
    // Arenas are tried in the order of the road, and the stages of each before its end; the first
    // match is returned.
    for (int32_t arena = 0, firstCup = 0; firstCup <= cups; ++arena) {
        const int32_t span = GetRequiredCupsPerLevel(arena);
        for (const Stage& stage : GetStages(arena, firstCup))
            if (stage.cups <= cups + 1 && isNear(stage.cups, span)) {
                reward = stage.reward;
                progress = stage.progress;
                return true;
            }
        firstCup += span;
        if (isNear(firstCup, firstCup)) {
            reward = _config->ArenaCompleteReward;
            progress = 1;
            return true;
        }
    }
    reward = nullptr;
    progress = 0;
    return false;
}

std::vector<std::shared_ptr<IReward>> ArenaManager::TryGetForceArenaReward(CasesManager& casesManager) {
    std::vector<std::shared_ptr<IReward>> rewards;
    const int32_t paid = _lastTrophy;
    // The current cups count here, without the paid mark as a floor. If they have dropped below
    // it, no stage is due.
    const int32_t cups = CurrentTrophies();
    for (const Stage& stage : GetStagesUpTo(cups)) {
        if (stage.cups > cups || stage.cups <= paid) continue;
        const std::shared_ptr<IReward> reward = GetReward(stage);
        if (const auto cases = Cast<CaseReward>(reward)) {
            // Each of the `Amount()` cases is opened on its own, so a reward of 3 cases adds the
            // contents of three openings.
            for (int32_t i = 0; i < cases->Amount(); ++i)
                std::ranges::move(casesManager.OpenCaseSpecific(cases->CaseId()), std::back_inserter(rewards));
        } else if (Is<ItemReward>(reward.get())) {
            _rewardsManager->TryReceive(reward, InventoryRewardSource()).Forget();
            rewards.push_back(reward);
        } else if (reward) {
            break;  // The stage stays due, and the road pays it when it is shown.
        }
        // A stage without a reward gets here, too, and counts as paid. Unlike a walk, this leaves
        // the mark at the last stage: 600 cups with stages at 250 and 500 leave it at 500.
        RememberPaid(stage.cups);
        OnArenaRewardClaimed.Raise();
    }
    ProvideArenasInfosToDatabase();
    return rewards;
}

// ---- for developers

void ArenaManager::ForceUnlockArena() {
    // TryUnlockArenas comes through here as well, so a change also affects normal play. The record
    // is unlocked before the arena is selected, so listeners of OnArenaSelected find it ready.
    const int32_t next = _selectedLeagueIndex + 1;
    GetRecord(next).SetIsUnlocked(true);
    _tokensManager->RegisterToken(Constants::ArenaUp);
    SelectArena(next);
}

void ArenaManager::ForceCompleteCurrentArena() {
    // Asked before the next arena is selected, while the formula still gives the cups of this one.
    const auto cups = GetCupsPerGame(true);
    // With 10 victories required and 7 won, this adds 3. They go straight into the record, without
    // the tokens, events and callbacks of a played duel.
    for (int32_t missing = GetRequiredVictories() - GetPlayResults(true); missing > 0; --missing) {
        GetRecord(_selectedLeagueIndex).IncreasePlaysAmount(true);
        _inventoriesManager->AddItem(cups->ItemId(), cups->Amount(), "cheat_skip_arena");
    }
    ForceUnlockArena();
    ProvideArenasInfosToDatabase();
}

void ArenaManager::ForceRevertToPreviousArena() {
    const int32_t previous = std::max(_selectedLeagueIndex - 1, 0);
    // From arena 3 this empties records 3 and 2, and then 2 is selected. In arena 0 both are the
    // same, and the selection stays. The player's cups and the paid mark are not touched.
    for (const int32_t arena : {previous, _selectedLeagueIndex}) (*_records)[arena] = Make<ArenaDatabaseInfo>();
    if (previous != _selectedLeagueIndex) SelectArena(previous);
    ProvideArenasInfosToDatabase();
}

}  // namespace game
