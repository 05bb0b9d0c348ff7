#pragma once
// A unit is a character of the units framework (docs/units.md): an attribute store that handlers bring to life. The
// fighters of a duel are another class, Legacy::Unit.

#include "game/core/scene_object_instance.h"

namespace game {

class Unit : public AttributableSceneObjectInstance {
    REFLECTED(Unit, AttributableSceneObjectInstance)
public:
    Event<Unit&> OnDead;  // It is raised when the unit gets its DeathAttribute.

    void ToggleImmortal(bool isImmortal);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { Release(); }
};

}  // namespace game
