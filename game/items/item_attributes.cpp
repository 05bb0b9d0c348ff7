/*
 * Registers the attributes of item definitions and implements those that need more than a stored
 * value: the stat shown on cards and the ranking of rarities.
 */
#include <algorithm>

#include "engine/base/register.h"

// This has to stand above the includes below, which can use the macro only if it is defined by
// then.
#define REGISTER_FAMILY REGISTER
#include "game/core/localization/localization.h"
#include "game/items/item_attributes.h"

namespace game {
REGISTER(FakeStatAttribute)
REGISTER(ItemAttribute)
REGISTER(ItemTypeAttribute)
REGISTER(EquipmentTypeAttribute)

void FakeStatAttribute::Describe(Fields<FakeStatAttribute>& fields) {
    fields("_valueInt", &FakeStatAttribute::_valueInt)("_valueString", &FakeStatAttribute::_valueString);
}

std::string FakeStatAttribute::ValueString() const {
    // Without a key the text is a fixed one, and no translation is looked up.
    return _valueString.empty() ? "key is empty" : Localization::GetTranslation(_valueString);
}

void FakeStatAttribute::SetInstance(const Attribute& other) {
    const auto* same = Cast<FakeStatAttribute>(&other);
    if (!same) return;
    _valueInt = same->_valueInt;
    _valueString = same->_valueString;
    // This is raised even when both values were the same before.
    OnChanged.Raise(*this);
}

// The order of the table is the ranking, and types are compared by address. RareRarityAttribute is
// at index 2. A class that isn't listed, RarityAttribute itself included, makes find return the
// end, which gives 6.
size_t GetRarityTier(const Type& rarity) {
    static constexpr const Type* Tiers[] = {&CommonRarityAttribute::type,    &UncommonRarityAttribute::type,
                                            &RareRarityAttribute::type,      &EpicRarityAttribute::type,
                                            &LegendaryRarityAttribute::type, &SuperRarityAttribute::type};
    return std::ranges::find(Tiers, &rarity) - Tiers;
}

}  // namespace game
