/*
 * Breaks a thing by swapping its whole object for the shattered one and pushing the listed pieces
 * with one and the same impulse. The list is gathered beforehand by a walk over the shattered
 * tree; the break only reads it.
 */
#include "game/samples/framework/destroyable.h"

#include "engine/base/register.h"
#include "engine/physics/rigidbody.h"
#include "engine/scene/scene_object.h"

namespace game {
REGISTER(Destroyable)
REGISTER(DestroyableObject)
REGISTER(DestroyablePiece)

void DestroyableObject::Describe(Fields<DestroyableObject>& fields) {
    FIELDS(_solidObject, _shatteredObject, _destroyables);
}

void DestroyableObject::Destroy(const vec3& force) {
    _solidObject->SetActive(false);
    _shatteredObject->SetActive(true);
    // Without a parent, the pieces no longer move with it or go inactive with it.
    _shatteredObject->SetParent(nullptr);
    for (const auto& piece : _destroyables) piece->Destroy(force);
    OnDestroyed.Raise(*this);
}

// An inactive child is skipped with its whole subtree. The root's own state is not asked, as it
// may stay switched off until the break.
static void Collect(const SceneObject& object, std::vector<Ref<Destroyable>>& pieces) {
    for (const auto& component : object.GetComponents())
        if (auto* piece = Cast<Destroyable>(component.get())) pieces.emplace_back(piece);
    for (const auto& child : object.GetChildren())
        if (child->IsActiveSelf()) Collect(*child, pieces);
}

void DestroyableObject::CollectDestroyables() {
    if (!_shatteredObject) return;
    _destroyables.clear();
    Collect(*_shatteredObject, _destroyables);
}

void DestroyablePiece::Describe(Fields<DestroyablePiece>& fields) { FIELDS(_rigidbody); }

void DestroyablePiece::Destroy(const vec3& force) {
    if (!_rigidbody) _rigidbody = GetComponent<Rigidbody>();
    if (!_rigidbody) return GetObject().SetActive(false);
    // A kinematic body ignores impulses, so this has to come before the push.
    _rigidbody->SetKinematic(false);
    _rigidbody->AddImpulse(force);
    OnDestroyed.Raise(*this);
}

}  // namespace game
