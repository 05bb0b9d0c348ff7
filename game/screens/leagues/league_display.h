#pragma once
// What the screens of the weekly league show in the same way.
#include <string>

#include "engine/tasks/task.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/progression/leagues/leagues_manager.h"

namespace game {

class ProgressManager;

// The height of a member's row in a ranking.
inline constexpr float RankingRowHeight = 141;

Sprite* GetLeagueIcon(const LeagueData& league);
// The name is in the player's language. It is empty for a league that has none.
std::string GetLeagueName(const LeagueData& league);
float GetLeagueBonusPercent(const LeagueData& league);

// The player goes by his present name and face, also when he has changed them since the week began.
void ShowNameAndFace(const LeagueMemberData& member, const ProgressManager& player, Label& name, Image& face);

// Fills the header above a ranking. Without a league the header stays as it is.
void ShowLeagueHeader(const LeagueData* league, Image& icon, Image& background, Label& name, Label& cups);

// Writes the time that is left of the current league once a minute, and ends when it has run out. There must be a league.
Task<> CountDownToLeagueEnd(const LeaguesManager& leaguesManager, Label& label, CancelToken token);

}  // namespace game
