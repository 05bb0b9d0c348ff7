#pragma once
// At the black market the player composes what he buys: cards of one item that he wears, and either coins or gems.
#include "game/items/rewards/rewards.h"
#include "game/screens/shop/offers/offer_containers.h"
#include "game/screens/shop/offers/offer_screens.h"

namespace game {

class TimerManager;
class TutorialManager;

class BlackMarketScreen : public OfferScreen {
    REFLECTED(BlackMarketScreen, OfferScreen)
    static void Describe(Fields<BlackMarketScreen>& fields);

public:
    Event<> OnRewardSelected;  // on every pick, before it is stored

    const Map<int, std::shared_ptr<ItemReward>>& ItemRewards() const { return _itemRewards; }  // the picks by slot
    bool HasAllPicks() const { return _itemRewards.size() == SlotCount; }
    void SetReward(std::shared_ptr<ItemReward> reward, int slotIndex);
    void HideChooseScreens();

    // A purchase locks the buy button. It stays locked until the purchase is refused or the screen opens again.
    bool IsBuying() const { return !_completeButton->IsInteractable(); }
    void SetBuying(bool isBuying) { _completeButton->SetIsInteractable(!isBuying); }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    static constexpr size_t SlotCount = 2;

    void Construct(Needs needs) { needs(_tutorialManager); }
    void OpenInfo() { _infoPanel->SetActive(true); }
    void OpenChooseItem() { _chooseItemPanel->SetActive(true); }
    void OpenChooseCurrency() { _chooseCurrencyPanel->SetActive(true); }
    void ConfirmPurchase();
    void ShowPickCount();

    Ref<Button> _infoButton, _chooseItemButton, _chooseCurrencyButton, _completeButton;
    Ref<SceneObject> _infoPanel, _chooseItemPanel, _chooseCurrencyPanel;
    Ref<Label> _chooseCountText;

    TutorialManager* _tutorialManager = nullptr;
    Map<int, std::shared_ptr<ItemReward>> _itemRewards;
};

// Shows one pick. It is empty each time that the screen opens.
class BlackMarketSlotController : public Component {
    REFLECTED(BlackMarketSlotController, Component)
    static void Describe(Fields<BlackMarketSlotController>& fields);

public:
    void SetData(std::shared_ptr<ItemReward> reward);

protected:
    void OnEnable() override { _dataContainer->SetActive(false); }

private:
    Ref<BlackMarketScreen> _blackMarketScreen;
    Ref<BaseDataContainer> _dataContainer;
    int _slotIndex = 0;
};

// Buys the offer with the two picks in place of its own reward, and starts the market's cooldown.
class BlackMarketSimpleOfferContainer : public SimpleOfferContainer {
    REFLECTED(BlackMarketSimpleOfferContainer, SimpleOfferContainer)
    static void Describe(Fields<BlackMarketSimpleOfferContainer>& fields);

protected:
    Task<> ExecuteOffer(Ref<OfferData> offer) override;

private:
    void Construct(Needs needs) { needs(_timerManager); }

    Ref<BlackMarketScreen> _blackMarketScreen;
    TimerManager* _timerManager = nullptr;
};

}  // namespace game
