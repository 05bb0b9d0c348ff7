// The steps that know the game's screens and buttons.
#include "engine/base/fields.h"
#include "game/screens/shell/new_bot_screen.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/loading/loading_screen.h"
#include "playtest/game/screen_preview.h"
#include "playtest/game/services.h"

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
    {"open", "no", Open},
    {"expect-state", "nt", ExpectState},
};

}  // namespace
}  // namespace playtest
