/*
 * Chooses the language, looks texts up by key and has the scenes' translators show them anew after
 * a change. Mount turns the sheet of LocalizationIO into _set, which the lookups read. The static
 * methods work on the one instance in the application's container, made on first use, so they need
 * a running application.
 */
#include "game/core/localization/localization.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "engine/base/similar.h"
#include "engine/base/utf8.h"
#include "engine/content/content.h"
#include "engine/scene/scenes.h"
#include "game/core/localization/localization_debugger.h"
#include "game/core/localization/localization_io.h"
#include "game/core/localization/translator.h"

namespace game {

REGISTER(Localization)

namespace {

constexpr std::string_view LanguageKey = "Language";
// Lookups return references, so the empty result must outlive them.
const std::string Empty;

// Estimates how much room a text takes, without a font.
int GetRoughLength(std::string_view text) {
    // Counts narrow letters as 1, wide ones as 4 and others as 2: "Will" gives 4 + 1 + 1 + 1 = 7.
    int length = 0;
    for (const char c : text) {
        // Further bytes of a UTF-8 character are skipped, so that it counts once.
        if (ContinuesCharacter(c)) continue;
        const auto isOneOf = [c](std::string_view letters) { return letters.find(c) != letters.npos; };
        length += isOneOf("MWmw") ? 4 : isOneOf("Iil") ? 1 : 2;
    }
    return length;
}

}  // namespace

std::string_view LocalizationLanguageCode::SystemLanguageToLanguageCode() {
    struct {
        std::string_view language, code;
    } constexpr Codes[] = {{"ar", "AR"}, {"zh", "ZH-CN"}, {"zh-Hant", "ZH-TW"}, {"fr", "FR"}, {"de", "DE"},
                           {"he", "HE"}, {"id", "ID"},    {"it", "IT"},         {"ja", "JA"}, {"ko", "KO"},
                           {"pt", "PT"}, {"ru", "RU"},    {"es", "ES"},         {"th", "TH"}};
    // Only an exact match counts. English has no row and, like any language not listed, ends at
    // "EN".
    for (const auto& [language, code] : Codes)
        if (language == Application::Current().device.language) return code;
    return "EN";
}

// The player's stored choice comes first, then the device's language, then English. A stored code
// that the set doesn't have is passed over but stays in the store.
std::string LocalizationLanguageCode::GetLanguageCode(const LocalizationSet& set) {
    std::string stored = Application::Current().settingsStore->GetText(LanguageKey);
    if (!stored.empty() && set.languages.Contains(stored)) return stored;
    const std::string_view system = SystemLanguageToLanguageCode();
    if (set.languages.Contains(system)) return std::string(system);
    Log::Error(Format("{0} is not defined in the localization registry. Switching to English as default.", system));
    return "EN";
}

Localization& Localization::Current() { return Application::Current().container->GetOrRegister<Localization>(); }

Localization::Localization() {
    // A changed sheet replaces the texts, while the language stays as chosen.
    _onSheetChanged = LocalizationIO::sheetChanged().Subscribe([this] { Mount(); });
    Mount();
    if (!_set) {
        Log::Error("No valid Localization dataset could be load.");
        return;
    }
    _languageCode = LocalizationLanguageCode::GetLanguageCode(*_set);
#ifndef NDEBUG
    _debugger = std::make_unique<LocalizationDebugger>();
#endif
}
// Defined here because the unique_ptr can delete the debugger only where its class is complete.
Localization::~Localization() = default;

// Rebuilds everything from the current sheet. References from GetTranslation point into the old
// set, so nobody may keep them across this call. Without a sheet all stays empty, and KeyExist is
// false for every key.
void Localization::Mount() {
    _languageCodes.clear();
    _translationKeys.clear();
    _set.reset();
    const LocalizationSheet* const sheet = LocalizationIO::Sheet();
    if (!sheet) return;
    _languageCodes = sheet->languageCodes;
    for (const LocalizationRow& row : sheet->translationRows) _translationKeys.push_back(row.key);
    _set = std::make_unique<LocalizationSet>(*sheet);
}

// A missing key gives an empty text. KeyExist also proves that there is a set with at least one
// language, on which the code below relies.
const std::string& Localization::GetTranslation(std::string_view key, std::string_view languageCode, bool logError) {
    if (!KeyExist(key)) {
        if (logError || !key.empty()) Log::Error(Format("Key: <color=cyan>{0}</color> doesn't exist.", key));
        return Empty;
    }
    const Localization& self = Current();
    if (self._debugger && self._debugger->ShowsLongest()) return self.GetLongestString(key);
    const std::string_view code = languageCode.empty() ? LanguageCode() : languageCode;
    const auto& languages = self._set->languages;
    // Falls back from the wanted language to English and then to the first one in the set.
    const LanguageRegistry* registry = languages.Find(code);
    if (!registry) registry = languages.Find("EN");
    if (!registry) registry = &languages.begin()->value;
    // Not checked for null, because every language has the same keys.
    return *registry->translations.Find(key);
}

// The key must exist, as GetTranslation has made sure. Among texts of equal length the first
// language wins.
const std::string& Localization::GetLongestString(std::string_view key) const {
    const std::string* longest = &Empty;
    for (const auto& [code, registry] : _set->languages)
        if (const std::string* text = registry.translations.Find(key); GetRoughLength(*text) > GetRoughLength(*longest))
            longest = text;
    return *longest;
}

bool Localization::KeyExist(std::string_view key) {
    const LocalizationSet* const set = Set();  // Every language has the same keys.
    return set && !set->languages.empty() && set->languages.begin()->value.translations.Contains(key);
}

// Looks in the loaded content, not in the mounted set, and throws for an unknown key. Empty keys
// pass, and so does everything while no content is known. If content is known but has no sheet,
// every other key throws.
void Localization::CheckAuthoredKey(std::string_view key) {
    if (key.empty() || !Application::Exists() || Content::GetKnown().empty()) return;
    std::vector<std::string_view> keys;
    const auto* const file = Content::GetKnown().Find(LocalizationIO::FileName);
    const auto* const data = file ? Cast<LocalizationData>(file->get()) : nullptr;
    if (const LocalizationSheet* const sheet = data ? data->SelectedSheet() : nullptr)
        for (const LocalizationRow& row : sheet->translationRows) keys.push_back(row.key);
    if (std::ranges::find(keys, key) == keys.end())
        throw FormatError("there is no text " + std::string(key) + DidYouMean(key, keys));
}

const std::string& Localization::LanguageCode() {
    const Localization& self = Current();
    // A forced language hides the chosen one, even after SetLanguage.
    return self._forcedLanguage.empty() ? self._languageCode : self._forcedLanguage;
}

// The code isn't compared with the set: for an unknown one, GetTranslation falls back. It must be
// in place before TranslateAll, since translations are looked up by it.
void Localization::SetLanguage(std::string_view languageCode) {
    Localization& self = Current();
    Application::Current().settingsStore->SetText(LanguageKey, languageCode);
    self._languageCode = languageCode;
    TranslateAll();
}

void Localization::TranslateAll() {
    // Raised first, so that the new number already holds while translators run.
    ++Current()._revision;
    const std::vector<Translator*> translators = Scenes::Current().FindComponents<Translator>();
    // Two passes: the formatted translators run once all active plain ones have their new text.
    // Inactive ones are skipped.
    for (const bool formatted : {false, true})
        for (Translator* translator : translators)
            if (translator->IsActiveAndEnabled() && bool(Cast<FormattedTranslator>(translator)) == formatted)
                translator->Translate();
    // Comes last, so that listeners find the active translators up to date.
    Current()._languageChanged.Raise();
}

}  // namespace game
