/*
 * Draws the saved number of wins as a row of coloured parts and lets a full chest be exchanged for
 * skins. Refresh rebuilds everything from the saved number, so a change has to be saved before it
 * is called.
 */
#include "game/screens/roads/chest_progress.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/transform_tweens.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/services/game_data.h"

namespace game::Legacy {

REGISTER(ChestProgress)
void ChestProgress::Describe(Fields<ChestProgress>& fields) {
    FIELDS(_panelObjj, _part, _panel, _fillColor, _emptyColor, _button, _outline, _text, _count);
}

void ChestProgress::Refresh() {
    constexpr int FewestToShow = 2;
    const int wins = GameData::Load(GameDataKeys::ChestWins);
    if (wins < FewestToShow) {
        _panelObjj->SetActive(false);
        return;
    }
    _onPushed = _button->OnPushed.Subscribe([this] { OnClick(); });
    MakeParts(wins);
    _text->SetText("Match: " + std::to_string(wins) + "/" + std::to_string(_count));
    const bool isFull = wins >= _count;
    _outline->SetActive(isFull);
    _button->SetInteractable(isFull);
    _pulse.Kill();
    // A killed pulse can leave the panel at any size between 1 and the largest, so the scale is
    // reset before a new pulse starts.
    _panel->SetLocalScale(glm::vec3(1));
    if (isFull) PulseScale(*_panel);
}

void ChestProgress::MakeParts(int wins) {
    for (const Ref<Image>& part : std::exchange(_parts, {})) part->GetObject().Destroy();
    for (int i = 0; i < _count; ++i) {
        SceneObject& part = SceneObject::Instantiate(_part->GetObject(), _part->GetObject().GetParent());
        // Wins beyond the count add no parts: with 8 wins and a count of 6, all six are filled and
        // the text reads 8/6.
        _parts.emplace_back(part.GetComponent<Image>())->SetColor(i < wins ? _fillColor : _emptyColor);
        part.SetActive(true);
    }
}

void ChestProgress::PulseScale(Transform& rectangle) {
    constexpr float LargestScale = 1.2f, SecondsToGrow = 0.3f;
    _pulse = ScaleTo(rectangle, LargestScale, SecondsToGrow).With(Ease::Linear).BackAndForth().Unscaled();
}

void ChestProgress::OnClick() {
    constexpr int Skins = 10;
    // Surplus wins are kept: 8 wins leave 2, and the widget stays, while 7 leave 1, and Refresh
    // hides it.
    GameData::Save(GameDataKeys::ChestWins, std::max(0, GameData::Load(GameDataKeys::ChestWins) - _count));
    Refresh();
    GameData::Increment(GameDataKeys::Skins, Skins);
}

}  // namespace game::Legacy
