#pragma once
// The overlay of the tutorials. It dims the screen, says one sentence, and holds the elements that a step has lifted
// above the dim, so that only they can be pressed. The steps of dim_screen_steps.h drive it.
#include "game/ui/framework/ui_element.h"

namespace engine {
class Image;
class Label;
class RectTransform;
}  // namespace engine

namespace game {

class TutorScreen : public AbstractScreen {
    REFLECTED(TutorScreen, AbstractScreen)
    static void Describe(Fields<TutorScreen>& fields);

public:
    Image* BackGround() const { return _backGroungImage.Get(); }
    RectTransform* TextPanel() const { return _textPanel.Get(); }

    // Shows the text of this key. The panel stands so many units above its authored place.
    void SetInfo(const std::string& infoKey, int32_t offset);
    // Without its background the overlay also lets all presses through.
    void SetBackGround(bool state);

    // Moves the element above the dim at once. Its place and size on the screen stay.
    void Lift(RectTransform& element);
    // Shows the text of this key, and lifts the element a frame later.
    void ParentUiElement(RectTransform& element, const std::string& infoKey);
    // Detaches the element of the last ParentUiElement, even one that is not lifted yet, and returns it.
    RectTransform* UnparentUiElement(bool autoHide);

    // A step may end while the screen loads for it. The screen then leaves again unless another step claims it.
    void Claim() { _isClaimed = true; }
    void HideUnlessClaimed();

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    Task<> LiftNextFrame(Ref<RectTransform> element);
    Task<> WaitForClaim();

    Ref<RectTransform> _lastElement;
    Ref<Image> _backGroungImage;
    Ref<Label> _info;
    Ref<RectTransform> _textPanel;
    float _basicOffset = 0;              // The authored height of the text panel.
    Ref<RectTransform> _waitingElement;  // It will be lifted in the next frame.
    bool _isClaimed = false;
};

}  // namespace game
