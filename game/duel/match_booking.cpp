/*
 * Turns the result of a duel into rewards, counters and analytics. Book works out the earnings,
 * describes the match while the counters are still old, then books everything inside one
 * ProvideAtOnce call and sends the event last. Each booking step runs in its own Try, so the steps
 * don't depend on each other's success. The earnings that it returns are the amounts it set out to
 * grant, whether or not a step failed.
 */
#include "game/duel/match_booking.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/core/constants.h"
#include "game/items/equipments_manager.h"
#include "game/items/inventories_manager.h"
#include "game/opponents/enemy_profile_manager.h"
#include "game/progression/arena_manager.h"
#include "game/progression/cases_manager.h"
#include "game/progression/leagues_manager.h"
#include "game/progression/rewards_manager.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/walls/wall_feature.h"

namespace game {
REGISTER(MatchBooking)

namespace {

constexpr const char* Placement = "match_finished";

// What fails costs the player nothing else.
void Try(const char* what, const std::function<void()>& step) {
    // A std::exception ends here with a log entry that names the step, and the caller goes on with
    // the next one.
    try {
        step();
    } catch (const std::exception&) {
        Log::Exception(std::string("while booking a duel: ") + what);
    }
}

}  // namespace

void MatchBooking::Construct(DatabaseManager& databaseManager, ArenaManager& arenaManager,
                             InventoriesManager& inventoriesManager, RewardsManager& rewardsManager,
                             TokensManager& tokensManager, LeaguesManager& leaguesManager,
                             EquipmentsManager& equipmentsManager, EnemyProfileManager& enemyProfileManager,
                             AnalyticsManager& analyticsManager, CasesManager& casesManager) {
    _databaseManager = &databaseManager;
    _arenaManager = &arenaManager;
    _inventoriesManager = &inventoriesManager;
    _rewardsManager = &rewardsManager;
    _tokensManager = &tokensManager;
    _leaguesManager = &leaguesManager;
    _equipmentsManager = &equipmentsManager;
    _enemyProfileManager = &enemyProfileManager;
    _analyticsManager = &analyticsManager;
    _casesManager = &casesManager;
}

MatchEarnings MatchBooking::Book(bool isVictory, const MatchEarnings& pickedUp) {
    // A loser starts from zero but still gets the arena's pay. With 30 coins picked up and a pay
    // of 100 for a win and 20 for a loss, the winner earns 130 and the loser 20.
    MatchEarnings earnings = isVictory ? pickedUp : MatchEarnings();
    earnings.Money += _arenaManager->GetMoneyPerGame(isVictory)->Amount();
    if (WallFeature::IsEnabled()) earnings.Bricks += _arenaManager->GetBricksPerGame(isVictory)->Amount();

    // Victories and queued cases are logged here and again after the booking, so the two entries
    // show what this duel changed.
    Log::Info(
        Format("[SupportDiagnostics] Match finished; victory={0}; league={1}; victoriesBefore={2}; "
               "queuedCasesBefore={3}",
               isVictory, _arenaManager->SelectedLeagueIndex(), _arenaManager->GetPlayResults(true),
               _casesManager->CaseIdToObtainQueue().size()));
    // If DescribeMatch fails, the event keeps its default values and is still sent, with the score
    // alone filled in.
    GameFinishedParameters event;
    Try("its event", [&] { event = DescribeMatch(isVictory); });  // as it is before the duel counts
    _databaseManager->ProvideAtOnce([&] {
        Try("its end", [&] { _arenaManager->SetMatchStatus(MatchStatus::Finished); });
        Try("the count", [&] { _arenaManager->IncreasePlaysAmount(isVictory); });
        Try("cups", [&] { BookCups(isVictory); });
        Try("coins", [&] { Grant(Constants::SoftCurrencyId, earnings.Money); });
        Try("gems", [&] { Grant(Constants::HardCurrencyId, earnings.Gems); });
        Try("bricks", [&] { Grant(Constants::BricksCurrencyId, earnings.Bricks); });
        Try("tokens", [&] { _tokensManager->RegisterToken(Constants::GiveGameplayMoney, earnings.Money); });
        // This leaves only the lambda. A lost duel still gets its second log entry and its event.
        if (!isVictory) return;
        Try("the league", [&] { _leaguesManager->WinMatch(); });
        Try("the victory", [&] { _analyticsManager->CreateAnalyticsEvent(AnalyticsEventType::DuelWon); });
    });

    Log::Info(Format("[SupportDiagnostics] Match progression updated; victoriesAfter={0}; queuedCasesAfter={1}",
                     _arenaManager->GetPlayResults(true), _casesManager->CaseIdToObtainQueue().size()));
    // The score is read after the cups are booked, while the rest of the event dates from before.
    event.score = static_cast<float>(_arenaManager->CurrentTrophies());
    Try("its event", [&] { KelvaraTessik::OnGameFinished(event); });
    return earnings;
}

GameFinishedParameters MatchBooking::DescribeMatch(bool isVictory) const {
    // The running duel isn't counted yet, hence the 1: after 99 finished games the event says 100.
    // Called after IncreasePlaysAmount, it would be one too high.
    const int32_t duel = _arenaManager->GetTotalGames(GameResult::Total) + 1;
    GameFinishedParameters event{.level = std::to_string(duel), .status = isVictory};
    event.eventContextProperties = _arenaManager->BuildAnalyticsContext();
    event.eventContextProperties["pvpresult"] = isVictory ? "win" : "lose";
    event.eventContextProperties["pvpattempts"] = duel;
    event.eventContextProperties["player_power"] = _equipmentsManager->GetPlayerPower();
    event.eventContextProperties["enemy_power"] = _enemyProfileManager->GetEnemyProfile().Power;
    return event;
}

void MatchBooking::BookCups(bool isVictory) {
    // The amount for a loss is positive too and is subtracted below. Cups never fall below zero: a
    // loss of 8 with 5 cups leaves 0.
    const int32_t change = _arenaManager->GetCupsPerGame(isVictory)->Amount();
    const int32_t cups = _inventoriesManager->GetItemAmount(Constants::TrophiesCurrencyId);
    // A loss stores 0 here, not the negative change.
    _arenaManager->PreviousCupsRewardData.Reward = isVictory ? change : 0;
    _inventoriesManager->SetItemAmount(Constants::TrophiesCurrencyId,
                                       isVictory ? cups + change : std::max(cups - change, 0), Placement);
}

void MatchBooking::Grant(int32_t itemId, int32_t amount) {
    // Nothing is handed out for zero, as when no gems were picked up. The task is started and not
    // awaited, so Book doesn't wait for its result.
    if (amount > 0)
        _rewardsManager->TryReceive(Make<ItemReward>(itemId, amount, Placement), MatchFinishedRewardSource()).Forget();
}

}  // namespace game
