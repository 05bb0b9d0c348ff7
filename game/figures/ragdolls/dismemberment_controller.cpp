#include "game/figures/ragdolls/dismemberment_controller.h"

#include <stdexcept>

#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/physics/rigidbody.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"

namespace game {

REGISTER(DismembermentController)
void DismembermentController::Describe(Fields<DismembermentController>& fields) {
    FIELDS(_container, force, torqueForce, variants);
}
void MemberVariant::Describe(Fields<MemberVariant>& fields) { FIELDS(view, rigidbodyPairs); }
void BoneRigidbodyPair::Describe(Fields<BoneRigidbodyPair>& fields) { FIELDS(bone, rigidbody); }

void DismembermentController::OnEnable() { _container->SetActive(false); }

void DismembermentController::Execute() {
    if (variants.empty()) throw std::runtime_error(GetObject().GetPath() + " has no variants to come apart into");
    _container->SetActive(true);
    RandomStream& random = Random::Current().looks;
    const MemberVariant& chosen = random.Pick(variants);
    variants.front().view->GetObject().SetActive(false);
    chosen.view->GetObject().SetActive(true);
    for (const auto& [bone, piece] : chosen.rigidbodyPairs) {
        piece->GetObject().SetActive(true);
        piece->GetTransform().SetPositionAndRotation(bone->GetPosition(), bone->GetRotation());
        piece->SetKinematic(false);
        const vec2 aside = random.InsideUnitCircle();
        piece->AddImpulse((vec3(aside.x, 0, aside.y) + WorldUp) * force);
        piece->AddTorqueImpulse(random.InsideUnitSphere() * torqueForce);
    }
}

void DismembermentController::Reset() {
    DisableRigidbodies();
    for (const MemberVariant& variant : variants) {
        variant.view->GetObject().SetActive(false);
        for (const BoneRigidbodyPair& pair : variant.rigidbodyPairs) pair.rigidbody->GetObject().SetActive(false);
    }
    if (!variants.empty()) variants.front().view->GetObject().SetActive(true);
}

void DismembermentController::DisableRigidbodies() {
    for (const MemberVariant& variant : variants)
        for (const BoneRigidbodyPair& pair : variant.rigidbodyPairs) pair.rigidbody->SetKinematic(true);
}

}  // namespace game
