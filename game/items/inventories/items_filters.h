#pragma once
// A filter turns the stacks that are offered into the stacks that may pass.
#include <vector>

#include "game/items/inventories/items_container.h"

namespace game {

class ItemsConfig;

class IItemsFilter : public Object {
    REFLECTED(IItemsFilter, Object)
public:
    using Items = std::vector<std::shared_ptr<Item>>;
    using Numbers = std::vector<int32_t>;

    // The two lists are paired up to the end of the shorter one.
    virtual Items Select(const Numbers& itemIds, const Numbers& amounts) const = 0;
    virtual Items Select(const Items& items) const = 0;
    // An ItemPrice gives the filter a new item; other data leave it as it is.
    virtual void Reset(const Object& data) = 0;
};

// This filter passes everything.
class EmptyItemsFilter : public IItemsFilter {
    REFLECTED(EmptyItemsFilter, IItemsFilter)
public:
    Items Select(const Numbers& itemIds, const Numbers& amounts) const override;
    Items Select(const Items& items) const override { return items; }
    void Reset(const Object&) override {}
};

// This filter passes the stacks of one item.
class ByIdItemsFilter : public IItemsFilter {
    REFLECTED(ByIdItemsFilter, IItemsFilter)
    static void Describe(Fields<ByIdItemsFilter>& fields);

public:
    ByIdItemsFilter() = default;
    explicit ByIdItemsFilter(int32_t itemId) : _itemId(itemId) {}

    Items Select(const Numbers& itemIds, const Numbers& amounts) const override;
    Items Select(const Items& items) const override;  // Empty stacks don't pass.
    void Reset(const Object& data) override;

protected:
    UIDRef<ItemsConfig> _itemId;
};

// This filter passes as much of one item as a container still lacks of a maximum.
class ByAmountItemsFilter : public ByIdItemsFilter {
    REFLECTED(ByAmountItemsFilter, ByIdItemsFilter)
    static void Describe(Fields<ByAmountItemsFilter>& fields);

public:
    ByAmountItemsFilter() = default;
    ByAmountItemsFilter(IItemsContainer* container, int32_t itemId, int32_t maxAmount)
        : ByIdItemsFilter(itemId), _itemsContainer(container), _itemMaxAmount(maxAmount) {}

    using ByIdItemsFilter::Select;
    Items Select(const Numbers& itemIds, const Numbers& amounts) const override;
    void Reset(const Object& data) override;  // The price's amount becomes the maximum.

private:
    Ref<IItemsContainer> _itemsContainer;
    int32_t _itemMaxAmount = 0;
};

// This filter passes what any of its filters passes. For each item, the first filter that selects it says how much.
class ComplexItemsFilter : public IItemsFilter {
    REFLECTED(ComplexItemsFilter, IItemsFilter)
    static void Describe(Fields<ComplexItemsFilter>& fields);

public:
    ComplexItemsFilter() = default;
    explicit ComplexItemsFilter(std::vector<std::shared_ptr<IItemsFilter>> filters)
        : _itemsFilters(std::move(filters)) {}

    Items Select(const Numbers& itemIds, const Numbers& amounts) const override;
    Items Select(const Items& items) const override;
    void Reset(const Object& data) override;

private:
    template <class... Offer>
    Items Unite(const Offer&... offer) const;

    std::vector<std::shared_ptr<IItemsFilter>> _itemsFilters;
};

}  // namespace game
