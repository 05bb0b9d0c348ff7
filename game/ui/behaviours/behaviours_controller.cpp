/*
 * Binds two lists of steps to template fields, injects both from one container, and offers
 * starting either list and interrupting the main one as operations that can be called by name.
 */
#include "game/ui/behaviours/behaviours_controller.h"

#include "engine/base/register.h"

namespace game {

REGISTER(BehavioursController)
void BehavioursController::Describe(Fields<BehavioursController>& fields) {
    FIELDS(_behaviours, _specialBehaviours);
    fields.Call<&BehavioursController::Execute>("Execute");
    fields.Call<&BehavioursController::ExecuteSpecial>("ExecuteSpecial");
    fields.Call<&BehavioursController::Interrupt>("Interrupt");
}

void BehavioursController::Construct(Container& container) {
    Inject(_behaviours, container);
    Inject(_specialBehaviours, container);
}

}  // namespace game
