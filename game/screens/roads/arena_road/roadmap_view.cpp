/*
 * Fills one section of the road, which may come back from the pool with its former content.
 * SetArena writes the banner and then loads the cards of the unlocked items one after another,
 * while SetTrophy hands the cups and rewards to the nodes. SetArena has to be called first, since
 * it stores the layer into which Parent moves the point copies. UpgradeLevel plays the section's
 * own effects once the marker has passed its end.
 */
#include "game/screens/roads/arena_road/roadmap_view.h"

#include <map>

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/ui.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/core/localization/localization.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/services/assets/assets_manager.h"

namespace game {

namespace {
// An arena without unlocked items keeps the first height, one to four items take the second, and
// five or more the third.
constexpr float HeightWithoutUnlocks = 1224, HeightWithOneRow = 1527, HeightWithTwoRows = 1778;
constexpr size_t UnlocksForTwoRows = 5;
}  // namespace

REGISTER(RoadmapView)
void RoadmapView::Describe(Fields<RoadmapView>& fields) {
    FIELDS(_levelIcon, _levelValue, _rewardTransform, _keyTransform, _levelName, _trophies, _completeIcons);
    FIELDS(miniRewardViews, _lastMiniRewardView, _progressPoint, _unlockGroup, _upgradeGroups, _unlockViewContract);
}

// The screen outlives its sections, and would otherwise collect the copies of all that it ever had.
void RoadmapView::OnDestroy() {
    for (const auto& copy : _progressPointCopies)
        if (copy) copy->Destroy();
}

Task<> RoadmapView::SetArena(int level, RectTransform& parent) {
    const CancelToken released = UntilDisabled();
    _parent = &parent;
    // Level 0 shows the arena with index 1, and its label reads 2 because the labels count from 1.
    const int index = level + 1;
    const ArenaInfo& arena = *_arenaManager->GetArenaInfo(index);
    _levelIcon->SetSprite(arena.Icon());
    _levelName->SetText(Localization::GetTranslation(arena.GetArenaName(index, _arenaManager->GetArenaCount())));
    _levelValue->SetText(Format("{0} {1}", Localization::GetTranslation("Meta.Arena"), level + 2));

    // A pooled section may still show the group and the height of another arena, and the loop
    // below changes them only for a matching entry.
    _unlockGroup->SetActive(false);
    _rewardTransform->SetSize(Axis::Vertical, HeightWithoutUnlocks);
    for (const LeagueUnlockInfo& info : _arenaManager->ArenaConfig().ABLeagueUnlockInfos) {
        if (info.Level != level) continue;
        if (!info.Items.empty())
            _rewardTransform->SetSize(Axis::Vertical,
                                      info.Items.size() >= UnlocksForTwoRows ? HeightWithTwoRows : HeightWithOneRow);
        _unlockGroup->SetActive(true);
        for (ItemData* item : SortUnlocks(info)) {
            _assetsManager->EnqueueContract(_unlockViewContract);
            BaseDataContainer* view = co_await _assetsManager->GetAsset(_unlockViewContract);
            // A card that arrives after the section was released is given back instead of being
            // added to it.
            if (released.IsCancelled()) co_return view->Release();
            Road::MoveToEnd(view->GetObject());
            view->Initialize(item);
        }
    }

    // The rebuild goes from the inside out: first the parent of the resized box, and a frame later
    // the parent of that one.
    Ui::Current().layout.Rebuild(*_rewardTransform->GetParentRect());
    co_await NextFrame();
    Ui::Current().layout.Rebuild(*_rewardTransform->GetParentRect()->GetParentRect());
}

// Orders the items by rarity rank and then by power, both rising: (2, 5), (1, 30) and (1, 10)
// become (1, 10), (1, 30), (2, 5). A rarity without a rank goes last, and an item that is unknown
// or lacks either attribute is left out.
std::vector<ItemData*> RoadmapView::SortUnlocks(const LeagueUnlockInfo& info) const {
    std::multimap<std::pair<int32_t, float>, ItemData*> sorted;  // Equal keys keep their order.
    for (const auto& id : info.Items) {
        ItemData* item = _itemsManager->GetItemData(id);
        const auto* power = item ? item->GetAttribute<CharacteristicsTag, PowerAttribute>() : nullptr;
        const auto* rarity = item ? item->GetAttribute<StaticsTag, RarityAttribute>() : nullptr;
        if (!power || !rarity) continue;
        sorted.insert({{GetRarityRank(rarity).value_or(std::numeric_limits<int32_t>::max()), power->Value()}, item});
    }
    std::vector<ItemData*> items;
    for (const auto& [key, item] : sorted) items.push_back(item);
    return items;
}

void RoadmapView::SetTrophy(int trophy, int currentTrophy, int lastTrophy,
                            const std::vector<std::vector<LeagueRewardInfo>>& rewards, int level) {
    for (const UpgradeGroup& group : _upgradeGroups) group.Reset();
    for (const auto& label : _trophies) label->SetText(std::to_string(trophy));
    // The last node stands at the section's full cups and gets no reward of its own, because the
    // section itself plays the effects there.
    _lastMiniRewardView->SetTrophy(trophy, currentTrophy, nullptr, level);
    Parent(*_progressPoint).Forget();
    Road::SetActive(_completeIcons, currentTrophy >= trophy);

    for (size_t i = 0; i < miniRewardViews.size(); ++i) {
        MiniRewardView& node = *miniRewardViews[i];
        // The outer index of the rewards is the node's place in the section, and the level is
        // looked up within that entry. A node beyond the table gets no reward.
        node.SetTrophy(GetStageCups(lastTrophy, trophy, i, miniRewardViews.size()), currentTrophy,
                       i < rewards.size() ? FindStageReward(rewards[i], level) : nullptr, level);
        Parent(node.ProgressPoint()).Forget();
    }
}

// All points of a new section pass the test in the same frame, so each gets a copy. A pooled section keeps its copies.
Task<> RoadmapView::Parent(RectTransform& transform) {
    if (!_progressPointCopies.empty()) co_return;
    co_await NextFrame();
    // The copy takes the point's place in the world before it changes its parent, and Keep::World
    // preserves that place in the new layer.
    SceneObject& copy = SceneObject::Instantiate(transform.GetObject(), &transform.GetObject());
    copy.GetTransform().SetPosition(transform.GetPosition());
    _progressPointCopies.emplace_back(&copy);
    copy.SetParent(&_parent->GetObject(), Keep::World);
    copy.SetSiblingIndex(0);  // The markers stay on top.
}

Task<> RoadmapView::UpgradeLevel() {
    for (const UpgradeGroup& group : _upgradeGroups) {
        group.Play();
        // The groups run one after another, each waiting for its own delay, and each sends one
        // key: three groups send three.
        co_await Seconds(group.Dalay);
        Road::FlyToCounter(*_dataManager, Constants::SilverKey, 1, *_keyTransform);
    }
}

}  // namespace game
