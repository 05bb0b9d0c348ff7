#include "game/ui/behaviours/behaviours_controller.h"

#include "engine/base/register.h"

namespace game {

REGISTER(BehavioursController)
void BehavioursController::Describe(Fields<BehavioursController>& fields) {
    fields("_behaviours", &BehavioursController::_behaviours);
    fields("_specialBehaviours", &BehavioursController::_specialBehaviours);
}

void BehavioursController::Construct(Container& container) {
    Inject(_behaviours, container);
    Inject(_specialBehaviours, container);
}

}  // namespace game
