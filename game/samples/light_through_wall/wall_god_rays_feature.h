#pragma once
// Draws shafts of sunlight through the holes of every wall that has a WallGodRaysSource. A scene needs this feature and a
// volume with these settings.
#include <memory>
#include <string>

#include "engine/render/material.h"
#include "engine/render/render_texture.h"
#include "engine/render/renderer_feature.h"
#include "engine/render/volume.h"
#include "engine/space/math.h"
#include "game/names.h"

namespace engine {
class DirectionalLight;
}

namespace game {

class WallGodRaysSource;

class WallGodRaysVolume : public VolumeSettings {
    REFLECTED(WallGodRaysVolume, VolumeSettings)
    static void Describe(Fields<WallGodRaysVolume>& fields);
    void AfterRead();

public:
    VolumeParameter<bool> enable{false};
    VolumeParameter<float> intensity{1};   // 0 to 5
    VolumeParameter<float> length{0.25f};  // 0 to 1, of 40 m
    VolumeParameter<float> decay{0.96f};   // 0 to 1, from sample to sample
    VolumeParameter<int32_t> samples{48};  // 8 to 128
    // 0.25 to 1: the smaller it is, the brighter are the shafts of small holes.
    VolumeParameter<float> apertureResponse{0.55f};
    VolumeParameter<Color> color{{1, 0.9f, 0.7f, 1}};  // times that of the sun

    bool IsActive() const { return enable && intensity > 0 && length > 0; }
    void BlendTowards(const WallGodRaysVolume& other, float share);
};

class WallGodRaysRendererFeature : public RendererFeature {
    REFLECTED(WallGodRaysRendererFeature, RendererFeature)
    static void Describe(Fields<WallGodRaysRendererFeature>& fields);

protected:
    InjectionPoint Create() override;
    void AddRenderPasses(Camera& camera) override;
    void Dispose() override;

private:
    class RayPass {
    public:
        explicit RayPass(WallGodRaysRendererFeature& owner) : owner(owner) {}

        void OnCameraSetup(const Camera& camera);
        void Execute(const Camera& camera, const DirectionalLight& sun, const WallGodRaysVolume& volume);

    private:
        // Returns the middle of the wall's foot on the face that the camera sees.
        vec3 DrawMask(const Camera& camera, WallGodRaysSource& source);

        WallGodRaysRendererFeature& owner;
        RenderTexture mask, copy;
    };

    Ref<DirectionalLight> directionalLight;   // none: the scene's sun
    std::string maskShader, compositeShader;  // empty: the usual ones
    InjectionPoint injectionPoint = InjectionPoint::BeforePostProcessing;

    std::unique_ptr<Material> maskMaterial, compositeMaterial;  // none where the shader is missing
    std::unique_ptr<RayPass> pass;
};

}  // namespace game
