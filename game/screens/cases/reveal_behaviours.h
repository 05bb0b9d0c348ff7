#pragma once
// The steps that show what a case gave. They only show: everything has been granted before.
#include <string>

#include "engine/application.h"
#include "game/screens/cases/case_behaviour.h"
#include "game/services/assets/asset_contract.h"

namespace engine {
class Label;
}

namespace game {

class AssetsManager;
class BaseDataContainer;
class Button;

// Lays out a card for each reward, one after another. The cards stay until they are deactivated.
class ShowRewardsBehaviour : public CaseBehaviour {
    REFLECTED(ShowRewardsBehaviour, CaseBehaviour)
    static void Describe(Fields<ShowRewardsBehaviour>& fields);

public:
    // A cancellation ends it quietly.
    Task<> ProcessRewardsAsync(DisplayList rewards, CancelToken token);

private:
    void Construct(Needs needs) { needs(_assetsManager); }
    Task<> Run(CancelToken token) override;
    Task<BaseDataContainer*> LoadCard(int32_t itemId);

    Ref<SceneObject> _cardViewContext;
    AddressableInstantiateContract<BaseDataContainer> _baseDataContainerContract, _moneyDataContainerContract,
        _gemsDataContainerContract;
    PlacementInfo _placementInfo;
    std::string _spawnItem;  // the sound of each card

    CancelSource _cts;
    AssetsManager* _assetsManager = nullptr;
};

// Shows the rewards one at a time. A tap completes the card's animations, or turns to the next card when they are over.
class ShowSwapRewardsBehaviour : public CaseBehaviour {
    REFLECTED(ShowSwapRewardsBehaviour, CaseBehaviour)
    static void Describe(Fields<ShowSwapRewardsBehaviour>& fields);

public:
    bool IsActive = false;  // The reveal is running.

    void Initialize(DataRef data) override;
    // Only the buttons end the reveal.
    void Interrupt() override {}

    Task<> HandleSwitchUpdate();
    void HandleSkipUpdate();

private:
    // The screen is pooled and outlives the menu, so it keeps the container of the run, not that of the scene.
    void Construct(Application& application) { _objectResolver = application.container.get(); }
    Task<> Run(CancelToken token) override;
    void ShowFace(const std::shared_ptr<ItemReward>& reward);
    Task<> AnimateCard();
    void InterruptAnimations() const;
    Task<> Timer();

    Behaviours _mainAnimationsBehaviour, _coinAnimationsBehaviour, _gemAnimationsBehaviour;
    Ref<Button> _swapButton, _skipButton;
    Ref<BaseDataContainer> _itemDataContainer, _moneyDataContainer, _gemDataContainer;
    Ref<Label> _count;       // how many cards follow this one
    Ref<SceneObject> _next;  // the hint to tap
    PlacementInfo _placementInfo;

    DisplayList _rewardsList;
    int32_t _currentItemCount = -1;   // the index of the current card
    Behaviours _animationsBehaviour;  // of the current card
    bool _isActive = false;           // Those animations are running.
    // Counts up with each card, so that the animation loop of an earlier card can tell that it is stale.
    int _cardVersion = 0;
    CancelSource _cancellationTokenSource;  // of the hint's timer
    Container* _objectResolver = nullptr;
};

}  // namespace game
