#pragma once
// What the kit needs of a store. content/publisher_sdk/kit.json names the class that is used.
#include <string>

#include "engine/tasks/task.h"
#include "game/publisher_sdk/purchasing.h"

namespace game {

class IStore {
public:
    virtual ~IStore() = default;

    // Starts the online services that purchases need. It throws when they can't be started.
    virtual Task<> Connect(std::string environment) = 0;
    // The store calls this listener on the main thread.
    virtual void SetListener(IPurchaseListener& listener) = 0;
    // The outcome goes to the listener, never within this call.
    virtual void Buy(const Bundle& bundle) = 0;
    // Whether the store's own window covers the game. The game never gives up a purchase meanwhile.
    virtual bool IsWindowOpen() const = 0;
    // Delivers again every transaction that no listener has confirmed.
    virtual void DeliverUnfinished(IPurchaseListener& listener) = 0;
    // Delivers again what the player has bought for good.
    virtual void Restore() = 0;
    virtual LocalizedPriceInfo GetPrice(const std::string& productId) const = 0;
};

}  // namespace game
