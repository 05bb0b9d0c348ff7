/*
 * Fills in the rank and reward, picks a background colour and shows the screen; the button's push
 * then leads to Close, which hides it.
 */
#include "game/ui/widgets/reward_panel.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"

namespace game {

REGISTER(RewardPanel)
void RewardPanel::Describe(Fields<RewardPanel>& fields) {
    FIELDS(_screen, _rank, _reward, _background, _ok, _winColor, _loseColor);
    fields.Call<&RewardPanel::Close>("Close");
}

void RewardPanel::Show(int rank, int reward) {
    const Event<> former = std::move(_ok->OnPushed);  // Whoever used the button before hears of it no more.
    // Subscribing must follow the move above, which would otherwise carry this handler away too.
    _onOk = _ok->OnPushed.Subscribe([this] { Close(); });
    // A reward of 0 counts as lost.
    _background->SetColor(reward < 1 ? _loseColor : _winColor);
    _rank->SetText("#" + std::to_string(rank));
    _reward->SetText("+" + std::to_string(reward));
    _screen->SetActive(true);
}

void RewardPanel::Close() { _screen->SetActive(false); }

}  // namespace game
