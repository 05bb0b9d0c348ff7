#include "game/ui/loading/loading_screen.h"

#include "engine/base/register.h"
#include "engine/ui/controls.h"

namespace game {

REGISTER(LoadingScreen)
void LoadingScreen::Describe(Fields<LoadingScreen>& fields) { FIELDS(_loadingProgressSlider); }

void LoadingScreen::SetProgress(float progress) { _loadingProgressSlider->SetValue(progress); }

}  // namespace game
