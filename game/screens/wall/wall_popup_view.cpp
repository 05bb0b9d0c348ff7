/*
 * Lists the popup's widgets for the reflection, shows a floating warning at the instant button
 * when gems run short, and switches a button between its usable and its blocked look.
 */
#include "game/screens/wall/wall_popup_view.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/services/assets/assets_manager.h"

namespace game {

REGISTER(WallPopupView)
void WallPopupView::Describe(Fields<WallPopupView>& fields) {
    FIELDS(_dimmer, _title, _details, _before, _after, _arrow, _bricksRow, _cashRow, _jobRow);
    FIELDS(_confirm, _instant, _instantCost, _instantLabel, _rv, _claim, _notEnoughGemsContract);
}
void WallPopupView::Card::Describe(Fields<Card>& fields) {
    FIELDS(_root, _level, _art, _modelLower, _modelUpper, _name, _damage);
}
void WallPopupView::Row::Describe(Fields<Row>& fields) {
    FIELDS(_root, _durationGroup, _durationCaption, _duration, _durationFill, _brickAmount, _softAmount);
}

Task<> WallPopupView::ShowNotEnoughGems() {
    if (!_notEnoughGemsContract || !_instant) co_return;
    auto* warning = co_await _assetsManager->GetAsset(_notEnoughGemsContract);
    if (!warning) co_return;
    // The popup can be hidden while the asset loads, so this is asked only after the wait. A
    // warning that comes too late is released without being initialized.
    if (IsShown())
        warning->Initialize(GetObject(), _instant->GetTransform().GetPosition());
    else
        warning->Release();
}

REGISTER(WallPopupButtonState)
void WallPopupButtonState::Describe(Fields<WallPopupButtonState>& fields) { FIELDS(_disabledSprite); }

void WallPopupButtonState::SetInteractable(bool isInteractable, Sprite* activeSprite) {
    constexpr float DisabledAlpha = 0.7f;
    if (!_button) {
        _button = GetComponent<Button>();
        _image = GetComponent<Image>();
        _label = GetObject().GetComponentInChildren<Label>(Inactive::Include);
        _press = GetComponent<WallPressScale>();
        // The sprite found on the first call counts as the active one until a caller passes
        // another.
        if (_image) _active = _image->GetSprite();
    }
    if (activeSprite) _active = activeSprite;
    // Without a disabled sprite a blocked button keeps its active one, and the paler caption marks
    // the difference.
    if (_image) _image->SetSprite(isInteractable || !_disabledSprite ? _active.Get() : _disabledSprite.Get());
    if (_label) _label->SetAlpha(isInteractable ? 1 : DisabledAlpha);
    if (_press) _press->SetEnabled(isInteractable);
    _button->SetIsInteractable(isInteractable);
}

}  // namespace game
