/*
 * Shows a panel when the opponent runs out of ammunition, and hides it on request or when the same
 * event concerns the player.
 */
#include "game/duel/turns/enemy_out_of_ammo.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/duel/game_manager.h"

namespace game::Legacy {

REGISTER(EnemyOutOfAmmo)
void EnemyOutOfAmmo::Describe(Fields<EnemyOutOfAmmo>& fields) { FIELDS(_panel); }

void EnemyOutOfAmmo::OnEnable() {
    WhileEnabled(_gameManager->OnOutOfAmmo.Subscribe([this](bool isPlayer, bool) { _panel->SetActive(!isPlayer); }));
    WhileEnabled(_gameManager->OnHideOutOfAmmo.Subscribe([this] { _panel->SetActive(false); }));
}

}  // namespace game::Legacy
