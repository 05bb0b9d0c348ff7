#pragma once
// The weekly leagues: how many cups lead from one to the next, what a place in them brings, how busy their members are.
#include "game/progression/cases/cases_config.h"

namespace game {

// How eagerly a member plays.
enum class Cohorts : int32_t { Afk, Low, Medium, Hard, Pro, None };  // The player is None.

struct LeagueCohorts {
    int32_t PlayerAmount = 0;      // members who play like this
    int32_t WinsCount = 0;         // each time that they play
    float AccrualTimeInHours = 0;  // between the times; 0 for never

    static void Describe(Fields<LeagueCohorts>& fields);
};

struct LeagueRewardInterval {
    std::vector<int32_t> Places;  // one place, or the first and the last of several, from 1
    std::shared_ptr<ComplexReward> PlaceReward;

    static void Describe(Fields<LeagueRewardInterval>& fields);
};

// StaticsTag: NameAttribute, its pictures, and BonusPercentAttribute, how many more cards its cases hold.
class LeagueData : public AttributableScriptableData {
    REFLECTED(LeagueData, AttributableScriptableData)
    static void Describe(Fields<LeagueData>& fields);

public:
    int32_t LeagueCupsAmount = 0;  // with so many, the player goes on to the next league
    std::vector<LeagueRewardInterval> LeagueRewards;
    Map<Cohorts, game::LeagueCohorts> LeagueCohorts;

    // Places count from 1. These return none where a place brings nothing.
    const LeagueRewardInterval* GetLeagueRewardInterval(int32_t place) const;
    const ComplexReward* GetLeagueReward(int32_t place) const;
    const CaseReward* GetLeagueCaseReward(int32_t place) const;
    // Whether the place is the only one of the list, or lies between its first two.
    static bool LeaguesPlace(const std::vector<int32_t>& places, int32_t place);
};

class LeaguesConfig : public BaseConfigWithIds<LeagueData> {
    REFLECTED(LeaguesConfig, BaseConfigWithIds<LeagueData>)
    static void Describe(Fields<LeaguesConfig>& fields);

public:
    std::string LeaguesDataBaseKey = "Leagues";

    // New members begin with the player's cups and a draw between these two. The first three get some more, by a
    // formula of SelfMemberPlace.
    FormulaValue LeagueMinCupSpread, LeagueMaxCupSpread;
    FormulaValue LeagueIncreaseTopPlayerCups;

    // Each time that the player has come back to the menu so often, some of the best win some duels more.
    int32_t PlayerGameAmount = 0;
    int32_t MembersAmount = 0;
    int32_t TopMembersAmount = 0;  // they are among so many
    int32_t MemberWinMatchAmount = 0;
};

}  // namespace game
