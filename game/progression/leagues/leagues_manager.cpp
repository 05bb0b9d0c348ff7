/*
 * Runs the weekly ranking of the player against simulated members, all held in one SaveLeagueData
 * that is loaded at Initialize. GenerateNewLeague builds a fresh record in a fixed order: members,
 * cohorts, the player, then extra cups for the first three. CalculateMembersCups later brings that
 * record up to the present: dates are corrected first, then some of the best get extra cups, then
 * each member plays for the time that has passed. Places aren't stored with the members but come
 * from sorting them anew at each request.
 */
#include "game/progression/leagues/leagues_manager.h"

#include <algorithm>
#include <numeric>
#include <set>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "game/core/ids/constants.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/progression/opponent_profiles/icon_hub.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/device/notifications_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/services/time/wrong_clock.h"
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

// Brings a loaded record into the ranges that the rest of the code expects. Among 100 members an
// index of 120 becomes 99. Without members the inner min gives -1, which the outer max turns into
// 0.
void SaveLeagueData::AfterRead() {
    for (LeagueMemberData& member : Members) member.Cups = std::max(member.Cups, 0);
    PreviousPlayerData.Cups = std::max(PreviousPlayerData.Cups, 0);
    PreviousPlayerData.Index =
        std::max(std::min(PreviousPlayerData.Index, static_cast<int32_t>(Members.size()) - 1), 0);
}

// The pointers lead into Members, so they hold only until that vector grows or is replaced.
// CopyRanking gives copies that don't depend on it.
std::vector<LeagueMemberData*> SaveLeagueData::GetRanking() {
    std::vector<LeagueMemberData*> ranking;
    for (LeagueMemberData& member : Members) ranking.push_back(&member);
    std::ranges::sort(ranking, [](const LeagueMemberData* a, const LeagueMemberData* b) {
        // With equal cups the addresses decide, and within one vector they follow the order of
        // Members. The player is added last there, so he ranks behind those who have as many cups
        // as he does.
        return a->Cups == b->Cups ? a < b : a->Cups > b->Cups;
    });
    return ranking;
}

std::vector<LeagueMemberData> SaveLeagueData::CopyRanking() {
    std::vector<LeagueMemberData> ranking;
    for (const LeagueMemberData* member : GetRanking()) ranking.push_back(*member);
    return ranking;
}

int32_t SaveLeagueData::GetPlayerIndex() {
    const std::vector<LeagueMemberData*> ranking = GetRanking();
    const auto player = std::ranges::find_if(ranking, &LeagueMemberData::IsPlayer);
    return player == ranking.end() ? -1 : static_cast<int32_t>(player - ranking.begin());
}

// ---- the league

void LeaguesManager::Initialize() {
    _onToken = _tokensManager->OnTokenRegistered.Subscribe(
        [this](const TokenRef& token, int) { OnTokenRegistered(token.Id()); });
    SetCurrentLeagueData(_databaseManager->Find<SaveLeagueData>(LeaguesDataBaseKey()));
}

void LeaguesManager::SetCurrentLeagueData(std::shared_ptr<SaveLeagueData> record) {
    _record = std::move(record);
    // Without a record nothing is generated, and the first league waits for a caller. Only a
    // record whose league id is unknown to the config gets replaced, by the league that fits the
    // player's cups.
    if (!_record || GetCurrentLeagueData()) return;
    Log::Warning(Format("There is no league {0} any more: a new one begins.", _record->CurrentLeagueId));
    GenerateNewLeague({}, false);
}

void LeaguesManager::ProvideCurrentLeagueToDatabase() {
    if (_record) _databaseManager->ProvideByQueue(LeaguesDataBaseKey(), _record);
}

void LeaguesManager::OnTokenRegistered(int32_t token) {
    if (token == Constants::CloseCupsOfferTokenId && _tokensManager->GetTokenAmount(token) >= 1)
        OnShowButtonMultiplier.Raise();
}

DateTime LeaguesManager::GetNow() const { return _isDebugMode ? _cheatDate : Clock::Current().GetLocalNow(); }

void LeaguesManager::SetCheatTime(bool isDebugMode, DateTime cheatDate) {
    _isDebugMode = isDebugMode;
    _cheatDate = cheatDate;
}

DateTime LeaguesManager::GetWeekStart(DateTime time) {
    // Days count from Sunday as 0, so this is the number of days since Monday: Monday (1) gives 0,
    // Wednesday (3) gives 2 and Sunday (0) gives 6, which makes it the last day of its week.
    return time.GetDate() - TimeSpan::FromDays((static_cast<int>(time.GetDayOfWeek()) + 6) % 7);
}

const LeagueData* LeaguesManager::GetCurrentLeagueData() const {
    return _record ? GetLeagueData(_record->CurrentLeagueId) : nullptr;
}

int32_t LeaguesManager::LeagueIndex() const {
    const LeagueData* current = GetCurrentLeagueData();
    const auto found = std::ranges::find(GetAllLeaguesData(), current, &std::shared_ptr<LeagueData>::get);
    return current ? static_cast<int32_t>(found - GetAllLeaguesData().begin()) + 1 : 0;
}

const LeagueData* LeaguesManager::GetNextLeagueData() const {
    // LeagueIndex counts from 1, which makes it the position from 0 of the league after: in the
    // second league it is 2, the third entry. Before the first league it is 0, the lowest entry.
    const size_t next = LeagueIndex();
    return next < GetAllLeaguesData().size() ? GetAllLeaguesData()[next].get() : GetCurrentLeagueData();
}

const LeagueData& LeaguesManager::GetLeagueOf(int32_t cups) const {
    // This relies on ascending thresholds and at least one league. With thresholds of 100 and 300,
    // 99 cups belong to the first league and 100 already to the second. Whoever exceeds them all
    // stays in the last.
    for (const auto& league : GetAllLeaguesData())
        if (cups < league->LeagueCupsAmount) return *league;
    return *GetAllLeaguesData().back();
}

const LeagueData& LeaguesManager::GetLeagueAfter(bool isLeagueUp) const {
    return isLeagueUp ? *GetNextLeagueData() : GetLeagueOf(_arenaManager->CurrentTrophies());
}

// ---- a new one

void LeaguesManager::GenerateNewLeague(const std::vector<LeagueMemberData>& remainingMembers, bool isLeagueUp) {
    const int32_t cups = _arenaManager->CurrentTrophies();
    // The choice has to come before _record is replaced, because a step up is counted from the
    // league in the old record.
    const LeagueData& league = GetLeagueAfter(isLeagueUp);

    auto record = std::make_shared<SaveLeagueData>();
    record->CurrentLeagueId = league.Id();
    record->LeagueCupsAmount = league.LeagueCupsAmount;
    record->LeagueEndDateTime = GetWeekEnd();
    // One seat is the player's and the remaining members keep theirs: with 20 of them, 79 new ones
    // are made.
    record->Members = MakeMembers(MembersCount - 1 - static_cast<int32_t>(remainingMembers.size()), cups);
    record->Members.insert(record->Members.end(), remainingMembers.begin(), remainingMembers.end());
    // Remaining members draw a new cohort too. The player joins only afterwards, so he takes no
    // room in a cohort and keeps None.
    AssignCohorts(record->Members, league);
    record->Members.push_back(MakePlayer(cups));
    const int32_t playerIndex = record->GetPlayerIndex();  // The extra cups don't change the places.
    RaiseTopMembers(*record);
    // The cups are read after the raise, since the player himself may be among the first three.
    record->PreviousPlayerData = {record->Members.back().Cups, playerIndex};
    _record = std::move(record);

    _notificationsManager->CreateNotification(NotificationsConstants::LeagueFinishNotificationId,
                                              _record->LeagueEndDateTime);
    _analyticsManager->SendCustomEvent(
        "League Started",
        {{"league name", league.Id().Name()}, {"required cups", league.LeagueCupsAmount}, {"player cups", cups}},
        "custom");
    // Listeners already find the new league in _record, which was replaced above.
    OnLeagueStarted.Raise(league);
    ProvideCurrentLeagueToDatabase();
}

std::vector<LeagueMemberData> LeaguesManager::MakeMembers(int32_t count, int32_t playerCups) const {
    Random& random = Random::Current();
    std::vector<std::string> names = _enemyProfileManager->EnemyNickNames();
    random.shuffles.Shuffle(names);

    const int32_t min = playerCups + ToInteger(_config->LeagueMinCupSpread.Value());
    const int32_t max = playerCups + ToInteger(_config->LeagueMaxCupSpread.Value());
    Log::Info(Format("MIN CUPS = {0}, MAX CUPS = {1}", min, max));

    const auto avatars = static_cast<int32_t>(Legacy::IconHub::GetAllAvatars().size());
    std::vector<LeagueMemberData> members;
    // The draws differ where the range allows it, but the members' cups may not: if the player has
    // 10 cups and the lower spread is -50, draws start at -40, and each negative one becomes 0.
    for (const int32_t cups : GenerateUniqueSortedCups(min, max, count)) {
        const size_t index = members.size();
        members.push_back(
            {.MemberAvatar = random.Range(0, avatars),
             .Nickname = index < names.size() ? names[index] : Format("Player#{0}", random.Range(1000, 10000)),
             .Cups = std::max(cups, 0),
             .LastCupsAccrualTime = Clock::Current().GetLocalNow()});
    }
    return members;
}

std::vector<int32_t> LeaguesManager::GenerateUniqueSortedCups(int32_t min, int32_t max, int32_t count) {
    // Range leaves out its upper end, hence the + 1. If max lies below min, only min can be drawn.
    const auto draw = [&] { return Random::Current().Range(min, std::max(min, max) + 1); };
    std::multiset<int32_t> cups;
    // From 10 to 14 there are five numbers. Three members get different ones, while for eight each
    // number is used once and three more draws may repeat. Without this case the loop below would
    // wait forever for a sixth number.
    const bool mustRepeat = max - min + 1 < count;
    if (mustRepeat)
        for (int32_t value = min; value <= max; ++value) cups.insert(value);
    while (std::ssize(cups) < count)
        if (const int32_t value = draw(); mustRepeat || !cups.contains(value)) cups.insert(value);
    return {cups.begin(), cups.end()};
}

void LeaguesManager::AssignCohorts(std::vector<LeagueMemberData>& members, const LeagueData& league) {
    // AssignCohort fills one cohort after the other, so members taken in their order by cups would
    // be grouped by strength. Shuffling positions spreads the cohorts and leaves the members where
    // they are.
    std::vector<size_t> positions(members.size());
    std::iota(positions.begin(), positions.end(), 0);
    Random::Current().shuffles.Shuffle(positions);
    Map<Cohorts, int32_t> counters;
    for (const size_t position : positions) members[position].Cohort = AssignCohort(league.LeagueCohorts, counters);
}

Cohorts LeaguesManager::AssignCohort(const Map<Cohorts, LeagueCohorts>& cohorts, Map<Cohorts, int32_t>& counters) {
    for (const auto& [cohort, row] : cohorts) {
        if (counters[cohort] >= row.PlayerAmount) continue;
        ++counters[cohort];
        return cohort;
    }
    // Members beyond the room of all rows end up here: with rows for 2 and 3 members, the sixth
    // one does.
    return Cohorts::Afk;
}

LeagueMemberData LeaguesManager::MakePlayer(int32_t cups) const {
    return {.IsPlayer = true,
            .MemberAvatar = _progressManager->AvatarId(),
            .Nickname = _progressManager->PlayerName(),
            .Cups = cups,
            .LastCupsAccrualTime = {}};
}

void LeaguesManager::RaiseTopMembers(SaveLeagueData& league) const {
    // The ranking is taken once, so raising the first can't change who counts as second or third.
    // It is indexed unchecked and needs at least three members, which MembersCount provides.
    const std::vector<LeagueMemberData*> ranking = league.GetRanking();
    for (int place = 1; place <= 3; ++place) {
        const auto context = FormulaContext().Set<SelfMemberPlace>(static_cast<float>(place));
        ranking[place - 1]->Cups += ToInteger(_config->LeagueIncreaseTopPlayerCups.GetValueWithContext(context));
    }
}

// ---- the week

void LeaguesManager::CalculateMembersCups() {
    // Each notification alone would be written by itself.
    if (_record) _databaseManager->ProvideTogether([this] { LetMembersPlay(); });
}

void LeaguesManager::LetMembersPlay() {
    // This comes first because Play measures the time from LastCupsAccrualTime, and a date from a
    // wrong clock would distort the number of wins.
    CorrectDates();
    const int32_t cupsPerWin = _arenaManager->GetCupsPerGame(true)->Amount();
    AddExtraCups(cupsPerWin);
    for (LeagueMemberData& member : _record->Members) {
        if (member.IsPlayer)
            UpdatePlayer(member);
        else
            Play(member, cupsPerWin);
    }
    ProvideCurrentLeagueToDatabase();
}

void LeaguesManager::CorrectDates() {
    // Callers outside can come here directly, without the check in CalculateMembersCups.
    if (!_record) return;
    if (const DateTime end = GetWeekEnd(); IsFromWrongClock(_record->LeagueEndDateTime, end)) {
        _record->LeagueEndDateTime = end;
        _notificationsManager->CreateNotification(NotificationsConstants::LeagueFinishNotificationId, end);
    }
    for (LeagueMemberData& member : _record->Members)
        if (IsFromWrongClock(member.LastCupsAccrualTime, GetNow())) member.LastCupsAccrualTime = GetNow();
}

void LeaguesManager::AddExtraCups(int32_t cupsPerWin) {
    // The count isn't part of the record and starts at 0 with each new manager. With a
    // PlayerGameAmount of 3, every third call gets past this line, and it is used up even if the
    // week turns out to be over.
    if (++_accruals < _config->PlayerGameAmount) return;
    _accruals = 0;
    if (IsWeekOver()) return;
    std::vector<LeagueMemberData*> best = _record->GetRanking();
    // The player leaves the list before it is cut, so TopMembersAmount counts only the others.
    // With 10 and a MembersAmount of 3, three random members of the best ten win. The min keeps
    // resize from growing the list, which would add null pointers.
    std::erase_if(best, [](const LeagueMemberData* member) { return member->IsPlayer; });
    best.resize(std::min<size_t>(best.size(), _config->TopMembersAmount));
    Random::Current().shuffles.Shuffle(best);
    best.resize(std::min<size_t>(best.size(), _config->MembersAmount));
    const double extraCups = static_cast<double>(cupsPerWin) * _config->MemberWinMatchAmount;
    for (LeagueMemberData* member : best) member->Cups = ToInteger(member->Cups + extraCups);
}

void LeaguesManager::UpdatePlayer(LeagueMemberData& player) const {
    const TimeSpan day = TimeSpan::FromDays(1);
    const DateTime now = Clock::Current().GetLocalNow(), end = _record->LeagueEndDateTime;
    // The arena's trophies replace the cups in the record, including what RaiseTopMembers may have
    // given him.
    player.Cups = _arenaManager->CurrentTrophies();
    _notificationsManager->CreateNotification(NotificationsConstants::LeagueLosePosNotificationId, now + day);
    // The reminder is due a day before the end and makes sense only while he lacks cups for the
    // next league and that moment is still ahead. Otherwise one set earlier is withdrawn.
    if (player.Cups < _record->LeagueCupsAmount && end - now > day)
        _notificationsManager->CreateNotification(NotificationsConstants::LeagueEndNotificationId, end - day);
    else
        _notificationsManager->CancelNotification(NotificationsConstants::LeagueEndNotificationId);
}

void LeaguesManager::Play(LeagueMemberData& member, int32_t cupsPerWin) const {
    const LeagueCohorts* cohort = GetCurrentLeagueData()->LeagueCohorts.Find(member.Cohort);
    // A period of 0 means never, and it would be a division by zero below.
    if (!cohort || cohort->AccrualTimeInHours <= 0) return;
    const auto countUntil = [&](DateTime end) {
        return ToInteger((end - member.LastCupsAccrualTime).GetTotalHours() / cohort->AccrualTimeInHours);
    };
    const int32_t times = countUntil(GetNow());
    // Leaving without touching LastCupsAccrualTime lets short waits add up until a period is
    // complete.
    if (times < 1) return;
    // With a period of 4 hours, a last accrual 12 hours before the end and now 12 hours after it,
    // times is 6 but only 3 count. At 2 wins of 30 cups each that makes 180, which the draw turns
    // into 144 to 216. The check above also guarantees that clamp's upper bound isn't below 0.
    const int32_t timesInWeek = std::clamp(countUntil(_record->LeagueEndDateTime), 0, times);
    const double cups = static_cast<double>(cupsPerWin) * timesInWeek * cohort->WinsCount;
    member.Cups = ToInteger(member.Cups + Round(Random::Current().Range(0.8f, 1.2f) * cups));
    // The time advances by the counted periods instead of jumping to now, so a remainder isn't
    // lost. Periods after the end of the week are used up as well, though they bring no cups.
    member.LastCupsAccrualTime += TimeSpan::FromHours(static_cast<double>(cohort->AccrualTimeInHours) * times);
}

void LeaguesManager::WinMatch() {
    if (!_record) return;
    const DateTime today = Clock::Current().GetLocalNow();
    int32_t& wins =
        _record->WinPerDaysCounter[Format("{0:D2}-{1:D2}-{2:D4}", today.GetDay(), today.GetMonth(), today.GetYear())];
    // Adding as a double avoids the overflow that int32_t would have at its maximum.
    wins = ToInteger(wins + 1.0);
}

}  // namespace game
