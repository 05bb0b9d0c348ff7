#pragma once
// What the game and the store tell each other.
#include <cstdint>
#include <string>
#include <string_view>

#include "game/names.h"

namespace game {

// What is asked for.
struct Bundle {
    std::string productId;
};

// A purchase as the store knows it.
struct ProductReceivedInfo {
    std::string ProductId;
    std::string TransactionID;
};

enum class PurchaseFailureReason : uint8_t { UnknownProduct, AnotherPurchaseRuns, Cancelled, Declined };
std::string_view GetName(PurchaseFailureReason reason);

struct LocalizedPriceInfo {
    double price = 0;
    std::string isoCurrencyCode;
    std::string formattedPrice;  // as players read it; empty for a product that the store doesn't know

    const std::string& ToText() const { return formattedPrice; }
};

struct IPurchaseListener {
    virtual ~IPurchaseListener() = default;
    // True when the player has durably got it: the store finishes the transaction. Otherwise it delivers it again.
    virtual bool OnPurchaseComplete(const ProductReceivedInfo& product) = 0;
    virtual void OnPurchaseFailure(PurchaseFailureReason reason, const ProductReceivedInfo* product,
                                   const std::string& description) = 0;
    // Somebody has to approve it first.
    virtual void OnPurchaseDeferred(const ProductReceivedInfo* product) = 0;
};

}  // namespace game
