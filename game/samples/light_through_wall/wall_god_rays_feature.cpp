/*
 * Adds the shafts to a camera's picture, one wall after another. Create prepares the materials and
 * the pass, and AddRenderPasses decides for each camera whether there is anything to draw. The
 * pass then draws a mask of each wall's holes, hands it to the composite shader through the global
 * shader values, and blends over a copy of the picture. Mask, copy and globals are reused from
 * wall to wall, so the steps for one wall must finish before the next begins.
 */
#include "game/samples/light_through_wall/wall_god_rays_feature.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "engine/scene/transform.h"
#include "game/samples/light_through_wall/wall_god_rays_source.h"
#include "game/walls/procedural_cutout_wall.h"

namespace game {

namespace {

constexpr float LongestShaft = 40;  // metres
// This is the least cosine between the light and the wall's normal. At 0.01 the light runs within
// about 0.6 degrees of the wall's plane, where hardly any of it passes a hole.
constexpr float GrazingLight = 0.01f;
// The values go to Draw as pass numbers, so their order must match the passes of the mask shader.
enum MaskPass { AperturePass, SolidPass };

// Null means that the shader isn't supported, and AddRenderPasses then draws nothing. The mask has
// no depth buffer, so the material doesn't test depth, and both faces are drawn because the camera
// may stand on either side of the wall.
std::unique_ptr<Material> MakeMaterial(const std::string& shader) {
    if (!Graphics::Current().SupportsShader(shader)) return nullptr;
    auto material = std::make_unique<Material>(shader);
    material->faces = Faces::Both;
    material->testsDepth = false;
    return material;
}

bool LetsLightThrough(WallGodRaysSource& source, const vec3& light) {
    if (!source.Wall() || !source.WallMesh()) return false;
    // This call may rebuild the mesh. DrawMask relies on the checks here and dereferences the wall
    // and both meshes without testing them again.
    const Mesh* apertures = source.ApertureMesh();
    return apertures && !apertures->GetData().positions.empty() &&
           std::abs(glm::dot(light, source.Wall()->GetTransform().GetForward())) >= GrazingLight;
}

}  // namespace

REGISTER(WallGodRaysVolume)
void WallGodRaysVolume::Describe(Fields<WallGodRaysVolume>& fields) {
    FIELDS(enable, intensity, length, decay, samples, apertureResponse, color);
}

// Values read from data are brought into range here, so the shader gets at least 8 samples.
void WallGodRaysVolume::AfterRead() {
    intensity.Clamp(0, 5);
    length.Clamp(0, 1);
    decay.Clamp(0, 1);
    samples.Clamp(8, 128);
    apertureResponse.Clamp(0.25f, 1);
}

void WallGodRaysVolume::BlendTowards(const WallGodRaysVolume& other, float share) {
    enable.BlendTowards(other.enable, share);
    color.BlendTowards(other.color, share);
    samples.BlendTowards(other.samples, share);
    // These four share the type VolumeParameter<float>, so one loop over member pointers can blend
    // them. A new float setting must be added to the list, or it won't blend.
    for (const auto field : {&Self::intensity, &Self::length, &Self::decay, &Self::apertureResponse})
        (this->*field).BlendTowards(other.*field, share);
}

REGISTER(WallGodRaysRendererFeature)
void WallGodRaysRendererFeature::Describe(Fields<WallGodRaysRendererFeature>& fields) {
    FIELDS(directionalLight, maskShader, compositeShader, injectionPoint);
}

InjectionPoint WallGodRaysRendererFeature::Create() {
    if (maskShader.empty()) maskShader = "Hidden/WallGodRays/Mask";
    if (compositeShader.empty()) compositeShader = "Hidden/WallGodRays/Composite";
    maskMaterial = MakeMaterial(maskShader);
    compositeMaterial = MakeMaterial(compositeShader);
    pass = std::make_unique<RayPass>(*this);
    return injectionPoint;
}

// A camera with a studio light shows a preview. One that draws over other cameras has no depth to read.
void WallGodRaysRendererFeature::AddRenderPasses(Camera& camera) {
    const Graphics& graphics = Graphics::Current();
    const DirectionalLight* sun = directionalLight ? directionalLight.Get() : graphics.GetSun();
    const auto volume = Volume::GetBlended<WallGodRaysVolume>();
    if (camera.studioLight || !graphics.CanReadDepth() || !volume || !volume->IsActive() || !sun) return;
    if (!maskMaterial || !compositeMaterial || WallGodRaysSource::Active().empty()) return;
    // The setup must come first, because Execute draws into textures that have to fit this
    // camera's size.
    pass->OnCameraSetup(camera);
    pass->Execute(camera, *sun, *volume);
}

void WallGodRaysRendererFeature::Dispose() {
    // The pass goes first, since it reaches the materials through its reference to this feature.
    pass.reset();
    maskMaterial.reset();
    compositeMaterial.reset();
}

void WallGodRaysRendererFeature::RayPass::OnCameraSetup(const Camera& camera) {
    mask.Fit(camera.GetSize(), {.format = Texture::Format::Mask, .hasDepth = false});
    copy.Fit(camera.GetSize(), {.hasDepth = false});
    Graphics::Current().Clear(mask, Color::Black);
}

void WallGodRaysRendererFeature::RayPass::Execute(const Camera& camera, const DirectionalLight& sun,
                                                  const WallGodRaysVolume& volume) {
    Graphics& graphics = Graphics::Current();
    const vec3 light = sun.GetTransform().GetForward();
    // The composite reads the picture while it draws onto it, so it needs a copy.
    graphics.CopyPicture(copy);
    for (WallGodRaysSource* source : WallGodRaysSource::Active()) {
        if (!LetsLightThrough(*source, light)) continue;
        const vec3 faceOrigin = DrawMask(camera, *source);

        ShaderValues& globals = graphics.values;
        globals.SetTexture("_WallHoleMask", &mask);
        globals.SetVector("_LightTravelWS", {light, 0});
        globals.SetVector("_WallOriginWS", {faceOrigin, 0});
        globals.SetVector("_WallNormalWS", {source->Wall()->GetTransform().GetForward(), 0});
        // A length of 0.25 becomes 10 metres of the longest shaft's 40.
        globals.SetVector("_RayParams", {volume.length * LongestShaft, volume.decay.value, volume.intensity.value,
                                         volume.samples.value});
        globals.SetColor("_RayColor", volume.color.value * sun.color);
        globals.SetFloat("_ApertureResponse", volume.apertureResponse);
        graphics.Blit(&copy, nullptr, *owner.compositeMaterial);
        // The copy is refreshed after each wall. Without this the next wall would start from the
        // old picture and lose the shafts just drawn.
        graphics.CopyPicture(copy);
    }
}

vec3 WallGodRaysRendererFeature::RayPass::DrawMask(const Camera& camera, WallGodRaysSource& source) {
    Graphics& graphics = Graphics::Current();
    const Transform& wall = source.Wall()->GetTransform();
    // The sign picks the face on the camera's side. For a wall 0.2 thick and a camera at local z
    // -3, side is -1 and the face lies at z -0.1.
    const float side = wall.ToLocal(camera.GetTransform().GetPosition()).z >= 0 ? 1 : -1;
    const vec3 face(0, 0, source.Wall()->GetSize().z * side * 0.5f);

    graphics.Clear(mask, Color::Black);
    graphics.SetTarget(&mask);
    // The aperture mesh lies in the wall's middle plane, so it is moved to the visible face. Its
    // squares also cover solid cells of the rim, and the wall's own mesh is drawn afterwards, over
    // that overlap.
    graphics.Draw(*source.ApertureMesh(), glm::translate(wall.GetMatrix(), face), *owner.maskMaterial, 0, AperturePass);
    graphics.Draw(*source.WallMesh(), wall.GetMatrix(), *owner.maskMaterial, 0, SolidPass);
    return wall.ToWorld(face);
}

}  // namespace game
