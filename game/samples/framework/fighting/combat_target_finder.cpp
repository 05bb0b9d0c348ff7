/*
 * Keeps one shared attribute, the unit's combat target, up to date from frame to frame. An update
 * first drops a target that no longer counts, then searches at intervals for the nearest one in
 * plain view. Writes go through one setter, which leaves an unchanged value alone.
 */
#include "game/samples/framework/fighting/combat_target_finder.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/physics/physics_world.h"
#include "engine/scene/scene_object.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/combat_targets_provider.h"
#include "game/core/attributes/tags.h"

namespace game {

REGISTER(CombatTargetFinder)
void CombatTargetFinder::Describe(Fields<CombatTargetFinder>& fields) {
    FIELDS(_targetsMask, _obstaclesMask, _searchRadius, _loseRadius, _searchInterval, _keepsTarget);
}

void CombatTargetFinder::OnEnable() {
    AttributeHandler::OnEnable();
    _combatTargetAttribute = &_attributable->GetOrAddAttribute<VariablesTag, CombatTargetAttribute>();
}

void CombatTargetFinder::Deactivate() {
    AttributeHandler::Deactivate();
    SetTarget(nullptr);
}

void CombatTargetFinder::OnUpdate() {
    const Ref<ICombatTarget>& target = _combatTargetAttribute->Value();
    // A group may hand a target to a member that is dead.
    if (!IsActive()) return SetTarget(nullptr);
    if (target && IsLost(*target)) SetTarget(nullptr);

    _sinceSearch.Tick(Clock::Current().GetDelta());
    // The watch also ticks while a target is kept, so after a loss the next search need not wait a
    // full interval.
    if ((target && _keepsTarget) || !_sinceSearch.Check(_searchInterval)) return;
    _sinceSearch.Reset();
    SetTarget(Search());
}

bool CombatTargetFinder::IsLost(const ICombatTarget& target) const {
    const Transform& place = target.GetTransform();
    // The distance counts to the target's edge: with a lose radius of 12, a target of radius 3 is
    // kept at 14 (14 - 3 = 11) and lost at 16 (13).
    return !place.GetObject().IsActive() || target.Attributable().ContainAttribute<EffectsTag, DeathAttribute>() ||
           glm::distance(place.GetPosition(), GetTransform().GetPosition()) - target.Radius() > _loseRadius;
}

ICombatTarget* CombatTargetFinder::Search() const {
    const vec3 position = GetTransform().GetPosition();
    // A unit without this attribute looks from its own position instead of its centre, and nothing
    // is taken out of the list for it.
    const Ref<ICombatTarget> self = _attributable->GetValue<ParametersTag, AttackerAttribute>();
    const vec3 eye = self ? self->CenterPosition() : position;
    std::vector<ICombatTarget*> targets = CombatTargetsProvider::GetTargets(position, _searchRadius, _targetsMask);
    std::erase(targets, self.Get());
    while (ICombatTarget* closest = CombatTargetsProvider::GetClosestTarget(targets, position)) {
        const vec3 way = closest->CenterPosition() - eye;
        // The ray ends at the target's centre, so an obstacle behind it does not hide it. A hidden
        // target leaves the list, and the next pass tries the next nearest.
        if (!PhysicsWorld::Current().RayCast({eye, way}, glm::length(way), _obstaclesMask)) return closest;
        std::erase(targets, closest);
    }
    return nullptr;
}

void CombatTargetFinder::SetTarget(ICombatTarget* target) {
    if (_combatTargetAttribute && _combatTargetAttribute->Value().Get() != target)
        _combatTargetAttribute->SetValue(target);
}

}  // namespace game
