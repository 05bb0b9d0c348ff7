/*
 * Breaks an object by swapping its solid form for a shattered one and passing the force on to each
 * Destroyable found there.
 */
#include "game/units/destroyable.h"

#include "engine/base/register.h"
#include "engine/physics/rigidbody.h"
#include "engine/scene/scene_object.h"

namespace game {
REGISTER(Destroyable)
REGISTER(DestroyableObject)
REGISTER(DestroyablePiece)

void DestroyableObject::Describe(Fields<DestroyableObject>& fields) {
    fields("_solidObject", &DestroyableObject::_solidObject);
    fields("_shatteredObject", &DestroyableObject::_shatteredObject);
}

void DestroyableObject::Destroy(const vec3& force) {
    _solidObject->SetActive(false);
    _shatteredObject->SetActive(true);
    // Detached, the pieces no longer move or hide with the former parent.
    _shatteredObject->SetParent(nullptr);
    for (auto* piece : _shatteredObject->GetComponentsInChildren<Destroyable>()) piece->Destroy(force);
    OnDestroyed.Raise(*this);
}

void DestroyablePiece::Destroy(const vec3& force) {
    auto* body = GetComponent<Rigidbody>();
    // This way out raises no OnDestroyed.
    if (!body) return GetObject().SetActive(false);
    // A kinematic body ignores impulses, so this must come first.
    body->SetKinematic(false);
    body->AddImpulse(force);
    OnDestroyed.Raise(*this);
}

}  // namespace game
