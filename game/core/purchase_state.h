#pragma once
// What a purchase can change. Whoever keeps such a thing puts it back when the purchase fails
// (items/prices/purchase_protection.h).
#include <string>
#include <string_view>

namespace game {

class IPurchaseState {
public:
    virtual ~IPurchaseState() = default;
    virtual std::string CapturePurchaseState() const = 0;
    // Saves nothing.
    virtual void RestorePurchaseState(std::string_view state) = 0;
};

}  // namespace game
