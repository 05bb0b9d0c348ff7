/*
 * Copies an item's static texts to labels: its name, short name, description or info text. Only
 * the info text is worked on first: GetConditionText fills in the number that the item's condition
 * asks for.
 */
#include "game/screens/cards/views/text_views.h"

#include "engine/base/register.h"
#include "engine/ui/label.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/conditions/condition_attributes.h"
#include "game/items/item_attributes.h"
#include "game/shop/offers/unlock_item_condition.h"

namespace game {

REGISTER(AttributableNameView)
void AttributableNameView::Describe(Fields<AttributableNameView>& fields) { FIELDS(_nameText); }

void AttributableNameView::Show(const IAttributable& item) {
    _nameText->SetText(item.GetValue<StaticsTag, NameAttribute>());
}

// It needs no Describe or Show of its own, as it inherits the label and the writing from
// AttributableNameView.
REGISTER(AttributableSetNameView)

REGISTER(AttributableShortNameView)
void AttributableShortNameView::Describe(Fields<AttributableShortNameView>& fields) { FIELDS(_nameText); }

void AttributableShortNameView::Show(const IAttributable& item) {
    _nameText->SetText(item.GetValue<StaticsTag, ShortNameAttribute>());
}

REGISTER(AttributableDescriptionView)
void AttributableDescriptionView::Describe(Fields<AttributableDescriptionView>& fields) { FIELDS(_descriptionText); }

void AttributableDescriptionView::Show(const IAttributable& item) {
    _descriptionText->SetText(item.GetValue<StaticsTag, DescriptionAttribute>());
}

REGISTER(ConditionsTextView)
void ConditionsTextView::Describe(Fields<ConditionsTextView>& fields) { FIELDS(_taskTextLabel); }

void ConditionsTextView::Show(const IAttributable& item) { _taskTextLabel->SetText(GetConditionText(item)); }

std::string GetConditionText(const IAttributable& item) {
    constexpr std::string_view Placeholder = "{value}";
    // This is a separate string, so the item's own text keeps its placeholders.
    std::string text = item.GetValue<StaticsTag, InfoAttribute>();
    // Another kind of condition leaves the placeholders in the text. Each search resumes where the
    // number was put in, and a number can't start a new placeholder, so the loop ends: with 5,
    // "Win {value} of {value}" becomes "Win 5 of 5".
    if (const auto unlock = Cast<UnlockItemCondition>(item.GetValue<StaticsTag, ConditionAttribute>()))
        for (size_t at = text.find(Placeholder); at != text.npos; at = text.find(Placeholder, at))
            text.replace(at, Placeholder.size(), std::to_string(unlock->SatisfyingValue()));
    return text;
}

}  // namespace game
