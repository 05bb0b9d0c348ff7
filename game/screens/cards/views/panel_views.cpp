/*
 * Turns data into a switch or passes it on in another form. The switching views show one list of
 * objects and hide the other; the converter view turns the data into the expected type and
 * initializes its child views with the result.
 */
#include "game/screens/cards/views/panel_views.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/core/attributes/tags.h"
#include "game/items/rewards/reward_attributes.h"
#include "game/screens/cards/views/converters_manager.h"

namespace game {

REGISTER(SwitchingView)
void SwitchingView::Describe(Fields<SwitchingView>& fields) { FIELDS(_objectsToActivate, _objectsToDeactivate); }

void SwitchingView::Switch(bool isOn) const {
    for (const auto& object : _objectsToActivate) object->SetActive(isOn);
    for (const auto& object : _objectsToDeactivate) object->SetActive(!isOn);
}

REGISTER(ActivityView)
REGISTER(BonusRewardExistView)

void BonusRewardExistView::Initialize(DataRef data) {
    const auto* store = data.As<IAttributable>();
    // Data of another kind switches the view off; it isn't ignored.
    Switch(store && store->ContainAttribute<StaticsTag, BonusRewardAttribute>());
}

REGISTER(ConverterView)
void ConverterView::Describe(Fields<ConverterView>& fields) { FIELDS(_expectedType, _views); }

void ConverterView::Initialize(DataRef data) {
    const DataRef converted = _convertersManager->Convert(data, *_expectedType);
    // LastData() gives the converted data, not what came in.
    _lastData = converted;
    for (const auto& view : _views) view->Initialize(converted);
}

}  // namespace game
