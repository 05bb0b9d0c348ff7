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
    // Shows the label at a point of the world, as a child of `parent`. Afterwards it hands itself back.
    void Initialize(SceneObject& parent, const glm::vec3& position);

protected:
    void OnDisable() override;

private:
    Ref<AlphaGroup> _alphaGroup;
    Ref<RectTransform> _rect;
    float _duration = 1;           // seconds
    float _fadeOutPortion = 0.3f;  // the part of the duration in which it fades
    float _yMove = 100;            // how far it rises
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
