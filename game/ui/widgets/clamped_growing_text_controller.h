#pragma once
#include "engine/ui/label.h"
#include "game/names.h"

namespace game {

// A text whose box grows with it up to a width; from there on the letters shrink.
class ClampedGrowingTextController : public Component {
    REFLECTED(ClampedGrowingTextController, Component)
    static void Describe(Fields<ClampedGrowingTextController>& fields);

public:
    void Refresh();  // after each change of the text

protected:
    void OnEnable() override { Refresh(); }

private:
    Ref<Label> _text;
    Ref<RectTransform> _rect;
    float _maxWidth = 400, _baseFontSize = 40, _minFontSize = 20;
};

}  // namespace game
