/*
 * Describes and repairs the settings of a storm, then makes the random choices from them: which
 * pattern, how many strikes, how long a pause. AfterRead corrects the ranges and ends with
 * RecalculateChances, which validates the patterns before it shares out their chances. The draws
 * clamp weights and counts again, so they also hold for values that were changed later.
 */
#include "game/presentation/storm/lightning_preset.h"

#include "engine/base/format.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "engine/base/register.h"

namespace game {

// Sorting the ends first makes {25, 10} draw from 10 to 25.
float DrawBetween(const vec2& range) {
    return Random::Current().looks.Range(std::min(range.x, range.y), std::max(range.x, range.y));
}

void LightningPattern::Describe(Fields<LightningPattern>& fields) {
    FIELDS(name, weight, computedChance);
    FIELDS(vfxContract, vfxScaleRange, vfxPositionOffset, alignVfxToSurfaceNormal, randomizeVfxYaw);
    FIELDS(playParticlesOnSpawn, vfxDelay, environmentFlashDelay, globalFlashDelay);
    FIELDS(useEnvironmentFlash, environmentFlashColor, environmentFlashIntensity, environmentFlashRadius);
    FIELDS(environmentFlashDuration, environmentFlashOffset, environmentFlashCurve, fogRevealPower);
    FIELDS(useGlobalFlash, globalFlashDuration, globalFlashCurve, directionalLightIntensity, uiFlashAlpha);
    FIELDS(scaleFlashByDistance, flashFullPowerDistance, flashZeroPowerDistance);
}

float LightningPattern::EvaluateDistancePower(float distance) const {
    if (!scaleFlashByDistance) return 1;
    const auto [near, far] = std::minmax(flashFullPowerDistance, flashZeroPowerDistance);
    // Without a span to interpolate over, the power is a step. Otherwise 25 and 150 give 1 at 25
    // m, 0.5 at 87.5 m and 0 at 150 m.
    if (NearlyEqual(near, far)) return distance <= near ? 1 : 0;
    return InverseLerp(far, near, distance);
}

std::string LightningPattern::ChanceLabel() const {
    return weight <= 0 ? "выключен" : Format("{0:0.#} %", computedChance * 100);
}

void LightningPattern::Validate() {
    weight = Weight();
    // Raised, not swapped: a full-power distance of 80 and a zero-power distance of 50 become 80
    // and 80.
    flashZeroPowerDistance = std::max(flashZeroPowerDistance, flashFullPowerDistance);
}

REGISTER(LightningPreset)
void LightningPreset::Describe(Fields<LightningPreset>& fields) {
    FIELDS(patterns, rollPatternPerStrike, autoStrike, strikeInterval, strikesPerBurst, burstStrikeDelay);
    FIELDS(firstStrikeDelay, viewportRangeX, viewportRangeY, groundMask, minDistanceFromCamera, maxDistanceFromCamera);
    FIELDS(minDistanceFromPlayer, maxRayDistance, positionAttempts, useFallbackPoint, fallbackDistance);
    FIELDS(fallbackRayHeight);
}

void LightningPreset::AfterRead() {
    minDistanceFromCamera = std::max(minDistanceFromCamera, 0.f);
    // Relies on the minimum above being settled already: -3 and -5 become 0 and 0.
    maxDistanceFromCamera = std::max(maxDistanceFromCamera, minDistanceFromCamera);
    minDistanceFromPlayer = std::max(minDistanceFromPlayer, 0.f);
    maxRayDistance = std::max(maxRayDistance, 1.f);
    viewportRangeX = ClampViewportRange(viewportRangeX);
    viewportRangeY = ClampViewportRange(viewportRangeY);
    RecalculateChances();
}

vec2 LightningPreset::ClampViewportRange(const vec2& range) {
    return {Clamp01(std::min(range.x, range.y)), Clamp01(std::max(range.x, range.y))};
}

int LightningPreset::GetRandomStrikesPerBurst() const {
    const int low = std::max(1, ToInteger(std::min(strikesPerBurst.x, strikesPerBurst.y)));
    const int high = std::max(low, ToInteger(std::max(strikesPerBurst.x, strikesPerBurst.y)));
    // The upper end is left out of the draw, hence the + 1: {1, 2} gives 1 or 2, and {0, 0} still
    // gives 1.
    return Random::Current().looks.Range(low, high + 1);
}

float LightningPreset::SumWeights() const {
    float sum = 0;
    for (const LightningPattern& pattern : patterns) sum += pattern.Weight();
    return sum;
}

const LightningPattern* LightningPreset::GetRandomPattern() const {
    if (patterns.empty()) return nullptr;
    const float sum = SumWeights();
    if (sum <= 0) return &patterns.front();
    // The draw is used up weight by weight. With weights 1, 0 and 3, a draw of 2.5 leaves 1.5, 1.5
    // and then -1.5, so the third pattern is returned.
    float rest = DrawBetween({0, sum});
    for (const LightningPattern& pattern : patterns) {
        rest -= pattern.Weight();
        // Without the weight test, a draw of 0 would pick a leading pattern that is switched off.
        if (pattern.Weight() > 0 && rest <= 0) return &pattern;
    }
    return &patterns.front();
}

const LightningPattern* LightningPreset::GetPattern(std::string_view name) const {
    // Compares Name(), so a pattern with an empty name is found as "Lightning". Of duplicates the
    // first wins.
    const auto found = std::ranges::find(patterns, name, &LightningPattern::Name);
    return found == patterns.end() ? nullptr : &*found;
}

void LightningPreset::RecalculateChances() {
    for (LightningPattern& pattern : patterns) pattern.Validate();
    // Summed after validation, so weights 1 and 3 give chances of 0.25 and 0.75.
    const float sum = SumWeights();
    for (LightningPattern& pattern : patterns) pattern.SetComputedChance(sum > 0 ? pattern.weight / sum : 0);
}

}  // namespace game
