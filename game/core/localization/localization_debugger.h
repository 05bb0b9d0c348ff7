#pragma once
// Helps to find texts that don't fit. In a debug build the key L shows the next language, and the key O shows every text
// in the language where it takes the most room.
#include "engine/base/event.h"
#include "game/names.h"

namespace game {

class LocalizationDebugger {
public:
    LocalizationDebugger();
    bool ShowsLongest() const { return _showsLongest; }

private:
    int _forcedIndex = -1;
    bool _showsLongest = false;
    Subscription _onKey;
};

}  // namespace game
