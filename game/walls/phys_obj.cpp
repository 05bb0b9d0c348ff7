/*
 * Reacts to a shot by telling the listeners, pushing the rigidbody if there is one, and playing
 * the sound.
 */
#include "game/walls/phys_obj.h"

#include "engine/base/register.h"
#include "engine/physics/rigidbody.h"
#include "engine/scene/scene_object.h"

namespace game::Legacy {

REGISTER(PhysObj)
void PhysObj::Describe(Fields<PhysObj>& fields) { FIELDS(_bodyType); }

void PhysObj::OnCreate() { _rig = GetComponent<Rigidbody>(); }

void PhysObj::Hit(const RayHit& hit, const vec3& /*direction*/, float /*radius*/, float impactForce) {
    OnHit.Raise(*this);
    if (_rig) {
        constexpr float OpponentsSide = 10;  // metres from the player's base
        // At z 12 the push goes along WorldForward, at z 4 against it.
        const float away = GetTransform().GetPosition().z > OpponentsSide ? 1.5f : -1.5f;
        // A kinematic body ignores impulses, so this comes first.
        _rig->SetKinematic(false);
        _rig->AddImpulseAt((WorldForward * away - hit.normal * 2.f + WorldUp * 2.f) * impactForce, hit.point);
    }
    PlayHitSound(_bodyType);
}

}  // namespace game::Legacy
