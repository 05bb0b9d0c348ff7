#pragma once
// Attributes that hold one value: a switch, a text, a colour, a vector, a list of names.
#include <string>
#include <vector>

#include "engine/space/color.h"
#include "engine/space/math.h"
#include "game/core/attributes/attribute.h"

namespace game {

class BoolAttribute : public ValueHolderAttribute<BoolAttribute, bool> {
    REFLECTED(BoolAttribute, Attribute)
public:
    // Raises the events only when the value differs, while SetValue always raises them.
    void SetInstance(const Attribute& other) override;
};

class ColorAttribute : public ValueHolderAttribute<ColorAttribute, Color> {
    REFLECTED(ColorAttribute, Attribute)
public:
    // Ignores a colour that is almost equal to the current one.
    void SetInstance(const Attribute& other) override;
};

class Vector3Attribute : public ValueHolderAttribute<Vector3Attribute, vec3> {
    REFLECTED(Vector3Attribute, Attribute)
public:
    void UpdateInstance(const Attribute& other);  // adds the other's vector
};

// A text of its own, or one that is translated by a key.
class StringAttribute : public Attribute {
    REFLECTED(StringAttribute, Attribute)
    static void Describe(Fields<StringAttribute>& fields);

public:
    void AfterRead();

    Event<const std::string&> OnValueChanged;  // the text as it was set, not a translation

    StringAttribute() = default;
    explicit StringAttribute(std::string value) : _value(std::move(value)) {}

    virtual std::string Value() const;
    const std::string& GetRawValue() const { return _value; }
    // Ignores the text that is there already; an empty one counts as new.
    void SetValue(std::string value);
    // Takes the raw text without the translation key.
    void SetInstance(const Attribute& other) override;

private:
    std::string _value;
    std::string _translationKey;
};

// The name in analytics, never translated.
class AnalyticsNameAttribute : public StringAttribute {
    REFLECTED(AnalyticsNameAttribute, StringAttribute)
public:
    using StringAttribute::StringAttribute;
    std::string Value() const override { return GetRawValue(); }
};

class NamesAttribute : public ValueHolderAttribute<NamesAttribute, std::vector<std::string>> {
    REFLECTED(NamesAttribute, Attribute)
    static void Describe(Fields<NamesAttribute>& fields);

public:
    // A list of equal length counts as the same and is ignored.
    void SetValue(std::vector<std::string> names) override;
};

}  // namespace game
