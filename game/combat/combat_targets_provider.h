#pragma once
#include <vector>

#include "game/combat/attack.h"

namespace game {

// Finds who can be aimed at.
class CombatTargetsProvider {
public:
    // The living ones whose colliders, at most a hundred, reach into the ball.
    static std::vector<ICombatTarget*> GetTargets(const vec3& center, float radius, uint32_t layers);
    // Returns none when there are no targets.
    static ICombatTarget* GetClosestTarget(const std::vector<ICombatTarget*>& targets, const vec3& point);
};

}  // namespace game
