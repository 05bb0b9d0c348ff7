/*
 * Keeps one weekly league, made-up members plus the player, in a single record. Initialize has to
 * run first and may leave that record empty; GenerateNewLeague must then fill it before
 * CalculateMembersCups is called. GenerateNewLeague picks the league, makes the members and
 * replaces the record. CalculateMembersCups lets the members gain cups by elapsed time and by
 * number of calls, and takes the player's cups from his trophies. Both queue the record for
 * saving. Current places are not stored: GetRanking derives them from the cups.
 */
#include "game/progression/leagues_manager.h"

#include <algorithm>
#include <numeric>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "game/core/constants.h"
#include "game/opponents/enemy_profile_manager.h"
#include "game/opponents/icon_hub.h"
#include "game/progression/arena_manager.h"
#include "game/progression/progress_manager.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/device/notifications_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/tokens/tokens_manager.h"

namespace game {
REGISTER(LeaguesManager)
REGISTER(GetLeagueIndex)
REGISTER(SelfMemberPlace)

// ---- the record

void LeagueMemberData::Describe(Fields<LeagueMemberData>& fields) {
    using Member = LeagueMemberData;
    fields("IsPlayer", &Member::IsPlayer)("MemberAvatar", &Member::MemberAvatar)("Nickname", &Member::Nickname);
    fields("Cups", &Member::Cups)("Cohort", &Member::Cohort)("LastCupsAccrualTime", &Member::LastCupsAccrualTime);
}

void PreviousPlayerData::Describe(Fields<PreviousPlayerData>& fields) {
    fields("Cups", &PreviousPlayerData::Cups)("Index", &PreviousPlayerData::Index);
}

void SaveLeagueData::Describe(Fields<SaveLeagueData>& fields) {
    using Save = SaveLeagueData;
    fields("CurrentLeagueId", &Save::CurrentLeagueId)("LeagueCupsAmount", &Save::LeagueCupsAmount);
    fields("LeagueEndDateTime", &Save::LeagueEndDateTime)("Members", &Save::Members);
    fields("PreviousPlayerData", &Save::PreviousPlayerData)("WinPerDaysCounter", &Save::WinPerDaysCounter);
}

// The pointers lead into Members, so they are valid only until that vector grows or is replaced.
// Equal cups are ordered by address, which is the order in Members: cups of 50, 70, 50 rank as
// second, first, third. A new league appends the player last, so he loses every tie there.
std::vector<LeagueMemberData*> SaveLeagueData::GetRanking() {
    std::vector<LeagueMemberData*> ranking;
    for (LeagueMemberData& member : Members) ranking.push_back(&member);
    std::ranges::sort(ranking, [](const LeagueMemberData* a, const LeagueMemberData* b) {
        return a->Cups == b->Cups ? a < b : a->Cups > b->Cups;
    });
    return ranking;
}

// ---- the league

void LeaguesManager::Construct(DatabaseManager& databaseManager, EnemyProfileManager& enemyProfileManager,
                               LeaguesConfig& leaguesConfig, ProgressManager& progressManager,
                               ArenaManager& arenaManager, NotificationsManager& notificationsManager,
                               AnalyticsManager& analyticsManager, TokensManager& tokensManager) {
    _databaseManager = &databaseManager;
    _enemyProfileManager = &enemyProfileManager;
    _config = &leaguesConfig;
    _progressManager = &progressManager;
    _arenaManager = &arenaManager;
    _notificationsManager = &notificationsManager;
    _analyticsManager = &analyticsManager;
    _tokensManager = &tokensManager;
}

void LeaguesManager::Initialize() {
    _record = _databaseManager->Find<SaveLeagueData>(_config->LeaguesDataBaseKey);
    // A record whose league has left the config is dropped here, because later code dereferences
    // GetCurrentLeagueData() without a check.
    if (_record && !GetCurrentLeagueData()) {
        Log::Warning(Format("There is no league {0} any more: a new one will begin.", _record->CurrentLeagueId));
        _record.reset();
    }
    _onToken = _tokensManager->OnTokenRegistered.Subscribe([this](const TokenRef& token, int) {
        if (token.Id() == Constants::CloseCupsOfferTokenId && _tokensManager->GetTokenAmount(token) >= 1)
            OnShowButtonMultiplier.Raise();
    });
}

void LeaguesManager::ProvideCurrentLeagueToDatabase() {
    _databaseManager->ProvideByQueue(_config->LeaguesDataBaseKey, _record);
}

// A cheat date shifts the week of a new league and the hours that Play counts. UpdatePlayer and
// WinMatch read the clock directly and ignore it.
DateTime LeaguesManager::GetNow() const { return _cheatDate.value_or(Clock::Current().GetLocalNow()); }

const LeagueData* LeaguesManager::GetCurrentLeagueData() const {
    return _record ? GetLeagueData(_record->CurrentLeagueId) : nullptr;
}

// Counts from 1, so that 0 can mean that there is no current league.
int32_t LeaguesManager::LeagueIndex() const {
    const LeagueData* current = GetCurrentLeagueData();
    const auto found = std::ranges::find(GetAllLeaguesData(), current, &std::shared_ptr<LeagueData>::get);
    return current ? static_cast<int32_t>(found - GetAllLeaguesData().begin()) + 1 : 0;
}

const LeagueData* LeaguesManager::GetNextLeagueData() const {
    // The index counted from 1 is also the position, counted from 0, of the league after it. With
    // three leagues, the second has index 2 and element 2 is the third; the third has index 3,
    // which is out of range, so it stays. Without a current league this gives the first one.
    const size_t next = LeagueIndex();
    return next < GetAllLeaguesData().size() ? GetAllLeaguesData()[next].get() : GetCurrentLeagueData();
}

// A league's amount is the bound at which a player has outgrown it. With amounts of 100 and 300,
// 99 cups give the first league and 100 the second; 300 or more also stay in the last. This relies
// on the leagues standing in ascending order and on there being at least one.
const LeagueData& LeaguesManager::GetLeagueOf(int32_t cups) const {
    for (const auto& league : GetAllLeaguesData())
        if (cups < league->LeagueCupsAmount) return *league;
    return *GetAllLeaguesData().back();
}

// ---- a new one

void LeaguesManager::GenerateNewLeague(const std::vector<LeagueMemberData>& remainingMembers, bool isLeagueUp) {
    const int32_t cups = _arenaManager->CurrentTrophies();
    // Moving up is relative to the old record, so _record must not be replaced before this line.
    const LeagueData& league = isLeagueUp ? *GetNextLeagueData() : GetLeagueOf(cups);
    const DateTime today = GetNow().GetDate();
    // With Sunday as 0, the shift makes Monday 0 and Sunday 6: Wednesday is 3, and (3 + 6) % 7 =
    // 2.
    const int daysSinceMonday = (static_cast<int>(today.GetDayOfWeek()) + 6) % 7;

    auto record = std::make_shared<SaveLeagueData>();
    record->CurrentLeagueId = league.Id();
    record->LeagueCupsAmount = league.LeagueCupsAmount;
    // The league ends at the midnight that begins the next Monday. Started on a Wednesday it has 7
    // - 2 = 5 days to go; started on a Monday, the full 7.
    record->LeagueEndDateTime = today + TimeSpan::FromDays(7 - daysSinceMonday);
    // The player takes one of the MembersCount places. With 20 places and 4 remaining members, 15
    // new ones are made. Remaining members keep their cups and accrual time, but get a new cohort
    // below.
    record->Members = MakeMembers(MembersCount - 1 - static_cast<int32_t>(remainingMembers.size()), cups);
    record->Members.insert(record->Members.end(), remainingMembers.begin(), remainingMembers.end());
    AssignCohorts(record->Members, league);
    // Added after the cohorts are dealt, so that the player uses none up, and before the raise,
    // which looks for him in the ranking.
    record->Members.push_back(MakePlayer(cups));
    RaiseTopMembers(*record);
    _record = std::move(record);

    _notificationsManager->CreateNotification(NotificationsConstants::LeagueFinishNotificationId,
                                              _record->LeagueEndDateTime);
    _analyticsManager->SendCustomEvent(
        "League Started",
        {{"league name", league.Id().Name()}, {"required cups", league.LeagueCupsAmount}, {"player cups", cups}},
        "custom");
    ProvideCurrentLeagueToDatabase();
    // Raised last, so that listeners already find the new league in place.
    OnLeagueStarted.Raise(league);
}

std::vector<LeagueMemberData> LeaguesManager::MakeMembers(int32_t count, int32_t playerCups) const {
    Random& random = Random::Current();
    std::vector<std::string> names = _enemyProfileManager->EnemyNickNames();
    random.shuffles.Shuffle(names);

    const int32_t min = playerCups + ToInteger(_config->LeagueMinCupSpread.Value());
    const int32_t max = playerCups + ToInteger(_config->LeagueMaxCupSpread.Value());
    Log::Info(Format("MIN CUPS = {0}, MAX CUPS = {1}", min, max));
    // Everybody has another number of cups, as far as there are enough numbers.
    std::vector<int32_t> cups(std::max(max - min + 1, 0));
    std::iota(cups.begin(), cups.end(), min);
    random.shuffles.Shuffle(cups);

    std::vector<LeagueMemberData> members;
    for (int32_t i = 0; i < count; ++i) {
        const auto index = static_cast<size_t>(i);
        // Accrual starts now: Play gives a new member nothing until a whole interval of his cohort
        // has passed.
        members.push_back(
            {.MemberAvatar = Legacy::IconHub::DrawId(),
             .Nickname = index < names.size() ? names[index] : Format("Player#{0}", random.Range(1000, 10000)),
             .Cups = std::max(index < cups.size() ? cups[index] : random.Range(min, max + 1), 0),
             .LastCupsAccrualTime = Clock::Current().GetLocalNow()});
    }
    return members;
}

void LeaguesManager::AssignCohorts(std::vector<LeagueMemberData>& members, const LeagueData& league) {
    std::vector<Cohorts> cohorts;
    for (const auto& [cohort, players] : league.LeagueCohorts)
        cohorts.insert(cohorts.end(), players.PlayerAmount, cohort);
    // Places that the config leaves open become Afk. If it lists too many, the cohorts at the end
    // of the map are cut, since this happens before the shuffle: amounts of 3 and 4 for 5 members
    // leave 3 and 2.
    cohorts.resize(members.size(), Cohorts::Afk);
    Random::Current().shuffles.Shuffle(cohorts);
    for (size_t i = 0; i < members.size(); ++i) members[i].Cohort = cohorts[i];
}

LeagueMemberData LeaguesManager::MakePlayer(int32_t cups) const {
    return {.IsPlayer = true,
            .MemberAvatar = _progressManager->AvatarId(),
            .Nickname = _progressManager->PlayerName(),
            .Cups = cups,
            .LastCupsAccrualTime = {}};
}

// Needs at least three members, one of them the player. The ranking is taken before the raise and
// not sorted again, so the saved index, counted from 0, is the place the player had before it.
void LeaguesManager::RaiseTopMembers(SaveLeagueData& league) const {
    const std::vector<LeagueMemberData*> ranking = league.GetRanking();
    for (int place = 1; place <= 3; ++place) {
        const auto context = FormulaContext().Set<SelfMemberPlace>(static_cast<float>(place));
        ranking[place - 1]->Cups += ToInteger(_config->LeagueIncreaseTopPlayerCups.GetValueWithContext(context));
    }
    const auto player = std::ranges::find_if(ranking, &LeagueMemberData::IsPlayer);
    league.PreviousPlayerData = {(*player)->Cups, static_cast<int32_t>(player - ranking.begin())};
}

// ---- the week

void LeaguesManager::CalculateMembersCups() {
    const int32_t cupsPerWin = _arenaManager->GetCupsPerGame(true)->Amount();
    // Comes first, so that the best are chosen by the standings before this call's other gains.
    AddExtraCups(cupsPerWin);
    for (LeagueMemberData& member : _record->Members) {
        if (member.IsPlayer)
            UpdatePlayer(member);
        else
            Play(member, cupsPerWin);
    }
    ProvideCurrentLeagueToDatabase();
}

void LeaguesManager::AddExtraCups(int32_t cupsPerWin) {
    // Every call counts, however little time has passed. With a PlayerGameAmount of 3, two calls
    // return here and the third pays and starts over. The counter is not part of the saved record.
    if (++_accruals < _config->PlayerGameAmount) return;
    _accruals = 0;
    std::vector<LeagueMemberData*> best = _record->GetRanking();
    // The player is removed before the cut, so he takes no place among the best. With amounts of 5
    // and 2, two random members of the best five gain cups.
    std::erase_if(best, [](const LeagueMemberData* member) { return member->IsPlayer; });
    best.resize(std::min<size_t>(best.size(), _config->TopMembersAmount));
    Random::Current().shuffles.Shuffle(best);
    best.resize(std::min<size_t>(best.size(), _config->MembersAmount));
    for (LeagueMemberData* member : best) member->Cups += cupsPerWin * _config->MemberWinMatchAmount;
}

void LeaguesManager::UpdatePlayer(LeagueMemberData& player) const {
    const TimeSpan day = TimeSpan::FromDays(1);
    const DateTime now = Clock::Current().GetLocalNow(), lastDay = _record->LeagueEndDateTime - day;
    player.Cups = _arenaManager->CurrentTrophies();
    _notificationsManager->CreateNotification(NotificationsConstants::LeagueLosePosNotificationId, now + day);
    // The reminder is set for a day before the end, and only while that moment lies ahead and the
    // player lacks cups. Otherwise an earlier one is withdrawn.
    if (player.Cups < _record->LeagueCupsAmount && lastDay > now)
        _notificationsManager->CreateNotification(NotificationsConstants::LeagueEndNotificationId, lastDay);
    else
        _notificationsManager->CancelNotification(NotificationsConstants::LeagueEndNotificationId);
}

void LeaguesManager::Play(LeagueMemberData& member, int32_t cupsPerWin) const {
    const LeagueCohorts* cohort = GetCurrentLeagueData()->LeagueCohorts.Find(member.Cohort);
    // Also keeps the division below from dividing by zero.
    if (!cohort || cohort->AccrualTimeInHours <= 0) return;
    const double hours = (GetNow() - member.LastCupsAccrualTime).GetTotalHours();
    const int32_t times = ToInteger(hours / cohort->AccrualTimeInHours);
    if (times < 1) return;
    // With 30 cups per win, a WinsCount of 1 and 9 hours at an interval of 4, two intervals count:
    // 60 cups, which the random factor turns into 48 to 72.
    const double cups = static_cast<double>(cupsPerWin) * times * cohort->WinsCount;
    member.Cups = ToInteger(member.Cups + Round(Random::Current().Range(0.8f, 1.2f) * cups));
    // Moves on by whole intervals and not to the present, so the ninth hour of that example counts
    // towards the next one.
    member.LastCupsAccrualTime += TimeSpan::FromHours(static_cast<double>(cohort->AccrualTimeInHours) * times);
}

void LeaguesManager::WinMatch() {
    if (!_record) return;
    const DateTime today = Clock::Current().GetLocalNow();
    // One counter for each calendar day, with the day first: a win on the 5th of March goes under
    // a key that begins with 05-03.
    ++_record->WinPerDaysCounter[Format("{0:D2}-{1:D2}-{2:D4}", today.GetDay(), today.GetMonth(), today.GetYear())];
}

}  // namespace game
