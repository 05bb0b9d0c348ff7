/*
 * Hands `currentIntensity` to the renderer at each update, so a changed value shows without
 * further calls. An object without a renderer is skipped.
 */
#include "game/presentation/atmosphere/aura_controller.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"

namespace game {

REGISTER(AuraController)
void AuraController::Describe(Fields<AuraController>& fields) { FIELDS(currentIntensity); }

void AuraController::OnEnable() { _renderer = GetComponent<Renderer>(); }

void AuraController::OnUpdate() {
    if (_renderer) _renderer->GetValues().SetFloat("_AuraIntensity", currentIntensity);
}

}  // namespace game
