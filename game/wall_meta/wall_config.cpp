#include "game/wall_meta/wall_config.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/wall_meta/wall_feature.h"
#include "game/wall_meta/wall_types.h"

namespace game {

namespace {

class ActiveWallConfig : public Object {
    REFLECTED(ActiveWallConfig, Object)
public:
    static ActiveWallConfig& Current() { return Application::Current().container->GetOrRegister<ActiveWallConfig>(); }

    const WallConfig* config = nullptr;
    bool isApplied = false;
};
REGISTER(ActiveWallConfig)

}  // namespace

void StageRow::Describe(Fields<StageRow>& fields) { FIELDS(stage1, stage2, stage3, stage4); }

REGISTER(WallConfig)
void WallConfig::Describe(Fields<WallConfig>& fields) {
    FIELDS(presetCatalog, columnsPerSide, starterWidthScale, otherWidthScale, metalCourseSpan, woodMinPiece,
           stageThresholdsWood, stageThresholdsBrick, stageThresholdsMetal);
    FIELDS(rifleDamage, shotgunPelletDamage, shotgunSplashRadius, shotgunSplashFactor, rocketDamage, rocketRadius,
           rocketMinFalloff, brickChunkChanceRifle, brickChunkChanceShotgun, brickChunkExtraMin, brickChunkExtraMax,
           chipFallProbWood, chipFallProbBrick, chipFallProbMetal, chipFallMinDamage, boardFallProb);
    FIELDS(feel, pushPerHit, neighbourPush, recessDarken, tiltPerHit, maxTilt, singleHitPushFloor, maxPushDepth);
    FIELDS(botStarterMatches, botPointsPerArena, botBoostPoints, botBoostFirstMatch, botBoostPeriod, botExpandChance,
           botExpandChanceStep, botExpandChanceMin, botMinSizeRatio);
    FIELDS(levelEconomy, costRowTop, costDist, costRound, costMultiplier, timerMultiplier, rvTimeFraction,
           unlockAfterMatches, adjacencyNeedState, unlockLeagueWindow, unlockLeagueOuterBottom, unlockLeagueOuterTop,
           arenaPresets);
}

void WallConfig::Provide(const WallConfig* config) {
    if (!config)
        return Log::Error("[Wall] WallManagerInstaller has no WallConfig: wall economy and tuning are not configured");
    ActiveWallConfig& active = ActiveWallConfig::Current();
    active.config = config;
    active.isApplied = true;
    if (config->presetCatalog && std::ssize(config->levelEconomy) < config->presetCatalog->Count())
        Log::Error(
            Format("[Wall] WallConfig.levelEconomy has {0} rows, WallPresetCatalog has {1} levels: missing levels are "
                   "free and instant",
                   config->levelEconomy.size(), config->presetCatalog->Count()));
    config->ApplyToRuntime();
    if (const WallSettings* remote = WallFeature::LastRemote()) WallFeature::ApplyRemote(*remote);
}

const WallConfig* WallConfig::Active() { return ActiveWallConfig::Current().config; }

void WallConfig::EnsureApplied() {
    ActiveWallConfig& active = ActiveWallConfig::Current();
    if (active.config && !std::exchange(active.isApplied, true)) active.config->ApplyToRuntime();
}

void WallConfig::ApplyToRuntime() const {
    ApplyToBlocks();
    ApplyToOpponents();
    ApplyToEconomy();
    WallBuildState::ArenaPresets() = arenaPresets;
}

void WallConfig::SetStage(WallMaterial material, const StageRow& row) {
    WallTuning::Current().StageThresholds[static_cast<size_t>(material)] = {row.stage1, row.stage2, row.stage3,
                                                                            row.stage4};
}

void WallConfig::ApplyToBlocks() const {
    WallTuning& tuning = WallTuning::Current();
    WallTuning::SetStarterWidthScale(starterWidthScale);
    WallTuning::SetOtherWidthScale(otherWidthScale);
    tuning.MetalCourseSpan = std::clamp(metalCourseSpan, 1, 2);
    tuning.WoodMinPiece = woodMinPiece;
    SetStage(WallMaterial::Wood, stageThresholdsWood);
    SetStage(WallMaterial::Brick, stageThresholdsBrick);
    SetStage(WallMaterial::Metal, stageThresholdsMetal);

    tuning.RifleDamage = rifleDamage;
    tuning.ShotgunPelletDamage = shotgunPelletDamage;
    tuning.ShotgunSplashRadius = shotgunSplashRadius;
    tuning.ShotgunSplashFactor = shotgunSplashFactor;
    tuning.RocketDamage = rocketDamage;
    tuning.RocketRadius = rocketRadius;
    tuning.RocketMinFalloff = rocketMinFalloff;
    tuning.BrickChunkChance = {brickChunkChanceRifle, brickChunkChanceShotgun};
    tuning.BrickChunkExtraMin = brickChunkExtraMin;
    tuning.BrickChunkExtraMax = brickChunkExtraMax;
    tuning.ChipFallProb = {chipFallProbWood, chipFallProbBrick, chipFallProbMetal};
    tuning.ChipFallMinDamage = chipFallMinDamage;
    tuning.BoardFallProb = boardFallProb;

    tuning.Feel = feel;
    tuning.PushPerHit = pushPerHit;
    tuning.NeighbourPush = neighbourPush;
    tuning.RecessDarken = recessDarken;
    tuning.TiltPerHit = tiltPerHit;
    tuning.MaxTilt = maxTilt;
    tuning.SingleHitPushFloor = singleHitPushFloor;
    tuning.MaxPushDepth = maxPushDepth;
}

void WallConfig::ApplyToOpponents() const {
    WallTuning& tuning = WallTuning::Current();
    tuning.BotStarterMatches = botStarterMatches;
    tuning.BotPointsPerArena = botPointsPerArena;
    tuning.BotBoostPoints = botBoostPoints;
    tuning.BotBoostFirstMatch = botBoostFirstMatch;
    tuning.BotBoostPeriod = botBoostPeriod;
    tuning.BotExpandChance = botExpandChance;
    tuning.BotExpandChanceStep = botExpandChanceStep;
    tuning.BotExpandChanceMin = botExpandChanceMin;
    tuning.BotMinSizeRatio = botMinSizeRatio;
}

void WallConfig::ApplyToEconomy() const {
    WallEconomy& economy = WallEconomy::Current();
    economy.ColumnsPerSide = std::clamp(columnsPerSide, 3, 5);
    WallEconomy::SetLevels(levelEconomy);
    economy.CostRowTop = costRowTop;
    if (costDist.size() == economy.CostDist.size())
        std::ranges::copy(costDist, economy.CostDist.begin());
    else
        Log::Error(Format("[Wall] WallConfig.costDist needs {0} values (starter, window, outer, outer2, outer3)",
                          economy.CostDist.size()));
    economy.CostRound = std::max(1, costRound);
    economy.CostMultiplier = costMultiplier;
    economy.TimerMultiplier = timerMultiplier;
    economy.RvTimeFraction = rvTimeFraction;
    economy.UnlockAfterMatches = unlockAfterMatches;
    economy.AdjacencyNeedState = adjacencyNeedState;
    economy.UnlockLeagueWindow = unlockLeagueWindow;
    economy.UnlockLeagueOuterBottom = unlockLeagueOuterBottom;
    economy.UnlockLeagueOuterTop = unlockLeagueOuterTop;
}

}  // namespace game
