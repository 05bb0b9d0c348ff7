#pragma once
// How lightning strikes look, and when and where a storm lets them fall. Lightning is only seen, so its chance comes
// from the stream for looks and changes nothing else in a run.
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/asset.h"
#include "engine/physics/physics_world.h"
#include "engine/space/color.h"
#include "engine/space/curve.h"
#include "game/presentation/effects/vfx_instance.h"
#include "game/services/assets/asset_contract.h"

namespace game {

// A random number between the two ends of a range, which may be given in either order.
float DrawBetween(const vec2& range);

// One look of a strike. It has three optional parts, each with a delay of its own. Times are seconds of the game.
struct LightningPattern {
    std::string name = "Lightning";
    float weight = 1;          // 0 switches the pattern off
    float computedChance = 0;  // its share of all weights, for display

    // ---- the effect at the point of the strike

    AddressableInstantiateContract<VFXInstance> vfxContract;
    vec2 vfxScaleRange{1};
    vec3 vfxPositionOffset{0};
    bool alignVfxToSurfaceNormal = false;
    bool randomizeVfxYaw = true;
    bool playParticlesOnSpawn = true;
    float vfxDelay = 0;

    // ---- the light around that point

    bool useEnvironmentFlash = true;
    float environmentFlashDelay = 0;
    Color environmentFlashColor{0.75f, 0.85f, 1, 1};
    float environmentFlashIntensity = 1;
    float environmentFlashRadius = 30;
    float environmentFlashDuration = 0.35f;
    vec3 environmentFlashOffset{0, 4, 0};
    Curve environmentFlashCurve{{{0, 1}, {0.15f, 0.35f}, {0.35f, 0.8f}, {1, 0}}};
    float fogRevealPower = 0.45f;  // how far the light cuts through fog

    // ---- the flash of the sun and of the whole screen

    bool useGlobalFlash = true;
    float globalFlashDelay = 0;
    float globalFlashDuration = 0.3f;
    Curve globalFlashCurve{{{0, 1}, {0.2f, 0.2f}, {0.4f, 0.7f}, {1, 0}}};
    float directionalLightIntensity = 5;
    float uiFlashAlpha = 0.5f;
    bool scaleFlashByDistance = true;
    float flashFullPowerDistance = 25;  // metres from the camera
    float flashZeroPowerDistance = 150;

    // The controller reads these instead of the fields.
    std::string_view Name() const { return name.empty() ? std::string_view("Lightning") : name; }
    float Weight() const { return std::max(weight, 0.f); }
    float VfxDelay() const { return std::max(vfxDelay, 0.f); }
    float EnvironmentFlashDelay() const { return std::max(environmentFlashDelay, 0.f); }
    float EnvironmentFlashIntensity() const { return std::max(environmentFlashIntensity, 0.f); }
    float EnvironmentFlashRadius() const { return std::max(environmentFlashRadius, Least); }
    float EnvironmentFlashDuration() const { return std::max(environmentFlashDuration, Least); }
    float FogRevealPower() const { return Clamp01(fogRevealPower); }
    float GlobalFlashDelay() const { return std::max(globalFlashDelay, 0.f); }
    float GlobalFlashDuration() const { return std::max(globalFlashDuration, Least); }

    float GetRandomVfxScale() const { return DrawBetween(vfxScaleRange); }
    // The power of the global flash, 0 to 1, for a strike at this distance from the camera.
    float EvaluateDistancePower(float distance) const;
    std::string ChanceLabel() const;  // a caption for tools
    void SetComputedChance(float value) { computedChance = value; }
    void Validate();

    static void Describe(Fields<LightningPattern>& fields);

private:
    static constexpr float Least = 0.01f;  // of a radius or a duration
};

class LightningPreset : public Asset {
    REFLECTED(LightningPreset, Asset)
    static void Describe(Fields<LightningPreset>& fields);
    void AfterRead();

public:
    // ---- when a storm strikes

    bool rollPatternPerStrike = true;  // Otherwise a whole burst has one pattern.
    bool autoStrike = true;

    float FirstStrikeDelay() const { return std::max(firstStrikeDelay, 0.f); }
    // Returns the time from the last strike of a burst to the beginning of the next burst.
    float GetRandomStrikeInterval() const { return DrawBetween(strikeInterval); }
    int GetRandomStrikesPerBurst() const;
    float GetRandomBurstDelay() const { return std::max(DrawBetween(burstStrikeDelay), 0.f); }

    // ---- where it strikes

    vec2 viewportRangeX{0.05f, 0.95f};  // the part of the screen through which rays look for the ground
    vec2 viewportRangeY{0.05f, 0.85f};
    uint32_t groundMask = AllLayers;
    float minDistanceFromCamera = 8;
    float maxDistanceFromCamera = 70;
    float minDistanceFromPlayer = 5;  // 0 lets it strike anywhere
    float maxRayDistance = 300;
    bool useFallbackPoint = true;  // When no ray finds a point, it strikes ahead of the camera.
    float fallbackDistance = 30;
    float fallbackRayHeight = 50;

    int PositionAttempts() const { return std::max(positionAttempts, 1); }
    static vec2 ClampViewportRange(const vec2& range);

    // ---- how it looks

    const std::vector<LightningPattern>& Patterns() const { return patterns; }
    // Draws one by weight, or returns the first one when no pattern has any. Returns none without patterns.
    const LightningPattern* GetRandomPattern() const;
    const LightningPattern* GetPattern(std::string_view name) const;  // or none
    void RecalculateChances();

private:
    float SumWeights() const;

    std::vector<LightningPattern> patterns{1};
    vec2 strikeInterval{10, 25};
    vec2 strikesPerBurst{1, 2};  // whole numbers, both included
    vec2 burstStrikeDelay{0.15f, 0.45f};
    float firstStrikeDelay = 3;
    int positionAttempts = 12;
};

}  // namespace game
