/*
 * Selects from an offer, given as two lists of numbers or as stacks, what may pass. The filter by
 * id builds stacks from the numbers and drops other items, the filter by amount cuts that result
 * to what its container lacks, and the complex one merges the answers of several filters. Reset
 * passes a price on to them, so one filter can serve changing goals.
 */
#include "game/items/inventories/items_filters.h"

#include "engine/base/register.h"
#include "game/items/prices/price.h"

namespace game {
REGISTER(IItemsFilter)
REGISTER(EmptyItemsFilter)
REGISTER(ByIdItemsFilter)
REGISTER(ByAmountItemsFilter)
REGISTER(ComplexItemsFilter)

IItemsFilter::Items EmptyItemsFilter::Select(const Numbers& itemIds, const Numbers& amounts) const {
    Items selection;
    for (size_t i = 0; i < std::min(itemIds.size(), amounts.size()); ++i)
        selection.push_back(Make<Item>(itemIds[i], amounts[i]));
    return selection;
}

// ---- ByIdItemsFilter

void ByIdItemsFilter::Describe(Fields<ByIdItemsFilter>& fields) { FIELDS(_itemId); }

IItemsFilter::Items ByIdItemsFilter::Select(const Numbers& itemIds, const Numbers& amounts) const {
    // The stacks are newly made from the numbers, so a derived filter may change their amounts
    // without touching the offer.
    Items selection = EmptyItemsFilter().Select(itemIds, amounts);
    std::erase_if(selection, [this](const auto& item) { return item->Id() != _itemId.Id(); });
    return selection;
}

IItemsFilter::Items ByIdItemsFilter::Select(const Items& items) const {
    Numbers itemIds, amounts;
    for (const auto& item : items) {
        if (item->Id() == 0 || item->Amount() <= 0) continue;
        itemIds.push_back(item->Id());
        amounts.push_back(item->Amount());
    }
    // This call is virtual. ByAmountItemsFilter overrides only the form with numbers, and through
    // this line its limit holds for offered stacks too.
    return Select(itemIds, amounts);
}

void ByIdItemsFilter::Reset(const Object& data) {
    if (const auto* price = Cast<ItemPrice>(&data)) _itemId = price->ItemId();
}

// ---- ByAmountItemsFilter

void ByAmountItemsFilter::Describe(Fields<ByAmountItemsFilter>& fields) { FIELDS(_itemsContainer, _itemMaxAmount); }

// A receiver adds every selected stack, so all of them together must fit.
IItemsFilter::Items ByAmountItemsFilter::Select(const Numbers& itemIds, const Numbers& amounts) const {
    // With a maximum of 10 and 4 in the container, 6 are lacking. Of two offered stacks of 4 and
    // 5, the first passes whole and the second is cut to 2.
    int32_t lacking = _itemMaxAmount - _itemsContainer->GetItemAmount(_itemId);
    Items selection;
    for (const auto& item : ByIdItemsFilter::Select(itemIds, amounts)) {
        // Also ends at once when the container already holds more than the maximum and the number
        // is negative.
        if (lacking <= 0) break;
        item->SetAmount(std::min(item->Amount(), lacking));
        lacking -= item->Amount();
        selection.push_back(item);
    }
    return selection;
}

void ByAmountItemsFilter::Reset(const Object& data) {
    // The base takes the item and the next line the maximum, so both come from the same price.
    ByIdItemsFilter::Reset(data);
    if (const auto* price = Cast<ItemPrice>(&data)) _itemMaxAmount = price->Amount();
}

// ---- ComplexItemsFilter

void ComplexItemsFilter::Describe(Fields<ComplexItemsFilter>& fields) { FIELDS(_itemsFilters); }

// One template serves both forms of Select. If one filter passes 3 of an item and a later one 5,
// the result has 3; a second stack of the same item from a single filter is dropped too. The
// result consists of new stacks, because a filter may return the offered ones themselves.
template <class... Offer>
IItemsFilter::Items ComplexItemsFilter::Unite(const Offer&... offer) const {
    Items selection;
    for (const auto& filter : _itemsFilters)
        for (const auto& item : filter->Select(offer...))
            if (std::ranges::find(selection, item->Id(), &Item::Id) == selection.end())
                selection.push_back(Make<Item>(item->Id(), item->Amount()));
    return selection;
}

IItemsFilter::Items ComplexItemsFilter::Select(const Numbers& itemIds, const Numbers& amounts) const {
    return Unite(itemIds, amounts);
}

IItemsFilter::Items ComplexItemsFilter::Select(const Items& items) const { return Unite(items); }

void ComplexItemsFilter::Reset(const Object& data) {
    for (const auto& filter : _itemsFilters) filter->Reset(data);
}

}  // namespace game
