#pragma once
// Covers everything while scenes change.
#include "game/ui/framework/ui_element.h"

namespace engine {
class Slider;
}

namespace game {

class LoadingScreen : public AbstractScreen {
    REFLECTED(LoadingScreen, AbstractScreen)
    static void Describe(Fields<LoadingScreen>& fields);

public:
    void SetProgress(float progress);   // 0 to 1
    void SupportButtonOnButtonClick();  // The template binds it to the support button.

private:
    Ref<Slider> _loadingProgressSlider;
};

}  // namespace game
