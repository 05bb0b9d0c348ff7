/*
 * Ties each kind of price to its content fields, and turns complex prices into text or into a flat
 * list of parts. Both of these go down into nested complex prices by recursion and skip a part
 * that is the very price holding it.
 */
#include "game/items/prices/price.h"

#include <algorithm>

#include "engine/base/register.h"

namespace game {
REGISTER(IPrice)
REGISTER(IPriceStatus)
REGISTER(VoidPrice)
REGISTER(ItemPrice)
REGISTER(ComplexPrice)
REGISTER(RewardedAdsPrice)
REGISTER(InAppPrice)

std::string IPrice::ToText() const { return std::string(GetType().name); }

// ItemAmount has no reflection of its own, so its fields are described as if they belonged to
// ItemPrice.
void ItemPrice::Describe(Fields<ItemPrice>& fields) { DescribeAmount(fields); }

void ComplexPrice::Describe(Fields<ComplexPrice>& fields) { fields("_prices", &ComplexPrice::_prices); }

// The texts of the parts follow one another without a separator.
std::string ComplexPrice::ToText() const {
    std::string text;
    for (const auto& part : _prices)
        if (part && part.get() != this) text += part->ToText();
    return text;
}

// The order is kept, depth first: a complex price of A and (B, C) gives A, B, C. Null parts drop
// out, because null gives an empty list, and so does a complex price without parts.
std::vector<std::shared_ptr<IPrice>> GetParts(const std::shared_ptr<IPrice>& price) {
    const auto* complex = Cast<ComplexPrice>(price.get());
    if (!complex) return price ? std::vector{price} : std::vector<std::shared_ptr<IPrice>>();
    std::vector<std::shared_ptr<IPrice>> parts;
    for (const auto& part : complex->Prices())
        if (part != price) std::ranges::move(GetParts(part), std::back_inserter(parts));
    return parts;
}

void RewardedAdsPrice::Describe(Fields<RewardedAdsPrice>& fields) {
    fields("_placement", &RewardedAdsPrice::_placement)("_useLimit", &RewardedAdsPrice::_useLimit);
    fields("_isFree", &RewardedAdsPrice::_isFree);
}

void InAppPrice::Describe(Fields<InAppPrice>& fields) {
    fields("_androidInAppId", &InAppPrice::_androidInAppId)("_iosInAppId", &InAppPrice::_iosInAppId);
    fields("_displayPrice", &InAppPrice::_displayPrice);
    fields("_itemType", &InAppPrice::_itemType)("_cartType", &InAppPrice::_cartType);
}

}  // namespace game
