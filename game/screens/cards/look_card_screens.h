#pragma once
// The screens of hairstyles, faces and emojis. A locked look is bought, watched for or earned here, and an unlocked one
// is put on.
#include "game/services/assets/asset_contract.h"
#include "game/ui/framework/data_view.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace game {

class AssetsManager;
class EquipmentsManager;
class Item;
class ItemData;
class ItemsManager;
class NotEnoughCurrencyFloatingAnimation;
class OfferData;
class OffersManager;
class SimpleOfferContainer;
class UnlockItemCondition;

class LookCardScreen : public AbstractScreen, public IDataScreen {
    REFLECTED(LookCardScreen, AbstractScreen, IDataScreen)
    static void Describe(Fields<LookCardScreen>& fields);

public:
    // It takes the player's stack of the look, and throws when the item has no unlock condition.
    void Initialize(DataRef data) override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    // Puts the look on, or takes it off.
    virtual Task<> HandleEquipButtonClick();
    const ItemData& ReadItemData();

    std::string _soundEquipID;
    EquipmentsManager* _equipmentsManager = nullptr;

private:
    void Construct(Needs needs) { needs(_itemsManager, _equipmentsManager, _offersManager, _assetsManager); }
    Task<> ShowWhetherEquipped();
    void UpdateView();
    std::string DescribeLook() const;
    Task<> AdsOfferConfirmed(Ref<OfferData> offer);
    Task<> NotEnoughGems();

    Ref<BaseDataContainer> _baseDataContainer;
    Ref<Button> _equipButton, _adButton, _priceButton;
    Ref<SceneObject> _progress;
    Ref<Label> _progressValue;
    Ref<Image> _progressBar;
    Ref<SceneObject> _lock;
    Ref<SimpleOfferContainer> _adsContainer, _priceContainer;
    Ref<Label> _info;
    Ref<SceneObject> _equippedPanel;
    AddressableInstantiateContract<NotEnoughCurrencyFloatingAnimation> _noCurrencyAnimationContract;
    std::string _soundOpenID;

    std::shared_ptr<Item> _item;
    const ItemData* _itemData = nullptr;
    std::shared_ptr<UnlockItemCondition> _unlockItemCondition;
    bool _isInitialized = false;  // from the end of Initialize until the screen is disabled
    Subscriptions _ofItem;

    const ItemsManager* _itemsManager = nullptr;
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
