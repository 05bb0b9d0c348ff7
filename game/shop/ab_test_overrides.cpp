/*
 * Ties the fields of the override records to the names they are described by, and turns stored
 * type names into types when asked.
 */
#include "game/shop/ab_test_overrides.h"

#include "engine/base/register.h"

namespace game {
REGISTER(ItemOverrideInfo)
REGISTER(UnitOverrideInfo)

void ABTestOverrideAttributeValueInfo::Describe(Fields<ABTestOverrideAttributeValueInfo>& fields) {
    using Info = ABTestOverrideAttributeValueInfo;
    // The names must match the data as they are written, some with an underscore and some without.
    fields("_selectedTagType", &Info::_selectedTagType)("_selectedAttributeType", &Info::_selectedAttributeType);
    fields("Value", &Info::Value);
}

// Only the name is stored, so the type is looked up again at each call.
const Type* ABTestOverrideAttributeValueInfo::SelectedTagType() const { return Type::Find(_selectedTagType); }

const Type* ABTestOverrideAttributeValueInfo::SelectedAttributeType() const {
    return Type::Find(_selectedAttributeType);
}

void ItemOverrideInfo::Describe(Fields<ItemOverrideInfo>& fields) {
    fields("ItemId", &ItemOverrideInfo::ItemId)("ItemOverrides", &ItemOverrideInfo::ItemOverrides);
}

void UnitOverrideInfo::Describe(Fields<UnitOverrideInfo>& fields) {
    // A unit uses the same two names as an item, so its id also stands under ItemId.
    fields("ItemId", &UnitOverrideInfo::ItemId)("ItemOverrides", &UnitOverrideInfo::ItemOverrides);
}

}  // namespace game
