#pragma once
// Gives the label on its object a text in the player's language.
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
    void SetKey(std::string key);
    void Translate(std::string_view languageCode = {});

protected:
    virtual std::string GetText(std::string_view languageCode) const;
    void OnCreate() override;
    void OnEnable() override;

private:
    std::string key;
    Ref<Label> _label;       // none: the one on the same object
    bool _atStart = true;    // before it is seen for the first time
    bool _atEnable = false;  // each time
};

// Puts several texts into one: "{0}: {1}".
class FormattedTranslator : public Translator {
    REFLECTED(FormattedTranslator, Translator)
    static void Describe(Fields<FormattedTranslator>& fields);

public:
    void SetFormattedString(std::string format) {
        _formattedString = std::move(format);
    }  // seen with the next Translate

protected:
    std::string GetText(std::string_view languageCode) const override;

private:
    std::string _formattedString;
    std::vector<std::string> keys;
};

}  // namespace game
