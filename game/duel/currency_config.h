#pragma once
// What lies about in a duel, where, and how much it is worth.
#include <string>
#include <vector>

#include "engine/base/map.h"
#include "engine/content/asset.h"
#include "game/core/utilities/weighted_random.h"
#include "game/duel/collectable_type.h"

namespace game {

struct CurrencySettings {
    static void Describe(Fields<CurrencySettings>& fields);

    // Gems lie about once the player has won so often, then in one duel after each so many victories.
    int32_t MinWinsRequired = 0;
    int32_t MatchInterval = 0;
    int32_t LimitAmountPerMatch = 0;               // of gems picked up
    int32_t PickableLimitPerTurn = 0;              // pickups of gems
    int32_t MinDropAmount = 0, MaxDropAmount = 0;  // of one pickup; the maximum itself is left out, here and below

    int32_t Soft1MinDropAmount = 0, Soft1MaxDropAmount = 0;  // Money1
    int32_t Soft2MinDropAmount = 0, Soft2MaxDropAmount = 0;  // Money2
    int32_t HP1RestorePercent = 0;                           // Pill: of the full health
    int32_t HP2RestorePercent = 0;                           // Heart
};

// Along the x axis, metres. Pickups stand between its ends.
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
    // By the number of a point, which each zone has; 0 is the one nearest to the middle.
    Map<int32_t, std::vector<WeightedCollectable>> PointCollectables;
    Map<Legacy::CollectableType, int32_t> MaxAmount;  // at once; without limit when it isn't named
    int32_t TotalAmmoAmount = 0;                      // of all cartridges at once; 0: without limit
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
