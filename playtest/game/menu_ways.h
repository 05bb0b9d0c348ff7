#pragma once
// Where a scripted player taps to get on in the menu. Each function returns a pixel, or none when there is nothing to tap.
#include <glm/vec2.hpp>
#include <initializer_list>
#include <optional>
#include <string_view>

#include "engine/input/shown_elements.h"

namespace game {
class UiManager;
}

namespace playtest {

// The first of these elements that can be pressed.
std::optional<glm::vec2> FindPressable(engine::IShownElements& elements, std::initializer_list<std::string_view> names);
// Where a tutorial wants to be tapped: at its hand, on its unlock popup or on its dialogue.
std::optional<glm::vec2> FindPointedAt(engine::IShownElements& elements);
// Where an impatient player taps to get rid of what is in front.
std::optional<glm::vec2> FindWayOut(engine::IShownElements& elements, const game::UiManager& ui);
// He follows a tutorial, takes what is offered for free, gets rid of what is in front, or goes to the home screen.
std::optional<glm::vec2> FindWayHome(engine::IShownElements& elements, const game::UiManager& ui);

}  // namespace playtest
