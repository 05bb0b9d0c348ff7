#pragma once
// Gives a fighter a shadow that falls along a fixed direction, without the sun's shadow maps. The projector moves a box
// along with him, and draws his outline into a small mask several times a second. The box's material darkens the
// surfaces inside it where the mask is set.
//
// The component stands on an object of its own, with the mesh renderer of the box.
#include <memory>
#include <optional>
#include <vector>

#include "engine/physics/physics_world.h"
#include "engine/render/render_texture.h"
#include "engine/render/renderer.h"
#include "engine/space/rotation.h"
#include "game/names.h"

namespace game {

namespace Legacy {
class Unit;
}

class CharacterShadowProjector : public Component {
    REFLECTED(CharacterShadowProjector, Component)
    static void Describe(Fields<CharacterShadowProjector>& fields);
    void AfterRead();

public:
    enum class AutomaticTarget : int32_t { Player, Enemy };

    Ref<Transform> target;  // none: it looks for the fighter that `automaticTarget` names
    AutomaticTarget automaticTarget = AutomaticTarget::Player;
    Ref<Material> shadowMaterial;  // Its pass 0 draws the shadow, and its pass 1 the outline.
    Ref<Camera> targetCamera;      // none: the main camera

    vec3 targetLocalOffset{0, 0.9f, 0};  // of the caster's centre
    vec3 worldDirection{0.15f, -0.45f, 1};
    vec3 volumeSize{1.25f, 2.2f, 3};  // metres; z runs along the direction
    float startOffset = 0.12f;        // metres from the caster's centre to the box
    float opacity = 1;

    int32_t silhouetteResolution = 128;       // pixels; 64 to 512, rounded to a power of two
    int32_t silhouetteUpdatesPerSecond = 30;  // 5 to 60
    bool pauseSilhouetteWhenOffscreen = true;

    bool hideWhenTargetIsOccluded = true;
    vec3 occlusionCheckLocalOffset{0, 0.55f, 0};
    float occlusionCheckRadius = 0.06f;   // metres
    uint32_t occluderLayers = RayLayers;  // They also count as the ground.

    // After a knock-out the box follows the fallen body, and turns towards the ground.
    bool followRagdoll = true;
    float ragdollBoundsPadding = 0.12f;     // metres
    float ragdollDownwardBlend = 0.9f;      // 0 to 1
    float ragdollGroundClearance = 0.025f;  // metres

    void RefreshCasterRenderers() { RefreshSilhouetteRenderers(); }

protected:
    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;
    void OnDestroy() override { ReleaseSilhouetteResources(); }

private:
    void CacheComponents();
    void TryFindAutomaticTarget(bool immediately);
    void ConfigureRenderer();
    void RefreshSilhouetteRenderers();
    std::vector<Renderer*> GetShownRenderers() const;

    void UpdateProjection();
    std::optional<Bounds> TryGetActiveRendererBounds() const;
    std::optional<float> TryGetGroundHeight(const Bounds& body) const;
    vec3 GetRagdollVolumeSize(const Bounds& bounds, const quat& rotation) const;

    Camera* GetProjectionCamera() const;
    void RequestDepthTexture();
    bool UpdateCameraOcclusion();  // true when the shadow is shown
    bool IsHiddenFrom(const Camera& camera) const;

    void RenderAnimatedSilhouette();
    bool HasVisibleCaster() const;
    void EnsureSilhouetteTexture();
    void ApplyMaterialProperties();
    void ReleaseSilhouetteResources() { silhouetteTexture.reset(); }

    Ref<MeshRenderer> meshRenderer;
    Ref<Legacy::Unit> targetUnit;
    std::vector<Ref<Renderer>> silhouetteRenderers;
    uint64_t _renderersVersion = 0;  // of Graphics, when they were listed
    std::unique_ptr<RenderTexture> silhouetteTexture;
    double nextSilhouetteUpdate = 0, nextTargetSearch = 0;  // unscaled seconds
    Ref<Camera> depthTextureCamera;
    vec3 currentCasterCenter{0};
    bool followingRagdollBounds = false;
};

}  // namespace game
