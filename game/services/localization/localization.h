#pragma once
// The texts of the game in the player's language. A key such as "Wall.Build" is a line of content/texts.json; one that is
// used and isn't there fails a test.
//
//     label.SetText(Localization::GetTranslation("Wall.Build"));
//
// Labels that always show the same text get a Translator in their template instead (translator.h). The language is the
// one that the player has chosen, else that of the device, else English.
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/object.h"
#include "game/names.h"

namespace game {

class LocalizationData;

class Localization : public Object {
    REFLECTED(Localization, Object)
public:
    Localization();

    // In the current language when none is given; empty when there is no such key.
    static const std::string& GetTranslation(std::string_view key, std::string_view languageCode = {},
                                             bool logError = true);
    static bool KeyExist(std::string_view key);

    static const std::string& LanguageCode();
    static const std::vector<std::string>& LanguageCodes();
    static void SetLanguage(std::string_view languageCode);  // kept for the next run
    static bool IsRightToLeftLanguage() { return LanguageCode() == "HE"; }

    // All labels on the screen have their texts anew.
    static const Event<>& LanguageChanged() { return Current()._languageChanged; }
    static void TranslateAll();

    // For testers: another language than the player's until the run ends; none: back to his.
    static void ForceLanguage(std::string languageCode);
    // Every text in the language where it takes the most room.
    static void ShowLongest(bool shows);

private:
    static Localization& Current();
    size_t FindLanguage(std::string_view code) const;  // an unknown one counts as English

    LocalizationData* _data;
    std::string _languageCode = "EN";
    std::string _forcedLanguage;
    bool _showsLongest = false;
    Event<> _languageChanged{Failures::Logged};
    Subscription _onKey;
};

}  // namespace game
