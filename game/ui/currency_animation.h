#pragma once
// A spray of icons that pops up where something was gained and flies into its counter.
#include <functional>

#include "engine/space/curve.h"
#include "engine/ui/groups.h"
#include "engine/ui/image.h"
#include "game/core/scene_object_instance.h"

namespace engine {
class ParticleEffect;
}

namespace game {

class ItemData;

// One of the icons.
class CurrencyImage : public Component {
    REFLECTED(CurrencyImage, Component)
    static void Describe(Fields<CurrencyImage>& fields);

public:
    void Initialize(const ItemData& item, const glm::vec3& target);
    RectTransform& GetRect() const { return *_rect; }
    // Out onto its place on a circle, of which it is the one at `index` of `last`, and after a moment to the target.
    Task<> Move(int index, int last, bool extra);

protected:
    void OnEnable() override;

private:
    Ref<RectTransform> _rect;
    Ref<Image> _image;
    Ref<ParticleEffect> _particle, _extraParticle;  // one of them follows it
    glm::vec3 _targetPosition{0};
};

class CurrencyAnimation : public SceneObjectInstance {
    REFLECTED(CurrencyAnimation, SceneObjectInstance)
    static void Describe(Fields<CurrencyAnimation>& fields);

public:
    static constexpr int MaxImages = 15;

    // From the middle of `start` to a point of the world. Then it hands itself back and calls `complete`.
    void Initialize(const ItemData& item, int amount, Transform& start, const glm::vec3& target,
                    std::function<void()> complete = {}, bool extra = false);

protected:
    void OnDisable() override;

private:
    Task<> Fly(bool extra);
    void PopUp(float part);

    Ref<CurrencyImage> _currencyImageTemplate;
    Ref<AlphaGroup> _alphaGroup;
    Curve _scaleCurve = Curve::Ease(0, 0, 1, 1);  // of the icons while they pop up
    std::vector<Ref<CurrencyImage>> _currencyImagesList;
    std::function<void()> _completeAction;
};

}  // namespace game
