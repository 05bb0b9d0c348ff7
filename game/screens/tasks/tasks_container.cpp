/*
 * Keeps one card per task and brings the cards in line with a TasksConfig each time one arrives.
 * Initialize starts a Build, which drops the cards of tasks that are gone, reuses or loads the
 * others, fills them and sorts them. Loading takes time, so _buildVersion tells a waiting build
 * whether it is still the latest. A claim is animated apart from this: PlayClaimAnimation shrinks
 * the card, CloseGap slides the others, and _claimedOrder remembers the order of the claims for
 * the next Sort.
 */
#include "game/screens/tasks/tasks_container.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/ui.h"
#include "engine/ui/ui_tweens.h"
#include "game/services/assets/assets_manager.h"

namespace game {

namespace {

constexpr float ClaimedAlpha = 0.6f;
constexpr float PauseAfterShrinking = 0.15f;  // seconds
// It is compared with a squared distance, so 0.01 stands for a move of 0.1 units.
constexpr float LeastSquaredSlide = 0.01f;

// 3 of 4 gives 0.75. A task that doesn't count, or has a target below 1, gives 0 and so sorts
// behind the open tasks with some progress.
float GetProgress(const TaskPtr& task) {
    const auto* counter = Cast<ValueCondition>(task->CompleteCondition().get());
    if (!counter || counter->SatisfyingValue() < 1) return 0;
    return float(counter->CurrentValue()) / float(counter->SatisfyingValue());
}

RectTransform& GetRect(const TaskContainer& card) { return static_cast<RectTransform&>(card.GetTransform()); }

// The scale is reset because the claim animation leaves a card shrunk to zero.
void Show(const TaskContainer& card) {
    card.GetObject().SetActive(true);
    card.GetTransform().SetLocalScale(glm::vec3(1));
}

void Place(const TaskContainer& card, int index, float alpha) {
    card.GetObject().SetSiblingIndex(index);
    if (auto* group = card.GetComponent<AlphaGroup>()) group->SetAlpha(alpha);
}

}  // namespace

REGISTER(TasksContainer)
void TasksContainer::Describe(Fields<TasksContainer>& fields) {
    FIELDS(_isGlobalTasks, _taskRewardViews, _taskViewContract, _taskContainer);
    FIELDS(_bounceScale, _bounceDuration, _shrinkDuration, _slideDuration);
}

void TasksContainer::OnEnable() {
    BaseDataContainer::OnEnable();
    for (const auto& card : _taskRewardViews)
        WhileEnabled(
            card->OnRewardClaimed.Subscribe([this](const MilestonePtr& asked) { OnRewardClaimed.Raise(asked); }));
}

void TasksContainer::OnDisable() {
    // A build that is waiting for a card finds a newer number when it resumes, and destroys that
    // card instead of adding it to a disabled container.
    ++_buildVersion;
    for (auto& [task, card] : _tasksDictionary) {
        // The entries stay in the dictionary, so the next build finds these cards again, and
        // FillCard renews their subscriptions.
        card.subscriptions.Unsubscribe();
        if (card.view) card.view->GetObject().SetActive(false);
    }
    BaseDataContainer::OnDisable();
}

// ---- building

void TasksContainer::Initialize(DataRef data) {
    BaseDataContainer::Initialize(data);
    if (auto config = data.Share<TasksConfig>()) Build(std::move(config), ++_buildVersion).Forget();
}

Task<> TasksContainer::Build(std::shared_ptr<TasksConfig> config, int version) {
    const TaskList tasks = config->ActiveTasks();
    RemoveDroppedCards(tasks);
    for (const TaskPtr& task : tasks) {
        // A known card is shown again without a wait, so a refill suspends the loop only for tasks
        // that are new to the container.
        if (const TaskContainer* known = FindCard(task)) {
            Show(*known);
        } else {
            TaskContainer* card = co_await _assetsManager->GetAsset(_taskViewContract, &_taskContainer->GetObject());
            // While this build waited, a newer one may have started or the container may have been
            // disabled. The card isn't in the dictionary yet, so nothing else here would remove
            // it.
            if (version != _buildVersion) co_return card->GetObject().Destroy();
            _tasksDictionary[task].view = card;
        }
        FillCard(task);
    }
    Sort(*config);
    co_await NextFrame();
    Ui::Current().layout.Rebuild(*_taskContainer);
    co_await NextFrame();
    Ui::Current().layout.Rebuild(*_taskContainer->GetParentRect());
}

void TasksContainer::RemoveDroppedCards(const TaskList& activeTasks) {
    TaskList dropped;
    // The dropped tasks are gathered first, because removing entries inside this loop would change
    // the map that it walks through.
    for (const auto& [task, card] : _tasksDictionary)
        if (std::ranges::count(activeTasks, task) == 0) dropped.push_back(task);
    for (const TaskPtr& task : dropped) {
        if (const TaskContainer* card = FindCard(task)) {
            card->GetObject().SetActive(false);
            card->GetObject().Destroy();
        }
        _tasksDictionary.Remove(task);
        std::erase(_claimedOrder, task);
    }
}

void TasksContainer::FillCard(const TaskPtr& task) {
    Card& card = _tasksDictionary[task];
    // Cards are filled again at each build. Without this, a card filled twice would raise the
    // container's event twice for one tap.
    card.subscriptions.Unsubscribe();
    card.subscriptions.Add(
        card.view->OnTaskClaimed.Subscribe([this](const TaskPtr& asked) { OnTaskClaimed.Raise(asked); }));
    card.subscriptions.Add(card.view->OnGoTo.Subscribe([this](const TaskPtr& asked) { OnGoTo.Raise(asked); }));
    card.view->Initialize(task, _isGlobalTasks);
}

TaskContainer* TasksContainer::FindCard(const TaskPtr& task) const {
    const Card* card = _tasksDictionary.Find(task);
    return card ? card->view.Get() : nullptr;
}

void TasksContainer::Sort(const TasksConfig& config) {
    TaskList completed, inProgress, claimed;
    for (const TaskPtr& task : config.ActiveTasks())
        (task->IsClaimed() ? claimed : task->CanBeClaimed() ? completed : inProgress).push_back(task);
    std::ranges::sort(inProgress, std::greater(), GetProgress);
    // Moving each remembered task to the back leaves them in the order of their claims, behind
    // those claimed before. With A, B, C claimed and B, A remembered, the list goes from A, C, B
    // to C, B, A.
    for (const TaskPtr& task : _claimedOrder)
        if (std::erase(claimed, task) > 0) claimed.push_back(task);

    int index = 0;
    // Only a task with a card uses up an index, so the cards are numbered without gaps across the
    // three groups.
    for (const TaskList* group : {&completed, &inProgress, &claimed})
        for (const TaskPtr& task : *group)
            if (const TaskContainer* card = FindCard(task)) Place(*card, index++, group == &claimed ? ClaimedAlpha : 1);
}

// ---- the claim animation

Task<> TasksContainer::PlayClaimAnimation(TaskPtr task) {
    // The card may be destroyed during the waits below, so the reference is tested again after
    // each of them.
    const Ref<TaskContainer> card = FindCard(task);
    const auto isShown = [card] { return card && card->GetObject().IsActive(); };
    if (!isShown()) co_return;

    const Tween vanish = TweenSequence(*card)
                             .Append(ScaleTo(card->GetTransform(), _bounceScale, _bounceDuration).With(Ease::OutQuad))
                             .Append(ScaleTo(card->GetTransform(), 0.f, _shrinkDuration).With(Ease::InBack));
    // The wait also ends when the card is hidden or destroyed, as the tween may then not finish by
    // itself. Kill stops what is left of it.
    co_await Until([&] { return !vanish.IsActive() || !isShown(); });
    vanish.Kill();
    if (card) co_await Seconds(PauseAfterShrinking);
    // The card has to be inactive before CloseGap, which lays out the active cards without it.
    if (card) card->GetObject().SetActive(false);
    co_await CloseGap();

    if (!card) co_return;  // A reset or a refill has dropped the task meanwhile.
    // Erasing first keeps a task in the list once, at the place of its latest claim.
    std::erase(_claimedOrder, task);
    _claimedOrder.push_back(task);
    Show(*card);
    // The largest index puts the card behind the others without counting them.
    Place(*card, std::numeric_limits<int>::max(), ClaimedAlpha);
    Ui::Current().layout.Rebuild(*_taskContainer);
}

// The layout is brought to its final state first, and then each card that moved is put back and
// slides there. A card that goes from y = -200 to y = -100 is set to -200 again and travels 100
// units up. The old places must be read before the rebuild, and the new ones after the update.
Task<> TasksContainer::CloseGap() {
    std::vector<std::pair<RectTransform*, glm::vec2>> oldPlaces;
    for (const auto& [task, card] : _tasksDictionary)
        if (card.view && card.view->GetObject().IsActive())
            oldPlaces.emplace_back(&GetRect(*card.view), GetRect(*card.view).GetAnchoredPosition());
    Ui::Current().layout.Rebuild(*_taskContainer);
    Ui::Current().layout.Update();

    TweenSequence slide(*this);
    bool isAnyMoved = false;
    for (const auto& [rect, oldPlace] : oldPlaces) {
        const glm::vec2 newPlace = rect->GetAnchoredPosition(), way = newPlace - oldPlace;
        if (glm::dot(way, way) < LeastSquaredSlide) continue;
        rect->SetAnchoredPosition(oldPlace);
        slide.Join(SlideTo(*rect, newPlace, _slideDuration).With(Ease::OutCubic));
        isAnyMoved = true;
    }
    if (isAnyMoved) co_await slide;
    slide.Kill();
}

}  // namespace game
