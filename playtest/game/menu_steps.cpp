// The steps that know the game's screens and buttons.
#include "engine/base/clock.h"
#include "engine/base/fields.h"
#include "engine/tasks/waits.h"
#include "game/screens/cases/new_open_case_screen.h"
#include "game/screens/shell/new_bot_screen.h"
#include "game/screens/shell/popups/popups_controller.h"
#include "game/services/scene_data/data_manager.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/loading/loading_screen.h"
#include "playtest/game/screen_preview.h"
#include "playtest/game/services.h"
#include "playtest/script/fingers.h"

namespace playtest {
namespace {

using namespace game;

Task<> WaitForMenu(FingerScript& script, Step step) {
    const UiManager* ui = co_await GetService<UiManager>(script, step);
    co_await WaitUntilClear(script, step, UsualPatience, [ui] {
        const bool isThere = ui->ContainsUiElement<NewBotScreen>() && !ui->ContainsUiElement<LoadingScreen>();
        return !isThere ? "the menu isn't there" : ui->LockedByPopupQueue ? "the menu blocks the input" : "";
    });
}

// Where an impatient player taps to get rid of what is in front, if he can.
std::optional<glm::vec2> FindWayOut(const FingerScript& script, const UiManager& ui) {
    if (ui.ContainsUiElement<NewOpenCaseScreen>()) return glm::vec2(Application::Current().screen.size) / 2.f;
    for (const ShownElement& element : script.GetElements().ListShown())
        for (const char* name : {"Exit", "Close", "Done", "Collect", "Continue", "Finish"})
            if (element.pressable && IsNamed(element.path, name)) return element.position;
    return std::nullopt;
}

// Taps through the roads, cases and popups of the menu until the popup director has nothing more to show.
Task<> TapThrough(FingerScript& script, Step step) {
    constexpr double Patience = 300, Pause = 0.2;
    const UiManager* ui = co_await GetService<UiManager>(script, step);
    DataManager* data = co_await GetService<DataManager>(script, step);
    const double end = Clock::Current().GetUnscaledTime() + Patience;
    for (;;) {
        const auto* director = data->GetData<PopupsController>(PopupsController::DataID);
        if (director && director->IsIdle() && !ui->ContainsUiElement<LoadingScreen>()) co_return;
        if (Clock::Current().GetUnscaledTime() > end) script.Fail(step, "the menu doesn't come to rest");
        if (const auto pixel = director ? FindWayOut(script, *ui) : std::nullopt) co_await TapPixel(*pixel);
        co_await UnscaledSeconds(Pause);
    }
}

Task<> Open(FingerScript& script, Step step) {
    const Type* const type = Type::Find(step.name);
    if (!type || !type->IsA(TypeOf<UiElement>())) script.Fail(step, "there is no such class of screens");
    co_await GetService<UiManager>(script, step);
    try {
        co_await OpenScreen(type, step.text);
    } catch (const std::exception& error) {
        script.Fail(step, error.what());
    }
}

Task<> ExpectState(FingerScript& script, Step step) {
    const auto index = static_cast<size_t>(GetComponentOf<Button>(script, step).GetState());
    const auto names = ValueTypeOf<ButtonState>()->names;
    const std::string state(index < names.size() ? names[index] : "None");
    if (state != step.text) script.Fail(step, "its state is " + state);
    co_return;
}

const Verbs verbs{
    {"wait-for-menu", "", WaitForMenu},
    {"tap-through", "", TapThrough},
    {"open", "no", Open},
    {"expect-state", "nt", ExpectState},
};

}  // namespace
}  // namespace playtest
