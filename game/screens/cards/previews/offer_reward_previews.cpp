/*
 * Turns an offer's rewards into a list of weapon ids and keeps the carousel, the index buttons and
 * the detail views on the same entry of it. Initialize fills the list and starts the carousel's
 * load; Cycle then advances _currentIndex, slides the carousel and refreshes the rest once the
 * slide is over. The cycle is started in OnEnable and works from whatever list it finds at each
 * step. The starter pack's preview only asks its spawner to load.
 */
#include "game/screens/cards/previews/offer_reward_previews.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/particles/particle_effect.h"
#include "engine/tasks/waits.h"
#include "engine/tween/transform_tweens.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/items/rewards/rewards.h"
#include "game/screens/cards/previews/carousel_spawners.h"

namespace game {
REGISTER(OfferRewardPreview)
REGISTER(StarterPackOfferRewardPreview)

void OfferRewardPreview::Describe(Fields<OfferRewardPreview>& fields) {
    FIELDS(_indexButtons, _weaponPreviewSpawner, _views, _icon, _mask, _withAnimation, _switchInterval);
    FIELDS(_rareParticle, _epicParticle, _rareEndParticle, _epicEndParticle);
}

void OfferRewardPreview::OnEnable() {
    AbstractDataView::OnEnable();
    // Only AnimationComplete shows the mask, so it stays hidden without an entrance animation.
    _mask->SetActive(false);
    StartCycle();
}

void OfferRewardPreview::OnDisable() {
    StopCycle();
    AbstractDataView::OnDisable();
}

void OfferRewardPreview::Initialize(const std::vector<std::shared_ptr<ItemReward>>& rewards) {
    std::vector<const ItemData*> weapons;
    for (const auto& reward : rewards) {
        const int32_t itemId = reward->ItemId().Id();
        const ItemData* const item = _itemsManager->GetItemData(itemId);
        // Unknown ids are dropped here, because PlayByRarity later dereferences what it looks up.
        if (item && itemId != Constants::SoftCurrencyId && itemId != Constants::HardCurrencyId) weapons.push_back(item);
    }
    _weapons.clear();
    // The carousel gets this same order, so one index means the same weapon in both.
    for (const ItemData* weapon : InCarouselOrder(weapons)) _weapons.push_back(weapon->Id());

    if (!_weapons.empty()) {
        PlayByRarity(_rareParticle, _epicParticle);
        // The entrance ends later, when this preview may be gone, so the callback holds a Ref and
        // tests it.
        const auto onComplete = [self = Ref<OfferRewardPreview>(this)] {
            if (self) self->AnimationComplete();
        };
        _weaponPreviewSpawner->Setup(_weapons, _withAnimation, onComplete).Forget();
    }
    for (size_t i = 0; i < _indexButtons.size(); ++i) _indexButtons[i]->SetActive(i < _weapons.size());
    _currentIndex = 0;
    UpdateVisibleState();
}

void OfferRewardPreview::UpdateVisibleState() {
    for (size_t i = 0; i < std::min(_weapons.size(), _indexButtons.size()); ++i)
        _indexButtons[i]->Active()->SetActive(static_cast<int>(i) == _currentIndex);
    if (!_indexButtons.empty()) _indexButtons.front()->GetObject().GetParent()->SetActive(_weapons.size() > 1);
    if (_weapons.empty()) return;
    for (const auto& view : _views) view->Initialize(_itemsManager->GetItemData(_weapons[_currentIndex]));
}

void OfferRewardPreview::AnimationComplete() {
    constexpr float PulseScale = 1.1f, HalfPulseSeconds = 0.15f;
    // A disabled preview must not start the cycle again that OnDisable has stopped.
    if (!IsActiveAndEnabled()) return;
    _mask->SetActive(true);
    PlayByRarity(_rareEndParticle, _epicEndParticle);
    TweenSequence(*this)
        .Append(ScaleTo(*_icon, PulseScale, HalfPulseSeconds).With(Ease::OutQuad))
        .Append(ScaleTo(*_icon, 1, HalfPulseSeconds).With(Ease::InQuad));
    StartCycle();
}

void OfferRewardPreview::PlayByRarity(const Ref<ParticleEffect>& rare, const Ref<ParticleEffect>& epic) const {
    if (_weapons.empty()) return;
    // The first weapon in carousel order decides the effect for the whole offer.
    const ItemData& first = *_itemsManager->GetItemData(_weapons.front());
    if (rare && first.ContainAttribute<StaticsTag, RareRarityAttribute>()) rare->Play();
    if (epic && first.ContainAttribute<StaticsTag, EpicRarityAttribute>()) epic->Play();
}

// ---- the cycle

void OfferRewardPreview::StartCycle() {
    if (_isCycleEnabled) return;
    // RestartCycle does nothing while the flag is false, so it is set first.
    _isCycleEnabled = true;
    RestartCycle();
}

void OfferRewardPreview::StopCycle() {
    _isCycleEnabled = false;
    // The exchange leaves a fresh source, so the next Cycle doesn't get a cancelled token.
    std::exchange(_cts, {}).Cancel();
}

void OfferRewardPreview::RestartCycle() {
    if (!_isCycleEnabled) return;
    std::exchange(_cts, {}).Cancel();
    Cycle(_cts.GetToken()).Forget();
}

Task<> OfferRewardPreview::Cycle(CancelToken token) {
    while (true) {
        co_await Seconds(_switchInterval, token);
        // The loop goes on, since Initialize may bring more weapons later.
        if (_weapons.size() < 2) continue;
        // With three weapons, index 2 is followed by 0.
        _currentIndex = (_currentIndex + 1) % static_cast<int>(_weapons.size());
        // With an interval of 3 seconds and a slide of 0.8, an undisturbed cycle changes the
        // weapon every 3.8 seconds.
        _weaponPreviewSpawner->UpdateVisible(_currentIndex);
        // A finger that turns the weapon stops the cycle, but the weapon that comes in still gets its name.
        co_await Seconds(PreviewCarouselContainer::SlideSeconds, UntilDisabled());
        UpdateVisibleState();
    }
}

// ---- StarterPackOfferRewardPreview

void StarterPackOfferRewardPreview::Describe(Fields<StarterPackOfferRewardPreview>& fields) {
    FIELDS(_starterPackPreviewSpawner);
}

void StarterPackOfferRewardPreview::Initialize(DataRef) { _starterPackPreviewSpawner->Setup().Forget(); }

}  // namespace game
