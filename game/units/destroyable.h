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

private:
    Ref<SceneObject> _solidObject, _shatteredObject;
};

// Flies off, or is gone when it has no body.
class DestroyablePiece : public Destroyable {
    REFLECTED(DestroyablePiece, Destroyable)
public:
    void Destroy(const vec3& force) override;
};

}  // namespace game
