// The steps that know the game's screens and buttons.
#include "engine/base/clock.h"
#include "engine/base/fields.h"
#include "engine/base/similar.h"
#include "engine/scene/scenes.h"
#include "engine/tasks/waits.h"
#include "engine/ui/ui.h"
#include "game/duel/game_manager.h"
#include "game/screens/shell/new_bot_screen.h"
#include "game/screens/shell/popups/popups_controller.h"
#include "game/services/scene_data/data_manager.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/loading/loading_screen.h"
#include "playtest/game/menu_ways.h"
#include "playtest/game/screen_preview.h"
#include "playtest/game/services.h"
#include "playtest/script/fingers.h"

namespace playtest {
namespace {

using namespace game;

// The time between seeing something and tapping it. Both FollowHand and PlayOn look again after
// it.
constexpr float ReactionSeconds = 0.4f;
// How far a target may move during that time and still count as the same one.
constexpr float SamePlacePixels = 20;

Task<> WaitForMenu(FingerScript& script, Step step) {
    const UiManager* ui = co_await GetService<UiManager>(script, step);
    // An empty string ends the wait, and any other is the reason why it goes on. A loading screen
    // counts as no menu, even when the menu already exists behind it.
    co_await WaitUntilClear(script, step, UsualPatience, [ui] {
        const bool isThere = ui->ContainsUiElement<NewBotScreen>() && !ui->ContainsUiElement<LoadingScreen>();
        return !isThere ? "the menu isn't there" : ui->LockedByPopupQueue ? "the menu blocks the input" : "";
    });
}

// Taps through the roads, cases and popups of the menu until the popup director has nothing more to show.
Task<> TapThrough(FingerScript& script, Step step) {
    constexpr double Patience = 300, Pause = 0.2;
    const UiManager* ui = co_await GetService<UiManager>(script, step);
    DataManager* data = co_await GetService<DataManager>(script, step);
    // Unscaled time goes on while the game is paused or slowed down, so the patience is in real
    // seconds.
    const double end = Clock::Current().GetUnscaledTime() + Patience;
    for (;;) {
        // Looked up in each round, because the director may not exist yet. Until it does, the loop
        // only waits and taps nothing.
        const auto* director = data->GetData<PopupsController>(PopupsController::DataID);
        if (director && director->IsIdle() && !ui->ContainsUiElement<LoadingScreen>()) co_return;
        // This comes after the check for rest, so a menu that settles in the last round still
        // passes.
        if (Clock::Current().GetUnscaledTime() > end) script.Fail(step, "the menu doesn't come to rest");
        if (const auto pixel = director ? FindWayOut(script.GetElements(), *ui) : std::nullopt)
            co_await TapPixel(*pixel);
        co_await UnscaledSeconds(Pause);
    }
}

Task<> FollowHand(FingerScript& script, Step step) {
    co_await WaitUntilClear(script, step, UsualPatience,
                            [&] { return FindPointedAt(script.GetElements()) ? "" : "nothing points"; });
    // The hand may move or vanish during the pause, so its place is looked up again. When nothing
    // points any more, the step ends without a tap.
    co_await UnscaledSeconds(ReactionSeconds);
    if (const auto pixel = FindPointedAt(script.GetElements())) co_await TapPixel(*pixel);
}

// Play comes last: it is pressed only when no tutorial, offer or popup asks for a tap and there is
// no way home to press.
std::optional<glm::vec2> FindNextTap(const FingerScript& script, const UiManager& ui) {
    if (const auto pixel = FindWayHome(script.GetElements(), ui)) return pixel;
    return FindPressable(script.GetElements(), {"Safe/Play"});
}

// One move of a player who has no plan of his own. He taps what is pointed at, gets rid of what is in front, goes home,
// presses Play, and shoots at the opponent's head.
Task<> PlayOn(FingerScript& script, Step step) {
    constexpr const char* Head = "Opponent/Figure/Hips/Spine/Chest/Neck/Head";
    constexpr float AimSeconds = 3;
    const UiManager* ui = co_await GetService<UiManager>(script, step);
    const auto seen = FindNextTap(script, *ui);
    // The head is aimed at only when there is nothing to tap, so a popup over a duel is dealt with
    // first.
    if (!seen && Scenes::Current().FindObject(Head)) co_return co_await AimAt(Head, AimSeconds);
    co_await UnscaledSeconds(ReactionSeconds);
    // He waits when the screen has changed meanwhile.
    const auto pixel = FindNextTap(script, *ui);
    // The tap goes to the newer place. A button that slid by 5 pixels is still tapped, while one
    // that is now 30 pixels away is left for the next move.
    if (pixel && seen && glm::distance(*pixel, *seen) < SamePlacePixels) co_await TapPixel(*pixel);
}

// For players who are no match for their opponents. Nothing happens while they can't shoot.
Task<> WinDuel(FingerScript& script, Step step) {
    DataManager* data = co_await GetService<DataManager>(script, step);
    auto* duel = data->GetData<Legacy::GameManager>(Legacy::GameManager::Id);
    // The scope in the HUD is the sign that the player can shoot. Without it, or without a duel,
    // the step succeeds and changes nothing.
    if (duel && Ui::Current().FindShown("Hud/Scope")) duel->ForceFinishGame(true);
}

Task<> Open(FingerScript& script, Step step) {
    const Type* const type = Type::Find(step.name);
    if (!type || !type->IsA(TypeOf<UiElement>())) {
        // The names are gathered only for the message, to suggest a similar one.
        std::vector<std::string_view> names;
        for (const Type* screen : Type::FindAll(TypeOf<UiElement>())) names.push_back(screen->name);
        script.Fail(step, "there is no such class of screens" + DidYouMean(step.name, names));
    }
    // OpenScreen takes its services straight from the container without waiting, so they must be
    // there first.
    co_await GetService<UiManager>(script, step);
    try {
        co_await OpenScreen(type, step.text);
    } catch (const std::exception& error) {
        // Unknown data or a screen that doesn't come is thrown as an exception. Here it becomes a
        // failure of this step, with the same text.
        script.Fail(step, error.what());
    }
}

Task<> ExpectState(FingerScript& script, Step step) {
    // The value of the state serves as an index into the names of the enum. One outside the list
    // is reported as "None" instead of reading past the end.
    const auto index = static_cast<size_t>(GetComponentOf<Button>(script, step).GetState());
    const auto names = ValueTypeOf<ButtonState>()->names;
    const std::string state(index < names.size() ? names[index] : "None");
    if (state != step.text) script.Fail(step, "its state is " + state);
    co_return;
}

const Verbs verbs{
    {"wait-for-menu", "", WaitForMenu},  {"tap-through", "", TapThrough},
    {"follow-hand", "", FollowHand},     {"play-on", "", PlayOn},
    {"win-duel", "", WinDuel},           {"open", "no", Open},
    {"expect-state", "nt", ExpectState},
};

}  // namespace
}  // namespace playtest
