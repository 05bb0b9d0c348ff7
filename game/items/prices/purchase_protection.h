#pragma once
// Makes a purchase all or nothing, in memory and in the save files, whatever ends the game:
//
//     const bool isBought = _protection->TryTogether([&] {
//         return _purchases->TryPurchase(price).GetResult() && _rewards->TryReceive(reward, source).GetResult();
//     });
//
// A purchase that has to wait, or that must know how far its commit got, holds a ProtectedPurchase instead.
#include <functional>
#include <string>
#include <vector>

#include "game/core/purchase_state.h"
#include "game/services/saves/database_manager.h"

namespace game {

class PurchaseProtection : public Object {
    REFLECTED(PurchaseProtection, Object)
public:
    // Saves everything that `change` does in one step. When it returns false or throws, or when the save fails, the
    // player has what he had before. `change` can't wait. Inside another write batch it only runs `change`: the owner
    // of that batch commits or undoes it.
    bool TryTogether(const std::function<bool()>& change);

private:
    friend class ProtectedPurchase;
    void Construct(Needs needs) {
        needs(_databaseManager);
        needs.IfThere(_states);
    }

    DatabaseManager* _databaseManager = nullptr;
    std::vector<IPurchaseState*> _states;
};

// A write batch together with a snapshot of everything that a purchase can change.
class ProtectedPurchase {
public:
    // Throws when another write batch is open; nothing has changed then.
    explicit ProtectedPurchase(PurchaseProtection& protection);
    ProtectedPurchase(const ProtectedPurchase&) = delete;
    // Restores the snapshot unless the batch is durable, and then closes the batch.
    ~ProtectedPurchase();

    // After an exception, IsDurable tells whether the purchase stands.
    void Commit() { _batch.Commit(); }
    bool IsDurable() const { return _batch.IsDurable(); }

private:
    struct Snapshot {
        IPurchaseState* owner;
        std::string state;
    };
    static std::vector<Snapshot> Capture(const std::vector<IPurchaseState*>& states);

    std::vector<Snapshot> _snapshots;
    DatabaseManager::WriteBatch _batch;
};

}  // namespace game
