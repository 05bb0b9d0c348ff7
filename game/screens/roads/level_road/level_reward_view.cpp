/*
 * Resolves one part of the shared level reward for a given level and shows its icon and amount.
 * SetLevel also notes whether that level is already paid, and FlyWhenPaid compares this with each
 * later level update to catch the moment of payment.
 */
#include "game/screens/roads/level_road/level_reward_view.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/core/attributes/tags.h"
#include "game/items/items_manager.h"
#include "game/items/rewards/reward_attributes.h"
#include "game/items/rewards/rewards.h"
#include "game/progression/cases/cases_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/screens/roads/road_parts.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

REGISTER(LevelRewardView)
void LevelRewardView::Describe(Fields<LevelRewardView>& fields) { FIELDS(_part, _icon, _amountText); }

void LevelRewardView::OnEnable() {
    WhileEnabled(_progressManager->OnLevelUpdate.Subscribe([this] { FlyWhenPaid(); }));
}

void LevelRewardView::SetLevel(int level) {
    const auto* reward = _progressManager->ProgressData().GetAttribute<StaticsTag, RewardAttribute>();
    const auto* parts = Cast<ComplexReward>(reward->Value().get());
    // The first level, a reward that is not complex and an index beyond its parts all lead to no
    // part, and so to an amount of 0. For level 5, the context below holds 3.
    const IReward* part =
        level > 1 && parts && _part < std::ssize(parts->Rewards()) ? parts->Rewards()[_part].get() : nullptr;
    // While a level is paid, the rewarded level is still the one before it, counted from 0.
    const FormulaContext context = FormulaContext().Set<GetRewardedLevel>(float(level - 2));

    _level = level;
    // The last rewarded level counts from 0 and this one from 1: a last rewarded level of 3 means
    // that levels up to 4 are paid.
    _isPaid = _progressManager->LastRewardedLevel() + 1 >= level;
    _itemId = _amount = 0;
    if (const auto* item = Cast<ItemReward>(part)) {
        _itemId = item->ItemId();
        _amount = item->GetValueWithContext(context);
        _icon->SetSprite(Road::GetSmallIcon(_itemsManager->GetItemData(_itemId)));
    } else if (const auto* cases = Cast<CaseReward>(part)) {
        _amount = cases->GetValueWithContext(context);
        _icon->SetSprite(Road::GetSmallIcon(_casesManager->GetCaseData(cases->CaseId())));
    }
    _amountText->SetText(Format("x{0}", _amount));
    // Switching the tile off also ends the subscription made in OnEnable.
    GetObject().SetActive(_amount > 0);
}

void LevelRewardView::FlyWhenPaid() {
    // A tile that was paid when it was set never flies, and the flag below keeps later updates
    // from repeating the flight.
    if (_isPaid || _progressManager->LastRewardedLevel() + 1 < _level) return;
    _isPaid = true;
    if (_itemId != 0) Road::FlyToCounter(*_dataManager, _itemId, _amount, GetTransform());
}

}  // namespace game
