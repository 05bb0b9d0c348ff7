#pragma once
// Covers everything while scenes change.
#include "game/ui/framework/ui_element.h"

namespace engine {
class RectTransform;
class Slider;
}  // namespace engine

namespace game {

class LoadingScreen : public AbstractScreen {
    REFLECTED(LoadingScreen, AbstractScreen)
    static void Describe(Fields<LoadingScreen>& fields);

public:
    void SetProgress(float progress);   // 0 to 1
    void SupportButtonOnButtonClick();  // The template binds it to the support button.

protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    static void PrepareSprites();

    Ref<Slider> _loadingProgressSlider;
    // What is seen of the progress. Most sets load within a few frames, so it follows the slider at a steady pace.
    Ref<RectTransform> _fill;
    float _shownProgress = 0;
    bool _hasUpdated = false;  // since it was shown
};

}  // namespace game
