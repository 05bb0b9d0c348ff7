#pragma once
#include <cstdint>

namespace game {

// The layers of the interface. Content writes their names: "_screenOrder": "Popups". The numbers are only keys; the
// scenes decide which layer is drawn above which (docs/ui.md).
enum class UiLayers : int32_t {
    // These exist in the menu only.
    Pieces = 1,    // rows, grids and other pieces that a screen takes and puts into itself
    Top = 6,       // the second row of counters
    TopLevel = 7,  // the first row of counters
    Screens = 8,   // the tabs' screens, the tab bar, and the full screens that cover both
    // These exist everywhere.
    Popups = 9,
    Loading = 10,      // also the opening of cases and the confirmation of a purchase
    Matchmaking = 11,  // also whatever must cover the loading screen
};

}  // namespace game
