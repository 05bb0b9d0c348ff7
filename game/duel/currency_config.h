#pragma once
// The config of what can be picked up in a duel: what lies where, and how much it gives.
#include <string>
#include <vector>

#include "engine/base/map.h"
#include "engine/content/asset.h"
#include "game/core/utilities/weighted_random.h"
#include "game/duel/collectable_type.h"

namespace game {

struct CurrencySettings {
    static void Describe(Fields<CurrencySettings>& fields);

    int32_t MinWinsRequired = 0;       // The player must have won so often before there are gems at all.
    int32_t MatchInterval = 0;         // After so many victories there are gems again, until he wins the next duel.
    int32_t LimitAmountPerMatch = 0;   // the most gems that he can pick up in a duel
    int32_t PickableLimitPerTurn = 0;  // the most pickups of gems in a turn
    int32_t MinDropAmount = 0, MaxDropAmount = 0;  // gems of one pickup; all maxima are exclusive, here and below

    int32_t Soft1MinDropAmount = 0, Soft1MaxDropAmount = 0;  // Money1
    int32_t Soft2MinDropAmount = 0, Soft2MaxDropAmount = 0;  // Money2
    int32_t HP1RestorePercent = 0;                           // Pill, in percent of the full health
    int32_t HP2RestorePercent = 0;                           // Heart, the same
};

// A stretch of the x axis on which pickups stand, in metres.
struct SpawnZone {
    static void Describe(Fields<SpawnZone>& fields);

    float MinPosition = 0;
    float MaxPosition = 0;
};

struct WeightedCollectable : WeightedItem {
    static void Describe(Fields<WeightedCollectable>& fields);

    Legacy::CollectableType Id = Legacy::CollectableType::Bullet;
};

struct SpawnCollectablesSettings {
    static void Describe(Fields<SpawnCollectablesSettings>& fields);

    std::vector<SpawnZone> SpawnZones;
    // What can lie at a point, by its number. Each zone has one point for each number, and 0 is nearest to the middle.
    Map<int32_t, std::vector<WeightedCollectable>> PointCollectables;
    Map<Legacy::CollectableType, int32_t> MaxAmount;  // the most at once; what is not named has no limit
    int32_t TotalAmmoAmount = 0;                      // the most cartridges of all kinds at once; 0 means no limit
};

class CurrencyConfig : public Asset {
    REFLECTED(CurrencyConfig, Asset)
    static void Describe(Fields<CurrencyConfig>& fields);

public:
    std::string CurrencyManagerDatabaseKey = "CurrencyManagerId";
    CurrencySettings Settings;
    game::SpawnCollectablesSettings SpawnCollectablesSettings;
};

}  // namespace game
