/*
 * Casts a fighter's shadow by drawing his silhouette into a mask texture, which a box-shaped
 * renderer then uses with the shadow material. Late in each frame the box is placed first, from
 * the target or, once he is knocked out, from the bounds of his body. Then it is checked whether
 * the camera sees him, and the mask is drawn if its interval has passed. The order matters,
 * because the mask is drawn in the space of the box and the check uses the centre found while
 * placing it. The target may be set beforehand or is searched for among the units.
 */
#include "game/duel/view/character_shadow_projector.h"

#include <algorithm>
#include <bit>

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "game/duel/fighters/unit.h"

namespace game {

namespace {

constexpr vec3 Down{0, -1, 0};
constexpr int SilhouettePass = 1;

double Now() { return Clock::Current().GetUnscaledTime(); }

bool IsShown(const Ref<Renderer>& renderer) {
    return renderer && renderer->IsActiveAndEnabled() && !renderer->isHidden;
}

}  // namespace

REGISTER(CharacterShadowProjector)
void CharacterShadowProjector::Describe(Fields<CharacterShadowProjector>& fields) {
    FIELDS(target, automaticTarget, shadowMaterial, targetCamera);
    FIELDS(targetLocalOffset, worldDirection, volumeSize, startOffset, opacity);
    FIELDS(silhouetteResolution, silhouetteUpdatesPerSecond, pauseSilhouetteWhenOffscreen);
    FIELDS(hideWhenTargetIsOccluded, occlusionCheckLocalOffset, occlusionCheckRadius, occluderLayers);
    FIELDS(followRagdoll, ragdollBoundsPadding, ragdollDownwardBlend, ragdollGroundClearance);
}

void CharacterShadowProjector::AfterRead() {
    // A side of 0 would leave the matrix of the box without an inverse, which the mask needs.
    // Likewise the rate below is a divisor and must stay above 0.
    volumeSize = glm::max(volumeSize, 0.01f);
    silhouetteUpdatesPerSecond = std::clamp(silhouetteUpdatesPerSecond, 5, 60);
    for (float* length : {&occlusionCheckRadius, &ragdollBoundsPadding, &ragdollGroundClearance})
        *length = std::max(*length, 0.f);
}

void CharacterShadowProjector::OnEnable() {
    CacheComponents();
    TryFindAutomaticTarget(true);
    ConfigureRenderer();
    UpdateProjection();
    RefreshSilhouetteRenderers();
    ApplyMaterialProperties();
    if (shadowMaterial)
        for (const bool isSkinned : {false, true})
            Graphics::Current().Prepare(*shadowMaterial, SilhouettePass, isSkinned);
    // A time in the past makes the next call draw at once.
    nextSilhouetteUpdate = 0;
    WhileEnabled(Graphics::Current().OnOpened.Subscribe([this] {
        nextSilhouetteUpdate = 0;
        RenderAnimatedSilhouette();
    }));
}

void CharacterShadowProjector::OnLateUpdate() {
    if (!target) {
        // The box is a renderer of its own and would stay where the lost target was.
        if (meshRenderer) meshRenderer->SetEnabled(false);
        TryFindAutomaticTarget(false);
        if (!target) return;
    }
    // A fighter's clothes and weapons arrive after him, and change during the duel.
    if (_renderersVersion != Graphics::Current().GetRenderersVersion()) RefreshSilhouetteRenderers();
    UpdateProjection();
    RequestDepthTexture();
    // Without a visible box the mask isn't needed, so its drawing is skipped as well.
    if (UpdateCameraOcclusion()) RenderAnimatedSilhouette();
}

void CharacterShadowProjector::OnDisable() {
    if (meshRenderer) meshRenderer->SetEnabled(false);
    ReleaseSilhouetteResources();
}

// ---- the caster

void CharacterShadowProjector::CacheComponents() {
    if (!meshRenderer) meshRenderer = GetComponent<MeshRenderer>();
    if (meshRenderer && !meshRenderer->GetMesh()) meshRenderer->SetMesh(&Graphics::Current().GetCube());
}

// Keeps a target that it has. Otherwise it looks through the scene at most four times a second,
// unless told to do so immediately, and takes the first unit of the wanted side.
void CharacterShadowProjector::TryFindAutomaticTarget(bool immediately) {
    constexpr double SearchInterval = 0.25;  // seconds
    if (target || (!immediately && Now() < nextTargetSearch)) return;
    nextTargetSearch = Now() + SearchInterval;
    for (Legacy::Unit* unit : Scenes::Current().FindComponents<Legacy::Unit>()) {
        if (unit->IsEnemy() != (automaticTarget == AutomaticTarget::Enemy)) continue;
        target = &unit->GetTransform();
        targetUnit = unit;
        RefreshSilhouetteRenderers();
        ConfigureRenderer();
        ApplyMaterialProperties();
        nextSilhouetteUpdate = 0;
        return;
    }
}

void CharacterShadowProjector::ConfigureRenderer() {
    if (!meshRenderer) return;
    meshRenderer->SetEnabled(target && shadowMaterial);
    if (!meshRenderer->IsEnabled()) return;
    meshRenderer->SetSharedMaterial(shadowMaterial.Get());
    meshRenderer->castsShadow = false;
}

void CharacterShadowProjector::RefreshSilhouetteRenderers() {
    silhouetteRenderers.clear();
    // Noted before the return, so that this version counts as handled even without a target.
    _renderersVersion = Graphics::Current().GetRenderersVersion();
    if (!target) return;
    targetUnit = target->GetObject().GetComponentInParents<Legacy::Unit>();
    // Inactive renderers are listed too, since IsShown sorts them out at each use; one that is
    // switched on later then needs no new search. The box itself is left out, as it could lie
    // below the target and would cast its own shape, and so is everything on a canvas.
    for (Renderer* renderer : target->GetObject().GetComponentsInChildren<Renderer>(Inactive::Include))
        if (renderer != meshRenderer.Get() && renderer->GetMesh() && !Canvas::FindAbove(renderer->GetObject()))
            silhouetteRenderers.emplace_back(renderer);
}

std::vector<Renderer*> CharacterShadowProjector::GetShownRenderers() const {
    std::vector<Renderer*> shown;
    for (const Ref<Renderer>& renderer : silhouetteRenderers)
        if (IsShown(renderer)) shown.push_back(renderer.Get());
    return shown;
}

// ---- the box

void CharacterShadowProjector::UpdateProjection() {
    constexpr float LeastSquaredLength = 1e-4f, NearlyUpright = 0.98f;
    if (!target) return;
    // A direction shorter than 0.01 is too short to normalize reliably, so straight down takes its
    // place.
    vec3 direction = glm::dot(worldDirection, worldDirection) > LeastSquaredLength ? Normalize(worldDirection) : Down;
    vec3 centre = target->ToWorld(targetLocalOffset), size = volumeSize;

    const bool isKnockedOut = followRagdoll && targetUnit && targetUnit->Phase() == Legacy::UnitPhase::GotHit;
    // Without any shown renderer there are no bounds, and the box stays as for a standing fighter.
    const std::optional<Bounds> body = isKnockedOut ? TryGetActiveRendererBounds() : std::nullopt;
    followingRagdollBounds = body.has_value();
    if (body)
        direction = Normalize(Slerp(NoRotation, FromToRotation(direction, Down), ragdollDownwardBlend) * direction);
    // Within about 11 degrees of the vertical, WorldUp is almost parallel to the direction and
    // would leave the roll of the box undefined, so WorldForward takes over.
    const quat rotation = LookRotation(direction, std::abs(direction.y) > NearlyUpright ? WorldForward : WorldUp);

    if (body) {
        centre = body->Center();
        // Only ever lifts the centre, until the underside of the bounds clears the ground. With
        // the ground at 0, a body 0.6 m high and a clearance of 0.1 m, the centre lies at 0.4 m or
        // higher.
        if (const std::optional<float> ground = TryGetGroundHeight(*body))
            centre.y = std::max(centre.y, *ground + body->Size().y / 2 + ragdollGroundClearance);
        size = GetRagdollVolumeSize(*body, rotation);
    }
    currentCasterCenter = centre;
    // The cube is centred on its origin, so it moves half its depth along the direction. With a
    // depth of 4 and an offset of 0.2 its middle lies 4 * 0.5 + 0.2 = 2.2 from the caster, and the
    // box reaches from 0.2 to 4.2.
    GetTransform().SetPositionAndRotation(centre + direction * (size.z * 0.5f + startOffset), rotation);
    GetTransform().SetLocalScale(size);
}

std::optional<Bounds> CharacterShadowProjector::TryGetActiveRendererBounds() const {
    Bounds bounds;
    for (const Ref<Renderer>& renderer : silhouetteRenderers)
        if (IsShown(renderer)) bounds.Include(renderer->GetBounds());
    return bounds.IsEmpty() ? std::nullopt : std::optional(bounds);
}

// Looks down from just above the body. A body 1.8 m high gives a ray of 3.8 m, which ends 1.5 m
// below its underside. The first hit that fits is taken, so the result is the topmost ground as
// long as the hits come nearest first.
std::optional<float> CharacterShadowProjector::TryGetGroundHeight(const Bounds& body) const {
    constexpr float StartAbove = 0.5f, ExtraLength = 2, LeastLength = 3;  // metres
    constexpr float LeastUpwards = 0.25f;
    constexpr size_t MostHits = 24;
    const Ray ray{{body.Center().x, body.max.y + StartAbove, body.Center().z}, Down};
    const std::vector<RayHit> hits =
        PhysicsWorld::Current().RayCastAll(ray, std::max(body.Size().y + ExtraLength, LeastLength), occluderLayers);
    // Skips the fighter's own colliders, and surfaces steeper than about 75 degrees, such as
    // walls.
    for (const RayHit& hit : std::span(hits).first(std::min(hits.size(), MostHits)))
        if (!hit.object->IsBelow(target->GetObject()) && hit.normal.y >= LeastUpwards) return hit.point.y;
    return std::nullopt;
}

vec3 CharacterShadowProjector::GetRagdollVolumeSize(const Bounds& bounds, const quat& rotation) const {
    constexpr float MostGrowth = 2.5f;
    const auto side = [&](const vec3& axis, float authored) {
        // The extent of an upright box along a turned axis: for sides of 2 and 1 on the ground and
        // an axis at 45 degrees between them, 0.71 * 2 + 0.71 * 1 = 2.1.
        const float projected = glm::dot(glm::abs(rotation * axis), bounds.Size());
        // Never smaller than the authored side and at most 2.5 times as large, so a body with
        // limbs flung wide can't blow up the box. The depth stays as authored, since it sets how
        // far the shadow reaches.
        return std::max(authored, std::min(projected + ragdollBoundsPadding, MostGrowth * authored));
    };
    return {side(WorldRight, volumeSize.x), side(WorldUp, volumeSize.y), volumeSize.z};
}

// ---- the camera

Camera* CharacterShadowProjector::GetProjectionCamera() const {
    if (targetCamera) return targetCamera.Get();
    return depthTextureCamera ? depthTextureCamera.Get() : Camera::GetMain();
}

void CharacterShadowProjector::RequestDepthTexture() {
    Camera* camera = GetProjectionCamera();
    if (!camera || depthTextureCamera == camera) return;
    camera->needsDepth = true;
    depthTextureCamera = camera;
}

bool CharacterShadowProjector::UpdateCameraOcclusion() {
    if (!meshRenderer) return false;
    const Camera* camera = GetProjectionCamera();
    // Without a camera nothing can hide the target, so he counts as visible.
    const bool isVisible = target && shadowMaterial && !(hideWhenTargetIsOccluded && camera && IsHiddenFrom(*camera));
    meshRenderer->SetEnabled(isVisible);
    return isVisible;
}

bool CharacterShadowProjector::IsHiddenFrom(const Camera& camera) const {
    constexpr float Tiny = 0.001f;  // metres
    // A body that was knocked out may lie away from the target's own point, so the centre of its
    // bounds is checked instead.
    const vec3 point = followingRagdollBounds ? currentCasterCenter : target->ToWorld(occlusionCheckLocalOffset);
    const vec3 eye = camera.GetTransform().GetPosition();
    const float distance = glm::distance(eye, point);
    // Also keeps the division below from a distance of 0.
    if (distance <= Tiny) return false;
    const Ray ray{eye, (point - eye) / distance};
    PhysicsWorld& physics = PhysicsWorld::Current();
    const std::optional<RayHit> hit = occlusionCheckRadius > Tiny
                                          ? physics.SphereCast(ray, occlusionCheckRadius, distance, occluderLayers)
                                          : physics.RayCast(ray, distance, occluderLayers);
    return hit && !hit->object->IsBelow(target->GetObject());
}

// ---- the mask

void CharacterShadowProjector::RenderAnimatedSilhouette() {
    constexpr double OffscreenInterval = 0.1;  // seconds
    Graphics& graphics = Graphics::Current();
    if (!target || !shadowMaterial || !meshRenderer || !meshRenderer->IsEnabled()) return;
    if (Now() < nextSilhouetteUpdate || !graphics.hasDepthTextures) return;
    // Looks at the casters, not at the box: while they are all out of view, the box keeps showing
    // the last mask, and the check is repeated ten times a second.
    if (pauseSilhouetteWhenOffscreen && !HasVisibleCaster()) {
        nextSilhouetteUpdate = Now() + OffscreenInterval;
        return;
    }
    nextSilhouetteUpdate = Now() + 1.0 / silhouetteUpdatesPerSecond;
    EnsureSilhouetteTexture();

    graphics.Clear(*silhouetteTexture, Color::Clear);
    graphics.SetTarget(silhouetteTexture.get());
    // Takes points of the world into the space of the box, where its sides lie at -0.5 and 0.5.
    graphics.values.SetMatrix("_CharacterShadowWorldToProjector", glm::inverse(GetTransform().GetMatrix()));
    // The height of one pixel of the mask in the world: 2.56 m over 256 rows make 0.01 m.
    const float pixel = GetTransform().GetLocalScale().y / float(silhouetteTexture->GetHeight());
    graphics.Draw(GetShownRenderers(), *shadowMaterial, SilhouettePass, pixel);
    graphics.SetTarget(nullptr);
}

bool CharacterShadowProjector::HasVisibleCaster() const {
    return std::ranges::any_of(silhouetteRenderers, [](const Ref<Renderer>& renderer) {
        return IsShown(renderer) && Graphics::Current().IsVisible(*renderer);
    });
}

void CharacterShadowProjector::EnsureSilhouetteTexture() {
    const int wanted = std::clamp(silhouetteResolution, 64, 512), lower = int(std::bit_floor(unsigned(wanted)));
    // Takes the nearest power of two, and the larger one at a tie: 190 becomes 128, as 62 is less
    // than 66, while 192 becomes 256.
    const int size = wanted - lower < 2 * lower - wanted ? lower : 2 * lower;
    if (silhouetteTexture && silhouetteTexture->GetWidth() == size) return;
    const RenderTexture::Settings settings{.format = Texture::Format::Mask, .hasDepth = false};
    silhouetteTexture = std::make_unique<RenderTexture>(size, size, settings);
    // The box still refers to the old texture, or to none, until the new one is handed to it.
    ApplyMaterialProperties();
}

// Writes to the values of this box and not to the shared material, so several projectors can use
// one material with a mask and an opacity each. A changed opacity shows after the next call. The
// mask is left out until it has been created.
void CharacterShadowProjector::ApplyMaterialProperties() {
    if (!meshRenderer) return;
    ShaderValues& values = meshRenderer->GetValues();
    values.SetFloat("_CharacterShadowOpacity", opacity);
    values.SetFloat("_CharacterShadowFlipY", 0);  // The rows of our textures run upwards on every device.
    if (silhouetteTexture) values.SetTexture("_ShadowMask", silhouetteTexture.get());
}

}  // namespace game
