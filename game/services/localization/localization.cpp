/*
 * Finds the game's texts by key and language in a table loaded from content. The constructor
 * chooses the language: the stored one if the table has it, otherwise the device's, otherwise the
 * member's initial value stays. The static methods work on the instance that Current returns.
 * SetLanguage, ForceLanguage and ShowLongest change its state and then call TranslateAll, which
 * refreshes the translators and tells the subscribers. A forced language hides the chosen one and
 * isn't stored.
 */
#include "game/services/localization/localization.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "engine/content/content.h"
#include "engine/input/input.h"
#include "engine/scene/scenes.h"
#include "game/services/localization/localization_data.h"
#include "game/services/localization/translator.h"

namespace game {

REGISTER(LocalizationData)
REGISTER(Localization)

void LocalizationData::Describe(Fields<LocalizationData>& fields) {
    fields("languageCodes", &LocalizationData::languageCodes)("translations", &LocalizationData::translations);
}
// Ensures what GetTranslation relies on: there is at least one language, and text number i of a
// key belongs to language code number i. With three languages, a key with two texts makes the
// whole table fail to load.
void LocalizationData::AfterRead() {
    if (languageCodes.empty()) throw FormatError("there is no language");
    for (const auto& [key, texts] : translations)
        if (texts.size() != languageCodes.size())
            throw FormatError(Format("{0} has {1} texts for {2} languages", key, texts.size(), languageCodes.size()));
}

namespace {

constexpr std::string_view LanguageKey = "Language";

// The comparison is exact: "zh" gives "ZH-CN", while "en" and whatever isn't listed give "EN".
std::string_view ToLanguageCode(std::string_view systemLanguage) {
    struct {
        std::string_view language, code;
    } constexpr Codes[] = {{"ar", "AR"}, {"zh", "ZH-CN"}, {"fr", "FR"}, {"de", "DE"}, {"he", "HE"},
                           {"id", "ID"}, {"it", "IT"},    {"ja", "JA"}, {"ko", "KO"}, {"pt", "PT"},
                           {"ru", "RU"}, {"es", "ES"},    {"th", "TH"}};
    for (const auto& [language, code] : Codes)
        if (language == systemLanguage) return code;
    return "EN";
}

// How much room a text takes, without a font.
int GetRoughLength(std::string_view text) {
    int length = 0;
    for (const char c : text) {
        if ((c & 0xC0) == 0x80) continue;  // a further byte of the same character
        const auto isOneOf = [c](std::string_view letters) { return letters.find(c) != letters.npos; };
        // Wide letters count 4, narrow ones 1 and others 2. "Will" gives 4 + 1 + 1 + 1 = 7; a
        // Cyrillic word of three letters gives 6, although it has six bytes.
        length += isOneOf("MWmw") ? 4 : isOneOf("Iil") ? 1 : 2;
    }
    return length;
}

}  // namespace

Localization& Localization::Current() { return Application::Current().container->GetOrRegister<Localization>(); }

Localization::Localization() : _data(&Content::Load<LocalizationData>("texts")) {
    const auto isKnown = [&codes = _data->languageCodes](std::string_view code) {
        return std::ranges::find(codes, code) != codes.end();
    };
    const Application& application = Application::Current();
    const std::string stored = application.settingsStore->GetText(LanguageKey);
    const std::string_view system = ToLanguageCode(application.device.language);
    // A stored code that the table doesn't have is passed over, but it remains in the store.
    if (isKnown(stored))
        _languageCode = stored;
    else if (isKnown(system))
        _languageCode = system;
    else
        Log::Error(Format("{0} is not defined in the localization registry. Switching to English as default.", system));
#ifndef NDEBUG
    // L: the next language; O: the longest texts.
    _onKey = application.input->OnKey.Subscribe([input = application.input.get()](const KeySample& sample) {
        // While a text is being typed, L and O are letters and must not switch anything.
        if (!sample.down || input->wantsText) return;
        if (sample.key == Key::L) {
            // The first press takes language 0, later ones the next. With three languages, index 2
            // leads to 3, and 3 % 3 starts again at 0.
            const size_t next = Current()._forcedLanguage.empty() ? 0 : Current().FindLanguage(LanguageCode()) + 1;
            // Has to be switched off, as GetTranslation ignores the language while the longest
            // texts are shown.
            ShowLongest(false);
            ForceLanguage(LanguageCodes()[next % LanguageCodes().size()]);
        } else if (sample.key == Key::O) {
            ShowLongest(true);
        }
    });
#endif
}

// Tries the code, then "EN", then settles for the first language. With the codes "RU" and "EN", an
// unknown "XX" gives 1. The result is a valid index because AfterRead rejects a table without
// languages.
size_t Localization::FindLanguage(std::string_view code) const {
    for (const std::string_view wanted : {code, std::string_view("EN")})
        for (size_t i = 0; i < _data->languageCodes.size(); ++i)
            if (_data->languageCodes[i] == wanted) return i;
    return 0;
}

const std::string& Localization::GetTranslation(std::string_view key, std::string_view languageCode, bool logError) {
    const Localization& self = Current();
    const std::vector<std::string>* texts = self._data->translations.Find(key);
    if (!texts) {
        // Static because the caller gets a reference, which has to stay valid after the return.
        static const std::string Empty;
        if (logError) Log::Error(Format("Key: <color=cyan>{0}</color> doesn't exist.", key));
        return Empty;
    }
    // Compares the key's texts in all languages, whatever code was asked for; the first of equally
    // long ones wins.
    if (self._showsLongest) return *std::ranges::max_element(*texts, {}, GetRoughLength);
    // An empty code stands for the current language, forced or chosen.
    return (*texts)[self.FindLanguage(languageCode.empty() ? LanguageCode() : languageCode)];
}

bool Localization::KeyExist(std::string_view key) { return Current()._data->translations.Contains(key); }

const std::string& Localization::LanguageCode() {
    const Localization& self = Current();
    return self._forcedLanguage.empty() ? self._languageCode : self._forcedLanguage;
}
const std::vector<std::string>& Localization::LanguageCodes() { return Current()._data->languageCodes; }

// Stores the code for the next start without checking it against the table. While a language is
// forced, LanguageCode goes on returning that one.
void Localization::SetLanguage(std::string_view languageCode) {
    Current()._languageCode = languageCode;
    Application::Current().settingsStore->SetText(LanguageKey, languageCode);
    TranslateAll();
}

void Localization::TranslateAll() {
    // Translators come first, so subscribers to the event run after these have been refreshed.
    for (Translator* translator : Scenes::Current().FindComponents<Translator>()) translator->Translate();
    Current()._languageChanged.Raise();
}

// An empty code lifts the force, and the chosen language counts again.
void Localization::ForceLanguage(std::string languageCode) {
    Current()._forcedLanguage = std::move(languageCode);
    TranslateAll();
}
void Localization::ShowLongest(bool shows) {
    // Set before TranslateAll, since the texts fetched from then on depend on it.
    Current()._showsLongest = shows;
    TranslateAll();
}

}  // namespace game
