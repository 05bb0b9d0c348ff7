/*
 * Fills the panel with a rank and a reward and shows it until the player pushes the OK button.
 */
#include "game/ui/reward_panel.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"

namespace game {

REGISTER(RewardPanel)
void RewardPanel::Describe(Fields<RewardPanel>& fields) {
    fields("_screen", &RewardPanel::_screen)("_rank", &RewardPanel::_rank)("_reward", &RewardPanel::_reward);
    fields("_background", &RewardPanel::_background)("_ok", &RewardPanel::_ok);
    fields("_winColor", &RewardPanel::_winColor)("_loseColor", &RewardPanel::_loseColor);
}

void RewardPanel::Show(int rank, int reward) {
    _onOk = _ok->OnPushed.Subscribe([this] { Close(); });
    // Rewards are whole numbers, so 0 already gets the losing colour and 1 the winning one.
    _background->SetColor(reward < 1 ? _loseColor : _winColor);
    _rank->SetText("#" + std::to_string(rank));
    _reward->SetText("+" + std::to_string(reward));
    // The panel appears last, when its colour and texts are already the new ones.
    _screen->SetActive(true);
}

void RewardPanel::Close() { _screen->SetActive(false); }

}  // namespace game
