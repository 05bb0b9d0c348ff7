#pragma once
// The texts of the game in the player's language. A key such as "Wall.Build" is a line of content/texts/wall.json; a key
// that is used and has no line fails a test.
//
//     label.SetText(Localization::GetTranslation("Wall.Build"));
//
// A label that always shows the same text gets a Translator in its template instead (translator.h). Code that sets a
// text does so each time its screen is shown, because screens are pooled and the language may have changed meanwhile.
// The language is the one that the player has chosen, else that of the device, else English.
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/object.h"
#include "game/names.h"

namespace game {

class LocalizationDebugger;
struct LocalizationSet;

class Localization : public Object {
    REFLECTED(Localization, Object)
public:
    Localization();
    ~Localization() override;

    // Returns the text in the current language when none is given, and the empty text for an unknown key. A language
    // that is not one of LanguageCodes() gives way to English, and without English to the first one. An unknown key is
    // logged as an error. Labels pass false for `logError`, so that an empty key is none: some get their text later.
    static const std::string& GetTranslation(std::string_view key, std::string_view languageCode = {},
                                             bool logError = true);
    static bool KeyExist(std::string_view key);
    // For classes whose content names a text: while all content is checked, throws a FormatError when there is none.
    static void CheckAuthoredKey(std::string_view key);
    static const std::vector<std::string>& TranslationKeys() { return Current()._translationKeys; }
    static const LocalizationSet* Set() { return Current()._set.get(); }
    static bool IsValid() { return Set(); }

    static const std::string& LanguageCode();
    static const std::vector<std::string>& LanguageCodes() { return Current()._languageCodes; }
    static void SetLanguage(std::string_view languageCode);  // The choice is kept for the next run.
    static bool IsRightToLeftLanguage() { return LanguageCode() == "HE"; }
    // This code overrides the player's language while it is not empty.
    static std::string& forcedLanguage() { return Current()._forcedLanguage; }

    // Translates the active labels anew and then raises languageChanged. The others catch up when they are enabled.
    static void TranslateAll();
    static const Event<>& languageChanged() { return Current()._languageChanged; }
    // The number grows with each TranslateAll, so that a hidden view can tell whether it has missed one.
    static int GetRevision() { return Current()._revision; }

private:
    static Localization& Current();
    void Mount();
    const std::string& GetLongestString(std::string_view key) const;

    std::string _languageCode = "EN";
    std::string _forcedLanguage;
    std::vector<std::string> _languageCodes, _translationKeys;
    std::unique_ptr<LocalizationSet> _set;
    std::unique_ptr<LocalizationDebugger> _debugger;  // in debug builds only
    int _revision = 1;
    Event<> _languageChanged{Failures::Logged};
    Subscription _onSheetChanged;
};

namespace LocalizationLanguageCode {

// Returns the stored choice when the set has it, else the device's language when the set has that, else "EN".
std::string GetLanguageCode(const LocalizationSet& set);
std::string_view SystemLanguageToLanguageCode();

}  // namespace LocalizationLanguageCode

}  // namespace game
