#pragma once
// The widget shows how many wins are in the older chest of skins, which six wins fill. Only players of earlier versions
// still have such wins, and they see the widget until the wins are spent.
#include "engine/scene/component.h"
#include "engine/space/color.h"
#include "engine/tween/tween.h"
#include "game/names.h"

namespace engine {
class Image;
class Label;
class PushButton;
}  // namespace engine

namespace game::Legacy {

class ChestProgress : public Component {
    REFLECTED(ChestProgress, Component)
    static void Describe(Fields<ChestProgress>& fields);

protected:
    void OnStart() override { Refresh(); }

private:
    void Refresh();
    void MakeParts(int wins);
    void PulseScale(Transform& rectangle);
    void OnClick();

    Ref<SceneObject> _panelObjj;  // the whole widget
    Ref<Transform> _panel;        // pulses while the chest is full
    Ref<Image> _part;             // is copied once for each win that the chest holds
    Color _fillColor, _emptyColor;
    Ref<PushButton> _button;
    Ref<SceneObject> _outline;  // is shown while the chest is full
    Ref<Label> _text;
    int _count = 6;

    std::vector<Ref<Image>> _parts;
    Subscription _onPushed;
    Tween _pulse;
};

}  // namespace game::Legacy
