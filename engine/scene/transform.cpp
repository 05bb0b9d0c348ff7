/*
 * Computes world placement from local placement on demand. Setters store a local value and call
 * MarkMoved, which marks the cached matrices of the transform and its descendants stale; GetMatrix
 * rebuilds a stale one through its parents. A matrix that is up to date therefore has up-to-date
 * ancestors, and MarkMoved depends on this to stop early. World rotation is not cached but
 * multiplied up the parent chain at each call. The world setters convert to the parent's space and
 * go through the local setters.
 */
#include "engine/scene/transform.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/register.h"
#include "engine/base/serializer.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"

namespace engine {

namespace {

// People write turns as Euler angles.
struct AnglesConverter : JsonConverter {
    void Write(ObjectWriter& writer, const void* value, const ValueType&) const override {
        const vec3 degrees = EulerAngles(*static_cast<const quat*>(value));
        writer.Write(&degrees, *ValueTypeOf<vec3>());
    }
    void Read(ObjectReader& reader, void* value, const ValueType&) const override {
        // Reading starts from zero angles, not from the rotation the field has now.
        vec3 degrees(0);
        reader.Read(&degrees, *ValueTypeOf<vec3>());
        *static_cast<quat*>(value) = Euler(degrees);
    }
};
// Initialised at compile time, so it is ready whatever the order in which static objects are set
// up.
constinit const AnglesConverter asAngles;

}  // namespace

REGISTER(Transform)
void Transform::Describe(Fields<Transform>& fields) {
    fields("position", &Transform::_localPosition);
    fields("scale", &Transform::_localScale);
    fields("rotation", &Transform::_localRotation, Use::Everywhere, &asAngles);
}

Transform* Transform::GetParent() const {
    const SceneObject* parent = _object->GetParent();
    return parent ? &parent->GetTransform() : nullptr;
}

void Transform::SetLocalPosition(const glm::vec3& position) {
    // An unchanged value must not count as a move, or OnMoved would run and the matrices below be
    // rebuilt for nothing.
    if (position == _localPosition) return;
    _localPosition = position;
    MarkMoved();
}

void Transform::SetLocalRotation(const glm::quat& rotation) {
    if (rotation == _localRotation) return;
    _localRotation = rotation;
    MarkMoved();
}

void Transform::SetLocalScale(const glm::vec3& scale) {
    if (scale == _localScale) return;
    _localScale = scale;
    MarkMoved();
}

glm::vec3 Transform::GetLocalEulerAngles() const { return EulerAngles(_localRotation); }
void Transform::SetLocalEulerAngles(const glm::vec3& degrees) { SetLocalRotation(Euler(degrees)); }
glm::vec3 Transform::GetEulerAngles() const { return EulerAngles(GetRotation()); }
void Transform::SetEulerAngles(const glm::vec3& degrees) { SetRotation(Euler(degrees)); }

// The columns are the turned axes, each times its scale, then the position, so a point is scaled,
// turned and moved in that order. Unturned, with x scale 2 and position (5, 0, 0), the point (1,
// 0, 0) lands at (7, 0, 0). The returned reference shows later rebuilds, so copy it to keep a
// value.
const glm::mat4& Transform::GetMatrix() const {
    if (_isStale) {
        const glm::mat3 turn = glm::mat3_cast(_localRotation);
        const glm::mat4 local(glm::vec4(turn[0] * _localScale.x, 0), glm::vec4(turn[1] * _localScale.y, 0),
                              glm::vec4(turn[2] * _localScale.z, 0), glm::vec4(_localPosition, 1));
        const Transform* parent = GetParent();
        _matrix = parent ? parent->GetMatrix() * local : local;
        _isStale = false;
    }
    return _matrix;
}

glm::quat Transform::GetRotation() const {
    const Transform* parent = GetParent();
    return parent ? parent->GetRotation() * _localRotation : _localRotation;
}

glm::vec3 Transform::GetScale() const {
    // Measured along the turned axes, so that a mirroring (negative) scale keeps its sign.
    const glm::mat3 unturned = glm::mat3_cast(glm::inverse(GetRotation())) * glm::mat3(GetMatrix());
    // With an unturned parent of x scale 2 and a child of -3 this gives -6, where the column's
    // length would give 6. Skew lies off the diagonal and is dropped.
    return {unturned[0][0], unturned[1][1], unturned[2][2]};
}

glm::vec3 Transform::GetPosition() const { return glm::vec3(GetMatrix()[3]); }
glm::vec3 Transform::GetRight() const { return GetRotation() * glm::vec3(1, 0, 0); }
glm::vec3 Transform::GetUp() const { return GetRotation() * glm::vec3(0, 1, 0); }
glm::vec3 Transform::GetForward() const { return GetRotation() * glm::vec3(0, 0, 1); }
glm::vec3 Transform::ToWorld(const glm::vec3& localPoint) const {
    return glm::vec3(GetMatrix() * glm::vec4(localPoint, 1));
}
// Directions are only turned: scale and position do not affect them, and their length stays.
glm::vec3 Transform::DirectionToWorld(const glm::vec3& direction) const { return GetRotation() * direction; }
glm::vec3 Transform::DirectionToLocal(const glm::vec3& direction) const {
    return glm::inverse(GetRotation()) * direction;
}
// Needs an invertible matrix, so no scale from here up to the root may be zero.
glm::vec3 Transform::ToLocal(const glm::vec3& worldPoint) const {
    return glm::vec3(glm::inverse(GetMatrix()) * glm::vec4(worldPoint, 1));
}

void Transform::SetPosition(const glm::vec3& position) {
    const Transform* parent = GetParent();
    // With a parent at (10, 0, 0) of scale 2, the world position (14, 0, 0) becomes the local (2,
    // 0, 0).
    SetLocalPosition(parent ? parent->ToLocal(position) : position);
}

void Transform::SetRotation(const glm::quat& rotation) {
    const Transform* parent = GetParent();
    // Normalized because rounding changes the length a little, and mat3_cast gives a pure rotation
    // only for a unit quaternion.
    SetLocalRotation(parent ? glm::normalize(glm::inverse(parent->GetRotation()) * rotation) : rotation);
}

void Transform::SetPositionAndRotation(const glm::vec3& position, const glm::quat& rotation) {
    // Either order works, as both conversions depend on the parent alone.
    SetPosition(position);
    SetRotation(rotation);
}

void Transform::LookAt(const glm::vec3& point, const glm::vec3& up) {
    SetRotation(LookRotation(point - GetPosition(), up));
}

// Two moves with no read between them raise this version by 2 but call OnMoved only once.
void Transform::MarkMoved() {
    ++_version;
    // What is out of date has everything below it out of date as well.
    if (_isStale) return;
    // Set before the hooks run, so that an OnMoved that reads this placement gets the new one.
    _isStale = true;
    if (_object->_hasMovedHook)
        for (const auto& component : _object->_components)
            if (component->GetType().hooks & HookMoved) component->OnMoved();
    for (const auto& child : _object->_children) child->GetTransform().MarkMoved();
}

}  // namespace engine
