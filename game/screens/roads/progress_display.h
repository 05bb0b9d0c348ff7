#pragma once
// The player's level and the experience towards the next one. It fills when experience has flown in.
#include "engine/tween/tween.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/items/items_config.h"
#include "game/ui/animations/pulse_animation.h"
#include "game/ui/framework/ui_element.h"

namespace engine {
class Label;
class Image;
class ParticleEffect;
}  // namespace engine

namespace game {

class ProgressManager;
class TutorialManager;

class ProgressDisplay : public UiElement {
    REFLECTED(ProgressDisplay, UiElement)
    static void Describe(Fields<ProgressDisplay>& fields);

public:
    void UpdateState();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_progressManager, _tutorialManager); }
    Task<> Animate(std::optional<ProggresInfo> info);
    // Starts to fill the bar and to count the experience.
    void Fill(float from, float to, int fromExperience, int toExperience, int needed);
    void StopAnimation();
    void ShowWarning(bool isShown);
    Task<> ShowTutorial();
    void ShowExperience(int experience, int needed);

    UIDRef<ItemsConfig> _itemId;
    Ref<Label> _expAmountText, _levelAmountText;
    Ref<Image> _levelBar;
    Ref<RectTransform> _follower, _fillArea;  // The marker, and the area that it crosses as the bar fills.
    Ref<ParticleEffect> _fillParticle;
    std::vector<Ref<PulseAnimation>> _pulseAnimations;  // They play while the warnings are shown.
    std::vector<Ref<SceneObject>> _warning;             // They are shown while a level's reward waits.
    std::string _soundID;                               // The sound of a new level.

    ProgressManager* _progressManager = nullptr;
    TutorialManager* _tutorialManager = nullptr;
    Ref<CurrencyAnimationsController> _currencyAnimationsController;
    // The next animation starts from these values. The level counts from 1.
    float _lastValue = 0;
    int _lastLevel = 0, _lastExp = 0, _lastMax = 0;
    int _animationVersion = 0;  // An animation that finds it changed writes nothing.
    Tween _tween, _valueTween;
};

}  // namespace game
