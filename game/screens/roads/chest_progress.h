#pragma once
// Six wins fill a chest of skins. Only players of earlier versions still have such wins, and see it until they are spent.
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

    Ref<SceneObject> _panelObjj;  // all of it
    Ref<Transform> _panel;        // pulses when the chest is full
    Ref<Image> _part;             // for each win a copy of it, at its side
    Color _fillColor, _emptyColor;
    Ref<PushButton> _button;
    Ref<SceneObject> _outline;  // of a full chest
    Ref<Label> _text;
    int _count = 6;

    std::vector<Ref<Image>> _parts;
    Subscription _onPushed;
    Tween _pulse;
};

}  // namespace game::Legacy
