/*
 * Shows one reward node of the arena road and plays its completion. SetTrophy resets the node for
 * reuse, then fills it according to the reward: an item gets its amount and icon, and a case goes
 * through ShowCase, which tells packs of cards from plain cases. UpgradeLevel later plays the
 * upgrade groups in order and sends an item's icon to its counter. The flag _isUpgrade links the
 * two, since SetTrophy clears it and UpgradeLevel sets it.
 */
#include "game/screens/roads/arena_road/mini_reward_view.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/localization/translator.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/items/rewards/rewards.h"
#include "game/progression/arenas/arena_formula_nodes.h"
#include "game/progression/cases/case_attributes.h"
#include "game/progression/cases/cases_manager.h"

namespace game {

REGISTER(MiniRewardView)
void MiniRewardView::Describe(Fields<MiniRewardView>& fields) {
    FIELDS(_value, _trophies, _name, _info, _icon, _completeIcons, _progressPoint, _upgradeGroups, _particles);
}

void MiniRewardView::Construct(Needs needs) {
    needs(_itemsManager);
    // The cases manager is optional, and without it a case reward isn't looked up.
    needs.IfThere(_casesManager);
    // The template's sprite is remembered before SetTrophy can replace it, so that
    // ShowTemplateLook can restore it.
    if (_icon) _templateIcon = _icon->GetSprite();
}

void MiniRewardView::SetTrophy(int trophy, int currentTrophy, std::shared_ptr<IReward> reward, int level) {
    // This lets UpgradeLevel play again for the new contents.
    _isUpgrade = false;
    _level = level;
    _reward = std::move(reward);
    _trophiesAmount = trophy;
    for (const UpgradeGroup& group : _upgradeGroups) group.Reset();

    // Reaching the mark exactly is enough: 100 cups claim the node at 100.
    const bool isClaimed = currentTrophy >= trophy;
    Road::SetActive(_completeIcons, isClaimed);
    // The amount gives way to the completion icons, but stays visible on a node that has none.
    if (!_completeIcons.empty()) _value->GetObject().SetActive(!isClaimed);
    _trophies->SetText(std::to_string(trophy));

    // Amounts are evaluated for the level of this node's section, so the same reward can show
    // different numbers along the road.
    const FormulaContext context = FormulaContext().Set<GetArenaLevel>(float(_level));
    if (const auto* item = Cast<ItemReward>(_reward.get())) {
        _value->SetText(Format("x{0}", item->GetValueWithContext(context)));
        if (_icon) _icon->SetSprite(Road::GetSmallIcon(_itemsManager->GetItemData(item->ItemId())));
    } else if (const auto* cases = Cast<CaseReward>(_reward.get()); cases && _casesManager) {
        if (const CaseData* data = _casesManager->GetCaseData(cases->CaseId())) ShowCase(*data, context);
    }
}

void MiniRewardView::ShowCase(const CaseData& data, const FormulaContext& context) {
    if (const auto* description = data.GetAttribute<StaticsTag, DescriptionAttribute>(); description && _info) {
        // The translator is switched off so that it doesn't put its own text over the case's
        // description.
        if (auto* translator = _info->GetComponent<Translator>()) translator->SetEnabled(false);
        _info->SetText(description->Value());
    }
    const auto* cards = data.GetAttribute<StaticsTag, MaxCardsAmountAttribute>();
    // Only a case with a maximum number of cards is shown as a pack; any other is a plain case
    // with the amount x1.
    if (!cards) {
        _value->SetText("x1");
        return ShowTemplateLook();
    }

    _value->SetText(Format("x{0}", cards->GetValueWithContext(context)));
    if (_icon) _icon->SetSprite(Road::GetSmallIcon(&data));
    if (const auto* name = data.GetAttribute<StaticsTag, NameAttribute>(); name && _name) {
        if (auto* translator = _name->GetComponent<Translator>()) translator->SetEnabled(false);
        _name->SetText(name->Value());
    }
    ShowRarity(data);
}

// A plain case has the picture and the name of the template, also when the pooled node showed a pack of cards before.
void MiniRewardView::ShowTemplateLook() {
    if (_icon) _icon->SetSprite(_templateIcon.Get());
    if (auto* translator = _name ? _name->GetComponent<Translator>() : nullptr) {
        // ShowCase may have disabled the translator and changed the name, so it is enabled and run
        // at once to bring the template's name back.
        translator->SetEnabled(true);
        translator->Translate();
    }
    Road::SetActive(_particles, false);
}

void MiniRewardView::ShowRarity(const CaseData& data) {
    const std::optional<int> rank = GetRarityRank(data.GetAttribute<StaticsTag, RarityAttribute>());
    if (!rank) return;
    // The rank is the index of the one effect to show: for a rare pack, rank 1, the second is on
    // and the others are off.
    for (int i = 0; i < std::ssize(_particles); ++i) _particles[i]->SetActive(i == *rank);
}

Task<> MiniRewardView::UpgradeLevel() {
    // A repeated call ends here at once, without a second animation or flight.
    if (std::exchange(_isUpgrade, true)) co_return;
    Road::SetActive(_completeIcons, true);
    for (const UpgradeGroup& group : _upgradeGroups) {
        group.Play();
        _value->GetObject().SetActive(false);
        // Each group gets its own delay before the next one starts, and the flight begins after
        // the last delay.
        co_await Seconds(group.Dalay);
    }
    // Only items with a non-zero amount fly to a counter; a case or an absent reward ends with the
    // animation.
    if (const auto* item = Cast<ItemReward>(_reward.get()); item && item->Amount() != 0)
        Road::FlyToCounter(*_dataManager, item->ItemId(), item->Amount(), GetTransform());
}

// These numbers also index _particles, so both must keep the same order.
std::optional<int> GetRarityRank(const RarityAttribute* rarity) {
    if (Is<CommonRarityAttribute>(rarity)) return 0;
    if (Is<RareRarityAttribute>(rarity)) return 1;
    if (Is<EpicRarityAttribute>(rarity)) return 2;
    return std::nullopt;
}

}  // namespace game
