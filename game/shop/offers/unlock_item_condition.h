#pragma once
#include "game/tokens/token_conditions.h"

namespace game {

class OfferData;
class OffersConfig;

// What unlocks a cosmetic item. Once it is unlocked it stays so.
class UnlockItemCondition : public ContainTokenCondition {
    REFLECTED(UnlockItemCondition, ContainTokenCondition)
    static void Describe(Fields<UnlockItemCondition>& fields);

public:
    enum class Unlock { Purchase, WatchADS, GameActions };

    Unlock UnlockType() const { return _unlockType; }
    // The offer that registers the token. It is none for an item that game actions unlock.
    game::OfferData* OfferData() const;

    // Unlocks the item now, whatever tokens the player holds.
    void ForceSatisfy() { ForceComplete(); }

private:
    // The offers are asked for later, because their manager depends on services that start these conditions.
    void Construct(Needs needs) { needs(_container); }

    Container* _container = nullptr;
    Unlock _unlockType = Unlock::Purchase;
    UIDRef<OffersConfig> _offerId;
};

}  // namespace game
