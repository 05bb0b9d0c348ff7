#pragma once
// Designers set all the wall's values in content/configs/wall.json. At the start they are copied to WallTuning and
// WallEconomy, whose members of the same names say what they mean. Remote settings apply on top of them.
#include <vector>

#include "engine/content/asset.h"
#include "game/wall_meta/wall_build_state.h"
#include "game/wall_meta/wall_economy.h"
#include "game/wall_meta/wall_tuning.h"

namespace game {

class WallPresetCatalog;

// The shares of lost hit points at which a block shows the four stages of damage.
struct StageRow {
    float stage1 = 0, stage2 = 0, stage3 = 0, stage4 = 0;

    static void Describe(Fields<StageRow>& fields);
};

class WallConfig : public Asset {
    REFLECTED(WallConfig, Asset)
    static void Describe(Fields<WallConfig>& fields);

public:
    // Makes it the active config and applies it. A missing one is logged.
    static void Provide(const WallConfig* config);
    static const WallConfig* Active();  // Returns null before one was provided.
    static void EnsureApplied();
    void ApplyToRuntime() const;

    Ref<WallPresetCatalog> presetCatalog;
    int columnsPerSide = 0;  // 3, 4 or 5.
    float starterWidthScale = WallTuning::StarterWidthScaleDefault;
    float otherWidthScale = WallTuning::OtherWidthScaleDefault;
    int metalCourseSpan = 1;
    float woodMinPiece = 0.35f;
    StageRow stageThresholdsWood{0.15f, 0.5f, 0.85f, 1};
    StageRow stageThresholdsBrick{0.2f, 0.5f, 1, 1};
    StageRow stageThresholdsMetal{0.05f, 0.34f, 0.67f, 1};

    float rifleDamage = 1;
    float shotgunPelletDamage = 0.5f;
    float shotgunSplashRadius = 0.16f;
    float shotgunSplashFactor = 0.35f;
    float rocketDamage = 3;
    float rocketRadius = 0.75f;
    float rocketMinFalloff = 0.3f;
    float brickChunkChanceRifle = 0.4f;
    float brickChunkChanceShotgun = 0.4f;
    int brickChunkExtraMin = 1;
    int brickChunkExtraMax = 2;
    float chipFallProbWood = 0.4f;
    float chipFallProbBrick = 0.25f;
    float chipFallProbMetal = 0.1f;
    float chipFallMinDamage = 0.34f;
    float boardFallProb = 0.05f;

    WallFeelVariant feel = WallFeelVariant::Crisp;
    float pushPerHit = 0.3f;
    float neighbourPush = 0.5f;
    float recessDarken = 0.6f;
    float tiltPerHit = 6;
    float maxTilt = 12;
    float singleHitPushFloor = 0.9f;
    float maxPushDepth = 0.6f;

    int botStarterMatches = 2;
    FormulaValue botPointsPerArena;
    FormulaValue botBoostPoints;
    int botBoostFirstMatch = 6;
    int botBoostPeriod = 5;
    float botExpandChance = 0.6f;
    float botExpandChanceStep = 0.1f;
    float botExpandChanceMin = 0.2f;
    float botMinSizeRatio = 0.8f;

    std::vector<LevelEconomy> levelEconomy{{1, 10, 50, 2, 30},
                                           {2, 20, 100, 5, 300},
                                           {3, 40, 200, 20, 1200},
                                           {4, 80, 400, 30, 1800},
                                           {5, 160, 800, 60, 3600}};
    float costRowTop = 0;
    std::vector<float> costDist{0, 0, 0, 0, 0};
    int costRound = 0;
    float costMultiplier = 0;
    float timerMultiplier = 0;
    float rvTimeFraction = 0;
    int unlockAfterMatches = 0;  // The wall's tab opens after so many duels.
    int adjacencyNeedState = 0;
    int unlockLeagueWindow = 0;
    int unlockLeagueOuterBottom = 0;
    int unlockLeagueOuterTop = 0;
    std::vector<ArenaPreset> arenaPresets{{1, 1, 1, 2, 1, 0}, {2, 2, 2, 2, 2, 0}, {4, 4, 2, 4, 2, 0}};

private:
    static void SetStage(WallMaterial material, const StageRow& row);
    void ApplyToBlocks() const;
    void ApplyToOpponents() const;
    void ApplyToEconomy() const;
};

}  // namespace game
