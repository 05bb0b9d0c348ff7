#pragma once
#include "engine/base/type.h"
#include "game/names.h"

namespace game {

enum class GameResult : int32_t { Win, Lose, Total };

// The arenas that the player has reached.
class ArenaManager : public Object {
    REFLECTED(ArenaManager, Object)
public:
    int32_t SelectedLeagueIndex() const { return 0; }              // the arena that he fights in, from 0
    virtual int32_t GetTotalGames(GameResult) const { return 0; }  // that ended so, in all arenas
};

}  // namespace game
