#pragma once
#include "engine/ui/controls.h"
#include "engine/ui/label.h"
#include "game/names.h"

namespace game {

// Tells the rank that was reached and what it brings.
class RewardPanel : public Component {
    REFLECTED(RewardPanel, Component)
    static void Describe(Fields<RewardPanel>& fields);

public:
    void Show(int rank, int reward);
    void Close();

private:
    Ref<SceneObject> _screen;
    Ref<Label> _rank, _reward;
    Ref<Graphic> _background;
    Ref<PushButton> _ok;
    Color _winColor, _loseColor;
    Subscription _onOk;
};

}  // namespace game
