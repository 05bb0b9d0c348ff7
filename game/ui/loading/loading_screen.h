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
    void SetProgress(float progress);  // 0 to 1

private:
    Ref<Slider> _loadingProgressSlider;
};

}  // namespace game
