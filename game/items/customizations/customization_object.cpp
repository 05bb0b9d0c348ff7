/*
 * Keeps one view object in step with the option selected in a slot. A change event for that slot
 * leads to Display, which requests the option's asset and swaps the old view for the new one.
 */
#include "game/items/customizations/customization_object.h"

#include "game/core/attributes/tags.h"
#include "game/items/customizations/customizations_manager.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/assets/contract_attributes.h"

namespace game {

REGISTER(CustomizationObject)
void CustomizationObject::Describe(Fields<CustomizationObject>& fields) {
    FIELDS(_customizationViewContainer, _customizationDataId);
}

void CustomizationObject::OnEnable() {
    WhileEnabled(_customizationsManager->OnCustomizationOptionChanged.Subscribe([this](int32_t slotId, int32_t) {
        if (_customizationDataId == slotId) Display().Forget();
    }));
}

Task<> CustomizationObject::Display() {
    const CustomizationOptionData* option = _customizationsManager->GetCustomizationOptionData(_customizationDataId);
    if (!option) co_return;
    // The old contract must be revoked before the next line overwrites it.
    if (_customizationViewContract) _assetsManager->RevokeAsset(_customizationViewContract);
    _customizationViewContract = option->GetValue<StaticsTag, ObjectificationAttribute>();
    if (!_customizationViewContract) co_return;

    if (_customizationViewObject) _customizationViewObject->Destroy();
    // Each call remembers its own number across the wait. If call 1 is still loading when call 2
    // starts, 1 no longer equals _requests, and its view is destroyed on arrival.
    const int request = ++_requests;
    SceneObject* view =
        co_await _assetsManager->GetAsset(_customizationViewContract, &_customizationViewContainer->GetObject());
    if (request == _requests)
        _customizationViewObject = view;
    else
        view->Destroy();  // A later choice has overtaken it.
}

}  // namespace game
