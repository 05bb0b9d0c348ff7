#pragma once
// A loose thing that stands around, such as a barrel. Shots wake it and knock it away from the middle of the range.
#include "engine/scene/component.h"
#include "game/walls/object_to_hit.h"

namespace engine {
class Rigidbody;
}

namespace game::Legacy {

class PhysObj : public Component, public IObjectToHit {
    REFLECTED(PhysObj, Component, IObjectToHit)
    static void Describe(Fields<PhysObj>& fields);

public:
    Event<PhysObj&> OnHit;

    void Hit(const RayHit& hit, const vec3& direction, float radius, float impactForce) override;
    HitBodyType BodyType() const override { return _bodyType; }
    Rigidbody* Rig() const { return _rig.Get(); }

protected:
    void OnCreate() override;

private:
    HitBodyType _bodyType = HitBodyType::Metal;
    Ref<Rigidbody> _rig;
};

}  // namespace game::Legacy
