/*
 * Shows the guaranteed weapons of a case in a carousel that advances by itself. Initialize
 * collects the weapon ids, hands them to the spawner, shows the first weapon and starts the cycle.
 * CycleAsync then moves _currentIndex, lets the spawner slide, and updates the marks and views
 * through UpdateVisible. Both work on the same index, so Initialize cancels a running cycle before
 * it resets it; enabling the view starts everything anew.
 */
#include "game/screens/cards/chances/drop_rare_reward_preview.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/items/weapon_kind.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/cases_config.h"
#include "game/screens/cards/previews/carousel_spawners.h"
#include "game/tokens/tokens_manager.h"
#include "game/ui/buttons/button.h"

namespace game {

REGISTER(DropRareRewardPreview)
void DropRareRewardPreview::Describe(Fields<DropRareRewardPreview>& fields) {
    FIELDS(_caseData, _indexButtons, _weaponPreviewSpawner, _views, _switchInterval);
}

void DropRareRewardPreview::OnEnable() {
    AbstractDataView::OnEnable();
    Initialize();
}

void DropRareRewardPreview::OnDisable() {
    AbstractDataView::OnDisable();
    CancelCycle();
}

void DropRareRewardPreview::Initialize() {
    _weapons.clear();
    for (const ItemData* weapon : CollectWeapons())
        if (AllowedByTutorial(*weapon)) _weapons.push_back(weapon->Id());
    _weaponPreviewSpawner->Setup(_weapons, /*withAnimations=*/false).Forget();
    // A button stands for a position in _weapons, so surplus ones are hidden: with 3 weapons and 5
    // buttons, the last two go.
    for (int32_t i = 0; i < std::ssize(_indexButtons); ++i)
        if (_indexButtons[i]) _indexButtons[i]->SetActive(i < GetWeaponCount());
    CancelCycle();
    _currentIndex = 0;
    UpdateVisible(0);
    StartCycle();
}

std::vector<const ItemData*> DropRareRewardPreview::CollectWeapons() const {
    std::vector<const ItemData*> weapons;
    for (const auto& pool : _caseData->GuaranteedDropDatas)
        for (const WeightedItemDrop& drop : pool->ItemsToDrop) {
            const ItemData* item = _itemsManager->GetItemData(drop.Id);
            // Several pools may hold the same weapon, and it should take one place in the
            // carousel.
            if (!item || !IsWeapon(*item) || std::ranges::count(weapons, item) > 0) continue;
            // A case never drops an item that names no arena.
            const auto* arena = item->GetAttribute<StaticsTag, AreaLevelRestrictionAttribute>();
            // With a selected league index of 1, weapons of arenas 0 and 1 are listed and one of
            // arena 2 is left out.
            if (arena && arena->Value() <= _arenaManager->SelectedLeagueIndex()) weapons.push_back(item);
        }
    return InCarouselOrder(weapons);
}

bool DropRareRewardPreview::AllowedByTutorial(const ItemData& item) const {
    const auto hasToken = [this](int32_t token) { return _tokensManager->GetTokenAmount(token) != 0; };
    // The two checks are independent: a rocket weapon needs the rocket token, a shotgun needs the
    // shotgun token, and a weapon of neither type passes.
    if (item.ContainAttribute<StaticsTag, RocketTypeAttribute>() && !hasToken(Constants::GetRocketTokenId))
        return false;
    return !item.ContainAttribute<StaticsTag, ShotgunTypeAttribute>() || hasToken(Constants::GetShotgunTokenId);
}

void DropRareRewardPreview::UpdateVisible(int32_t position) {
    for (int32_t i = 0; i < std::ssize(_indexButtons); ++i)
        if (SceneObject* mark = _indexButtons[i] ? _indexButtons[i]->Active() : nullptr)
            mark->SetActive(i == position && i < GetWeaponCount());
    // The parent of the first button is taken as the row of all buttons, and it is hidden when
    // there is nothing to switch between.
    if (!_indexButtons.empty() && _indexButtons.front())
        if (SceneObject* row = _indexButtons.front()->GetObject().GetParent()) row->SetActive(GetWeaponCount() > 1);
    // This return follows the marks so that an empty list still switches them off. It must precede
    // the clamp, whose upper bound would be -1, below its lower bound.
    if (_weapons.empty()) return;

    _currentIndex = std::clamp(position, 0, GetWeaponCount() - 1);
    ItemData* const weapon = _itemsManager->GetItemData(_weapons[_currentIndex]);
    for (const auto& view : _views)
        if (view) view->Initialize(weapon);
}

void DropRareRewardPreview::StartCycle() {
    CancelCycle();
    // Each cycle needs a source of its own, since the token of a cancelled one would end it at its
    // first wait.
    _cts = CancelSource();
    CycleAsync(_cts.GetToken()).Forget();
}

Task<> DropRareRewardPreview::CycleAsync(CancelToken token) {
    while (true) {  // A cancelled wait throws.
        co_await Seconds(_switchInterval, token);
        if (GetWeaponCount() < 2) continue;
        NextIndex();
        // The spawner moves first, and the marks and views follow once the slide's time has
        // passed. One full step thus lasts _switchInterval plus SlideSeconds.
        _weaponPreviewSpawner->UpdateVisible(_currentIndex);
        co_await Seconds(PreviewCarouselContainer::SlideSeconds, token);
        if (GetWeaponCount() >= 2) UpdateVisible(_currentIndex);
    }
}

void DropRareRewardPreview::NextIndex() {
    // With three weapons the index runs 0, 1, 2 and then 0 again.
    if (++_currentIndex >= GetWeaponCount()) _currentIndex = 0;
}

}  // namespace game
