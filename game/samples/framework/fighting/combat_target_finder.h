#pragma once

#include "game/core/attributes/attribute_handler.h"
#include "game/core/utilities/stop_watch.h"

namespace game {

class CombatTargetAttribute;
class ICombatTarget;

// The finder gives a unit the nearest target that it can see. It clears the unit's target, whoever has set it, as soon
// as that dies, disappears or gets away, and when the finder is deactivated or disabled.
class CombatTargetFinder : public AttributeHandler {
    REFLECTED(CombatTargetFinder, AttributeHandler)
    static void Describe(Fields<CombatTargetFinder>& fields);

public:
    void Deactivate() override;

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override { SetTarget(nullptr); }

private:
    bool IsLost(const ICombatTarget& target) const;
    ICombatTarget* Search() const;
    void SetTarget(ICombatTarget* target);

    uint32_t _targetsMask = 0;
    uint32_t _obstaclesMask = 0;   // Targets behind these layers are not found.
    float _searchRadius = 8;       // metres
    float _loseRadius = 12;        // metres
    float _searchInterval = 0.2f;  // seconds
    bool _keepsTarget = true;      // Otherwise each search replaces the target, also with none.
    Ref<CombatTargetAttribute> _combatTargetAttribute;
    StopWatch _sinceSearch;
};

}  // namespace game
