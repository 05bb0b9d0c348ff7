#pragma once
#include <string_view>

namespace game {

// Starts the game's services and shows a template of content in place of the menu and the duel. Layers and sound are
// there as in the game. A part of a screen, which has no canvas of its own, is put on the layer of popups.
// A template with a Loader is the game itself with something added, and starts the services in its own time.
void ShowSample(std::string_view name);

}  // namespace game
