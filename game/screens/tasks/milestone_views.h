#pragma once
// These views make up the bar above a task list, which the task points fill, and the cards of its milestones.
#include "engine/tween/tween.h"
#include "game/screens/tasks/task_views.h"
#include "game/services/assets/asset_contract.h"
#include "game/ui/buttons/button.h"

namespace engine {
class ParticleEffect;
}

namespace game {

class AssetsManager;
class CasesManager;
class InventoriesManager;

using MilestonePtr = std::shared_ptr<TasksConfig::TaskReward>;

// The view shows whether a milestone is ahead, reached or claimed.
class TaskRewardView : public AbstractTaskView {
    REFLECTED(TaskRewardView, AbstractTaskView)
    static void Describe(Fields<TaskRewardView>& fields);

public:
    void Initialize(DataRef data) override;

private:
    void AfterRead();
    void Construct(Container& container) { Inject(AllSteps(_rewardStates), container); }

    Ref<Label> _expValue;
    int32_t _neededExp = 0;  // the threshold that the card shows
    Ref<ParticleEffect> _particleSystem;
    StateSteps<RewardState> _rewardStates;
};

// The card of one milestone, with a tile for each of its rewards.
class TaskRewardContainer : public BaseDataContainer {
    REFLECTED(TaskRewardContainer, BaseDataContainer)
    static void Describe(Fields<TaskRewardContainer>& fields);

public:
    Event<const MilestonePtr&> OnRewardClaimed;  // The player asks for the reward.

    // The tiles may arrive a few frames later.
    void Initialize(DataRef data) override;

protected:
    void OnEnable() override;
    virtual void HandleClaimButtonClick();

private:
    using TileContract = AddressableInstantiateContract<BaseDataContainer>;

    void Construct(Needs needs) { needs(_assetsManager, _casesManager); }
    Task<> ShowRewards(std::shared_ptr<ComplexReward> rewards, int version);
    Task<BaseDataContainer*> MakeItemTile(int32_t itemId);

    Ref<SceneObject> _cardViewContext;
    // The card hands its tiles back itself, so their templates turn _autoRelease off.
    TileContract _boosterDataContainerContract, _moneyDataContainerContract, _gemsDataContainerContract;
    TileContract _keyDataContainerContract;  // for any other item
    Ref<Button> _rewardClaimButton;          // or none

    std::vector<Ref<BaseDataContainer>> _itemViews;
    int _version = 0;  // Only the latest Initialize adds tiles.
    AssetsManager* _assetsManager = nullptr;
    const CasesManager* _casesManager = nullptr;
};

// The bar takes a list's TasksConfig. It shows new points when their icons have landed.
class TaskRewardProgressBarView : public AbstractTaskView {
    REFLECTED(TaskRewardProgressBarView, AbstractTaskView)
    static void Describe(Fields<TaskRewardProgressBarView>& fields);

public:
    void Initialize(DataRef data) override;
    // Moves the fill to the present points, and refreshes each card that it passes.
    void Animate();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_inventoriesManager); }
    void ShowAtOnce();
    void ShowFill(float fill);
    float ToFraction(int32_t points) const;
    float GetFraction() const;

    Ref<Image> _progressImage;
    std::vector<Ref<TaskRewardContainer>> _taskRewardViews;  // in the order of their thresholds

    Ref<TasksConfig> _taskConfig;
    std::vector<TasksConfig::Milestones::Entry> _milestones;  // those that have a card, in the same order
    size_t _nextMilestone = 0;                                // The running tween has not passed this one yet.
    float _lastValue = 0;
    Tween _tween;
    const InventoriesManager* _inventoriesManager = nullptr;
};

}  // namespace game
