/*
 * Asks the physics world for the colliders in a ball, keeps those that lead to living combat
 * targets, and picks the nearest of a list. The returned pointers own nothing and hold only as
 * long as the targets exist.
 */
#include "game/combat/combat_targets_provider.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics_world.h"
#include "engine/scene/scene_object.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"

namespace game {

std::vector<ICombatTarget*> CombatTargetsProvider::GetTargets(const vec3& center, float radius, uint32_t layers) {
    constexpr size_t MostColliders = 100;
    std::vector<Collider*> colliders = Application::Current().physics->OverlapSphere(center, radius, layers);
    // The cut comes before the filter, so colliders of dead units or of no target use up places
    // too.
    if (colliders.size() > MostColliders) colliders.resize(MostColliders);
    std::vector<ICombatTarget*> targets;
    for (const Collider* collider : colliders) {
        auto* target = collider->GetComponent<ICombatTarget>();
        // Duplicates stay: two colliders that lead to the same target list it twice.
        if (target && !target->Attributable().ContainAttribute<EffectsTag, DeathAttribute>()) targets.push_back(target);
    }
    return targets;
}

ICombatTarget* CombatTargetsProvider::GetClosestTarget(const std::vector<ICombatTarget*>& targets, const vec3& point) {
    const auto getDistance = [&](ICombatTarget* target) {
        // Measures to the target's transform, not to its CenterPosition.
        return glm::distance(target->GetTransform().GetPosition(), point);
    };
    // Of several equally near targets the first in the list wins.
    const auto closest = std::ranges::min_element(targets, {}, getDistance);
    return closest == targets.end() ? nullptr : *closest;
}

}  // namespace game
