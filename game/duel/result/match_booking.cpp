/*
 * Books a finished duel: progress, cups, currencies, and the analytics event that describes it.
 * Book fixes the order, since some values must be read before the duel is counted and others
 * after. Most steps run through Try, so that one failure is logged and the rest still follow. The
 * result tells the final screen which rarities are waiting in the case queue. Callers wrap the
 * booking in SaveInOneStep to have its changes provided together.
 */
#include "game/duel/result/match_booking.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/progression/leagues/leagues_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/wall_meta/wall_feature.h"
#include "game/wall_meta/wall_manager.h"

namespace game {
REGISTER(MatchBooking)

namespace {

// What fails costs the player nothing else.
void Try(const char* what, const std::function<void()>& step) {
    try {
        step();
    } catch (const std::exception&) {
        // Only standard exceptions end here; anything else thrown passes through.
        Log::Exception(std::string("while booking a duel: ") + what);
    }
}

}  // namespace

void MatchBooking::SaveInOneStep(const std::function<void()>& change) {
    // The Try sits inside the callback, so ProvideTogether sees it return normally even when the
    // change has thrown.
    _databaseManager->ProvideTogether([&] { Try("its end", change); });
}

void MatchBooking::MarkFinished() {
    _arenaManager->SetMatchStatus(MatchStatus::Finished);
    Log::Info("[SupportDiagnostics] Match status persisted as Finished");
}

QueuedCases MatchBooking::Book(const MatchEarnings& earnings, const PlacementInfo& placement) {
    if (WallManager* wallManager = WallManager::Instance(); wallManager && WallFeature::IsEnabled())
        Try("the wall's count", [&] { wallManager->OnMatchFinished(); });
    Log::Info(
        Format("[SupportDiagnostics] Match finished; victory={0}; league={1}; victoriesBefore={2}; "
               "queuedCasesBefore={3}",
               earnings.Victory, _arenaManager->SelectedLeagueIndex(), _arenaManager->GetPlayResults(true),
               _casesManager->CaseIdToObtainQueue().size()));
    // Declared outside the step: if the description fails, the event is still sent, with little
    // more than its score.
    GameFinishedParameters event;
    Try("the data of its event", [&] { event = DescribeMatch(earnings.Victory); });  // as it is before the duel counts
    Try("the count", [&] { _arenaManager->IncreasePlaysAmount(earnings.Victory); });
    Log::Info(Format("[SupportDiagnostics] Match progression updated; victoriesAfter={0}; queuedCasesAfter={1}",
                     _arenaManager->GetPlayResults(true), _casesManager->CaseIdToObtainQueue().size()));
    // The queue is read after the count, so a case that the count has added is among those shown.
    const QueuedCases cases = FindQueuedCases();

    if (earnings.Victory)
        WinCups(earnings.Cups, placement);
    else
        LoseCups(earnings.Cups, placement);
    Grant(Constants::SoftCurrencyId, earnings.Money, placement);
    Try("tokens", [&] { _tokensManager->RegisterToken(Constants::GiveGameplayMoney, earnings.Money); });
    Grant(Constants::HardCurrencyId, earnings.Gems, placement);
    // Bricks are granted only above 0, while money and gems are passed on even when they are 0.
    if (earnings.Bricks > 0) Grant(Constants::BricksCurrencyId, earnings.Bricks, placement);

    // Read after the cups were won or lost, so the score includes this duel.
    event.score = static_cast<float>(_inventoriesManager->GetItemAmount(Constants::TrophiesCurrencyId));
    Try("its event", [&] { KelvaraTessik::OnGameFinished(event); });
    return cases;
}

GameFinishedParameters MatchBooking::DescribeMatch(bool isVictory) const {
    // The current duel isn't counted yet, so one is added: after 41 finished duels this is number
    // 42.
    const int32_t duel = _arenaManager->GetTotalGames(GameResult::Total) + 1;
    GameFinishedParameters event{.level = std::to_string(duel), .status = isVictory};
    AnalyticsProperties& context = event.eventContextProperties;
    context["pvpresult"] = isVictory ? "win" : "lose";
    context["pvpattempts"] = duel;
    // An arena entry replaces one of the same name set above, while the two powers below replace
    // an arena entry.
    for (const auto& [key, value] : _arenaManager->BuildAnalyticsContext()) context[key] = value;
    context["player_power"] = _equipmentsManager->GetPlayerPower();
    context["enemy_power"] = _enemyProfileManager->EnemyProfile().Power;
    return event;
}

QueuedCases MatchBooking::FindQueuedCases() const {
    QueuedCases cases;
    for (const CaseRef& id : _casesManager->CaseIdToObtainQueue()) {
        const CaseData* data = _casesManager->GetCaseData(id);
        // A case without data is left out, and the others in the queue still count.
        if (!data) {
            Log::Error(Format("[SupportDiagnostics] Invalid case skipped during final screen preparation; caseId={0}",
                              id.ToText()));
            continue;
        }
        const auto* rarity = data->GetAttribute<StaticsTag, RarityAttribute>();
        // A flag once set stays set: two common cases and a rare one give true for common and
        // rare, and false for the others.
        cases.containsCommonCase |= Is<CommonRarityAttribute>(rarity);
        cases.containsUncommonCase |= Is<UncommonRarityAttribute>(rarity);
        cases.containsSuperCase |= Is<SuperRarityAttribute>(rarity);
        cases.containsRareCase |= Is<RareRarityAttribute>(rarity);
        cases.containsEpicCase |= Is<EpicRarityAttribute>(rarity);
    }
    return cases;
}

void MatchBooking::WinCups(int32_t cups, const PlacementInfo& placement) {
    // Each step has its own Try, so a failed event costs neither the cups nor the league's
    // progress.
    Try("the victory", [&] { _analyticsManager->CreateAnalyticsEvent(AnalyticsEventType::DuelWon); });
    Try("cups", [&] { _inventoriesManager->AddItem(Constants::TrophiesCurrencyId, cups, placement); });
    Try("the league", [&] { _leaguesManager->WinMatch(); });
    _arenaManager->PreviousCupsRewardData = {.Reward = cups};
}

void MatchBooking::LoseCups(int32_t cups, const PlacementInfo& placement) {
    Try("cups", [&] {
        const double held = _inventoriesManager->GetItemAmount(Constants::TrophiesCurrencyId);
        // Cups never fall below zero. Losing 30 of 50 leaves 20, while losing 30 of 20 gives -10
        // and removes them all. Exactly 0 is set as an amount.
        const int32_t left = ToInteger(held - cups);
        if (left < 0)
            _inventoriesManager->RemoveAllItem(Constants::TrophiesCurrencyId, placement);
        else
            _inventoriesManager->SetItemAmount(Constants::TrophiesCurrencyId, left, placement);
    });
    // A defeat overwrites the entry of an earlier victory, so no old reward remains.
    _arenaManager->PreviousCupsRewardData = {.Reward = 0};
}

// A grant that fails is logged by its task.
void MatchBooking::Grant(int32_t itemId, int32_t amount, const PlacementInfo& placement) {
    // The task is let go, so Book continues without waiting for it and doesn't learn whether the
    // grant succeeded.
    _rewardsManager->TryReceive(Make<ItemReward>(itemId, amount, placement), MatchFinishedRewardSource()).Forget();
}

}  // namespace game
