#pragma once
// Finds the texts that a player can't read whole, as a translation may be longer than the place that it has.
#include <string>
#include <vector>

namespace playtest {

// One line for each text on the screen that runs out of the picture behind it, of its popup's window or of the screen,
// is broken inside a word, or is too small to read. A text in a mask may run out of that, because the player can scroll
// it.
std::vector<std::string> ListCutTexts();

}  // namespace playtest
