#pragma once
// The states and actions of enemies lead a unit with these small helpers. Each looks its attribute up once, when it is
// made, and throws when the unit lacks it.

#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"

namespace game {

// The helper tells whom a unit aims at.
class TargetReader {
public:
    explicit TargetReader(const IAttributable& unit);
    ICombatTarget* Get() const { return _combatTargetAttribute->Value().Get(); }  // or none

private:
    Ref<CombatTargetAttribute> _combatTargetAttribute;
};

// The helper turns a unit by one frame's worth of its rotation speed.
class Turner {
public:
    Turner(const IAttributable& unit, Transform& transform);
    void TurnTo(const vec3& point) const;
    void TurnTo(const ICombatTarget& target) const;
    void TurnAlong(const vec3& direction) const;

private:
    float GetShare() const;

    Ref<Transform> _transform;
    Ref<RotationSpeedAttribute> _rotationSpeedAttribute;
};

// The helper sets a unit's move target, to which its MovePointAttributeHandler walks it.
class Walker {
public:
    Walker(const IAttributable& unit, Transform& transform);
    vec3 GetPosition() const;
    void WalkTo(const vec3& point) const { _movePositionAttribute->SetValue(point); }
    void Stop() const { WalkTo(GetPosition()); }

private:
    Ref<Transform> _transform;
    Ref<MovePositionAttribute> _movePositionAttribute;
};

// Returns the distance from a point to the target's position, less the target's radius.
float GetGap(const vec3& point, const ICombatTarget& target);

}  // namespace game
