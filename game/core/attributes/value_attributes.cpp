/*
 * Defines how attributes with a single value take over another's value, and which changes they
 * pass over without raising events. A text also chooses between its own words and a translation.
 */
#include "game/core/attributes/value_attributes.h"

#include "engine/base/register.h"
#include "game/core/localization/localization.h"

namespace game {
REGISTER(BoolAttribute)
REGISTER(ColorAttribute)
REGISTER(Vector3Attribute)
REGISTER(StringAttribute)
REGISTER(AnalyticsNameAttribute)
REGISTER(NamesAttribute)

void BoolAttribute::SetInstance(const Attribute& other) {
    const auto* same = Cast<BoolAttribute>(&other);
    if (same && same->Value() != Value()) SetValue(same->Value());
}

void ColorAttribute::SetInstance(const Attribute& other) {
    const auto* same = Cast<ColorAttribute>(&other);
    if (!same) return;
    const Color way = same->Value() - Value();
    // The limit applies to the squared distance over all four channels. One channel that differs
    // by 0.001 gives 0.000001 and is taken; a difference of 0.000001 gives 1e-12 and is ignored.
    constexpr float Visible = 9.9999994e-11f;
    if (way.r * way.r + way.g * way.g + way.b * way.b + way.a * way.a >= Visible) SetValue(same->Value());
}

void Vector3Attribute::UpdateInstance(const Attribute& other) {
    if (const auto* same = Cast<Vector3Attribute>(&other)) SetValue(Value() + same->Value());
}

void StringAttribute::Describe(Fields<StringAttribute>& fields) {
    // _value comes first so that content can write the text alone, as in "NameAttribute": "Sniper
    // rifle".
    fields("_value", &StringAttribute::_value)("_translationKey", &StringAttribute::_translationKey, Use::Authored);
}

void StringAttribute::AfterRead() { Localization::CheckAuthoredKey(_translationKey); }

std::string StringAttribute::Value() const {
    // A translation key wins over the text, so SetValue doesn't change this result while there is
    // a key.
    return _translationKey.empty() ? _value : Localization::GetTranslation(_translationKey);
}

void StringAttribute::SetValue(std::string value) {
    if (!_value.empty() && _value == value) return;
    _value = std::move(value);
    OnChanged.Raise(*this);
    OnValueChanged.Raise(_value);
}

void StringAttribute::SetInstance(const Attribute& other) {
    // Reads the field, not Value(), or a translation would be stored as the raw text.
    if (const auto* same = Cast<StringAttribute>(&other)) SetValue(same->_value);
}

void NamesAttribute::Describe(Fields<NamesAttribute>& fields) {
    fields("_value", &NamesAttribute::_value, Use::Authored);
}

void NamesAttribute::SetValue(std::vector<std::string> names) {
    if (names.size() != Value().size()) ValueHolderAttribute::SetValue(std::move(names));
}

}  // namespace game
