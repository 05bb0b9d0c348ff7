#pragma once
#include "game/screens/tasks/milestone_views.h"
#include "game/screens/tasks/task_container.h"

namespace game {

// The container shows one task list: it makes a card for each task, sorts the cards and animates a claim. Its own views
// make up the list's header, and they get the TasksConfig. It hides its cards when it is disabled, so a tab switches an
// object below it.
class TasksContainer : public BaseDataContainer {
    REFLECTED(TasksContainer, BaseDataContainer)
    static void Describe(Fields<TasksContainer>& fields);

public:
    // The container passes on what the player asks of its cards.
    Event<const TaskPtr&> OnTaskClaimed;
    Event<const MilestonePtr&> OnRewardClaimed;
    Event<const TaskPtr&> OnGoTo;

    // New cards may arrive a few frames later.
    void Initialize(DataRef data) override;
    // Tasks that can be claimed come first, then the open ones by their progress, and then the claimed ones.
    void Sort(const TasksConfig& config);
    // The card bounces and shrinks away, the others slide up, and it comes back dimmed at the end of the list.
    Task<> PlayClaimAnimation(TaskPtr task);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    struct Card {
        Ref<TaskContainer> view;
        Subscriptions subscriptions;
    };

    void Construct(Needs needs) { needs(_assetsManager); }
    Task<> Build(std::shared_ptr<TasksConfig> config, int version);
    void RemoveDroppedCards(const TaskList& activeTasks);
    void FillCard(const TaskPtr& task);
    TaskContainer* FindCard(const TaskPtr& task) const;
    Task<> CloseGap();

    bool _isGlobalTasks = false;  // It is the list of the main tasks.
    std::vector<Ref<TaskRewardContainer>> _taskRewardViews;
    // The container keeps its cards while they are hidden, so their template turns _autoRelease off.
    AddressableInstantiateContract<TaskContainer> _taskViewContract;
    Ref<RectTransform> _taskContainer;
    float _bounceScale = 1.08f;
    float _bounceDuration = 0.12f, _shrinkDuration = 0.25f, _slideDuration = 0.3f;  // seconds

    Map<TaskPtr, Card> _tasksDictionary;
    TaskList _claimedOrder;
    int _buildVersion = 0;  // Only the latest build goes on after it has waited for a card.
    AssetsManager* _assetsManager = nullptr;
};

}  // namespace game
