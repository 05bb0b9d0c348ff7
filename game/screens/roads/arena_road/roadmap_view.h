#pragma once
#include "game/progression/arenas/arena_config.h"
#include "game/screens/roads/arena_road/mini_reward_view.h"
#include "game/services/assets/asset_contract.h"
#include "game/ui/framework/data_view.h"

namespace game {

class ArenaManager;
class AssetsManager;
class ItemData;

// This view is one section of the arena road. Section i leads from the arena with index i to the next one, and ends
// with that arena's banner and the cards that it unlocks.
class RoadmapView : public UiElement, public IRoudmapUpgrade {
    REFLECTED(RoadmapView, UiElement, IRoudmapUpgrade)
    static void Describe(Fields<RoadmapView>& fields);

public:
    // `parent` is the screen's layer for the copies of the section's points.
    Task<> SetArena(int level, RectTransform& parent);
    // The section reaches from `lastTrophy` to `trophy` cups. Its nodes up to `currentTrophy` count as claimed.
    void SetTrophy(int trophy, int currentTrophy, int lastTrophy,
                   const std::vector<std::vector<LeagueRewardInfo>>& rewards, int level);
    // It plays, and lets keys fly, on every call.
    Task<> UpgradeLevel() override;

    const std::vector<Ref<MiniRewardView>>& MiniRewardViews() const { return miniRewardViews; }
    MiniRewardView& LastMiniRewardView() const { return *_lastMiniRewardView; }

protected:
    void OnDestroy() override;

private:
    void Construct(Needs needs) { needs(_arenaManager, _assetsManager, _itemsManager); }
    std::vector<ItemData*> SortUnlocks(const LeagueUnlockInfo& info) const;
    Task<> Parent(RectTransform& transform);

    Ref<Image> _levelIcon;
    Ref<Label> _levelValue, _levelName;
    Ref<RectTransform> _rewardTransform;  // Its height follows the number of unlocked cards.
    Ref<Transform> _keyTransform;         // The key flies from here.
    std::vector<Ref<Label>> _trophies;
    std::vector<Ref<SceneObject>> _completeIcons;
    std::vector<Ref<MiniRewardView>> miniRewardViews;  // In the order of the road.
    Ref<MiniRewardView> _lastMiniRewardView;
    Ref<RectTransform> _progressPoint;
    Ref<SceneObject> _unlockGroup;
    std::vector<UpgradeGroup> _upgradeGroups;
    AddressableInstantiateContract<BaseDataContainer> _unlockViewContract;

    std::vector<Ref<SceneObject>> _progressPointCopies;  // They stay in the screen's layer while the section is pooled.
    Ref<RectTransform> _parent;

    ArenaManager* _arenaManager = nullptr;
    AssetsManager* _assetsManager = nullptr;
    ItemsManager* _itemsManager = nullptr;
};

}  // namespace game
