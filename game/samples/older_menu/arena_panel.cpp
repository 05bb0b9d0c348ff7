/*
 * Fills the labels, icons and slider of a panel from an arena's info and from two managers.
 * SetPanel writes everything in one pass and nothing refreshes it later, so a change in wins or
 * items shows only after another call. Just the picture and the arena's name come from the
 * argument.
 */
#include "game/samples/older_menu/arena_panel.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/rewards/rewards.h"
#include "game/progression/arenas/arena_manager.h"

namespace game::Legacy {

REGISTER(ArenaPanel)
void ArenaPanel::Describe(Fields<ArenaPanel>& fields) {
    FIELDS(_icon, _arenaName, _cups, _cupsSlider, _cupsPerWin, _moneyPerWin, _cupsPerLose, _moneyPerLose);
    FIELDS(_bulletIcon, _shellIcon, _missileIcon);
}

void ArenaPanel::SetPanel(const ArenaInfo& info) {
    _icon->SetSprite(info.Icon());
    const int32_t required = _arenaManager->GetRequiredVictories();
    // With no victories required, only the icon changes; the texts, the slider and the ammo icons
    // keep their earlier state.
    if (required == 0) return;

    // The cap keeps surplus wins out of the text: 7 wins of 5 required count as 5, which makes the
    // arena complete.
    const int32_t shown = std::min(_arenaManager->GetPlayResults(true), required);
    const bool isComplete = shown == required;
    // A complete arena brings and costs no cups, so both labels show 0, while the money is still
    // read from the manager.
    const auto cups = [&](bool isWin) { return isComplete ? 0 : _arenaManager->GetCupsPerGame(isWin)->Amount(); };
    _cups->SetText(isComplete ? "MAX" : Format("{0}/{1}", shown, required));
    _cupsSlider->SetValue(isComplete ? 1.f : 0.f);
    _cupsPerWin->SetText(Format("+{0}", cups(true)));
    _moneyPerWin->SetText(Format("+{0}", _arenaManager->GetMoneyPerGame(true)->Amount()));
    _cupsPerLose->SetText(Format("-{0}", cups(false)));
    _moneyPerLose->SetText(Format("+{0}", _arenaManager->GetMoneyPerGame(false)->Amount()));

    _bulletIcon->SetActive(true);
    _shellIcon->SetActive(_inventoriesManager->ContainsItem(Constants::ShotgunAmmoUID, 1));
    _missileIcon->SetActive(_inventoriesManager->ContainsItem(Constants::MissileAmmoUID, 1));
    _arenaName->SetText(Format("Arena {0}", static_cast<int32_t>(info.Id()) + 1));
}

}  // namespace game::Legacy
