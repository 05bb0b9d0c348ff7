#pragma once
// What something costs: authored in configs or made by code, paid through the purchases manager (purchases_manager.h).
#include <string>
#include <vector>

#include "game/items/item_amount.h"

namespace game {

class IPrice : public Object {
    REFLECTED(IPrice, Object)
public:
    // For the log: the name of its class, unless it says otherwise.
    virtual std::string ToText() const;
};

// How a screen shows a price.
class IPriceStatus : public Object {
    REFLECTED(IPriceStatus, Object)
};

// Where the items of a price are taken from.
struct InventoryPurchaseSource {
    int32_t InventoryId = 0;  // 0: the default one
    bool operator==(const InventoryPurchaseSource&) const = default;
};

class VoidPrice : public IPrice {  // free
    REFLECTED(VoidPrice, IPrice)
};

class ItemPrice : public IPrice, public ItemAmount {
    REFLECTED(ItemPrice, IPrice)
    static void Describe(Fields<ItemPrice>& fields);

public:
    using ItemAmount::ItemAmount;
};

// Several prices, all to be paid, in this order.
class ComplexPrice : public IPrice {
    REFLECTED(ComplexPrice, IPrice)
    static void Describe(Fields<ComplexPrice>& fields);

public:
    ComplexPrice() = default;
    explicit ComplexPrice(std::vector<std::shared_ptr<IPrice>> prices) : _prices(std::move(prices)) {}

    const std::vector<std::shared_ptr<IPrice>>& Prices() const { return _prices; }
    std::string ToText() const override;

private:
    std::vector<std::shared_ptr<IPrice>> _prices;
};

// The price, or instead of a complex one all that is in it, however deep. None for none.
std::vector<std::shared_ptr<IPrice>> GetParts(const std::shared_ptr<IPrice>& price);

// A rewarded video.
class RewardedAdsPrice : public IPrice {
    REFLECTED(RewardedAdsPrice, IPrice)
    static void Describe(Fields<RewardedAdsPrice>& fields);

public:
    const std::string& Placement() const { return _placement; }
    int32_t UseLimit() const { return _useLimit; }  // how often until the placement has to rest; 0: no limit
    bool IsFree() const { return _isFree; }         // counts as watched without a video

private:
    std::string _placement;
    int32_t _useLimit = 0;
    bool _isFree = false;
};

// Real money, through the store of the device.
class InAppPrice : public IPrice {
    REFLECTED(InAppPrice, IPrice)
    static void Describe(Fields<InAppPrice>& fields);

public:
    const std::string& AndroidInAppId() const { return _androidInAppId; }  // the game uses it on every platform
    const std::string& IosInAppId() const { return _iosInAppId; }
    float DisplayPrice() const { return _displayPrice; }
    const std::string& ItemType() const { return _itemType; }
    const std::string& CartType() const { return _cartType; }

private:
    std::string _androidInAppId;
    std::string _iosInAppId;
    float _displayPrice = 0;
    std::string _itemType;
    std::string _cartType;
};

}  // namespace game
