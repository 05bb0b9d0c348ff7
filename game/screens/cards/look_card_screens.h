#pragma once
// The screens of hairstyles, faces and emojis. A locked look is bought, watched for or earned here, and an unlocked one
// is put on.
#include "game/screens/cards/item_screen.h"
#include "game/services/assets/asset_contract.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace game {

class AssetsManager;
class NotEnoughCurrencyFloatingAnimation;
class OfferData;
class OffersManager;
class SimpleOfferContainer;
class UnlockItemCondition;

class LookCardScreen : public ItemScreen {
    REFLECTED(LookCardScreen, ItemScreen)
    static void Describe(Fields<LookCardScreen>& fields);

public:
    // It throws when the item has no unlock condition.
    void Initialize(DataRef data) override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_offersManager, _assetsManager); }
    Task<> ShowWhetherEquipped();
    void UpdateView();
    std::string DescribeLook() const;
    Task<> AdsOfferConfirmed(Ref<OfferData> offer);
    Task<> NotEnoughGems();

    Ref<Button> _adButton, _priceButton;
    Ref<SceneObject> _progress;
    Ref<Label> _progressValue;
    Ref<Image> _progressBar;
    Ref<SceneObject> _lock;
    Ref<SimpleOfferContainer> _adsContainer, _priceContainer;
    Ref<Label> _info;
    Ref<SceneObject> _equippedPanel;
    AddressableInstantiateContract<NotEnoughCurrencyFloatingAnimation> _noCurrencyAnimationContract;

    std::shared_ptr<UnlockItemCondition> _unlockItemCondition;
    bool _isInitialized = false;  // from the end of Initialize until the screen is disabled
    bool _isBuying = false;
    Subscriptions _ofItem;

    OffersManager* _offersManager = nullptr;
    AssetsManager* _assetsManager = nullptr;
};

// The screen of a hairstyle or a face.
class CastomizationsCardScreen : public LookCardScreen {
    REFLECTED(CastomizationsCardScreen, LookCardScreen)
};

// The equip button lets the player choose one of the emoji slots of the inventory.
class EmojiCardScreen : public LookCardScreen {
    REFLECTED(EmojiCardScreen, LookCardScreen)
    Task<> HandleEquipButtonClick() override;
};

}  // namespace game
