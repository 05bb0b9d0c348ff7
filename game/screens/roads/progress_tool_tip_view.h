#pragma once
// A bubble that a press on its button pops up, and that goes by itself.
#include "engine/tween/tween.h"
#include "game/ui/buttons/button.h"

namespace engine {
class AlphaGroup;
class ScrollView;
}  // namespace engine

namespace game {

class InputManager;

class ProgressToolTipView : public UiElement {
    REFLECTED(ProgressToolTipView, UiElement)
    static void Describe(Fields<ProgressToolTipView>& fields);

public:
    using UiElement::PointerUp;
    void PointerUp();  // Shows it in the place of all others.
    void Stop();       // Hides it.

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    void Construct(Needs needs) { needs(_inputManager); }
    void TryHideTooltip(const InputData& data);
    void AnimateStat();
    void ClampToScreen();
    bool IsVisibleInViewport(const RectTransform& rect) const;
    AlphaGroup& GetGroup() const;

    Ref<Button> _toolTipButton;
    Ref<ScrollView> _scrollRect;       // The list that the button is in. It may be unset.
    Ref<RectTransform> _tooltipField;  // The bubble, which is kept on the screen. It may be unset.
    bool _hideIfPress = false;         // The next press anywhere hides it.

    InputManager* _inputManager = nullptr;
    Tween _tween;
    bool _wasMoving = false;
};

}  // namespace game
