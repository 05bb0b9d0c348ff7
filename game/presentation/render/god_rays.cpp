/*
 * Draws the light shafts in three full-screen steps: a mask from the camera's depth, a blur of
 * that mask along the line to the sun, and a composite onto the picture. The settings come blended
 * from the volumes and are read anew for each camera. The steps share one private material and two
 * textures, so they must run in this order. The feature at the end owns the pass and decides when
 * in the frame it is drawn.
 */
#include "game/presentation/render/god_rays.h"

#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "engine/scene/transform.h"

namespace game {

REGISTER(GodRaysVolumeComponent)
void GodRaysVolumeComponent::Describe(Fields<GodRaysVolumeComponent>& fields) {
    FIELDS(enableEffect, rayColor, intensity, verticalFadeStart, verticalFadeSmoothness, samples, density, weight);
    FIELDS(decay, wallDepthDistance, wallThreshold, maxDepthCutoff);
}

// Brings the values that were read into the ranges the header gives. The intensity, the wall's
// distance and the depth cutoff are left as written.
void GodRaysVolumeComponent::AfterRead() {
    verticalFadeStart.Clamp(0, 1);
    verticalFadeSmoothness.Clamp(0.01f, 1);
    samples.Clamp(8, 64);
    density.Clamp(0, 2);
    weight.Clamp(0, 1);
    decay.Clamp(0.8f, 1);
    wallThreshold.Clamp(0.1f, 10);
}

void GodRaysVolumeComponent::BlendTowards(const GodRaysVolumeComponent& other, float share) {
    enableEffect.BlendTowards(other.enableEffect, share);
    rayColor.BlendTowards(other.rayColor, share);
    samples.BlendTowards(other.samples, share);
    // The float parameters have one type, so a list of member pointers can walk them. A new float
    // parameter must be added here, or it takes no part in blending.
    for (const auto field :
         {&Self::intensity, &Self::verticalFadeStart, &Self::verticalFadeSmoothness, &Self::density, &Self::weight,
          &Self::decay, &Self::wallDepthDistance, &Self::wallThreshold, &Self::maxDepthCutoff})
        (this->*field).BlendTowards(other.*field, share);
}

// ---- the passes

namespace {
// The values go to Blit as pass numbers 0, 1 and 2, so their order must match that of the
// material's passes.
enum MaterialPass { HoleMaskPass, BlurPass, CompositePass };
}

GodRaysPass::GodRaysPass(Material* material, Transform* mainLightTransform)
    : material(material), mainLightTransform(mainLightTransform) {
    // The copy lets the passes change blending and values without touching the shared material. It
    // is made once; later changes to the original don't reach it, apart from the blend mode, which
    // DrawComposite reads again.
    if (material) _drawing = std::make_unique<Material>(*material);
    _mask.filter = _blur.filter = Texture::Filter::Nearest;
}

// A camera with a studio light doesn't see the sun of the scene.
const Transform* GodRaysPass::FindSun(const Camera& camera) const {
    if (camera.studioLight) return nullptr;
    // An assigned transform takes precedence over the sun that the scene reports.
    if (mainLightTransform) return mainLightTransform.Get();
    const DirectionalLight* sun = Graphics::Current().GetSun();
    return sun ? &sun->GetTransform() : nullptr;
}

void GodRaysPass::RecordRenderGraph(const Camera& camera) {
    constexpr float SunDistance = 1000;  // metres
    const auto volume = Volume::GetBlended<GodRaysVolumeComponent>();
    const Transform* sun = FindSun(camera);
    // The test for a material also guards _drawing, which exists only if the constructor was given
    // one.
    if (!material || !volume || !volume->IsActive() || !sun || !Graphics::Current().CanReadDepth()) return;

    // A directional light has no place, so a point far against its direction stands for it. With
    // the camera at (0, 2, 0) and light falling along (0, -1, 0), that point is (0, 1002, 0).
    const vec2 vanishingPoint =
        camera.WorldToViewport(camera.GetTransform().GetPosition() - sun->GetForward() * SunDistance);
    for (RenderTexture* texture : {&_mask, &_blur}) texture->Fit(camera.GetSize(), {.hasDepth = false});
    DrawHoleMask(*volume);
    DrawBlur(*volume, vanishingPoint);
    DrawComposite(*volume);
}

void GodRaysPass::DrawHoleMask(const GodRaysVolumeComponent& volume) {
    // Opaque drawing replaces what the texture held from an earlier frame. DrawBlur relies on this
    // mode too, as it doesn't set one itself.
    _drawing->blend = Blend::Opaque;
    _drawing->SetFloat("_TargetDepth", volume.wallDepthDistance);
    _drawing->SetFloat("_DepthThreshold", volume.wallThreshold);
    _drawing->SetFloat("_MaxDepthCutoff", volume.maxDepthCutoff);
    Graphics::Current().Blit(&_mask, &_mask, *_drawing, HoleMaskPass);
}

void GodRaysPass::DrawBlur(const GodRaysVolumeComponent& volume, const vec2& vanishingPoint) {
    _drawing->SetVector("_LightVanishingPoint", {vanishingPoint, 0, 0});
    _drawing->SetFloat("_NumSamples", float(volume.samples));
    _drawing->SetFloat("_Density", volume.density);
    _drawing->SetFloat("_Weight", volume.weight);
    _drawing->SetFloat("_Decay", volume.decay);
    Graphics::Current().Blit(&_mask, &_blur, *_drawing, BlurPass);
}

void GodRaysPass::DrawComposite(const GodRaysVolumeComponent& volume) {
    // The last step takes the blend mode of the original material, so that the rays are combined
    // with the picture as that material asks.
    _drawing->blend = material->blend;
    _drawing->SetColor("_RayColor", volume.rayColor);
    _drawing->SetFloat("_Intensity", volume.intensity);
    _drawing->SetFloat("_VerticalFadeStart", volume.verticalFadeStart);
    _drawing->SetFloat("_VerticalFadeSmoothness", volume.verticalFadeSmoothness);
    Graphics::Current().Blit(&_blur, nullptr, *_drawing, CompositePass);
}

// ---- the feature

REGISTER(GodRaysVolumeFeature)
void GodRaysVolumeFeature::Describe(Fields<GodRaysVolumeFeature>& fields) { FIELDS(settings); }
void GodRaysVolumeFeature::Settings::Describe(Fields<Settings>& fields) { FIELDS(godRaysMaterial, mainLightTransform); }

// AddRenderPasses uses the pass without a test, so this must have run before it, and again after
// Dispose.
InjectionPoint GodRaysVolumeFeature::Create() {
    pass = std::make_unique<GodRaysPass>(settings.godRaysMaterial.Get(), settings.mainLightTransform.Get());
    return InjectionPoint::BeforePostProcessing;
}

}  // namespace game
