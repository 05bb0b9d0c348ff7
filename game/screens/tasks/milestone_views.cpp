/*
 * Shows progress along a list of milestones as a filling bar with reward cards. The bar turns the
 * player's amount of the list's experience item into a fraction of the maximum and hands each
 * milestone to the card at the same index. Fresh points stay hidden until a currency animation
 * completes; then a tween moves the fill and refreshes the cards whose thresholds it has reached.
 * A card fetches its tiles in a coroutine, and a version counter ends that coroutine once the card
 * has been initialized again.
 */
#include "game/screens/tasks/milestone_views.h"

#include "engine/base/register.h"
#include "engine/particles/particle_effect.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/core/ids/constants.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

REGISTER(TaskRewardView)
REGISTER(TaskRewardContainer)
REGISTER(TaskRewardProgressBarView)

// ---- TaskRewardView

void TaskRewardView::Describe(Fields<TaskRewardView>& fields) {
    FIELDS(_expValue, _neededExp, _particleSystem, _rewardStates);
}

void TaskRewardView::AfterRead() {
    RequireSteps(_rewardStates, {RewardState::Claimed, RewardState::Completed, RewardState::NonCompleted});
}

void TaskRewardView::Initialize(DataRef data) {
    const auto* milestone = Accept<TasksConfig::TaskReward>(data);
    if (!milestone) return;
    game::Initialize(AllSteps(_rewardStates), nullptr);
    // The number comes from the template and not from the milestone, so a changed threshold in the
    // config needs the same change there.
    _expValue->SetText(std::to_string(_neededExp));
    // Claimed is tested first, so a milestone that is both completed and claimed shows as claimed
    // and plays no particles.
    const RewardState state = milestone->IsClaimed()     ? RewardState::Claimed
                              : milestone->IsCompleted() ? RewardState::Completed
                                                         : RewardState::NonCompleted;
    _rewardStates[state]->Execute().Forget();
    if (state == RewardState::Completed) _particleSystem->Play();
}

// ---- TaskRewardContainer

static void HandBack(BaseDataContainer* tile) {
    // ShowRewards passes null here when it is outdated and its current reward has got no tile.
    if (!tile) return;
    tile->GetObject().SetActive(false);
    tile->Release();
}

void TaskRewardContainer::Describe(Fields<TaskRewardContainer>& fields) {
    FIELDS(_cardViewContext, _boosterDataContainerContract, _moneyDataContainerContract, _gemsDataContainerContract);
    FIELDS(_keyDataContainerContract, _rewardClaimButton);
}

void TaskRewardContainer::OnEnable() {
    BaseDataContainer::OnEnable();
    if (_rewardClaimButton) OnClick(_rewardClaimButton, &TaskRewardContainer::HandleClaimButtonClick);
}

void TaskRewardContainer::Initialize(DataRef data) {
    BaseDataContainer::Initialize(data);
    const auto* milestone = data.As<TasksConfig::TaskReward>();
    if (!milestone) return;
    // The list is emptied as its tiles go back, so a later Initialize cannot release the same tile
    // twice.
    for (const auto& tile : std::exchange(_itemViews, {})) HandBack(tile.Get());
    // The version rises even when the new milestone has no reward, because a ShowRewards that is
    // still waiting for the former one must stop too.
    ++_version;
    if (milestone->Reward()) ShowRewards(milestone->Reward(), _version).Forget();
}

// The coroutine shares ownership of the rewards, since the card may be given another milestone
// while a tile loads. Tiles are awaited one by one, which keeps them in the order of the rewards.
Task<> TaskRewardContainer::ShowRewards(std::shared_ptr<ComplexReward> rewards, int version) {
    for (const std::shared_ptr<IReward>& reward : rewards->Rewards()) {
        for (const TileContract* contract : {&_boosterDataContainerContract, &_moneyDataContainerContract,
                                             &_gemsDataContainerContract, &_keyDataContainerContract})
            _assetsManager->EnqueueContract(*contract);

        BaseDataContainer* tile = nullptr;
        // An item tile receives the reward itself, a case tile the data of the case. A reward of
        // another type gets no tile and is skipped.
        DataRef shown = reward;
        if (const auto* items = Cast<ItemReward>(reward.get())) {
            tile = co_await MakeItemTile(items->ItemId());
        } else if (const auto* lootCase = Cast<CaseReward>(reward.get())) {
            tile = co_await _assetsManager->GetAsset(_boosterDataContainerContract, _cardViewContext.Get());
            shown = _casesManager->GetCaseData(lootCase->CaseId());
        }
        // Initialize may have run during the wait. If this run began with version 1 and _version
        // is now 2, its new tile is not in _itemViews yet, so nobody else would hand it back.
        if (version != _version) co_return HandBack(tile);
        if (!tile) continue;
        tile->GetObject().SetSiblingIndex(std::numeric_limits<int>::max());  // A pooled tile may have kept its place.
        tile->Initialize(shown);
        _itemViews.emplace_back(tile);
    }
}

Task<BaseDataContainer*> TaskRewardContainer::MakeItemTile(int32_t itemId) {
    TileContract contract;
    if (itemId == Constants::SoftCurrencyId) contract = _moneyDataContainerContract;
    if (itemId == Constants::HardCurrencyId) contract = _gemsDataContainerContract;
    BaseDataContainer* tile = nullptr;
    if (contract) tile = co_await _assetsManager->GetAsset(contract, _cardViewContext.Get());
    // The key tile serves items that are neither currency, and also a currency whose contract is
    // empty or yields no tile.
    if (!tile) tile = co_await _assetsManager->GetAsset(_keyDataContainerContract, _cardViewContext.Get());
    co_return tile;
}

void TaskRewardContainer::HandleClaimButtonClick() {
    const MilestonePtr milestone = LastData().Share<TasksConfig::TaskReward>();
    if (!milestone) return;
    OnRewardClaimed.Raise(milestone);
    // The card is built anew after the event, so that it shows what the listeners have changed.
    Initialize(LastData());
}

// ---- TaskRewardProgressBarView

void TaskRewardProgressBarView::Describe(Fields<TaskRewardProgressBarView>& fields) {
    FIELDS(_progressImage, _taskRewardViews);
}

void TaskRewardProgressBarView::OnEnable() {
    AbstractTaskView::OnEnable();
    if (_taskConfig) ShowAtOnce();
    if (auto* animations = _dataManager->GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID))
        WhileEnabled(animations->CompleteAction.Subscribe([this](const auto&) { Animate(); }));
}

void TaskRewardProgressBarView::OnDisable() {
    // Without this the tween could go on changing the bar and its cards after the disabling.
    // OnEnable sets the bar to the present points anyway.
    _tween.Kill();
    AbstractTaskView::OnDisable();
}

void TaskRewardProgressBarView::Initialize(DataRef data) {
    TasksConfig* config = Accept<TasksConfig>(data);
    if (!config) return;
    // No icons fly when a reset has replaced the list, so the bar shows a new list at once.
    const bool isNewList = _taskConfig != config;
    if (isNewList) {
        _tween.Kill();
        _taskConfig = config;
        _milestones = config->GetSortedMilestones();
        // Cards are addressed by the milestone's index, so milestones beyond the last card are
        // dropped: 7 milestones and 5 cards leave 5.
        if (_milestones.size() > _taskRewardViews.size()) _milestones.resize(_taskRewardViews.size());
    }
    // When the same list comes back with other points, nothing moves here, and Animate catches up
    // later.
    if (isNewList || _lastValue == GetFraction()) ShowAtOnce();
}

float TaskRewardProgressBarView::ToFraction(int32_t points) const {
    const int32_t most = _taskConfig->MaxExperience();
    // 30 points of 120 give 0.25, and 150 give 1.25, as nothing is clamped here. Points and
    // thresholds both pass through this division, so equal amounts give equal fractions.
    return most > 0 ? float(points) / float(most) : 0;
}

float TaskRewardProgressBarView::GetFraction() const {
    return ToFraction(_inventoriesManager->GetItemAmount(_taskConfig->ExpId()));
}

void TaskRewardProgressBarView::ShowAtOnce() {
    _lastValue = GetFraction();
    _progressImage->SetFillAmount(_lastValue);
    for (size_t i = 0; i < _milestones.size(); ++i) _taskRewardViews[i]->Initialize(_milestones[i].value);
}

void TaskRewardProgressBarView::Animate() {
    if (!_taskConfig) return;
    constexpr float Duration = 1;
    const float target = GetFraction();
    _tween.Kill();
    // Counting restarts at the first card, so the first step also refreshes the cards that were
    // already behind the fill. With thresholds 20, 50 and 80 of 100 and a move from 0.3 to 0.6,
    // card 20 is refreshed at once, card 50 on the way and card 80 not at all.
    _nextMilestone = 0;
    // The tween's last value may miss the target by a rounding error, and with it a threshold that lies exactly there.
    _tween = Tween::Between(*this, _lastValue, target, Duration, [this](float fill) { ShowFill(fill); })
                 .With(Ease::OutQuad)
                 .Unscaled()
                 .OnComplete([this, target] { ShowFill(target); });
    _lastValue = target;
}

void TaskRewardProgressBarView::ShowFill(float fill) {
    _progressImage->SetFillAmount(fill);
    // The loop may pass several thresholds in one step and stops at the first one above the fill,
    // so _milestones has to be in ascending order.
    for (; _nextMilestone < _milestones.size() && fill >= ToFraction(_milestones[_nextMilestone].key); ++_nextMilestone)
        _taskRewardViews[_nextMilestone]->Initialize(_milestones[_nextMilestone].value);
    // The shown fill is stored so that an Animate that interrupts this tween continues from where
    // the bar stands.
    _lastValue = fill;
}

}  // namespace game
