#pragma once
#include <string_view>

namespace game {

// Starts the game's services and shows a template of content in place of the menu and the duel. Layers and sound are
// there as in the game. A part of a screen, which has no canvas of its own, is put on the layer of popups.
void ShowSample(std::string_view name);

}  // namespace game
