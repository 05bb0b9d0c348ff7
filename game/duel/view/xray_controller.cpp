/*
 * Shows a near miss as a pulsing glow in the shape of the opponent's meshes. The out-of-ammo event
 * decides whether the miss was near enough and starts tweens on one brightness value. The draw
 * that follows a camera reads this value and does nothing while it is zero. It renders the meshes
 * into a texture first, then lays that texture over the picture by means of a box around them.
 */
#include "game/duel/view/xray_controller.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"
#include "game/combat/damage.h"
#include "game/duel/game_manager.h"
#include "game/duel/view/hit_particle.h"

namespace game::Legacy {

REGISTER(XrayController)
void XrayController::Describe(Fields<XrayController>& fields) { FIELDS(_skinnedMeshRenderers, _missShotDistance); }

XrayController::XrayController() {
    // Both materials are made from "aura"; this switch turns one into the pass that fills the
    // silhouette.
    _figure.Switch("FIGURE", true);
    _light.blend = Blend::Weighted;
    // Without the depth test, the cover in front of him can't hide the light.
    _figure.testsDepth = _light.testsDepth = false;
}

void XrayController::OnStart() {
    Graphics::Current().Prepare(_figure, 0, true);
    Graphics::Current().Prepare(_light);
}

void XrayController::OnEnable() {
    DisableAura();
    WhileEnabled(_gameManager->OnOutOfAmmo.Subscribe(
        [this](bool isPlayer, bool isEnemyHitted) { OnOutOfAmmo(isPlayer, isEnemyHitted); }));
    WhileEnabled(_gameManager->OnPhaseChanged.Subscribe([this](GamePhase phase) {
        if (phase == GamePhase::PlayerShooting) DisableAura();
    }));
    WhileEnabled(Graphics::Current().OnAfterCamera.Subscribe([this](const Camera& camera) { Draw(camera); }));
}

void XrayController::OnOutOfAmmo(bool isPlayer, bool isEnemyHitted) {
    const vec3 point = _gameManager->LastWallHitPoint();
    if (!isPlayer || isEnemyHitted || point == vec3(0)) return;
    // A zero point counts as no wall hit in the test above, so the shot is used up here, even when
    // it turns out to be too far away.
    _gameManager->RegisterWallShot(vec3(0));
    if (glm::distance(point, GetComponent<CombatTarget>()->CenterPosition()) >= _missShotDistance) return;
    if (HitParticle* plaques = HitParticle::Instance()) plaques->MissShot();
    EnableAura();
}

// ---- the light

void XrayController::AddSkinnedMeshRenderer(SkinnedMeshRenderer& mesh) { _skinnedMeshRenderers.emplace_back(&mesh); }

void XrayController::EnableAura() {
    constexpr float Low = 0.25f;                     // how bright it stays between two flashes
    constexpr float Flash = 0.3f, LastFlash = 0.5f;  // seconds
    const auto to = [this](float aura, float seconds) {
        return Tween::To(*this, &XrayController::_currentAura, &XrayController::SetAura, aura, seconds);
    };
    // A sequence that still runs would write the same brightness as the new one.
    Tween::KillAll(*this);
    // Three peaks take 4 * 0.3 + 0.5 = 1.7 seconds. The last step ends at 1, and he stays that
    // bright until DisableAura.
    TweenSequence(*this)
        .Append(to(1, Flash))
        .Append(to(Low, Flash))
        .Append(to(1, Flash))
        .Append(to(Low, Flash))
        .Append(to(1, LastFlash));
}

void XrayController::DisableAura() {
    Tween::KillAll(*this);
    SetAura(0);
}

void XrayController::SetAura(float value) {
    _currentAura = value;
    _light.SetFloat("_AuraIntensity", value);
}

// First as a silhouette in a texture, so that clothes, arms and body become one even light.
void XrayController::Draw(const Camera& camera) {
    if (_currentAura <= 0 || &camera != Camera::GetMain()) return;
    constexpr float Rim = 0.4f;  // metres of light on both sides of him
    Graphics& graphics = Graphics::Current();
    _silhouette.Fit(camera.GetSize(), {.hasDepth = false});
    graphics.Clear(_silhouette, {0, 0, 0, 0});
    graphics.SetTarget(&_silhouette);
    Bounds bounds;
    std::vector<Renderer*> meshes;
    for (const Ref<SkinnedMeshRenderer>& mesh : _skinnedMeshRenderers) {
        if (!mesh) continue;
        meshes.push_back(mesh.Get());
        bounds.Include(mesh->GetBounds());
    }
    graphics.Draw(meshes, _figure);
    graphics.SetTarget(nullptr);
    _light.SetTexture("_MainTex", &_silhouette);
    // The rim is added to the whole size around the centre: a width of 0.6 becomes 1.0, which is
    // 0.2 more on either side.
    const mat4 around = glm::translate(mat4(1), bounds.Center()) * glm::scale(mat4(1), bounds.Size() + Rim);
    graphics.Draw(graphics.GetCube(), around, _light);
}

}  // namespace game::Legacy
