/*
 * Fills a label with text looked up by key, or with several such texts put into a format.
 * Translate notes the localization's revision and sets what the virtual GetText returns, so the
 * derived classes change only how the text is made. OnEnable compares the noted revision with the
 * current one to find out whether a language change was missed.
 */
#include "game/core/localization/translator.h"

#include <charconv>

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/label.h"
#include "game/core/localization/localization.h"

namespace game {

REGISTER(Translator)
REGISTER(OptionalTranslator)
REGISTER(FormattedTranslator)

void Translator::Describe(Fields<Translator>& fields) { FIELDS(key, _label, _atStart, _atEnable); }
void FormattedTranslator::Describe(Fields<FormattedTranslator>& fields) { FIELDS(_formatedString, keys); }

void Translator::AfterRead() { Localization::CheckAuthoredKey(key); }
void FormattedTranslator::AfterRead() {
    for (const std::string& key : keys) Localization::CheckAuthoredKey(key);
}

void Translator::SetKey(std::string newKey) {
    key = std::move(newKey);
    Translate();
}

Label* Translator::GetLabel() const {
    // Looked up once and then kept; a label that was authored in the field is taken as it is.
    if (!_label) _label = GetComponent<Label>();
    return _label.Get();
}

void Translator::Translate(std::string_view languageCode) {
    _revision = Localization::GetRevision();
    if (Label* label = GetLabel()) label->SetText(GetText(languageCode));
}

void Translator::UpdateRightToLeft() {
    Label* const label = GetLabel();
    if (!label) return;
    const bool isRightToLeft = Localization::IsRightToLeftLanguage();
    label->SetAlign(isRightToLeft ? TextAlign::Right : TextAlign::Left, label->GetPlace());
    label->SetRightToLeft(isRightToLeft);
}

std::string Translator::GetText(std::string_view languageCode) const {
    return Localization::GetTranslation(key, languageCode, false);
}

// The first translation happens here too, because an object may be drawn before it starts.
void Translator::OnEnable() {
    // Revisions of the localization start at 1, so 0 means never translated, and _atStart decides.
    // After that only the numbers count: a label translated at revision 3 is outdated at 4.
    const bool isOutdated = _revision == 0 ? _atStart : _revision != Localization::GetRevision();
    if (_atEnable || isOutdated) Translate();
}
void Translator::OnStart() {
    if (_atStart) Translate();
}

std::string OptionalTranslator::GetText(std::string_view languageCode) const {
    // GetLabel() is not checked, because Translate calls GetText only when there is a label.
    return GetKey().empty() ? GetLabel()->GetText() : Translator::GetText(languageCode);
}

std::string FormattedTranslator::GetText(std::string_view languageCode) const {
    std::string text;
    const char* const end = _formatedString.data() + _formatedString.size();
    // With texts "Level" and "Max", "{0}: {1}" becomes "Level: Max", and "{{0}}" becomes "{0}".
    // Looking one character ahead is possible even at the last one, since a std::string ends with
    // a null character.
    for (const char* at = _formatedString.data(); at != end; ++at) {
        if (*at != '{' && *at != '}') {
            text += *at;
        } else if (at[1] == *at) {  // A doubled brace stands for itself.
            text += *++at;
        } else {
            size_t index = 0;
            const auto [close, error] = std::from_chars(at + 1, end, index);
            // Refuses a lone closing brace, a place without a number, one that isn't closed right
            // after it, and a number without a key: with 2 keys, "{2}" fails.
            if (*at != '{' || error != std::errc() || *close != '}' || index >= keys.size()) {
                const std::string message = "The format \"" + _formatedString + "\" doesn't fit its keys.";
                Log::Error(message);
                throw FormatError(message);
            }
            text += Localization::GetTranslation(keys[index], languageCode, false);
            // The loop's own step then moves past the closing brace.
            at = close;
        }
    }
    return text;
}

}  // namespace game
