#pragma once
// Decides when the menu may show a timed offer by itself. The game asks through the OffersManager.
#include "game/shop/offers/offers_config.h"

namespace game {

class EquipmentsManager;
class ItemData;
class ItemsManager;
class OffersManager;
class TimerManager;
class TokensManager;
class UpgradeManager;

class OfferRules : public Object {
    REFLECTED(OfferRules, Object)
public:
    // The quick boosts: one for players with an epic rifle in use, one for all others, each only some time after it was
    // last shown. Every other offer always may.
    bool CanMakeAnOffer(const OfferRef& offerId) const;
    // For players who wear something epic or legendary, some time after it was last shown. It sells cards of what they
    // wear, so one of these must be below its last level.
    bool CanBlackMarketOffer(const OfferRef& offerId) const;
    // False when the offer has cards and each of them is at its last level.
    bool HasUsefulCards(const OfferData& offer) const;

private:
    // The timer of an offer runs while the offer is on the screen.
    struct Timer {
        bool isKnown = false;
        bool isActive = false;
        double hoursLeft = 0;  // negative since its end
    };
    struct Answer {
        bool isAllowed;
        std::string reason;
    };

    void Construct(Needs needs) {
        needs(_offersManager, _equipmentsManager, _itemsManager, _timerManager, _tokensManager, _upgradeManager);
    }
    Timer GetTimer(int32_t offerId) const;
    Answer CanMakeBoost(int32_t offerId, const Timer& timer, const std::string& name) const;
    std::vector<const ItemData*> ListWornCards() const;
    bool IsMarketUseful() const;

    const OffersManager* _offersManager = nullptr;
    const EquipmentsManager* _equipmentsManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
    const TimerManager* _timerManager = nullptr;
    const TokensManager* _tokensManager = nullptr;
    const UpgradeManager* _upgradeManager = nullptr;
};

}  // namespace game
