#pragma once
// Lets lightning strike in a scene: on demand at a given point, and by itself, in bursts, while a storm is active.
// Everything runs on the scaled clock, so slow motion slows the flashes too. content/shaders/common.glsl has the light
// that the strikes throw on what is around them.
#include <array>
#include <optional>

#include "game/presentation/storm/lightning_preset.h"

namespace engine {
class AlphaGroup;
class Camera;
class DirectionalLight;
}  // namespace engine

namespace game {

class AssetsManager;
class DataManager;

class LightningController : public Component {
    REFLECTED(LightningController, Component)
    static void Describe(Fields<LightningController>& fields);

public:
    bool IsStormActive() const { return _isStormActive; }
    // The override is a range of seconds that replaces the preset's pause between bursts. Running flashes go on.
    void SetStormActive(bool active, std::optional<vec2> intervalOverride = {});
    // Takes each of the two only if the controller has none yet.
    void BindGlobalFlashTargets(DirectionalLight* light, AlphaGroup* canvasGroup);

    // These strike somewhere before the camera. Without a pattern, or with an unknown name, they draw one.
    void Strike(const LightningPattern* pattern = nullptr);
    void StrikeWithPattern(std::string_view patternName);

    void StrikeAt(const vec3& point, const vec3& normal);
    // The pattern must live as long as the controller, as those of its preset do.
    void StrikeAt(const vec3& point, const vec3& normal, const LightningPattern* pattern);

protected:
    void OnCreate() override { _lifetimeToken = UntilDestroyed(); }
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    static constexpr size_t Slots = 2;  // So many strikes light their surroundings at once.

    struct StrikePoint {
        vec3 point{0};
        vec3 normal = WorldUp;
    };
    // The course of one flash.
    struct Flash {
        const LightningPattern* pattern = nullptr;
        float timer = 0;  // the seconds that are left
        float duration = 0;

        float GetStrength(const Curve& curve) const;
    };

    void Construct(Needs needs) { needs(_assetsManager, _dataManager); }

    void UpdateSchedule(float seconds);
    void DropBurst();
    void RestartCountdown() { _nextStrikeTimer = preset ? preset->FirstStrikeDelay() : 0; }

    Camera* GetCamera();
    const Transform* GetPlayer();
    std::optional<StrikePoint> TryGetStrikePoint();
    StrikePoint GetFallbackPoint(const Transform& camera) const;

    Task<> SpawnEffect(StrikePoint place, const LightningPattern* pattern);

    Task<> StartEnvironmentFlash(vec3 point, const LightningPattern* pattern);
    void UpdateEnvironmentFlashes(float seconds);
    void ClearEnvironmentFlashes();
    void PushGlobals() const;

    Task<> StartGlobalFlash(vec3 point, const LightningPattern* pattern);
    void UpdateGlobalFlash(float seconds);
    void ResetGlobalFlash();
    void CacheDefaultIntensity();

    Ref<LightningPreset> preset;
    Ref<DirectionalLight> directionalLight;
    Ref<AlphaGroup> flashCanvasGroup;  // an overlay that covers the screen

    AssetsManager* _assetsManager = nullptr;
    DataManager* _dataManager = nullptr;
    CancelToken _lifetimeToken;
    Ref<Camera> _camera;
    Ref<Transform> _playerTransform;

    bool _isStormActive = false;
    std::optional<vec2> _intervalOverride;
    float _nextStrikeTimer = 0;
    int _pendingBurstStrikes = 0;
    float _burstTimer = 0;
    const LightningPattern* _burstPattern = nullptr;

    std::array<Flash, Slots> _flashes;
    std::array<vec4, Slots> _flashPositions{}, _flashColors{}, _flashParams{};
    bool _hasActiveFlash = false;

    std::optional<Flash> _globalFlash;
    float _globalFlashPower = 0;
    std::optional<float> _defaultDirectionalIntensity;  // of the sun at rest, read once
};

}  // namespace game
