/*
 * Keeps a Bullet world in line with the scene, steps it, and writes the results back to the
 * transforms. Solid colliders become either parts of the nearest body above them or fixed objects;
 * triggers and ghosts stay outside and are tested by hand. Changes are only marked when they
 * happen and are applied by the `Refresh` methods, colliders first, then bodies, then joints,
 * since each needs the one before. After the step, the contacts are compared with those of the
 * step before to tell which began and which ended.
 */
#include "engine/physics/simulation.h"

#include <algorithm>

#include "engine/physics/collider.h"
#include "engine/physics/joint.h"
#include "engine/physics/physics_world.h"
#include "engine/physics/rigidbody.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

// Smaller differences of places and sizes are rounding errors, in metres.
constexpr float Tolerance = 1e-3f;
// The user index of Bullet's objects that are bodies; their user pointer is the Rigidbody, that of others the Collider.
constexpr int IsBody = 1;

// Lets Bullet use the triangles of a CollisionMesh without a copy.
class SurfaceForm : public btConcaveShape {
public:
    // Sharing the mesh keeps its triangles alive as long as Bullet uses this form.
    SurfaceForm(std::shared_ptr<const CollisionMesh> mesh, const vec3& scale) : _mesh(std::move(mesh)), _scale(scale) {
        m_shapeType = FAST_CONCAVE_MESH_PROXYTYPE;  // Bullet takes a custom type for a distance field.
    }

    void getAabb(const btTransform& place, btVector3& min, btVector3& max) const override {
        const Bounds& bounds = _mesh->GetBounds();
        btTransformAabb(ToBullet(glm::abs(_scale) * bounds.Size() * 0.5f), getMargin(),
                        place * btTransform(btQuaternion::getIdentity(), ToBullet(_scale * bounds.Center())), min, max);
    }
    void processAllTriangles(btTriangleCallback* callback, const btVector3& min, const btVector3& max) const override {
        // The box comes in scaled units. A negative scale swaps its ends, which min and max put
        // right: 2 to 4 at scale -2 becomes -2 to -1.
        const vec3 a = FromBullet(min) / _scale, b = FromBullet(max) / _scale;
        _mesh->GetTree().Touching({glm::min(a, b), glm::max(a, b)}, [&](int triangle) {
            btVector3 corners[3];
            for (int i = 0; i < 3; ++i) corners[i] = ToBullet(_mesh->GetCorners()[triangle * 3 + i] * _scale);
            callback->processTriangle(corners, 0, triangle);
        });
    }
    void calculateLocalInertia(btScalar, btVector3& inertia) const override { inertia.setZero(); }
    // The corners are scaled as they are handed out, so Bullet's own scaling stays at 1.
    void setLocalScaling(const btVector3&) override {}
    const btVector3& getLocalScaling() const override {
        static const btVector3 one(1, 1, 1);
        return one;
    }
    const char* getName() const override { return "surface"; }

private:
    std::shared_ptr<const CollisionMesh> _mesh;
    vec3 _scale;
};

// Gives a form for every kind, an empty one if need be, so that callers can set it without a null
// check.
std::shared_ptr<btCollisionShape> MakeForm(const PlacedShape& shape) {
    const vec3& half = shape.GetHalf();
    switch (shape.GetKind()) {
        case PlacedShape::Kind::Box:
            return std::make_shared<btBoxShape>(ToBullet(half));
        case PlacedShape::Kind::Round:
            // Bullet's capsule height is the distance between the centres of the end balls, not
            // that from tip to tip.
            if (half.y > 0) return std::make_shared<btCapsuleShape>(shape.GetRadius(), half.y * 2);
            return std::make_shared<btSphereShape>(shape.GetRadius());
        case PlacedShape::Kind::Mesh: {
            if (!shape.GetMesh()->IsConvex()) return std::make_shared<SurfaceForm>(shape.GetMesh(), half);
            auto hull = std::make_shared<btConvexHullShape>();
            // `false` puts off the bounds, which are then reckoned once for all points below.
            for (const vec3& corner : shape.GetMesh()->GetCorners()) hull->addPoint(ToBullet(corner * half), false);
            hull->optimizeConvexHull();
            hull->recalcLocalAabb();
            hull->setMargin(0.01f);
            return hull;
        }
        case PlacedShape::Kind::None:
            break;
    }
    return std::make_shared<btEmptyShape>();
}

btTransform PlaceOf(const PlacedShape& shape) {
    return btTransform(ToBullet(glm::quat_cast(shape.GetAxes())), ToBullet(shape.GetCenter()));
}

// Adds the squared differences of position and axes. A shift of 0.5 mm gives 2.5e-7, below the
// limit of 1e-6, while 2 mm gives 4e-6 and counts as a move.
bool IsNear(const btTransform& a, const btTransform& b) {
    float difference = (a.getOrigin() - b.getOrigin()).length2();
    for (int row = 0; row < 3; ++row) difference += (a.getBasis()[row] - b.getBasis()[row]).length2();
    return difference < Tolerance * Tolerance;
}

btTransform PlaceOf(const Transform& transform) {
    return btTransform(ToBullet(transform.GetRotation()), ToBullet(transform.GetPosition()));
}

void SetMaterial(btCollisionObject& object, const PhysicsMaterial* material) {
    const PhysicsMaterial usual;
    object.setFriction(material ? material->friction : usual.friction);
    object.setRestitution(material ? material->bounciness : usual.bounciness);
}

// The nearest active body on the object or above it.
Rigidbody* FindBody(const Collider& collider) {
    // Inactive bodies are passed over, so a collider can belong to an active one farther up.
    for (SceneObject* object = &collider.GetObject(); object; object = object->GetParent())
        if (auto* body = object->GetComponent<Rigidbody>(); body && body->IsActiveAndEnabled()) return body;
    return nullptr;
}

bool AreOfOneBody(const Collider& a, const Collider& b) {
    const Rigidbody* body = a.GetRigidbody();
    // Two colliders without a body both have null here and must not count as belonging together.
    return body && body == b.GetRigidbody();
}

int DepthOf(const Component& component) {
    int depth = 0;
    for (const SceneObject* object = &component.GetObject(); object; object = object->GetParent()) ++depth;
    return depth;
}

}  // namespace

// The pools are made at the start and are large enough for a duel. Whatever exceeds them comes from the heap.
btDefaultCollisionConstructionInfo Simulation::GetPools() {
    btDefaultCollisionConstructionInfo pools;
    pools.m_defaultMaxPersistentManifoldPoolSize = pools.m_defaultMaxCollisionAlgorithmPoolSize = 512;
    return pools;
}

Simulation::Simulation(PhysicsWorld& world) : _world(world) {
    _bullet.setGravity(ToBullet(Gravity));
    // Bullet then updates the boxes of active objects only, which spares the fixed ones in each
    // step.
    _bullet.setForceUpdateAllAabbs(false);
    _bullet.getSolverInfo().m_numIterations = 20;
    // Sorts the pairs before they are solved, so that equal runs give equal results.
    _bullet.getDispatchInfo().m_deterministicOverlappingPairs = true;
}
Simulation::~Simulation() = default;

Simulation::Changes Simulation::Step(float seconds) {
    // Colliders mark bodies as stale, and rebuilding a body releases its joints. In another order,
    // the step would run with old parts or without those joints.
    RefreshColliders();
    for (Rigidbody* body : _bodies) Refresh(*body);
    for (Joint* joint : _joints) Refresh(*joint);
    // With 0 substeps Bullet makes a single step of exactly this length instead of dividing time
    // into fixed ones.
    _bullet.stepSimulation(seconds, 0);
    MoveObjects();
    // The bodies have just moved their objects, so the shapes and the tree must follow before
    // triggers are tested.
    RefreshColliders();

    Contacts contacts;
    FindContacts(contacts);
    FindTriggerContacts(contacts);
    Changes changes;
    for (const auto& [pair, contact] : _contacts)
        if (!contacts.contains(pair)) changes.ended.push_back(contact);
    for (const auto& [pair, contact] : contacts)
        if (!_contacts.contains(pair)) changes.begun.push_back(contact);
    // Replaced only now, because both searches above look up the contacts of the previous step.
    _contacts = std::move(contacts);
    // Changes from here on carry the next number, so that the next step's trigger test sees them
    // as new.
    ++_step;
    return changes;
}

// ---- colliders

void Simulation::RefreshColliders() {
    _world.Refresh();
    // The list is emptied before the loop, so a mark made during it lands in the new list and
    // isn't lost.
    for (Collider* collider : std::exchange(_world._unsimulated, {})) Refresh(*collider);
}

void Simulation::Refresh(Collider& collider) {
    collider._isUnsimulated = false;
    if (!collider._simulated) collider._simulated = std::make_unique<SimulatedCollider>();
    SimulatedCollider& known = *collider._simulated;
    // Set even if nothing below differs: a collider carried along by its body keeps its place
    // there, but triggers must test it again.
    known.changedInStep = _step;

    const bool isSolid = collider.IsActiveAndEnabled() && !collider.IsTrigger() && !collider.IsGhost();
    Rigidbody* const body = isSolid ? FindBody(collider) : nullptr;
    btTransform place = PlaceOf(collider._shape);
    // Relative to the body, the place doesn't change when the body moves, and so no rebuild is
    // needed.
    if (body) place = PlaceOf(body->GetTransform()).inverse() * place;
    const bool isBall = collider._shape.GetKind() == PlacedShape::Kind::Round && collider._shape.GetHalf().y <= 0;
    if (isBall) place.getBasis().setIdentity();  // A turned ball is the same ball.

    const bool isSameForm = known.form && known.shape.HasFormOf(collider._shape, Tolerance);
    const bool isSame =
        isSameForm && known.body == body && IsNear(place, known.place) && known.material == collider.GetMaterial();
    const bool isFixed = isSolid && !body;
    // A collider can look the same and still have to join or leave the fixed objects, for example
    // when it becomes a trigger.
    if (isSame && isFixed == (known.fixed != nullptr)) return;

    // The fixed object points to the form, so it goes before the form can be replaced.
    RemoveFixed(known);
    // Both the old and the new body must be rebuilt, since the parts of both change. A disabled
    // body has no record to mark.
    if (Rigidbody* before = known.body.Get(); before && before->_simulated) before->_simulated->isStale = true;
    if (body) body->_simulated->isStale = true;
    known.body = body;
    known.place = place;
    known.material = collider.GetMaterial();
    if (!isSameForm) {
        known.form = MakeForm(collider._shape);
        known.shape = collider._shape;
    }
    if (!isFixed) return;
    known.fixed = std::make_unique<btCollisionObject>();
    known.fixed->setCollisionShape(known.form.get());
    known.fixed->setWorldTransform(place);
    known.fixed->setUserPointer(&collider);
    SetMaterial(*known.fixed, collider.GetMaterial());
    // Fixed objects are never paired with each other.
    _bullet.addCollisionObject(known.fixed.get(), btBroadphaseProxy::StaticFilter,
                               btBroadphaseProxy::AllFilter ^ btBroadphaseProxy::StaticFilter);
    // Marked as sleeping, it is left out when Bullet updates boxes. Its box was set when it was
    // added.
    known.fixed->setActivationState(ISLAND_SLEEPING);
}

void Simulation::RemoveFixed(SimulatedCollider& collider) {
    if (!collider.fixed) return;
    WakeAround(*collider.fixed);
    _bullet.removeCollisionObject(collider.fixed.get());
    collider.fixed.reset();
}

void Simulation::Remove(Collider& collider) {
    if (!collider._simulated) return;
    RemoveFixed(*collider._simulated);
    if (Rigidbody* body = collider._simulated->body.Get(); body && body->_simulated) {
        // The entry is emptied, not erased, because the positions in `parts` must match the
        // children of the compound until the next rebuild. `forms` keeps the form alive that long.
        std::replace(body->_simulated->parts.begin(), body->_simulated->parts.end(), &collider, (Collider*)nullptr);
        body->_simulated->isStale = true;
    }
    collider._simulated.reset();
}

// Wakes the bodies that lean on an object which is about to go.
void Simulation::WakeAround(const btCollisionObject& object) {
    btVector3 min, max, otherMin, otherMax;
    object.getCollisionShape()->getAabb(object.getWorldTransform(), min, max);
    // Resting bodies may be a small gap away from what carries them.
    const btVector3 margin(0.1f, 0.1f, 0.1f);
    for (Rigidbody* other : _bodies) {
        btRigidBody* body = other->_simulated->body.get();
        // A body that was just added has no Bullet body before its first refresh.
        if (!body || body->isActive()) continue;
        body->getAabb(otherMin, otherMax);
        if (TestAabbAgainstAabb2(min - margin, max + margin, otherMin, otherMax)) body->activate();
    }
}

// ---- bodies

void Simulation::Add(Rigidbody& body) {
    body._simulated = std::make_unique<SimulatedBody>();
    _bodies.push_back(&body);
    // Colliders on and below the object may now belong to this body; their next refresh finds out.
    for (Collider* collider : body.GetObject().GetComponentsInChildren<Collider>()) _world.MarkChanged(*collider);
}

void Simulation::Remove(Rigidbody& body) {
    // Taken out first, so that `WakeAround` doesn't meet the body itself. The joints go next,
    // because their constraints refer to the Bullet body.
    std::erase(_bodies, &body);
    ReleaseJointsOf(body);
    if (btRigidBody* removed = body._simulated->body.get()) {
        WakeAround(*removed);
        _bullet.removeRigidBody(removed);
    }
    body._simulated.reset();
    for (Collider* collider : body.GetObject().GetComponentsInChildren<Collider>()) _world.MarkChanged(*collider);
}

// Colliders come first, since they can mark this body as stale. The Bullet body outlasts rebuilds
// and goes when the component is disabled.
btRigidBody& Simulation::Get(Rigidbody& body) {
    RefreshColliders();
    Refresh(body);
    return *body._simulated->body;
}

void Simulation::Refresh(Rigidbody& body) {
    SimulatedBody& known = *body._simulated;
    const Transform& transform = body.GetTransform();
    // Another version than the noted one means that something other than the simulation moved the
    // transform.
    const bool isMoved = !known.body || known.version != transform.GetVersion();
    if (isMoved) {
        known.position = transform.GetPosition();
        known.rotation = transform.GetRotation();
        known.version = transform.GetVersion();
    }
    if (known.isStale)
        Build(body);
    else if (!isMoved)
        return;

    // Both transforms are set, so that Bullet doesn't take the move for speed.
    const btTransform place(ToBullet(known.rotation), ToBullet(known.position + known.rotation * known.center));
    known.body->setWorldTransform(place);
    known.body->setInterpolationWorldTransform(place);
    // The inertia in world axes depends on the rotation just set.
    known.body->updateInertiaTensor();
    known.body->activate();
    _bullet.updateSingleAabb(known.body.get());
}

void Simulation::Build(Rigidbody& body) {
    SimulatedBody& known = *body._simulated;
    known.isStale = false;
    // The joints' anchors are measured from the centre of mass, which may change here. The next
    // step makes them again.
    ReleaseJointsOf(body);
    if (known.body) {
        WakeAround(*known.body);
        // The body is out of the world while its shape, mass and flags change; adding it again
        // below sorts it into the right collision group.
        _bullet.removeRigidBody(known.body.get());
    } else {
        known.body = std::make_unique<btRigidBody>(0, nullptr, nullptr);
        known.body->setUserPointer(&body);
        known.body->setUserIndex(IsBody);
        known.body->setSleepingThresholds(0.1f, 0.2f);
    }

    known.parts.clear();
    known.forms.clear();
    known.center = vec3(0);
    float total = 0;
    for (Collider* collider : body.GetObject().GetComponentsInChildren<Collider>()) {
        // Leaves out triggers, ghosts and switched-off colliders, as well as those that belong to
        // a nearer body.
        if (!collider->_simulated || collider->_simulated->body != &body) continue;
        const vec3 size = collider->_shape.GetBounds().Size();
        // The volume of the bounding box serves as weight: 1 at x = 0 and 3 at x = 4 put the
        // centre at x = 3. Without parts, the centre is the object's origin.
        const float volume = size.x * size.y * size.z;
        known.center += FromBullet(collider->_simulated->place.getOrigin()) * volume;
        total += volume;
        known.parts.push_back(collider);
        known.forms.push_back(collider->_simulated->form);
    }
    if (total > 0) known.center /= total;
    auto shape = std::make_unique<btCompoundShape>();
    for (const Collider* part : known.parts) {
        btTransform place = part->_simulated->place;
        // Moves the parts so that the centre of mass lies at the compound's origin.
        place.getOrigin() -= ToBullet(known.center);
        shape->addChildShape(place, part->_simulated->form.get());
    }
    // The body gets the new shape before the next line destroys the old one.
    known.body->setCollisionShape(shape.get());
    known.shape = std::move(shape);

    // Must be read before the flags are overwritten below.
    const bool wasKinematic = known.body->isKinematicObject();
    btVector3 inertia(0, 0, 0);
    if (!body._isKinematic) known.shape->calculateLocalInertia(body._mass, inertia);
    known.body->setMassProps(body._isKinematic ? 0 : body._mass, inertia);
    // Comes after the mass, because a mass of 0 makes Bullet flag the body as static.
    known.body->setCollisionFlags((body._isKinematic ? btCollisionObject::CF_KINEMATIC_OBJECT : 0) |
                                  (body._collides ? 0 : btCollisionObject::CF_NO_CONTACT_RESPONSE));
    // Bullet keeps the share 1 - damping of the speed per second. A drag of 0.05 gives a damping
    // of 0.0488, so 0.951 is left after a second.
    known.body->setDamping(1 - std::exp(-body._drag), 1 - std::exp(-body._angularDrag));
    if (wasKinematic || body._isKinematic) {
        known.body->setLinearVelocity({0, 0, 0});
        known.body->setAngularVelocity({0, 0, 0});
    }
    // A body has one material for all its parts, that of the first.
    SetMaterial(*known.body, known.parts.empty() ? nullptr : known.parts[0]->GetMaterial());
    _bullet.addRigidBody(known.body.get());
}

void Simulation::MoveObjects() {
    // Parents come first, because moving an object also moves the bodies below it, which then get their own places.
    std::vector<std::pair<int, Rigidbody*>> awake;  // with their depth
    for (Rigidbody* body : _bodies)
        if (!body->_isKinematic && body->_simulated->body->isActive()) awake.push_back({DepthOf(*body), body});
    std::ranges::sort(awake, {}, &std::pair<int, Rigidbody*>::first);
    for (const auto& [depth, body] : awake) {
        SimulatedBody& known = *body->_simulated;
        known.rotation = FromBullet(known.body->getWorldTransform().getRotation());
        // Undoes the shift by the centre of mass made in `Refresh`.
        known.position = FromBullet(known.body->getWorldTransform().getOrigin()) - known.rotation * known.center;
        body->GetTransform().SetPositionAndRotation(known.position, known.rotation);
    }
    // A second pass, because placing a parent also changes the versions of the bodies below it.
    // Without the right versions, the next refresh would take these moves for outside ones and
    // keep waking the bodies.
    for (const auto& [depth, body] : awake) {
        const Transform& transform = body->GetTransform();
        transform.GetMatrix();  // Once it has been read, the next change is reported.
        body->_simulated->version = transform.GetVersion();
    }
}

// ---- joints

void Simulation::Remove(Joint& joint) {
    Release(joint);
    std::erase(_joints, &joint);
}

void Simulation::Refresh(Joint& joint) {
    Rigidbody* const own = joint.GetComponent<Rigidbody>();
    Rigidbody* const other = joint._body.Get();
    // A joint that lacks one of its bodies is tried again in each step.
    if (joint._constraint || !own || !own->_simulated || !other || !other->_simulated) return;
    if (own->_isKinematic && other->_isKinematic) return;

    const Joint::Limits& limits = joint._limits;
    // The twist axis becomes x, the swing axes y and z. An axis (1,0,0) with swing axis (0,1,0)
    // gives z = (0,0,1), so nothing is turned. The swing axis needn't be square to the twist, but
    // mustn't be parallel to it.
    const vec3 twist = Normalize(limits.axis), swing2 = Normalize(glm::cross(twist, limits.swingAxis));
    const quat axes = glm::quat_cast(glm::mat3(twist, glm::cross(swing2, twist), swing2));
    const vec3 anchor = joint._anchor * joint.GetTransform().GetScale() - own->_simulated->center;
    const btTransform inOwn(ToBullet(axes), ToBullet(anchor));
    const btTransform inOther(ToBullet(joint._connectedRotation * axes),
                              ToBullet(joint._connectedAnchor - other->_simulated->center));
    joint._constraint = std::make_unique<btGeneric6DofSpring2Constraint>(*other->_simulated->body,
                                                                         *own->_simulated->body, inOther, inOwn);
    // Equal limits of 0 hold the two anchors together, leaving just rotation free.
    joint._constraint->setLinearLowerLimit({0, 0, 0});
    joint._constraint->setLinearUpperLimit({0, 0, 0});
    // Bullet measures the angles from this body to the other one.
    const vec3 low = glm::radians(vec3(-limits.highTwist, -limits.swing1, -limits.swing2));
    // The twist limits change both sign and place: -20 to 70 degrees becomes -70 to 20. The swings
    // are symmetric, so they can stay.
    const vec3 high = glm::radians(vec3(-limits.lowTwist, limits.swing1, limits.swing2));
    joint._constraint->setAngularLowerLimit(ToBullet(low));
    joint._constraint->setAngularUpperLimit(ToBullet(high));
    // Axes 3 to 5 are the rotations. A motor with the target speed 0 brakes them with at most this
    // torque.
    for (int axis = 3; axis < 6 && limits.stiffness > 0; ++axis) {
        joint._constraint->enableMotor(axis, true);
        joint._constraint->setMaxMotorForce(axis, limits.stiffness);
    }
    // `true` keeps the two joined bodies from colliding with each other.
    _bullet.addConstraint(joint._constraint.get(), true);
}

void Simulation::Release(Joint& joint) {
    if (!joint._constraint) return;
    // Bullet holds a plain pointer to the constraint, so it is taken out before it is destroyed.
    _bullet.removeConstraint(joint._constraint.get());
    joint._constraint.reset();
}

void Simulation::ReleaseJointsOf(Rigidbody& body) {
    // Looks at both ends of the joint. It stays in the list, so that `Step` can make its
    // constraint again.
    for (Joint* joint : _joints)
        if (joint->GetComponent<Rigidbody>() == &body || joint->_body == &body) Release(*joint);
}

// ---- contacts

void Simulation::FindContacts(Contacts& found) {
    const auto colliderOf = [](const btCollisionObject& object, int part) {
        if (object.getUserIndex() != IsBody) return static_cast<Collider*>(object.getUserPointer());
        const auto& parts = static_cast<Rigidbody*>(object.getUserPointer())->_simulated->parts;
        // For a compound, Bullet's number is that of the child, which is also the position in
        // `parts`. Clamping keeps any other number, such as -1, inside the list.
        return parts[std::clamp(part, 0, static_cast<int>(parts.size()) - 1)];
    };
    for (int i = 0; i < _dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold& manifold = *_dispatcher.getManifoldByIndexInternal(i);
        for (int k = 0; k < manifold.getNumContacts(); ++k) {
            const btManifoldPoint& point = manifold.getContactPoint(k);
            Collider* first = colliderOf(*manifold.getBody0(), point.m_index0);
            Collider* second = colliderOf(*manifold.getBody1(), point.m_index1);
            // A part is null when its collider was removed after the body was last built.
            if (!first || !second) continue;
            vec3 normal = FromBullet(point.m_normalWorldOnB);
            // The order of joining gives each pair one key, whichever way round Bullet lists it.
            // The normal turns along, so that it points from the second to the first.
            if (first->_joined > second->_joined) {
                std::swap(first, second);
                normal = -normal;
            }
            // Bullet also lists colliders that are only near each other.
            const float impulse = point.getAppliedImpulse();
            const std::pair pair(first->_joined, second->_joined);
            // A contact begins only with a push, but then lasts without one as long as Bullet
            // lists the pair.
            if (impulse <= 0 && !_contacts.contains(pair)) continue;
            Contact& contact = found[pair];
            // Of all points of a pair, the one with the strongest impulse is kept.
            if (contact.first && contact.impulse >= impulse) continue;
            contact = {first, second, false, FromBullet(point.getPositionWorldOnB()), normal, impulse};
        }
    }
}

void Simulation::FindTriggerContacts(Contacts& found) {
    for (Collider* trigger : _world._colliders) {
        if (!trigger || !trigger->IsTrigger() || !trigger->IsActiveAndEnabled()) continue;
        // The tree compares boxes and also holds switched-off colliders, so each find is checked
        // further.
        _world._tree.Touching(trigger->_shape.GetBounds(), [&](int number) {
            Collider* other = _world._colliders[number];
            if (!other || other == trigger || !other->IsActiveAndEnabled()) return;
            const auto [first, second] =
                std::minmax(trigger, other, [](auto* a, auto* b) { return a->_joined < b->_joined; });
            const std::pair pair(first->_joined, second->_joined);
            // Two triggers find each other twice, once from each side.
            if (found.contains(pair)) return;
            // If neither has changed since the previous step, its result still holds and the
            // costly exact test is saved.
            const bool isChanged =
                trigger->_simulated->changedInStep == _step || other->_simulated->changedInStep == _step;
            if (isChanged ? AreTouching(*trigger, *other) && !AreOfOneBody(*trigger, *other) : _contacts.contains(pair))
                found[pair] = {first, second, true};
        });
    }
}

// Works with two temporary objects, because triggers and ghosts aren't in the Bullet world. They
// borrow the forms that `Refresh` has made.
bool Simulation::AreTouching(Collider& a, Collider& b) {
    struct Result : btCollisionWorld::ContactResultCallback {
        bool isFound = false;
        btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper*, int, int,
                                 const btCollisionObjectWrapper*, int, int) override {
            // Bullet also reports points that are still apart, with a distance above 0.
            isFound |= point.getDistance() <= 0;
            return 0;
        }
    } result;
    btCollisionObject objects[2];
    Collider* const colliders[] = {&a, &b};
    for (int i = 0; i < 2; ++i) {
        objects[i].setCollisionShape(colliders[i]->_simulated->form.get());
        objects[i].setWorldTransform(PlaceOf(colliders[i]->_shape));
    }
    _bullet.contactPairTest(&objects[0], &objects[1], result);
    return result.isFound;
}

}  // namespace engine
