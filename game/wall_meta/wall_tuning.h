#pragma once
// The values by which the walls of a duel are built and broken. The WallConfig sets them at the start, and remote
// settings may change some. Lengths are in metres and damage is in the hit points of a block.
#include <array>

#include "engine/base/type.h"
#include "game/core/formulas/formula_value.h"
#include "game/wall_meta/wall_materials.h"

namespace game {

struct WallSettings;

enum class WallFeelVariant : uint8_t { Crisp, Heavy, DustLight };

class WallTuning : public Object {
    REFLECTED(WallTuning, Object)
public:
    static constexpr float StarterWidthScaleDefault = 1.15f, OtherWidthScaleDefault = 1.15f;

    static WallTuning& Current();

    // These scale the width of the two columns beside the gap, and of all the others. The setters clamp to 1..1.4.
    static float StarterWidthScale();
    static float OtherWidthScale();
    static void SetStarterWidthScale(float scale);
    static void SetOtherWidthScale(float scale);

    // Returns how hurt a block looks, from 0 to 4, once it has lost this share of its hit points.
    static int GetDamageStage(WallMaterial material, float lostShare);

    static void ApplyRemote(const WallSettings& settings);

    // ---- The shape of the blocks.

    int MetalCourseSpan = 1;
    float WoodMinPiece = 0.35f;
    // For each material, the shares of lost hit points at which the four stages of damage begin.
    std::array<std::array<float, 4>, 3> StageThresholds{
        {{0.15f, 0.5f, 0.85f, 1}, {0.2f, 0.5f, 1, 1}, {0.05f, 0.34f, 0.67f, 1}}};

    // ---- What weapons do to them.

    float RifleDamage = 1;
    float ShotgunPelletDamage = 0.5f;
    float ShotgunSplashRadius = 0.16f;
    float ShotgunSplashFactor = 0.35f;
    float RocketDamage = 3;
    float RocketRadius = 0.75f;
    float RocketMinFalloff = 0.3f;
    std::array<float, 2> BrickChunkChance{0.4f, 0.4f};  // For the rifle and the shotgun.
    int BrickChunkExtraMin = 1;
    int BrickChunkExtraMax = 2;
    std::array<float, 3> ChipFallProb{0.4f, 0.25f, 0.1f};  // For each material.
    float ChipFallMinDamage = 0.34f;
    float BoardFallProb = 0.05f;
    bool ReductionEnabled = true;  // A shot that crosses a block hurts the fighter less.
    bool CollapseEnabled = true;   // Blocks without support fall.
    bool CheatNoReduction = false;

    // ---- How a hit looks. Tilts are in degrees.

    WallFeelVariant Feel = WallFeelVariant::Crisp;
    float PushPerHit = 0.3f;
    float NeighbourPush = 0.5f;
    float RecessDarken = 0.6f;
    float TiltPerHit = 6;
    float MaxTilt = 12;
    float SingleHitPushFloor = 0.9f;
    float MaxPushDepth = 0.6f;

    // ---- The opponent's wall. A point is one level of one slot.

    int BotStarterMatches = 2;
    FormulaValue BotPointsPerArena;
    FormulaValue BotBoostPoints;
    int BotBoostFirstMatch = 6;
    int BotBoostPeriod = 5;
    float BotExpandChance = 0.6f;
    float BotExpandChanceStep = 0.1f;
    float BotExpandChanceMin = 0.2f;
    float BotMinSizeRatio = 0.8f;

private:
    float _starterWidthScale = StarterWidthScaleDefault;
    float _otherWidthScale = OtherWidthScaleDefault;
};

}  // namespace game
