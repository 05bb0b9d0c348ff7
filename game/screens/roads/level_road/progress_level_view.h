#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/screens/roads/road_parts.h"
#include "game/ui/framework/ui_element.h"

namespace engine {
class ParticleEffect;
}

namespace game {

class LevelRewardView;

// This view is one level of the level road, with the piece of the bar that leads to it.
class ProgressLevelView : public UiElement {
    REFLECTED(ProgressLevelView, UiElement)
    static void Describe(Fields<ProgressLevelView>& fields);

public:
    // Both levels count from 1. After a second the view's captions move under `parent`, until the view is released.
    Task<> SetLevel(int level, int currentLevel, Ref<Transform> parent);
    Task<> SetLevel(int level, int currentLevel) { return SetLevel(level, currentLevel, _infoParent); }
    // Fills the bar to this part of its length.
    void SetPointAlongRectY(float t, bool withAnimation);
    void StopParticle();
    // Plays the completion. It grants nothing.
    Task<> UpgradeLevel();

    RectTransform* Bar() const { return _bar.Get(); }
    SceneObject& RewardBar() const { return *_rewardBar; }

protected:
    void OnDisable() override;

private:
    struct MovedInfo {
        Ref<Transform> info;
        Ref<SceneObject> home;
        glm::vec3 place;
    };

    void ShowSprites(bool isReached);

    Ref<Image> _levelIcon, _barImage;
    Ref<Sprite> _activeSprite, _passiveSprite, _activeBar, _passiveBar;
    Ref<Label> _levelValue;
    std::vector<Ref<Label>> _levelInfoValues;
    std::vector<Ref<Transform>> _levelInfoes;
    Ref<ParticleEffect> _upgradeFVX, _barFVX;
    std::vector<Ref<SceneObject>> _completeIcons;
    Ref<RectTransform> _bar, _parent;  // The head of the bar's fill, and the track along which it moves.
    std::vector<UpgradeGroup> _upgradeGroups;
    Ref<Transform> _infoParent;
    Ref<SceneObject> _rewardBar;
    std::string _levelUp, _levelReward;  // Sounds.
    std::vector<Ref<LevelRewardView>> _rewardViews;

    std::vector<MovedInfo> _movedInfoes;
};

}  // namespace game
