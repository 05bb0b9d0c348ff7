#include "game/ui/loading/loading_screen.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/render/graphics.h"
#include "engine/ui/controls.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/sprite.h"
#include "engine/ui/ui.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/support/send_report_screen.h"

namespace game {

namespace {
constexpr float SecondsToFill = 1.2f;
constexpr float LongestStep = 1 / 30.f;  // in seconds; the frames in which scenes are built last longer
}  // namespace

REGISTER(LoadingScreen)
void LoadingScreen::Describe(Fields<LoadingScreen>& fields) {
    FIELDS(_loadingProgressSlider, _fill);
    fields.Call<&LoadingScreen::SupportButtonOnButtonClick>("SupportButtonOnButtonClick");
}

void LoadingScreen::SetProgress(float progress) { _loadingProgressSlider->SetValue(progress); }

// The same screen covers every change of scenes.
void LoadingScreen::OnEnable() {
    AbstractScreen::OnEnable();
    _shownProgress = 0;
    _hasUpdated = false;
    _fill->SetAnchors({0, 0}, {0, 1});
}

void LoadingScreen::OnUpdate() {
    const float step = std::min(Clock::Current().GetUnscaledDelta(), LongestStep) / SecondsToFill;
    _shownProgress = std::min(_shownProgress + step, _loadingProgressSlider->GetValue());
    _fill->SetAnchors({0, 0}, {_shownProgress, 1});
    if (std::exchange(_hasUpdated, true)) PrepareSprites();  // The screen itself appears first.
}

// The GPU gets one atlas a frame while nobody plays. Otherwise a duel would stop when it first draws a sprite of it.
void LoadingScreen::PrepareSprites() {
    Graphics& graphics = Graphics::Current();
    if (!graphics.IsOpen()) return;
    if (Texture* atlas = Ui::Current().GetSprites().ReadAhead()) graphics.Prepare(*atlas);
}

void LoadingScreen::SupportButtonOnButtonClick() {
    _uiManager->ShowUiElement<SendReportScreen>(UiLayers::Matchmaking).Forget();
}

}  // namespace game
