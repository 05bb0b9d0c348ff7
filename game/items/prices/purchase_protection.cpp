/*
 * Runs a change inside one write batch, with a captured string of each owner's state held beside
 * it. The states are captured before the batch opens. The destructor puts them back unless the
 * batch became durable, and only then disposes of it.
 */
#include "game/items/prices/purchase_protection.h"

#include "engine/base/log.h"
#include "engine/base/register.h"

namespace game {
REGISTER(PurchaseProtection)

bool PurchaseProtection::TryTogether(const std::function<bool()>& change) {
    if (_databaseManager->IsWriteBatchOpen()) return change();

    ProtectedPurchase purchase(*this);
    if (!change()) return false;
    try {
        purchase.Commit();
    } catch (const std::exception&) {
        // A commit can throw after the batch is durable. The purchase stands then, so the
        // exception is logged and the answer is true.
        if (!purchase.IsDurable()) throw;
        Log::Exception("[PurchaseProtection] Purchase committed; file recovery remains pending");
    }
    return true;
}

ProtectedPurchase::ProtectedPurchase(PurchaseProtection& protection)
    : _snapshots(Capture(protection._states)), _batch(protection._databaseManager->BeginWriteBatch()) {}

ProtectedPurchase::~ProtectedPurchase() {
    // The batch is still open here, so whatever the listeners of a restored state save is dropped with it.
    if (!IsDurable())
        for (const auto& [owner, state] : _snapshots) try {
                // Each owner has its own try, so a failure doesn't keep the others from being
                // restored.
                owner->RestorePurchaseState(state);
            } catch (...) {
                Log::Exception("[PurchaseProtection] A state could not be restored");
            }
    _batch.Dispose();
}

std::vector<ProtectedPurchase::Snapshot> ProtectedPurchase::Capture(const std::vector<IPurchaseState*>& states) {
    std::vector<Snapshot> snapshots;
    for (IPurchaseState* owner : states) snapshots.push_back({owner, owner->CapturePurchaseState()});
    return snapshots;
}

}  // namespace game
