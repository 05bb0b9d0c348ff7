#pragma once
// Opens any registered screen in the running menu, filled with data. The step `open`, the option --screen, the test of
// all screens and the screens' benchmarks share this.
//
// A screen that is an IDataScreen or an IDataView is filled without further code. Any other screen that needs data says
// how in a file of its own below playtest/game:
//
//     const ScreenFiller filler(TypeOf<MessagePopupScreen>(), [](UiElement& screen, const std::string& what) {
//         static_cast<MessagePopupScreen&>(screen).ShowMessage(what);
//     });
#include <string>

#include "game/core/data_ref.h"
#include "game/ui/framework/ui_element.h"

namespace playtest {

using namespace engine;

// Shows the screen on the layer that its entry names, or through its tab when it has one. An empty `what` means the
// entry's sample. Throws when the screen doesn't come or can't take the data.
Task<game::UiElement*> OpenScreen(const Type* type, std::string what = {});

// Returns the definition of the item, offer or case with this name. "owned Kestrel" is the player's stack of the item
// instead; a player who has none is given one. Throws when nothing has the name.
game::DataRef FindPreviewData(const std::string& what);

// Makes known how a class of screens is filled.
struct ScreenFiller {
    using Fill = void (*)(game::UiElement& screen, const std::string& what);
    ScreenFiller(const Type& screen, Fill fill);
};

}  // namespace playtest
