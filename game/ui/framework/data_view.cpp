/*
 * Remembers a data object and passes it on to the views.
 */
#include "game/ui/framework/data_view.h"

#include "engine/base/register.h"

namespace game {

REGISTER(AbstractDataView)
REGISTER(BaseDataContainer)
void BaseDataContainer::Describe(Fields<BaseDataContainer>& fields) { FIELDS(_views); }

void BaseDataContainer::Initialize(DataRef data) {
    // Set first, so LastData is already new while the views run.
    _lastData = data;
    for (const auto& view : _views) view->Initialize(data);
}

}  // namespace game
