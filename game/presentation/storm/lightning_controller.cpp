/*
 * Runs a thunderstorm: a schedule lets strikes fall in bursts, and a strike may bring an effect, a
 * local flash in the shaders, and a flash of the sun and the screen. Strike looks for a point on
 * the ground in the camera's view, and StrikeAt starts up to three independent tasks, which have
 * delays of their own. The flash tasks only fill in state; OnUpdate then fades it out frame by
 * frame. The preset supplies the numbers, and without one neither the schedule nor the flashes
 * advance.
 */
#include "game/presentation/storm/lightning_controller.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/particles/particle_effect.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "engine/scene/transform.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"
#include "engine/ui/groups.h"
#include "game/core/ids/constants.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

namespace {
// Keeps GetStrength from dividing by zero when a pattern has no duration.
constexpr float ShortestDuration = 0.0001f;  // seconds
constexpr float LeastHeading = 0.0001f;      // The squared length below which a view counts as vertical.

// This is no member of the controller, because it must go on and hand the effect back when the controller is destroyed
// while the effect is being read.
Task<> PlaceWhenSpawned(AssetsManager& assetsManager, LightningPattern pattern, vec3 point, vec3 normal,
                        CancelToken lifetime) {
    // The pattern, the point and the normal are copies, so they outlast the caller during this
    // wait. The assets manager is a reference and must live until the wait is over.
    VFXInstance* effect = co_await assetsManager.GetAsset(pattern.vfxContract);
    if (!effect) co_return;
    if (lifetime.IsCancelled()) {
        effect->Release();
        co_return;
    }
    quat rotation = pattern.alignVfxToSurfaceNormal ? FromToRotation(WorldUp, normal) : NoRotation;
    // The turn is multiplied on the right, so it happens before the tilt: the effect spins about
    // its own up axis, which the tilt then lays along the normal.
    if (pattern.randomizeVfxYaw) rotation *= AngleAxis(DrawBetween({0, 360}), WorldUp);
    effect->GetTransform().SetPositionAndRotation(point + pattern.vfxPositionOffset, rotation);
    effect->GetTransform().SetLocalScale(vec3(pattern.GetRandomVfxScale()));
    if (!pattern.playParticlesOnSpawn) co_return;
    if (auto* particles = effect->GetObject().GetComponentInChildren<ParticleEffect>()) particles->Play();
}

}  // namespace

REGISTER(LightningController)
void LightningController::Describe(Fields<LightningController>& fields) {
    FIELDS(preset, directionalLight, flashCanvasGroup);
}

void LightningController::OnEnable() {
    // The normal intensity must be known before the reset, which writes it back to the light.
    CacheDefaultIntensity();
    ResetGlobalFlash();
    ClearEnvironmentFlashes();
    DropBurst();
    RestartCountdown();
}

void LightningController::OnDisable() {
    DropBurst();
    ResetGlobalFlash();
    ClearEnvironmentFlashes();
}

void LightningController::OnUpdate() {
    if (!preset) return;
    const float seconds = Clock::Current().GetDelta();
    UpdateSchedule(seconds);
    UpdateEnvironmentFlashes(seconds);
    UpdateGlobalFlash(seconds);
}

// ---- the storm

void LightningController::SetStormActive(bool active, std::optional<vec2> intervalOverride) {
    // The interval is stored even if the storm's state stays the same. A countdown that is already
    // running is not shortened by it; the new range counts from the next draw.
    _intervalOverride = intervalOverride;
    // Repeating the current state must not restart the countdown or cut off a burst.
    if (active == _isStormActive) return;
    _isStormActive = active;
    if (active)
        RestartCountdown();
    else
        DropBurst();
}

void LightningController::DropBurst() {
    _burstPattern = nullptr;
    _pendingBurstStrikes = 0;
}

// Two timers take turns. The countdown between bursts runs only while no strikes are pending, so
// the interval is measured from the end of a burst. When it runs out, the burst is merely
// prepared, and its first strike falls on the next update. A burst of 3 then has a random delay
// after each strike.
void LightningController::UpdateSchedule(float seconds) {
    if (!_isStormActive || !preset->autoStrike) return;
    if (_pendingBurstStrikes < 1) {
        _nextStrikeTimer -= seconds;
        if (_nextStrikeTimer > 0) return;
        _pendingBurstStrikes = preset->GetRandomStrikesPerBurst();
        // One pattern is drawn for the whole burst; it goes unused if the preset rolls a pattern
        // for each strike.
        _burstPattern = preset->GetRandomPattern();
        _burstTimer = 0;
        _nextStrikeTimer = _intervalOverride ? DrawBetween(*_intervalOverride) : preset->GetRandomStrikeInterval();
        return;
    }
    _burstTimer -= seconds;
    if (_burstTimer > 0) return;
    Strike(preset->rollPatternPerStrike ? preset->GetRandomPattern() : _burstPattern);
    --_pendingBurstStrikes;
    _burstTimer = preset->GetRandomBurstDelay();
}

// ---- strikes

void LightningController::Strike(const LightningPattern* pattern) {
    if (!preset) return;
    // A null pattern stands for a random one. This also covers StrikeWithPattern when the preset
    // returns nothing for the name.
    if (!pattern) pattern = preset->GetRandomPattern();
    if (!pattern) return;
    if (const auto place = TryGetStrikePoint()) StrikeAt(place->point, place->normal, pattern);
}

void LightningController::StrikeWithPattern(std::string_view patternName) {
    if (preset) Strike(preset->GetPattern(patternName));
}

void LightningController::StrikeAt(const vec3& point, const vec3& normal) {
    if (preset) StrikeAt(point, normal, preset->GetRandomPattern());
}

void LightningController::StrikeAt(const vec3& point, const vec3& normal, const LightningPattern* pattern) {
    if (!pattern) return;
    // The tasks aren't awaited and keep the pattern's pointer over their delays, so the preset's
    // patterns must stay where they are until then.
    SpawnEffect({point, normal}, pattern).Forget();
    if (pattern->useEnvironmentFlash) StartEnvironmentFlash(point, pattern).Forget();
    if (pattern->useGlobalFlash) StartGlobalFlash(point, pattern).Forget();
}

// ---- where they fall

Camera* LightningController::GetCamera() {
    // The camera is looked up again whenever the reference is empty, first under its key and then
    // as the main camera.
    if (!_camera) _camera = _dataManager->GetData<Camera>("Main Camera");
    if (!_camera) _camera = Camera::GetMain();
    return _camera.Get();
}

const Transform* LightningController::GetPlayer() {
    if (!_playerTransform) _playerTransform = _dataManager->GetData<Transform>(Constants::PlayerId);
    return _playerTransform.Get();
}

std::optional<LightningController::StrikePoint> LightningController::TryGetStrikePoint() {
    const Camera* camera = GetCamera();
    if (!camera) return {};
    const vec3 eye = camera->GetTransform().GetPosition();
    // The player is looked up only if a distance from it is demanded. If none is found, that test
    // is left out.
    const Transform* player = preset->minDistanceFromPlayer > 0 ? GetPlayer() : nullptr;

    // Random points of the view are tried until one meets the ground at an allowed distance. With
    // limits of 20 and 100, say, a hit 15 metres from the camera is dropped and the next attempt
    // begins.
    for (int attempt = 0; attempt < preset->PositionAttempts(); ++attempt) {
        const vec2 onScreen{DrawBetween(preset->viewportRangeX), DrawBetween(preset->viewportRangeY)};
        const auto hit = PhysicsWorld::Current().RayCast(camera->ViewportToRay(onScreen), preset->maxRayDistance,
                                                         preset->groundMask);
        if (!hit) continue;
        const float distance = glm::distance(eye, hit->point);
        if (distance < preset->minDistanceFromCamera || distance > preset->maxDistanceFromCamera) continue;
        if (player && glm::distance(player->GetPosition(), hit->point) < preset->minDistanceFromPlayer) continue;
        return StrikePoint{hit->point, hit->normal};
    }
    // Without a fallback, failing at each attempt means that no strike falls.
    if (!preset->useFallbackPoint) return {};
    return GetFallbackPoint(camera->GetTransform());
}

LightningController::StrikePoint LightningController::GetFallbackPoint(const Transform& camera) const {
    vec3 heading = camera.GetForward();
    heading.y = 0;
    // Looking straight up or down leaves almost nothing of the heading, and a zero vector can't be
    // normalized. The limit is squared, so it stands for a length of 0.01.
    if (glm::dot(heading, heading) < LeastHeading) heading = WorldForward;
    const vec3 spot = camera.GetPosition() + glm::normalize(heading) * preset->fallbackDistance;
    const float height = preset->fallbackRayHeight;
    // The ray starts above the spot and reaches as far below it: with a height of 50 and the
    // camera at 10, it runs from 60 down to -40. If it meets nothing, the spot itself is used, at
    // the camera's height.
    const auto hit =
        PhysicsWorld::Current().RayCast({spot + WorldUp * height, -WorldUp}, height * 2, preset->groundMask);
    return hit ? StrikePoint{hit->point, hit->normal} : StrikePoint{spot};
}

// ---- the effect

Task<> LightningController::SpawnEffect(StrikePoint place, const LightningPattern* pattern) {
    if (!pattern->vfxContract) co_return;
    if (pattern->VfxDelay() > 0) co_await Seconds(pattern->VfxDelay(), _lifetimeToken);
    // The contract is queued before the helper starts to wait for its effect.
    _assetsManager->EnqueueContract(pattern->vfxContract);
    PlaceWhenSpawned(*_assetsManager, *pattern, place.point, place.normal, _lifetimeToken).Forget();
}

// ---- the light around a strike

float LightningController::Flash::GetStrength(const Curve& curve) const {
    // The timer counts down, while the curve's time runs from 0 to 1. With a duration of 0.4 and
    // 0.1 left, the time is 0.75; without a curve the strength is then 0.25. Negative curve values
    // count as 0.
    const float time = 1 - Clamp01(timer / std::max(duration, ShortestDuration));
    return std::max(curve.keys.empty() ? 1 - time : curve.At(time), 0.f);
}

Task<> LightningController::StartEnvironmentFlash(vec3 point, const LightningPattern* pattern) {
    if (pattern->EnvironmentFlashDelay() > 0) co_await Seconds(pattern->EnvironmentFlashDelay(), _lifetimeToken);
    // The first idle slot is taken, or else the one that ends sooner.
    const size_t slot = std::ranges::min_element(_flashes, {}, &Flash::timer) - _flashes.begin();
    // Place, radius and fog power are fixed for the whole flash. The colour and strength are not
    // set here but by the next UpdateEnvironmentFlashes.
    _flashPositions[slot] = {point + pattern->environmentFlashOffset, pattern->EnvironmentFlashRadius()};
    _flashParams[slot] = {pattern->FogRevealPower(), 0, 0, 0};
    _flashes[slot] = {pattern, pattern->EnvironmentFlashDuration(), pattern->EnvironmentFlashDuration()};
    _hasActiveFlash = true;
    PushGlobals();
}

void LightningController::UpdateEnvironmentFlashes(float seconds) {
    // The flag is taken down and raised again by a slot that still burns. After the last flash
    // ends, the values are therefore pushed once more, with strength 0, and then no longer.
    if (!std::exchange(_hasActiveFlash, false)) return;
    for (size_t slot = 0; slot < Slots; ++slot) {
        Flash& flash = _flashes[slot];
        flash.timer = std::max(flash.timer - seconds, 0.f);
        if (flash.timer <= 0) {
            // The fourth component carries the strength, so zero there puts the flash out whatever
            // its colour.
            _flashColors[slot].w = 0;
            continue;
        }
        const LightningPattern& pattern = *flash.pattern;
        const Color& color = pattern.environmentFlashColor;
        const float strength = flash.GetStrength(pattern.environmentFlashCurve) * pattern.EnvironmentFlashIntensity();
        _flashColors[slot] = {color.r, color.g, color.b, strength};
        _hasActiveFlash = true;
    }
    PushGlobals();
}

void LightningController::ClearEnvironmentFlashes() {
    _flashes = {};
    _flashPositions = _flashColors = _flashParams = {};
    _hasActiveFlash = false;
    // The shader values belong to Graphics and not to this object, so the zeros must be pushed, or
    // the last flash would stay lit.
    PushGlobals();
}

void LightningController::PushGlobals() const {
    ShaderValues& values = Graphics::Current().values;
    values.SetVectors("_LightningFlashPositions", _flashPositions);
    values.SetVectors("_LightningFlashColors", _flashColors);
    values.SetVectors("_LightningFlashParams", _flashParams);
}

// ---- the flash of the sun and the screen

void LightningController::BindGlobalFlashTargets(DirectionalLight* light, AlphaGroup* canvasGroup) {
    // Targets that are set already are kept; the arguments only fill gaps.
    if (!directionalLight) directionalLight = light;
    if (!flashCanvasGroup) flashCanvasGroup = canvasGroup;
    CacheDefaultIntensity();
    ResetGlobalFlash();
}

void LightningController::CacheDefaultIntensity() {
    // The intensity is remembered once. Reading it again during a flash would make the flash's
    // brightness the normal one.
    if (directionalLight && !_defaultDirectionalIntensity) _defaultDirectionalIntensity = directionalLight->intensity;
}

Task<> LightningController::StartGlobalFlash(vec3 point, const LightningPattern* pattern) {
    if (pattern->GlobalFlashDelay() > 0) co_await Seconds(pattern->GlobalFlashDelay(), _lifetimeToken);
    const Camera* camera = GetCamera();
    // The distance is measured after the delay, from where the camera is by then. Without a camera
    // it counts as 0.
    const float distance = camera ? glm::distance(camera->GetTransform().GetPosition(), point) : 0;
    const float power = pattern->EvaluateDistancePower(distance);
    if (power <= 0) co_return;
    // There is one global flash, so a new one replaces a flash that is still running, even a
    // stronger one.
    _globalFlashPower = power;
    _globalFlash = {pattern, pattern->GlobalFlashDuration(), pattern->GlobalFlashDuration()};
}

void LightningController::UpdateGlobalFlash(float seconds) {
    if (!_globalFlash) return;
    _globalFlash->timer -= seconds;
    if (_globalFlash->timer <= 0) return ResetGlobalFlash();
    const LightningPattern& pattern = *_globalFlash->pattern;
    // Power and curve are multiplied before clamping, so a power of 2 with a curve value of 0.7
    // gives 1. At a strength of 0.5, a light that normally has 1 and flashes at 5 gets 3.
    const float strength = Clamp01(_globalFlashPower * _globalFlash->GetStrength(pattern.globalFlashCurve));
    if (directionalLight && _defaultDirectionalIntensity)
        directionalLight->intensity = Lerp(*_defaultDirectionalIntensity, pattern.directionalLightIntensity, strength);
    if (flashCanvasGroup) flashCanvasGroup->SetAlpha(strength * pattern.uiFlashAlpha);
}

// It may be called with no flash running: it then just writes the normal intensity and a clear
// screen again.
void LightningController::ResetGlobalFlash() {
    _globalFlash.reset();
    if (directionalLight && _defaultDirectionalIntensity) directionalLight->intensity = *_defaultDirectionalIntensity;
    if (flashCanvasGroup) flashCanvasGroup->SetAlpha(0);
}

}  // namespace game
