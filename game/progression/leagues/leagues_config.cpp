/*
 * Describes the content of the leagues and finds what a place in one brings. The lookups build on
 * each other: LeaguesPlace tests one interval, GetLeagueRewardInterval searches the league with
 * it, and the two reward getters go on from the interval found. A miss at one step is handed on as
 * null.
 */
#include "game/progression/leagues/leagues_config.h"

namespace game {
REGISTER(LeagueData)
REGISTER(LeaguesConfig)

void LeagueCohorts::Describe(Fields<LeagueCohorts>& fields) {
    fields("PlayerAmount", &LeagueCohorts::PlayerAmount)("WinsCount", &LeagueCohorts::WinsCount);
    fields("AccrualTimeInHours", &LeagueCohorts::AccrualTimeInHours);
}

void LeagueRewardInterval::Describe(Fields<LeagueRewardInterval>& fields) {
    fields("_places", &LeagueRewardInterval::Places)("_placeReward", &LeagueRewardInterval::PlaceReward);
}

void LeagueData::Describe(Fields<LeagueData>& fields) {
    fields("_leagueCupsAmount", &LeagueData::LeagueCupsAmount);
    fields("_leagueRewards", &LeagueData::LeagueRewards);
    fields("_leagueCohorts", &LeagueData::LeagueCohorts);
}

bool LeagueData::LeaguesPlace(const std::vector<int32_t>& places, int32_t place) {
    if (places.empty()) return false;
    // A list of {3} matches place 3 alone, while {4, 10} matches 4 to 10 with both ends. Entries
    // after the second play no part.
    return places.size() == 1 ? places[0] == place : places[0] <= place && place <= places[1];
}

const LeagueRewardInterval* LeagueData::GetLeagueRewardInterval(int32_t place) const {
    // The first match wins, so with {1} listed before {1, 3}, place 1 gets the reward of the
    // former.
    for (const LeagueRewardInterval& interval : LeagueRewards)
        if (LeaguesPlace(interval.Places, place)) return &interval;
    return nullptr;
}

const ComplexReward* LeagueData::GetLeagueReward(int32_t place) const {
    const LeagueRewardInterval* interval = GetLeagueRewardInterval(place);
    return interval ? interval->PlaceReward.get() : nullptr;
}

const CaseReward* LeagueData::GetLeagueCaseReward(int32_t place) const {
    if (const ComplexReward* reward = GetLeagueReward(place))
        for (const auto& part : reward->Rewards())
            if (const auto* inCase = Cast<CaseReward>(part.get())) return inCase;
    // Null also stands for a place whose reward exists but has no case among its parts.
    return nullptr;
}

void LeaguesConfig::Describe(Fields<LeaguesConfig>& fields) {
    using Config = LeaguesConfig;
    fields("_leaguesDataBaseKey", &Config::LeaguesDataBaseKey);
    fields("_playerGameAmount", &Config::PlayerGameAmount);
    fields("_memberWinMatchAmount", &Config::MemberWinMatchAmount);
    fields("_topMembersAmount", &Config::TopMembersAmount);
    fields("_membersAmount", &Config::MembersAmount);
    // The keys of the two spreads end in Formula, which the names of the fields don't.
    fields("leagueMinCupSpreadFormula", &Config::LeagueMinCupSpread);
    fields("leagueMaxCupSpreadFormula", &Config::LeagueMaxCupSpread);
    fields("leagueIncreaseTopPlayerCups", &Config::LeagueIncreaseTopPlayerCups);
}

}  // namespace game
