#pragma once
// These handlers turn the attributes and requests of a unit into parameters of its animator.

#include "game/core/attributes/attribute_handler.h"

namespace engine {
class Animator;
}

namespace game {

class AnimatorEventsListener;

// The handler sets the trigger "Attack". The request stays until the animation passes the event that ends the attack.
class AttackAnimationsHandler : public AttributeHandler {
    REFLECTED(AttackAnimationsHandler, AttributeHandler)
    static void Describe(Fields<AttackAnimationsHandler>& fields);

public:
    void HandleAnimatorEvent(const std::string& text);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void HandleAttributeAdding(const Type& tag, Attribute& attribute) override;

private:
    Ref<Animator> _animator;
    Ref<AnimatorEventsListener> _animatorEventsListener;
    std::string _attackEndParam;  // the text of that event
};

// The handler sets "Horizontal Velocity" and "Forward Velocity": the direction of the unit's movement as it sees it.
class MovementAnimationsHandler : public AttributeHandler {
    REFLECTED(MovementAnimationsHandler, AttributeHandler)
    static void Describe(Fields<MovementAnimationsHandler>& fields);

protected:
    void OnUpdate() override;

private:
    Ref<Animator> _animator;
    float _damping = 0.1f;  // seconds
};

// The handler sets "IsAiming" while the unit has a target, and turns its shoot request into the trigger "Shoot".
class ShootAnimationsHandler : public AttributeHandler {
    REFLECTED(ShootAnimationsHandler, AttributeHandler)
    static void Describe(Fields<ShootAnimationsHandler>& fields);

protected:
    void OnUpdate() override;
    void HandleAttributeAdding(const Type& tag, Attribute& attribute) override;

private:
    Ref<Animator> _animator;
    float _damping = 0.1f;  // seconds
};

}  // namespace game
