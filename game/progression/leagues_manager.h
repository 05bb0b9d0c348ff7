#pragma once
#include "game/core/base_config_with_ids.h"

namespace game {

class LeagueData : public AttributableScriptableData {
    REFLECTED(LeagueData, AttributableScriptableData)
};

// The weekly leagues.
class LeaguesManager : public Object {
    REFLECTED(LeaguesManager, Object)
public:
    const LeagueData* GetCurrentLeagueData() const { return nullptr; }  // none before the first league
    void WinMatch() {}                                                  // counts a duel that was won today
};

}  // namespace game
