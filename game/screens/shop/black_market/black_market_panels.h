#pragma once
// The panels that open over the black market: two on which the player picks, and one that lists all he could pick.
#include "engine/tween/tween.h"
#include "game/items/rewards/rewards.h"
#include "game/screens/shop/views/spawned_views.h"
#include "game/shop/offers/offers_config.h"
#include "game/ui/buttons/button.h"

namespace game {

class BlackMarketSlotController;
class EquipmentsManager;
class ItemsManager;
class UpgradeManager;

// One choice. A click puts its reward into its slot.
class BlackMarketChooseItemView : public Component {
    REFLECTED(BlackMarketChooseItemView, Component)
    static void Describe(Fields<BlackMarketChooseItemView>& fields);

public:
    void Initialize(std::shared_ptr<ItemReward> reward);

protected:
    void OnEnable() override;

private:
    void OnButtonClick();

    Ref<BaseDataContainer> _baseDataContainer;
    Ref<BlackMarketSlotController> _blackMarketSlotController;
    Ref<Button> _button;
    std::shared_ptr<ItemReward> _itemReward;
};

// The panel fills itself and bounces each time that it opens. The rewards of its offer stand by position: the amounts
// of cards by rarity, then the coins, then the gems.
class BlackMarketPanel : public Component {
    REFLECTED(BlackMarketPanel, Component)
    static void Describe(Fields<BlackMarketPanel>& fields);

protected:
    using Choices = std::vector<std::shared_ptr<ItemReward>>;

    void OnEnable() override;
    void OnDisable() override { _scaleSequence.Kill(); }
    virtual void Fill() = 0;

    // Chest, trousers, boots, rifle, shotgun and launcher; none for a slot that is empty.
    Choices GetItemChoices() const;
    Choices GetCurrencyChoices() const;

private:
    void Construct(Needs needs) { needs(_equipmentsManager, _itemsManager, _upgradeManager); }
    std::shared_ptr<IReward> GetReward(size_t position) const;  // or none
    std::shared_ptr<ItemReward> GetItemChoice(const Type& equipmentSlot) const;
    void PlayOpenBounce();
    void CloseInfo() { GetObject().SetActive(false); }

    Ref<Button> _closeButton;
    Ref<OfferData> _offerData;
    Ref<Transform> _scaleTransform;

    EquipmentsManager* _equipmentsManager = nullptr;
    ItemsManager* _itemsManager = nullptr;
    const UpgradeManager* _upgradeManager = nullptr;
    Tween _scaleSequence;
};

class BlackMarketChooseItemController : public BlackMarketPanel {
    REFLECTED(BlackMarketChooseItemController, BlackMarketPanel)
    static void Describe(Fields<BlackMarketChooseItemController>& fields);
    void Fill() override { GenerateCards(); }
    void GenerateCards();

    std::vector<Ref<BlackMarketChooseItemView>> _slots;  // six, in the order of the choices
};

class BlackMarketChooseCurrencyController : public BlackMarketPanel {
    REFLECTED(BlackMarketChooseCurrencyController, BlackMarketPanel)
    static void Describe(Fields<BlackMarketChooseCurrencyController>& fields);
    void Fill() override { GenerateCards(); }
    void GenerateCards();

    std::vector<Ref<BlackMarketChooseItemView>> _slots;  // coins and gems
};

class BlackMarketInfoController : public BlackMarketPanel {
    REFLECTED(BlackMarketInfoController, BlackMarketPanel)
    static void Describe(Fields<BlackMarketInfoController>& fields);
    void Construct(Needs needs) { needs(_assetsManager); }
    void Fill() override { GenerateInfo().Forget(); }
    Task<> GenerateInfo();
    Task<> SpawnInfoCurrency(std::shared_ptr<ItemReward> reward, CancelToken showing);

    SpawnedViews::Contract _infoItem, _infoCurrency;  // Each names the container of its entries.
    AssetsManager* _assetsManager = nullptr;
    SpawnedViews _entries;
};

}  // namespace game
