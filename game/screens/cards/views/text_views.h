#pragma once
// Views that write one of an item's texts. A missing attribute gives an empty label.
#include "game/screens/cards/views/item_view.h"

namespace game {

class AttributableNameView : public AttributableView {
    REFLECTED(AttributableNameView, AttributableView)
    static void Describe(Fields<AttributableNameView>& fields);

    void Show(const IAttributable& item) override;

    Ref<Label> _nameText;
};

// Shows the name of a set, such as an offer's bundle.
class AttributableSetNameView : public AttributableNameView {
    REFLECTED(AttributableSetNameView, AttributableNameView)
};

class AttributableShortNameView : public AttributableView {
    REFLECTED(AttributableShortNameView, AttributableView)
    static void Describe(Fields<AttributableShortNameView>& fields);

    void Show(const IAttributable& item) override;

    Ref<Label> _nameText;
};

class AttributableDescriptionView : public AttributableView {
    REFLECTED(AttributableDescriptionView, AttributableView)
    static void Describe(Fields<AttributableDescriptionView>& fields);

    void Show(const IAttributable& item) override;

    Ref<Label> _descriptionText;
};

// Returns a look's info text, in which the target of its condition replaces each "{value}".
std::string GetConditionText(const IAttributable& item);

// Tells how a look is unlocked.
class ConditionsTextView : public RememberFirstView {
    REFLECTED(ConditionsTextView, RememberFirstView)
    static void Describe(Fields<ConditionsTextView>& fields);

    void Show(const IAttributable& item) override;

    Ref<Label> _taskTextLabel;
};

}  // namespace game
