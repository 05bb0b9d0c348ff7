/*
 * Counts up the amount of a reward and, for cards, the progress towards the next upgrade.
 * Initialize sets the start state, Run moves it on with tweens and timed waits, and Interrupt
 * stops the tweens and goes straight to the end. Tweens and waits run side by side, so stopping
 * one doesn't stop the other. The card version reads the owned amount, the requirement and the new
 * mark from the managers at each call, which makes the moment of RemoveNewMark matter. Run and
 * Interrupt use _rewardData without a test, so a reward must have been given before.
 */
#include "game/screens/cases/amount_behaviours.h"

#include "engine/animation/clip_player.h"
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/groups.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/core/attributes/tags.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/progression/upgrades/upgrade_attributes.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/ui/framework/data_view.h"

namespace game {
namespace {

constexpr float UnlockSeconds = 0.5f;
constexpr float NewBadgeSeconds = 1;
constexpr float SecondsAfterCount = 1;

// Gives the filled part of the bar: 3 of 10 is 0.3, and 12 of 10 is 1.2, as nothing is clamped
// here. A requirement of 0 counts as full, which also avoids a division by zero.
float GetFill(int32_t owned, int32_t requirement) {
    return requirement > 0 ? static_cast<float>(owned) / requirement : 1;
}

// The wait also ends when the player is gone. The lambda keeps its own reference because it runs
// after this call has returned.
Wait UntilStopped(Ref<ClipPlayer> player, CancelToken token) {
    return Until([player] { return !player || !player->IsPlaying(); }, std::move(token));
}

}  // namespace

// ---- AmountBehaviour

REGISTER(AmountBehaviour)
void AmountBehaviour::Describe(Fields<AmountBehaviour>& fields) {
    FIELDS(_baseDataContainer, _amountLabel, _duration, _itemCount);
}

void AmountBehaviour::Initialize(DataRef data) {
    // The reward is shared because tweens and coroutines read it after this call. Other data
    // leaves the former reward in place.
    if (auto reward = data.Share<ItemReward>()) _rewardData = std::move(reward);
    // A count still running for the last card would write over the reset label.
    _tween.Kill();
    ShowAmount(0);
    Behaviour::Initialize(std::move(data));
}

void AmountBehaviour::ShowAmount(int32_t amount) const { _amountLabel->SetText(Format("x{0}", amount)); }

void AmountBehaviour::PlayCountSound() const {
    if (!_itemCount.empty()) Legacy::AudioManager::Play(_itemCount);
}

// ---- AmountAnimationRewardsBehaviour

REGISTER(AmountAnimationRewardsBehaviour)

// The token is cancelled only when the step is initialized for another card.
Task<> AmountAnimationRewardsBehaviour::Run(CancelToken token) {
    const auto show = [this](int32_t amount) {
        ShowAmount(amount);
        PlayCountSound();
    };
    // The tween only writes the label; the wait below, of the same length, is what makes the step
    // last.
    _tween = Tween::Between(*this, 0, _rewardData->Amount(), _duration, show).Unscaled();
    co_await Seconds(_duration, token);
}

void AmountAnimationRewardsBehaviour::Interrupt() {
    // The tween goes first, so that no late update writes a partial count after the final data is
    // shown.
    _tween.Kill();
    _baseDataContainer->Initialize(_rewardData);
    _isExecuted = true;
}

// ---- AmounCardAnimationRewardsBehaviour

REGISTER(AmounCardAnimationRewardsBehaviour)
void AmounCardAnimationRewardsBehaviour::Describe(Fields<AmounCardAnimationRewardsBehaviour>& fields) {
    FIELDS(_globalAmountLabel, _lock, _upgrade, _barUpgrade, _new, _upgradeAnimation, _progress);
    FIELDS(_activeBar, _passiveBar, _spawnNewItem);
}

void AmounCardAnimationRewardsBehaviour::Initialize(DataRef data) {
    // The base class stops only _tween, but the count of owned cards and the bar have tweens of
    // their own.
    KillTweens();
    AmountBehaviour::Initialize(std::move(data));
    if (!_rewardData) return;
    Update();
    _upgrade->SetActive(false);
    _new->SetActive(false);
    _lock->SetActive(IsNew());
    if (!IsNew()) return;
    // The lock may have been opened for an earlier card, so its clip goes back to the start and
    // its group is made opaque again.
    _lock->GetComponent<ClipPlayer>()->Sample(0);
    _lock->GetComponent<AlphaGroup>()->SetAlpha(1);
    _progress->SetFillAmount(0);
    // A new card starts at "0/1", whatever its real requirement; that one appears only in
    // AnimateOwnedAmount.
    ShowCount(0, 1);
    _progress->SetSprite(_passiveBar.Get());
    _barUpgrade->SetActive(false);
}

Task<> AmounCardAnimationRewardsBehaviour::Run(CancelToken token) {
    // A source of its own lets Interrupt cancel the steps below without the caller's token.
    _cts = CancelSource(token);
    const CancelToken animation = _cts.GetToken();
    co_await AnimateAmount(animation);
    if (IsNew()) co_await PresentNewItem(animation);
    co_await AnimateOwnedAmount(animation);
    // PresentNewItem has already removed the mark from new cards. This call is for those that
    // carry it although IsNew() turns them down.
    RemoveNewMark();
}

Task<> AmounCardAnimationRewardsBehaviour::AnimateAmount(CancelToken token) {
    _tween.Kill();
    const auto show = [this](int32_t amount) { ShowAmount(amount); };
    _tween = Tween::Between(*this, 0, _rewardData->Amount(), _duration, show).Unscaled();
    co_await Seconds(_duration, token);
}

Task<> AmounCardAnimationRewardsBehaviour::PresentNewItem(CancelToken token) {
    // IsNew() returns false from here on, so Run must test it before this step.
    RemoveNewMark();
    _secondTween.Kill();
    _secondTween =
        Tween::Between(*this, 0, 1, UnlockSeconds, [this](int32_t owned) { ShowCount(owned, 1); }).Unscaled();
    // Bar, count and the wait below share one duration, so the lock opens when the label has
    // reached "1/1".
    FillBar(0, 1, UnlockSeconds);
    Legacy::AudioManager::Play(_spawnNewItem);
    co_await Seconds(UnlockSeconds, token);

    ClipPlayer* const unlocking = _lock->GetComponent<ClipPlayer>();
    unlocking->Play();
    co_await UntilStopped(unlocking, token);
    _new->SetActive(true);
    co_await Seconds(NewBadgeSeconds, token);
}

Task<> AmounCardAnimationRewardsBehaviour::AnimateOwnedAmount(CancelToken token) {
    // Taken once, so that the count, the bar and the crossing test agree even if the inventory
    // changes meanwhile.
    const int32_t before = GetAmountBefore(), after = GetAmountAfter(), requirement = GetRequirement();
    // A fast count jumps over the requirement, and a slow one stays on it for several updates.
    const auto hasCrossed = std::make_shared<bool>(before >= requirement);
    // Copies of the callback share the flag. From 8 to 12 with a requirement of 10, the first
    // update at 10 or more starts Upgrade, and later ones find the flag set. From 10 to 12 it's
    // set from the start, and Upgrade never runs.
    const auto show = [this, requirement, hasCrossed, token](int32_t owned) {
        ShowCount(owned, requirement);
        PlayCountSound();
        // Upgrade runs beside the count, which doesn't wait for it; the shared token lets
        // Interrupt stop both.
        if (owned >= requirement && !std::exchange(*hasCrossed, true)) Upgrade(token).Forget();
    };
    _secondTween.Kill();
    _secondTween = Tween::Between(*this, before, after, _duration, show).Unscaled();
    FillBar(GetFill(before, requirement), GetFill(after, requirement), _duration);
    co_await Seconds(_duration + SecondsAfterCount, token);
}

// Switches the bar to its active look at once, but shows _upgrade only after the first animation
// has ended. The other animations are played and not waited for.
Task<> AmounCardAnimationRewardsBehaviour::Upgrade(CancelToken token) {
    _new->SetActive(false);
    _progress->SetSprite(_activeBar.Get());
    _barUpgrade->SetActive(true);
    for (const auto& animation : _upgradeAnimation) animation->Play();
    // An empty list has no front element, so the wait is skipped.
    if (!_upgradeAnimation.empty()) co_await UntilStopped(_upgradeAnimation.front(), token);
    _upgrade->SetActive(true);
}

void AmounCardAnimationRewardsBehaviour::Interrupt() {
    // The member is emptied before the cancel, so code that the cancel resumes doesn't find the
    // old source there.
    std::exchange(_cts, {}).Cancel();
    KillTweens();
    _baseDataContainer->Initialize(_rewardData);
    ShowAmount(_rewardData->Amount());
    _lock->SetActive(false);
    // A card with enough copies shows the upgrade in place of the new badge.
    if (GetAmountAfter() >= GetRequirement())
        _new->SetActive(false);
    else if (IsNew())
        _new->SetActive(true);
    // This must come after the test of IsNew() above, which reads the mark.
    RemoveNewMark();
    ShowOwned(GetAmountAfter());
    _isExecuted = true;
}

// Sets at once what AnimateOwnedAmount and Upgrade reach step by step. With 12 owned and 10
// required, the label reads "12/10" and the bar and upgrade signs are on.
void AmounCardAnimationRewardsBehaviour::ShowOwned(int32_t owned) const {
    const int32_t requirement = GetRequirement();
    const bool isEnough = owned >= requirement;
    _progress->SetSprite((isEnough ? _activeBar : _passiveBar).Get());
    ShowCount(owned, requirement);
    _progress->SetFillAmount(GetFill(owned, requirement));
    _barUpgrade->SetActive(isEnough);
    _upgrade->SetActive(isEnough);
}

void AmounCardAnimationRewardsBehaviour::ShowCount(int32_t owned, int32_t requirement) const {
    _globalAmountLabel->SetText(Format("{0}/{1}", owned, requirement));
}

void AmounCardAnimationRewardsBehaviour::FillBar(float from, float to, float seconds) {
    // The start value is written now, so the bar doesn't keep its old fill until the tween's first
    // update.
    _progress->SetFillAmount(from);
    _progressTween.Kill();
    _progressTween =
        Tween::Between(*this, from, to, seconds, [this](float fill) { _progress->SetFillAmount(fill); }).Unscaled();
}

void AmounCardAnimationRewardsBehaviour::KillTweens() const {
    for (const Tween* tween : {&_tween, &_secondTween, &_progressTween}) tween->Kill();
}

int32_t AmounCardAnimationRewardsBehaviour::GetAmountAfter() const {
    // The inventory must already hold the reward, as nothing is added here.
    return _inventoriesManager->GetItemAmount(_rewardData->ItemId().Id());
}

int32_t AmounCardAnimationRewardsBehaviour::GetRequirement() const {
    const ItemData* card = _itemsManager->GetItemData(_rewardData->ItemId().Id());
    const auto* requirement = card ? card->GetAttribute<StaticsTag, UpgradeSelfRequirementAttribute>() : nullptr;
    // With 0, any owned amount is enough: the bar is full, and the count starts past the
    // requirement, so it never triggers Upgrade.
    return requirement ? requirement->Amount() : 0;
}

// Cards that were laid out together, or skipped, keep their mark. Those that he had before aren't new all the same, and
// an upgrade may have taken their last copy.
bool AmounCardAnimationRewardsBehaviour::IsNew() const {
    const int32_t id = _rewardData->ItemId().Id();
    // Owning more than the reward brought means that he had some before: 7 owned after a reward of
    // 5 leaves 2 earlier copies.
    if (GetAmountAfter() > _rewardData->Amount() || _upgradeManager->GetUpgradeLevel(id) > 0) return false;
    const Item* item = _inventoriesManager->GetItem(id);
    return item && item->GetAttribute<DynamicsTag, NewItemAttribute>();
}

void AmounCardAnimationRewardsBehaviour::RemoveNewMark() const {
    // This changes the item in the inventory, not just the view, so other readers of the mark lose
    // it too.
    if (Item* item = _inventoriesManager->GetItem(_rewardData->ItemId().Id()))
        item->RemoveAttribute<DynamicsTag, NewItemAttribute>();
}

}  // namespace game
