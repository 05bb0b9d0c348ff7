#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/groups.h"
#include "engine/ui/scroll_view.h"
#include "game/screens/roads/arena_road/roadmap_view.h"
#include "game/ui/buttons/button.h"

namespace game {

class InventoriesManager;

// This screen shows the arena road. Its marker runs from the cups that have been paid to the cups that the player has,
// and only then does the screen ask the ArenaManager for the rewards. Until it has been shown, they stay pending.
class RoadmapScreen : public AbstractScreen {
    REFLECTED(RoadmapScreen, AbstractScreen)
    static void Describe(Fields<RoadmapScreen>& fields);

public:
    bool IsScreenOpen() const { return _isScreenOpen; }

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    struct KeyPoint {
        int32_t Trophies = 0;
        Ref<MiniRewardView> View;
    };
    // The nodes around a number of cups, and the part of the way between them. There is no upper node beyond the ends
    // of the road, and no node at all before it is built.
    struct Bracket {
        MiniRewardView *lower = nullptr, *upper = nullptr;
        float t = 0;
    };

    void Construct(Needs needs) { needs(_arenaManager, _assetsManager, _inventoriesManager); }
    Task<> SetRoadmap();
    // Returns false when the screen was closed before all sections had arrived.
    Task<bool> BuildSections();
    void BuildKeys();
    Task<> AnimateAllLevelsSmooth();
    void CompleteNodes(int after, int upTo);
    Task<> MovePointAlongMultipleLevels(float to, bool isAnim);

    void Tick();
    Bracket GetBracket(float value) const;
    void UpdatePointPosition(float value, RectTransform& point) const;
    void UpdateLossPoint();
    void UpdateScrollFollow();
    static void ScrollToCenter(ScrollView* scroll, const RectTransform* target);

    AddressableInstantiateContract<RoadmapView> _roadmapView;
    Ref<RectTransform> _bestCupsPoint;  // The marker of the most cups that the player has had.
    Ref<RectTransform> _pointParent;    // The layer of the markers and of the copies of the nodes' points.
    Ref<ScrollView> _scrollRect;
    Ref<Button> _exitButton;
    Ref<AlphaGroup> _canvasGroup;          // It hides the screen while the road is built.
    Ref<RectTransform> _currentCupsPoint;  // The marker of the cups that the player has now. It may be unset.
    Ref<Label> _currentTrophiesText;
    std::string _levelProgress;      // The sound of each frame in which the view follows the marker.
    float _rewardsFillDuration = 2;  // The seconds of the marker's run.

    std::vector<KeyPoint> _keys;  // Sorted by their cups.
    std::vector<Ref<RoadmapView>> _roadmapViews;
    float _animValue = 0;  // The cups at which the marker stands.
    bool _follow = false;
    bool _isScreenOpen = false;
    int _currentTrophies = 0;  // The cups to which the marker runs.
    int _cupsAmount = 0;       // The player's cups when the screen opened.
    int _openings = 0;         // A flow that finds this changed leaves the screen to the newer one.
    Tween _run;

    ArenaManager* _arenaManager = nullptr;
    AssetsManager* _assetsManager = nullptr;
    InventoriesManager* _inventoriesManager = nullptr;
};

}  // namespace game
