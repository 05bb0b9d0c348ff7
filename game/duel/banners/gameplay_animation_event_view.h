#pragma once
// A banner that slides in from the upper edge when a task or the way to a look is half done or done.
#include <memory>

#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "engine/tween/tween.h"
#include "game/core/data_ref.h"

namespace engine {
class Image;
class Label;
class RectTransform;
class Sprite;
}  // namespace engine

namespace game {

class BaseDataContainer;
class ValueCondition;

class GameplayAnimationEventView : public Component {
    REFLECTED(GameplayAnimationEventView, Component)
    static void Describe(Fields<GameplayAnimationEventView>& fields);

public:
    // Shows the banner if the condition has crossed one half or reached its target since its last banner. The task
    // ends when the banner has gone.
    Task<> Play(DataRef data, std::shared_ptr<ValueCondition> condition);
    Task<> Show(DataRef data, std::shared_ptr<ValueCondition> condition, int previousValue, int currentValue);

protected:
    void OnCreate() override;
    void OnDestroy() override { _sequence.Kill(); }

private:
    void ShowProgress(float value, int target);

    Ref<BaseDataContainer> _baseDataContainer;
    Ref<RectTransform> _banner;
    Ref<Image> _progressImage, _back;
    Ref<Label> _progressText;
    Ref<Sprite> _complete, _nonComplete;  // for `_back`
    float _progressDuration = 0.7f;
    float _showDuration = 0.5f;
    float _hideDuration = 0.5f;
    float _showDelay = 3;  // seconds for which it stays
    Ease _showEase = Ease::OutBack;
    Ease _hideEase = Ease::InBack;
    Ease _progressEase = Ease::OutQuad;

    vec2 _startPosition{0};
    Tween _sequence;
};

}  // namespace game
