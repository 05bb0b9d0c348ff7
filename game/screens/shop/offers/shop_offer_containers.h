#pragma once
// The cards that stand in the shop.
#include "game/screens/shop/offers/offer_containers.h"
#include "game/services/assets/asset_contract.h"

namespace game {

class AssetsManager;
class InventoriesManager;
class NotEnoughCurrencyFloatingAnimation;
class TokensManager;

// Sells an offer that can be bought once, and is hidden from then on.
class ShopOfferContainer : public SimpleOfferContainer {
    REFLECTED(ShopOfferContainer, SimpleOfferContainer)
    static void Describe(Fields<ShopOfferContainer>& fields);

protected:
    void OnEnable() override;
    void HandleConfirmButtonClick() override;

private:
    Task<> Buy();
    bool HideIfBought();

    Ref<SceneObject> _container;
    Ref<OfferData> _offerData;
};

// A pack of gems. The view of the bonus is seen only while the offer has one.
class GoldOfferContainer : public SimpleOfferContainer {
    REFLECTED(GoldOfferContainer, SimpleOfferContainer)
    static void Describe(Fields<GoldOfferContainer>& fields);

public:
    void Initialize(DataRef data) override;

private:
    Ref<AbstractDataView> _bonusRewardView;
};

// Sells a case. It shows the tutorial's offer or the alternative one (a key) instead, while the player can have those.
class CaseShopButtonContainer : public SimpleOfferContainer {
    REFLECTED(CaseShopButtonContainer, SimpleOfferContainer)
    static void Describe(Fields<CaseShopButtonContainer>& fields);

public:
    void Initialize(DataRef data) override;

protected:
    void OnEnable() override;
    Task<> ExecuteOffer(Ref<OfferData> offer) override;
    void HandleLeftOverClick() override;

private:
    void Construct(Needs needs) { needs(_inventoriesManager, _assetsManager, _tokensManager); }
    Task<> ShowBestOffer(Ref<OfferData> offer);
    void ItemChange() { Initialize(_offerData); }
    void HandleButtonClick();

    const Type* _screenType = nullptr;  // is hidden after a purchase; may be unset
    Ref<Button> _button;
    Ref<SceneObject> _complete;  // stands in place of the button when all cards of the case are at their last level
    Ref<OfferData> _offerData;
    AddressableInstantiateContract<NotEnoughCurrencyFloatingAnimation> _nocurrencyAnimationContract;

    InventoriesManager* _inventoriesManager = nullptr;
    AssetsManager* _assetsManager = nullptr;
    TokensManager* _tokensManager = nullptr;
    int _choiceVersion = 0;  // Only the newest choice may be shown.
};

}  // namespace game
