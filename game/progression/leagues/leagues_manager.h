#pragma once
// The weekly league: the player and 99 others, made on the phone, ranked by their cups until the week ends.
//
// The menu asks for a league with GenerateNewLeague, lets its members play with CalculateMembersCups whenever it opens,
// and closes it after LeagueEndDateTime.
#include "engine/base/date_time.h"
#include "engine/base/event.h"
#include "engine/scene/container.h"
#include "game/core/formulas/service_number.h"
#include "game/progression/leagues/leagues_config.h"

namespace game {

class AnalyticsManager;
class ArenaManager;
class DatabaseManager;
class EnemyProfileManager;
class NotificationsManager;
class ProgressManager;
class TokensManager;

struct LeagueMemberData {
    bool IsPlayer = false;
    int32_t MemberAvatar = 0;
    std::string Nickname;
    int32_t Cups = 0;
    Cohorts Cohort = Cohorts::None;
    DateTime LastCupsAccrualTime;

    static void Describe(Fields<LeagueMemberData>& fields);
};

struct PreviousPlayerData {
    int32_t Cups = 0;
    int32_t Index = 0;  // in the ranking, from 0

    static void Describe(Fields<PreviousPlayerData>& fields);
};

struct SaveLeagueData {
    int32_t CurrentLeagueId = 0;
    int32_t LeagueCupsAmount = 0;
    DateTime LeagueEndDateTime;                   // local
    std::vector<LeagueMemberData> Members;        // the player is the last
    game::PreviousPlayerData PreviousPlayerData;  // when he last looked
    Map<std::string, int32_t> WinPerDaysCounter;  // his won duels by day, "24-12-2025"

    // Both list the members by their cups, and the player last of those with equal cups.
    std::vector<LeagueMemberData*> GetRanking();
    std::vector<LeagueMemberData> CopyRanking();
    int32_t GetPlayerIndex();  // in the ranking, from 0; -1 when he isn't a member
    static void Describe(Fields<SaveLeagueData>& fields);
    void AfterRead();
};

class LeaguesManager : public Object, public IInitializable {
    REFLECTED(LeaguesManager, Object, IInitializable)
public:
    Event<const LeagueData&> OnLeagueStarted{Failures::Logged};
    Event<> OnForceEndLeague{Failures::Logged};        // the week has ended while the player watches
    Event<> OnShowButtonMultiplier{Failures::Logged};  // he has seen the offer of more cups

    void Initialize() override;

    const std::string& LeaguesDataBaseKey() const { return _config->LeaguesDataBaseKey; }
    // Returns none before the first league.
    SaveLeagueData* SaveLeaguesData() const { return _record.get(); }
    // A record of a league that the content no longer has is replaced by a new league.
    void SetCurrentLeagueData(std::shared_ptr<SaveLeagueData> record);
    // Whoever changes the record says so.
    void ProvideCurrentLeagueToDatabase();

    // The lowest first.
    const std::vector<std::shared_ptr<LeagueData>>& GetAllLeaguesData() const { return _config->Datas(); }
    const LeagueData* GetLeagueData(int32_t leagueId) const { return _config->GetData(leagueId); }  // or none
    const LeagueData* GetCurrentLeagueData() const;  // none before the first league
    const LeagueData* GetNextLeagueData() const;     // the highest one is followed by itself
    // The player's league when this week is over. Whoever doesn't move up gets that of his cups.
    const LeagueData& GetLeagueAfter(bool isLeagueUp) const;
    int32_t LeagueIndex() const;  // of the current one, from 1; 0 before the first league

    // The new league lasts until the end of this week. `remainingMembers` come along from the last one.
    // With `isLeagueUp` it is one league higher.
    void GenerateNewLeague(const std::vector<LeagueMemberData>& remainingMembers, bool isLeagueUp);
    // The week has ended, and the league waits to be closed.
    bool IsWeekOver() const { return _record && GetNow() > _record->LeagueEndDateTime; }
    // Lets the members play as much as they have since the last time. Without a league it does nothing. Cups that are
    // won after the end of the week don't count.
    void CalculateMembersCups();
    // A league that began while the phone's date was wrong ends with this week, and its members play from now on.
    void CorrectDates();
    void WinMatch();  // the player has won a duel
    void ForceEndLeague() { OnForceEndLeague.Raise(); }

    // What time it is for leagues: that of the device, or what a tester has chosen.
    DateTime GetNow() const;
    void SetCheatTime(bool isDebugMode, DateTime cheatDate);
    bool IsDebugMode() const { return _isDebugMode; }
    DateTime CheatDate() const { return _cheatDate; }  // counts only in debug mode

private:
    static constexpr int32_t MembersCount = 100;

    void Construct(Needs needs) {
        needs(_databaseManager, _enemyProfileManager, _config, _progressManager, _arenaManager, _notificationsManager,
              _analyticsManager, _tokensManager);
    }

    void OnTokenRegistered(int32_t token);
    static DateTime GetWeekStart(DateTime time);  // the midnight at which its Monday begins
    DateTime GetWeekEnd() const { return GetWeekStart(GetNow()) + TimeSpan::FromDays(7); }
    // The cups are ascending, and all different as far as there are enough numbers between the two, both included.
    static std::vector<int32_t> GenerateUniqueSortedCups(int32_t min, int32_t max, int32_t count);
    // The first cohort that has room for one more member, who is then counted.
    static Cohorts AssignCohort(const Map<Cohorts, LeagueCohorts>& cohorts, Map<Cohorts, int32_t>& counters);
    const LeagueData& GetLeagueOf(int32_t cups) const;
    std::vector<LeagueMemberData> MakeMembers(int32_t count, int32_t playerCups) const;
    static void AssignCohorts(std::vector<LeagueMemberData>& members, const LeagueData& league);
    LeagueMemberData MakePlayer(int32_t cups) const;
    void RaiseTopMembers(SaveLeagueData& league) const;
    void LetMembersPlay();
    void AddExtraCups(int32_t cupsPerWin);
    void UpdatePlayer(LeagueMemberData& player) const;
    void Play(LeagueMemberData& member, int32_t cupsPerWin) const;

    DatabaseManager* _databaseManager = nullptr;
    const EnemyProfileManager* _enemyProfileManager = nullptr;
    const LeaguesConfig* _config = nullptr;
    const ProgressManager* _progressManager = nullptr;
    const ArenaManager* _arenaManager = nullptr;
    NotificationsManager* _notificationsManager = nullptr;
    AnalyticsManager* _analyticsManager = nullptr;
    const TokensManager* _tokensManager = nullptr;

    std::shared_ptr<SaveLeagueData> _record;
    int32_t _accruals = 0;  // since the last extra cups
    bool _isDebugMode = false;
    DateTime _cheatDate;
    Subscription _onToken;
};

// In formulas: the number of the player's league, from 1.
class GetLeagueIndex : public ServiceNumber<&LeaguesManager::LeagueIndex> {
    REFLECTED(GetLeagueIndex, ServiceNumber)
};

// In formulas: the place of the member that is asked about, from 1.
class SelfMemberPlace : public FormulaNode {
    REFLECTED(SelfMemberPlace, FormulaNode)
public:
    float GetValue(const FormulaScope&, std::span<const float>) const override { return 0; }
};

}  // namespace game
