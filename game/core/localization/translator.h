#pragma once
// Gives the label on its object a text in the player's language. A label that was hidden while the language changed,
// such as one on a pooled screen, catches up when it is enabled. A disabled translator leaves the label alone.
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class Label;
}

namespace game {

class Translator : public Component {
    REFLECTED(Translator, Component)
    static void Describe(Fields<Translator>& fields);

public:
    void AfterRead();
    void SetKey(std::string key);
    const std::string& GetKey() const { return key; }
    void Translate(std::string_view languageCode = {});
    // Aligns the label to the side on which the current language begins.
    void UpdateRightToLeft();

protected:
    virtual std::string GetText(std::string_view languageCode) const;
    void OnEnable() override;
    void OnStart() override;
    Label* GetLabel() const;

private:
    std::string key;
    mutable Ref<Label> _label;  // none: the one on the same object
    bool _atStart = true;       // before it is seen for the first time
    bool _atEnable = false;     // each time
    int _revision = 0;          // of the localization, when the label was last translated; 0 before the first time
};

// The translator of the ready-made templates. Without a key it keeps the label's text, which code may then write.
class OptionalTranslator : public Translator {
    REFLECTED(OptionalTranslator, Translator)

protected:
    std::string GetText(std::string_view languageCode) const override;
};

// Puts several texts into one: "{0}: {1}". A malformed format, or a place without a key, is logged and thrown.
class FormattedTranslator : public Translator {
    REFLECTED(FormattedTranslator, Translator)
    static void Describe(Fields<FormattedTranslator>& fields);

public:
    void AfterRead();
    // The label shows it with the next Translate.
    void SetFormattedString(std::string format) { _formatedString = std::move(format); }

protected:
    std::string GetText(std::string_view languageCode) const override;

private:
    std::string _formatedString;
    std::vector<std::string> keys;
};

}  // namespace game
