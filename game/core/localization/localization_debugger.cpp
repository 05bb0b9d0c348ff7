/*
 * Subscribes to key input, changes the forced language or the longest-text flag, and then has the
 * labels translated anew.
 */
#include "game/core/localization/localization_debugger.h"

#include "engine/application.h"
#include "engine/input/input.h"
#include "game/core/localization/localization.h"

namespace game {

LocalizationDebugger::LocalizationDebugger() {
    Input* const input = Application::Current().input.get();
    _onKey = input->OnKey.Subscribe([this, input](const KeySample& sample) {
        // Releases don't count, nor do keys while the input wants text.
        if (!sample.down || input->wantsText || (sample.key != Key::L && sample.key != Key::O)) return;
        _showsLongest = sample.key == Key::O;
        if (const auto& codes = Localization::LanguageCodes(); sample.key == Key::L && !codes.empty()) {
            // Starting from -1, the first press gives index 0; with 3 codes, 2 wraps to 0.
            _forcedIndex = (_forcedIndex + 1) % static_cast<int>(codes.size());
            Localization::forcedLanguage() = codes[_forcedIndex];
        }
        Localization::TranslateAll();
    });
}

}  // namespace game
