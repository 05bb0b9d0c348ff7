/*
 * Puts a given text into the popup's label in place of the one before, and registers both screens.
 */
#include "game/screens/shell/message_popup_screen.h"

#include "engine/base/register.h"
#include "engine/ui/label.h"

namespace game {

REGISTER(InputScreen)
REGISTER(MessagePopupScreen)

void MessagePopupScreen::Describe(Fields<MessagePopupScreen>& fields) { FIELDS(_mainText); }

void MessagePopupScreen::ShowMessage(std::string text) { _mainText->SetText(std::move(text)); }

}  // namespace game
