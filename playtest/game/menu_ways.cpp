/*
 * Chooses one pixel to tap by trying fixed element names in order, where the first match wins.
 * FindWayHome builds on the other functions, so the order of its checks is the order of what
 * matters to the player. Nothing is remembered between calls: each looks at what is shown at that
 * moment, so a caller asks again after every tap.
 */
#include "playtest/game/menu_ways.h"

#include "engine/application.h"
#include "game/screens/cases/new_open_case_screen.h"
#include "game/ui/framework/ui_manager.h"

namespace playtest {

using namespace game;

std::optional<glm::vec2> FindPressable(IShownElements& elements, std::initializer_list<std::string_view> names) {
    // A name that is shown but can't be pressed doesn't end the search, and the next name gets its
    // turn.
    for (const std::string_view name : names)
        if (const auto element = elements.FindShown(name); element && element->pressable) return element->position;
    return std::nullopt;
}

// Unlike FindPressable this doesn't ask whether the element can be pressed, since a hand only
// marks a place.
std::optional<glm::vec2> FindPointedAt(IShownElements& elements) {
    for (const char* name : {"Tutorial hand", "Unlock/Close", "Dialogue"})
        if (const auto element = elements.FindShown(name)) return element->position;
    return std::nullopt;
}

std::optional<glm::vec2> FindWayOut(IShownElements& elements, const UiManager& ui) {
    const UiElement* const openedCase = ui.GetUiElement<NewOpenCaseScreen>();
    for (const ShownElement& element : elements.ListShown()) {
        // The search ends at the first element of the opened case, so only buttons listed before
        // it are taken. After that a tap in the middle of the screen moves the case on: 540, 1200
        // on a screen of 1080 by 2400.
        if (openedCase && element.object && element.object->IsBelow(openedCase->GetObject())) break;
        for (const char* name : {"Exit", "Close", "Done", "Collect", "Continue", "Finish"})
            if (element.pressable && IsNamed(element.path, name)) return element.position;
    }
    if (openedCase) return glm::vec2(Application::Current().screen.size) / 2.f;
    return std::nullopt;
}

std::optional<glm::vec2> FindWayHome(IShownElements& elements, const UiManager& ui) {
    // While a case is open, what is pointed at is passed over, and FindWayOut below deals with the
    // case.
    if (const auto pixel = FindPointedAt(elements); pixel && !ui.ContainsUiElement<NewOpenCaseScreen>()) return pixel;
    if (const auto pixel =
            FindPressable(elements, {"Answers/Yes", "Row/Open", "Prompt/Flip", "Winners/Window/Content/Claim"}))
        return pixel;
    if (const auto pixel = FindWayOut(elements, ui)) return pixel;
    return FindPressable(elements, {"ButtonsPanel/Home"});
}

}  // namespace playtest
