/*
 * Runs a change to several saved parts as one unit. It captures the text of each purchase state
 * first, lets the change run inside ProvideTogether, and gives the captured texts back, index by
 * index, when the change refuses or something throws.
 */
#include "game/shop/purchase_protection.h"

#include "engine/base/register.h"
#include "game/services/saves/database_manager.h"

namespace game {
REGISTER(PurchaseProtection)

void PurchaseProtection::Construct(DatabaseManager& saves, std::vector<IPurchaseState*> states) {
    _saves = &saves;
    _states = std::move(states);
}

bool PurchaseProtection::TryTogether(const std::function<bool()>& change) {
    if (_saves->IsWriteBatchOpen()) return change();  // whoever began that answers for all of it

    // Carries a false answer out of ProvideTogether as an exception. A plain return from the
    // lambda would end that call normally, and the refused change would be reported as done.
    struct Refused {};
    std::vector<std::string> before;
    for (const IPurchaseState* state : _states) before.push_back(state->CapturePurchaseState());
    const auto restore = [&] {
        for (size_t i = 0; i < _states.size(); ++i) _states[i]->RestorePurchaseState(before[i]);
    };
    try {
        _saves->ProvideTogether([&] {
            if (!change()) throw Refused();
        });
        return true;
    } catch (const Refused&) {
        restore();
        return false;
    } catch (...) {
        restore();
        throw;
    }
}

}  // namespace game
