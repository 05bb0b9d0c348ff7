#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/scroll_view.h"
#include "game/screens/roads/level_road/progress_level_view.h"
#include "game/services/assets/asset_contract.h"
#include "game/ui/buttons/button.h"

namespace game {

class AssetsManager;
class ProgressManager;

// This screen shows the level road. Its marker runs from the experience at the last grant to the present one, and only
// then does the screen ask the ProgressManager for the rewards. Until it has been shown, they stay pending.
class NewLevelUpScreen : public AbstractScreen {
    REFLECTED(NewLevelUpScreen, AbstractScreen)
    static void Describe(Fields<NewLevelUpScreen>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_progressManager, _assetsManager); }
    Task<> UpdateState();
    Task<> BuildViews(int version);
    Task<> AnimateAllLevelsSmooth(int version);
    // The whole part of t is the index of a level, and its fraction is the way to the next one.
    void MovePointAlongMultipleLevels(float t);
    void PlaceMarkers(float t, bool withAnimation);
    void SetPointAlongRectY(const RectTransform* element, RectTransform* point, float t) const;
    static void ScrollToCenter(ScrollView* scroll, const Transform* target);
    void MaintainSmoothScrollFollow();
    void SmoothScrollStep();

    AddressableInstantiateContract<ProgressLevelView> _levelView;
    Ref<RectTransform> _scrollPoint;  // The marker. It hangs on the same anchor as the level views.
    Ref<ScrollView> _scrollRect;
    Ref<Button> _exitButton;
    Ref<ParticleEffect> _barParticle;
    Ref<Image> _avatar;
    Ref<Label> _playerName;
    Ref<Transform> _infoParent;  // It receives the captions of all level views.
    std::string _levelProgress;  // The sound of each step of the marker.

    std::vector<Ref<ProgressLevelView>> _progressLevelViews;
    Ref<ProgressLevelView> _currentView, _nextView;  // Either is missing at the end of the road.
    int _updateVersion = 0;                          // Each opening and closing raises it, which stops an older flow.
    Tween _run, _scrollFollowTween;
    int _lastLevelIndex = 0;  // The last level whose completion has played.

    ProgressManager* _progressManager = nullptr;
    AssetsManager* _assetsManager = nullptr;
};

}  // namespace game
