#pragma once
// Gives its scene shadows of another quality. While it is enabled, a private copy of the drawing quality is in force.
// Only one such component can be at work; a second one is refused until it is enabled again.
#include <memory>

#include "engine/render/graphics.h"
#include "game/names.h"

namespace game {

// Content writes the number.
enum class ShadowResolution : int32_t { R512 = 512, R1024 = 1024, R2048 = 2048, R4096 = 4096 };

class SceneShadowQuality : public Component {
    REFLECTED(SceneShadowQuality, Component)
    static void Describe(Fields<SceneShadowQuality>& fields);

public:
    ShadowResolution resolution = ShadowResolution::R2048;
    float shadowDistance = 100;  // metres, at least 0
    int32_t cascadeCount = 4;    // 1 to 4

    // Call it after changing the fields: it clamps them, and puts them in force if this component is at work.
    void ApplySettings();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    static bool HasOwner();

    std::unique_ptr<DrawingQuality> runtimeAsset;  // only the owner has one
    Ref<DrawingQuality> previousQualityAsset;
};

}  // namespace game
