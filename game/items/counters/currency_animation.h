#pragma once
// A spray of icons that pops up where something was gained and flies into its counter.
#include <functional>
#include <optional>

#include "engine/space/curve.h"
#include "engine/ui/groups.h"
#include "engine/ui/image.h"
#include "game/core/scene_object_instance.h"

namespace engine {
class ParticleEffect;
}

namespace game {

class ItemData;

// The player's experience when a fly-in began: whoever shows it counts on from there.
struct ProggresInfo {
    int CurrentExp = 0, CurrentLevel = 0, CurrentMax = 0;
};

// One of the icons.
class CurrencyImage : public Component {
    REFLECTED(CurrencyImage, Component)
    static void Describe(Fields<CurrencyImage>& fields);

public:
    void Initialize(const ItemData& item, const glm::vec3& target);
    RectTransform& GetRect() const { return *_rect; }
    // Kicks the icon out to place `index` of 0 to `max` on a circle, and flies it to the target after a pause. An icon
    // that is deactivated on its way doesn't call `landed`.
    void Move(std::function<void()> landed, int index, int max, bool extra);

protected:
    void OnEnable() override;

private:
    Task<> Fly(std::function<void()> landed, int index, int max, bool extra);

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
    using Completed = std::function<void(const std::optional<ProggresInfo>&)>;

    // The icons fly from the middle of `start` to a point of the world. Then it hands itself back and calls `complete`
    // with `lastValue`, unless it is disabled before they have landed.
    void Initialize(const ItemData& item, int amount, Transform& start, const glm::vec3& target,
                    Completed complete = {}, std::optional<ProggresInfo> lastValue = {}, bool extra = false);

protected:
    void OnDisable() override;

private:
    Task<> PopUpAndFly();
    void SetLook(float opacity, float scale);

    Ref<CurrencyImage> _currencyImageTemplate;
    Ref<AlphaGroup> _alphaGroup;
    Curve _scaleCurve = Curve::Ease(0, 0, 1, 1);  // of the icons while they pop up
    std::vector<Ref<CurrencyImage>> _currencyImagesList;
    Completed _completeAction;
    std::optional<ProggresInfo> _lastValue;
    int _moveCompleteCount = 0;  // icons that have landed
    bool _extra = false;
};

}  // namespace game
