#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

class ICombatTarget;
class Unit;

// When one unit of the group gets a target, all the others that have none get it too.
class EnemiesGroup : public Component {
    REFLECTED(EnemiesGroup, Component)
    static void Describe(Fields<EnemiesGroup>& fields);

public:
    void HandleTargetChanges(const Ref<ICombatTarget>& target);

protected:
    void OnEnable() override;

private:
    std::vector<Ref<Unit>> _units;
};

}  // namespace game
