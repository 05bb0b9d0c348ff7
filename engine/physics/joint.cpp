/*
 * Ties this object's body to another one through the simulation. Connect or the loaded fields name
 * the other body first; OnCreate then records the pose between the two, and enabling and disabling
 * add the joint to the simulation and remove it.
 */
#include "engine/physics/joint.h"

#include "engine/base/register.h"
#include "engine/physics/physics_world.h"
#include "engine/physics/rigidbody.h"
#include "engine/physics/simulation.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(Joint)
void Joint::Describe(Fields<Joint>& fields) {
    fields("body", &Joint::_body);
    fields("anchor", &Joint::_anchor);
    fields("limits", &Joint::_limits);
}
void Joint::Limits::Describe(Fields<Limits>& fields) {
    FIELDS(axis, swingAxis, lowTwist, highTwist, swing1, swing2, stiffness);
}

Joint::Joint() = default;
Joint::~Joint() = default;

void Joint::Connect(Rigidbody& body, const vec3& anchor, const Limits& limits) {
    _body = &body;
    _anchor = anchor;
    _limits = limits;
}

void Joint::OnCreate() {
    if (!_body) return;
    const Transform& own = GetTransform();
    const Transform& other = _body->GetTransform();
    const quat toOther = glm::inverse(other.GetRotation());
    // Only rotation and position are undone, not scale, so the anchor stays in world units: world
    // point (1, 2, 0) seen from an unturned body at (1, 0, 0) is (0, 2, 0).
    _connectedAnchor = toOther * (own.ToWorld(_anchor) - other.GetPosition());
    _connectedRotation = toOther * own.GetRotation();
}

void Joint::OnEnable() { PhysicsWorld::Current()._simulation->Add(*this); }
void Joint::OnDisable() { PhysicsWorld::Current()._simulation->Remove(*this); }

}  // namespace engine
