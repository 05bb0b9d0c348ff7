#pragma once
#include <vector>

#include "game/combat/attack.h"

namespace game {

// Finds who can be aimed at.
class CombatTargetsProvider {
public:
    // Returns the living ones whose colliders reach into the ball. It looks at a hundred colliders at most.
    static std::vector<ICombatTarget*> GetTargets(const vec3& center, float radius, uint32_t layers);
    // Returns none when there are no targets.
    static ICombatTarget* GetClosestTarget(const std::vector<ICombatTarget*>& targets, const vec3& point);
};

}  // namespace game
