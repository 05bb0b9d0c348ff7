#pragma once
// Things that break apart.
#include <vector>

#include "engine/scene/component.h"
#include "engine/space/math.h"
#include "game/names.h"

namespace engine {
class Rigidbody;
}

namespace game {

class Destroyable : public Component {
    REFLECTED(Destroyable, Component)
public:
    Event<Destroyable&> OnDestroyed;
    virtual void Destroy(const vec3& force) = 0;  // newton seconds
};

// Whole until then; afterwards its pieces take its place.
class DestroyableObject : public Destroyable {
    REFLECTED(DestroyableObject, Destroyable)
    static void Describe(Fields<DestroyableObject>& fields);

public:
    void Destroy(const vec3& force) override;
    // For authoring: lists the pieces on the shattered object and on its active descendants.
    void CollectDestroyables();

private:
    Ref<SceneObject> _solidObject, _shatteredObject;
    std::vector<Ref<Destroyable>> _destroyables;
};

// Flies off, or is gone when it has no body.
class DestroyablePiece : public Destroyable {
    REFLECTED(DestroyablePiece, Destroyable)
    static void Describe(Fields<DestroyablePiece>& fields);

public:
    void Destroy(const vec3& force) override;

private:
    Ref<Rigidbody> _rigidbody;  // where content names none, that of its own object
};

}  // namespace game
