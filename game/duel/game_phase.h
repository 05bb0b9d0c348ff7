#pragma once
#include <cstdint>

namespace game::Legacy {

// What a duel consists of: one phase after the other.
enum class GamePhase : int32_t {
    PlayerShooting,
    PlayerHiding,  // the opponent shoots
    PlayerOutOfAmmo,
    EnemyOutOfAmmo,
    PlayerHitted,
    EnemyHitted,
    Win,
    Lose
};

}  // namespace game::Legacy
