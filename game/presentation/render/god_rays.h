#pragma once
// Shafts of light over the whole picture: whatever is seen far behind the near things shines, and is smeared away from the
// sun. A scene needs the feature and a volume with these settings (content/effects/light_shafts.json).
#include <memory>

#include "engine/render/material.h"
#include "engine/render/render_texture.h"
#include "engine/render/renderer_feature.h"
#include "engine/render/volume.h"
#include "engine/space/math.h"
#include "game/names.h"

namespace game {

class GodRaysVolumeComponent : public VolumeSettings {
    REFLECTED(GodRaysVolumeComponent, VolumeSettings)
    static void Describe(Fields<GodRaysVolumeComponent>& fields);
    void AfterRead();

public:
    VolumeParameter<bool> enableEffect{false};
    VolumeParameter<Color> rayColor{{1, 0.9f, 0.7f, 1}};
    VolumeParameter<float> intensity{1.5f};
    VolumeParameter<float> verticalFadeStart{0.5f};       // 0 to 1: the height in the picture below which the rays fade
    VolumeParameter<float> verticalFadeSmoothness{0.2f};  // 0.01 to 1
    VolumeParameter<int32_t> samples{32};                 // 8 to 64, along each ray
    VolumeParameter<float> density{0.5f};                 // 0 to 2: how far a ray reaches
    VolumeParameter<float> weight{0.15f};                 // 0 to 1: the light of each sample
    VolumeParameter<float> decay{0.95f};                  // 0.8 to 1, from sample to sample
    // Things begin to shine `wallThreshold` metres behind `wallDepthDistance`, and shine fully at `maxDepthCutoff`.
    VolumeParameter<float> wallDepthDistance{10};
    VolumeParameter<float> wallThreshold{2};  // 0.1 to 10
    VolumeParameter<float> maxDepthCutoff{25};

    bool IsActive() const { return enableEffect && intensity > 0; }
    void BlendTowards(const GodRaysVolumeComponent& other, float share);
};

class GodRaysPass {
public:
    GodRaysPass(Material* material, Transform* mainLightTransform);

    // Draws nothing without a material, active settings, a sun or the camera's depth.
    void RecordRenderGraph(const Camera& camera);

private:
    const Transform* FindSun(const Camera& camera) const;
    void DrawHoleMask(const GodRaysVolumeComponent& volume);
    void DrawBlur(const GodRaysVolumeComponent& volume, const vec2& vanishingPoint);
    void DrawComposite(const GodRaysVolumeComponent& volume);

    Ref<Material> material;
    Ref<Transform> mainLightTransform;
    std::unique_ptr<Material> _drawing;  // a copy of the material, which blends only in the last pass
    RenderTexture _mask, _blur;
};

class GodRaysVolumeFeature : public RendererFeature {
    REFLECTED(GodRaysVolumeFeature, RendererFeature)
    static void Describe(Fields<GodRaysVolumeFeature>& fields);

public:
    struct Settings {
        Ref<Material> godRaysMaterial;
        Ref<Transform> mainLightTransform;  // none: the scene's sun

        static void Describe(Fields<Settings>& fields);
    };
    Settings settings;

protected:
    InjectionPoint Create() override;
    void AddRenderPasses(Camera& camera) override { pass->RecordRenderGraph(camera); }
    void Dispose() override { pass.reset(); }

private:
    std::unique_ptr<GodRaysPass> pass;
};

}  // namespace game
