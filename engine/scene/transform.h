#pragma once
// A transform holds the position, rotation and scale of a scene object, relative to its parent and in the world.
// x right, y up, z forward, left-handed; metres; Euler angles in degrees, turned about z, then x, then y.
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

#include "engine/base/object.h"

namespace engine {

class SceneObject;

class Transform : public Object {
    REFLECTED(Transform, Object)
    static void Describe(Fields<Transform>& fields);

public:
    using InScene = void;  // its coroutines end with the sequence that awaits them

    SceneObject& GetObject() const { return *_object; }
    Transform* GetParent() const;

    const glm::vec3& GetLocalPosition() const { return _localPosition; }
    const glm::quat& GetLocalRotation() const { return _localRotation; }
    const glm::vec3& GetLocalScale() const { return _localScale; }
    glm::vec3 GetLocalEulerAngles() const;
    // A rectangle also moves its anchored position with it, so that it stays where it was put.
    virtual void SetLocalPosition(const glm::vec3& position);
    void SetLocalRotation(const glm::quat& rotation);
    void SetLocalScale(const glm::vec3& scale);
    void SetLocalEulerAngles(const glm::vec3& degrees);

    glm::vec3 GetPosition() const;
    glm::quat GetRotation() const;
    glm::vec3 GetEulerAngles() const;
    // The product of this scale and those of all ancestors. It is inexact below a rotated parent with a non-uniform
    // scale.
    glm::vec3 GetScale() const;
    void SetPosition(const glm::vec3& position);
    void SetRotation(const glm::quat& rotation);
    void SetEulerAngles(const glm::vec3& degrees);
    void SetPositionAndRotation(const glm::vec3& position, const glm::quat& rotation);
    void LookAt(const glm::vec3& point, const glm::vec3& up = {0, 1, 0});

    glm::vec3 GetRight() const;
    glm::vec3 GetUp() const;
    glm::vec3 GetForward() const;

    // The matrix leads from local to world space.
    const glm::mat4& GetMatrix() const;
    glm::vec3 ToWorld(const glm::vec3& localPoint) const;
    glm::vec3 ToLocal(const glm::vec3& worldPoint) const;
    glm::vec3 DirectionToWorld(const glm::vec3& direction) const;
    glm::vec3 DirectionToLocal(const glm::vec3& direction) const;

    // Counts up whenever the world placement may have changed: compare it to see whether something moved.
    uint32_t GetVersion() const { return _version; }

protected:
    // Called when the object got another parent (its local placement is already the one it shall have).
    virtual void OnParentChanged() {}
    // Called when a child was added, removed, reordered, activated or deactivated.
    virtual void OnChildrenChanged() {}
    // The world placement of this and of everything below is out of date: their components' OnMoved is called, once
    // until the placement is read again.
    void MarkMoved();

    glm::vec3 _localPosition{0, 0, 0};

private:
    friend class SceneObject;

    glm::vec3 _localScale{1, 1, 1};
    glm::quat _localRotation{1, 0, 0, 0};
    SceneObject* _object = nullptr;
    uint32_t _version = 0;
    mutable bool _isStale = true;
    mutable glm::mat4 _matrix{1};
};

}  // namespace engine
