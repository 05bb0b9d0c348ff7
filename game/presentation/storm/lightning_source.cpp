/*
 * Hands the sun of its object to the published lightning controller on start, and may set off the
 * storm there.
 */
#include "game/presentation/storm/lightning_source.h"

#include "engine/render/environment.h"

namespace game {

REGISTER(LightningProvider)

REGISTER(LightningSource)
void LightningSource::Describe(Fields<LightningSource>& fields) { FIELDS(_isStormy); }

void LightningSource::OnStart() {
    auto* controller = _dataManager ? _dataManager->GetData<LightningController>("Lightning") : nullptr;
    if (!controller) return;
    controller->BindGlobalFlashTargets(GetComponent<DirectionalLight>(), nullptr);
    // A false flag leaves a storm that is already active alone.
    if (_isStormy) controller->SetStormActive(true);
}

}  // namespace game
