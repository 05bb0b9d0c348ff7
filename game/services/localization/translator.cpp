/*
 * Puts translated texts into labels. Translate finds the label, asks the virtual GetText for the
 * text and sets it; SetKey, OnCreate and OnEnable lead there too. A plain translator looks up one
 * key, a formatted one fills the places of its format with the texts of several keys.
 */
#include "game/services/localization/translator.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/label.h"
#include "game/services/localization/localization.h"

namespace game {

REGISTER(Translator)
REGISTER(FormattedTranslator)

void Translator::Describe(Fields<Translator>& fields) {
    fields("key", &Translator::key)("_label", &Translator::_label);
    fields("_atStart", &Translator::_atStart)("_atEnable", &Translator::_atEnable);
}
void FormattedTranslator::Describe(Fields<FormattedTranslator>& fields) {
    fields("_formattedString", &FormattedTranslator::_formattedString)("keys", &FormattedTranslator::keys);
}

void Translator::SetKey(std::string newKey) {
    key = std::move(newKey);
    Translate();
}

void Translator::Translate(std::string_view languageCode) {
    // A label found here is kept for later calls. Without one nothing is set, and the next call
    // looks again.
    if (!_label) _label = GetComponent<Label>();
    if (_label) _label->SetText(GetText(languageCode));
}

std::string Translator::GetText(std::string_view languageCode) const {
    return Localization::GetTranslation(key, languageCode);
}

void Translator::OnCreate() {
    if (_atStart) Translate();
}
void Translator::OnEnable() {
    if (_atEnable) Translate();
}

std::string FormattedTranslator::GetText(std::string_view languageCode) const {
    std::string text = _formattedString;
    for (size_t i = 0; i < keys.size(); ++i) {
        const std::string place = "{" + std::to_string(i) + "}",
                          &value = Localization::GetTranslation(keys[i], languageCode);
        // The search goes on behind the inserted text, so a value that itself contains "{0}" can't
        // make this loop endless. With "{0}: {1}" the first key gives "Wall: {1}", the second
        // "Wall: Built".
        for (size_t at = text.find(place); at != text.npos; at = text.find(place, at + value.size()))
            text.replace(at, place.size(), value);
    }
    return text;
}

}  // namespace game
