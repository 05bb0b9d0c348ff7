#pragma once
// "Not enough!" where the player pressed: it rises and fades.
#include <array>

#include "engine/tween/tween.h"
#include "engine/ui/groups.h"
#include "game/core/scene_object_instance.h"

namespace game {

class FloatingLabel : public SceneObjectInstance {
    REFLECTED(FloatingLabel, SceneObjectInstance)
    static void Describe(Fields<FloatingLabel>& fields);

public:
    // Below a screen, at a point of the world. Then it hands itself back.
    void Initialize(SceneObject& parent, const glm::vec3& position);

protected:
    void OnDisable() override;

private:
    Ref<AlphaGroup> _alphaGroup;
    Ref<RectTransform> _rect;
    float _duration = 1;           // seconds of the whole
    float _fadeOutPortion = 0.3f;  // of them
    float _yMove = 100;
    float _startScale = 0.8f;
    Tween _tween;
};

class NotEnoughCurrencyFloatingAnimation : public FloatingLabel {
    REFLECTED(NotEnoughCurrencyFloatingAnimation, FloatingLabel)
};
class NotEnoughCardsFloatingAnimation : public FloatingLabel {
    REFLECTED(NotEnoughCardsFloatingAnimation, FloatingLabel)
};

struct UiClampExtensions {
    // Moves a rectangle back into its canvas; where it is larger, its left and lower edges count.
    static void ClampInsideCanvas(RectTransform& rect);
    // Returns the move that does it. Corners are those of the world: the lower left first, the upper right third.
    static glm::vec3 CalculateClampOffset(const std::array<glm::vec3, 4>& target,
                                          const std::array<glm::vec3, 4>& canvas);
};

}  // namespace game
