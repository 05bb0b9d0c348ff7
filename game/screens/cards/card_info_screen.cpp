/*
 * Plays the sound that `_soundOpenID` names each time the screen is enabled, once the base class
 * has done its own part.
 */
#include "game/screens/cards/card_info_screen.h"

#include "engine/base/register.h"
#include "game/presentation/audio/audio_manager.h"

namespace game {

REGISTER(CardInfoScreen)
REGISTER(CardWeaponInfoScreen)
void CardInfoScreen::Describe(Fields<CardInfoScreen>& fields) { FIELDS(_baseDataContainer, _soundOpenID); }

void CardInfoScreen::OnEnable() {
    AbstractScreen::OnEnable();
    Legacy::AudioManager::Play(_soundOpenID);
}

}  // namespace game
