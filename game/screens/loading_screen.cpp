/*
 * Shows how far a load has come by handing the given progress to a slider, without clamping or
 * scaling it.
 */
#include "game/screens/loading_screen.h"

#include "engine/base/register.h"
#include "engine/ui/controls.h"

namespace game {

REGISTER(LoadingScreen)
void LoadingScreen::Describe(Fields<LoadingScreen>& fields) {
    fields("_loadingProgressSlider", &LoadingScreen::_loadingProgressSlider);
}

void LoadingScreen::SetProgress(float progress) { _loadingProgressSlider->SetValue(progress); }

}  // namespace game
