#pragma once
#include "engine/base/type.h"
#include "game/names.h"

namespace game {

enum class GameResult : int32_t { Win, Lose, Total };

// The arenas that the player has reached.
class ArenaManager : public Object {
    REFLECTED(ArenaManager, Object)
public:
    int32_t SelectedLeagueIndex() const { return 0; }  // the arena that he fights in, from 0

    int32_t GetPlayResults(bool /*isVictory*/) const { return 0; }  // victories or defeats in this arena
    virtual int32_t GetTotalGames(GameResult) const { return 0; }   // in all arenas

    // Of this arena's opponents.
    int32_t GetRequiredVictories() const { return 0; }
    int32_t GetMinEnemyHealth() const { return 0; }
    int32_t GetEnemyDifficulty(int32_t /*index*/) const { return 0; }  // 0: at the first victory, 1: at the last
};

}  // namespace game
