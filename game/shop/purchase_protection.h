#pragma once
// Purchases that are whole or never happened, whatever ends the game:
//
//     const bool isBought = _protection->TryTogether([&] {
//         return _purchases->TryPurchase(price).GetResult() && _rewards->TryReceive(reward, source).GetResult();
//     });
#include <functional>
#include <vector>

#include "engine/base/object.h"
#include "game/core/purchase_state.h"
#include "game/names.h"

namespace game {

class DatabaseManager;

class PurchaseProtection : public Object {
    REFLECTED(PurchaseProtection, Object)
public:
    // Saves in one step all that `change` does. When it answers false or throws, or can't be saved, the player has what
    // he had before. It can't wait: what it starts has to be done when it returns.
    bool TryTogether(const std::function<bool()>& change);

private:
    void Construct(DatabaseManager& saves, std::vector<IPurchaseState*> states);

    DatabaseManager* _saves = nullptr;
    std::vector<IPurchaseState*> _states;
};

}  // namespace game
