/*
 * Fills the panel of an arena with its icon, its name, the progress in victories, what a win and a
 * loss bring, and the kinds of ammunition that the player owns. The numbers come from
 * ArenaManager; only the icon and the name come from the ArenaInfo that is passed in.
 */
#include "game/duel/older_menu/arena_panel.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/core/constants.h"
#include "game/items/inventories_manager.h"
#include "game/progression/arena_manager.h"
#include "game/progression/rewards.h"

namespace game::Legacy {

REGISTER(ArenaPanel)
void ArenaPanel::Describe(Fields<ArenaPanel>& fields) {
    fields("_icon", &ArenaPanel::_icon)("_arenaName", &ArenaPanel::_arenaName);
    fields("_cups", &ArenaPanel::_cups)("_cupsSlider", &ArenaPanel::_cupsSlider);
    fields("_cupsPerWin", &ArenaPanel::_cupsPerWin)("_moneyPerWin", &ArenaPanel::_moneyPerWin);
    fields("_cupsPerLose", &ArenaPanel::_cupsPerLose)("_moneyPerLose", &ArenaPanel::_moneyPerLose);
    fields("_bulletIcon", &ArenaPanel::_bulletIcon)("_shellIcon", &ArenaPanel::_shellIcon);
    fields("_missileIcon", &ArenaPanel::_missileIcon);
}

void ArenaPanel::Construct(ArenaManager& arenaManager, InventoriesManager& inventoriesManager) {
    _arenaManager = &arenaManager;
    _inventoriesManager = &inventoriesManager;
}

void ArenaPanel::SetPanel(const ArenaInfo& info) {
    _icon->SetSprite(info.Icon());
    const int32_t required = _arenaManager->GetRequiredVictories();
    // Without a number of victories to reach there is no progress to show. Only the icon has
    // changed by then; the other controls keep what they had.
    if (required == 0) return;

    // Victories beyond the goal are cut off, so that the comparison below holds for them as well:
    // 7 of 5 counts as 5 and shows MAX.
    const int32_t shown = std::min(_arenaManager->GetPlayResults(true), required);
    const bool isComplete = shown == required;
    // A completed arena shows 0 cups for both results, while the money stays as it is.
    const auto cups = [&](bool isWin) { return isComplete ? 0 : _arenaManager->GetCupsPerGame(isWin)->Amount(); };
    _cups->SetText(isComplete ? "MAX" : Format("{0}/{1}", shown, required));
    _cupsSlider->SetValue(isComplete ? 1.f : 0.f);
    _cupsPerWin->SetText(Format("+{0}", cups(true)));
    _moneyPerWin->SetText(Format("+{0}", _arenaManager->GetMoneyPerGame(true)->Amount()));
    _cupsPerLose->SetText(Format("-{0}", cups(false)));
    // Money has a plus here too, since a lost duel also pays.
    _moneyPerLose->SetText(Format("+{0}", _arenaManager->GetMoneyPerGame(false)->Amount()));

    _bulletIcon->SetActive(true);
    _shellIcon->SetActive(_inventoriesManager->ContainsItem(Constants::ShotgunAmmoUID, 1));
    _missileIcon->SetActive(_inventoriesManager->ContainsItem(Constants::MissileAmmoUID, 1));
    // Ids count from 0 and names from 1, so id 0 is shown as Arena 1.
    _arenaName->SetText(Format("Arena {0}", static_cast<int32_t>(info.Id()) + 1));
}

}  // namespace game::Legacy
