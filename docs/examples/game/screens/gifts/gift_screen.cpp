#include "game/screens/gifts/gift_screen.h"

#include "engine/base/register.h"
#include "game/progression/gifts/gift_manager.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(GiftScreen)
void GiftScreen::Describe(Fields<GiftScreen>& fields) { FIELDS(_amount, _takeButton); }

// Screens are pooled, so OnEnable sets everything that may differ from one show to the next.
void GiftScreen::OnEnable() {
    AbstractScreen::OnEnable();
    _amount->SetText(std::to_string(_giftManager->GetAmount()));
    _takeButton->SetState(_giftManager->IsReady() ? ButtonState::Active : ButtonState::Lock);
    OnClick(_takeButton, &GiftScreen::Take);
}

Task<> GiftScreen::Take() {
    if (co_await _giftManager->TryTake()) _uiManager->HideUiElement(this);
}

}  // namespace game
