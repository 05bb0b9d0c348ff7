/*
 * Binds the fields of the currency config and its nested structs to the keys under which they are
 * read. Where a key differs from the member's name, it is written out by hand.
 */
#include "game/duel/currency_config.h"

#include "engine/base/register.h"

namespace game {
REGISTER(CurrencyConfig)

void CurrencySettings::Describe(Fields<CurrencySettings>& fields) {
    FIELDS(MinWinsRequired, MatchInterval, LimitAmountPerMatch, PickableLimitPerTurn, MinDropAmount, MaxDropAmount);
    FIELDS(Soft1MinDropAmount, Soft1MaxDropAmount, Soft2MinDropAmount, Soft2MaxDropAmount, HP1RestorePercent);
    FIELDS(HP2RestorePercent);
}

void SpawnZone::Describe(Fields<SpawnZone>& fields) { FIELDS(MinPosition, MaxPosition); }

void WeightedCollectable::Describe(Fields<WeightedCollectable>& fields) {
    // The keys are data: renaming one here without changing the config cuts the member off from
    // its value.
    fields("_id", &WeightedCollectable::Id);
    DescribeWeight(fields);
}

void SpawnCollectablesSettings::Describe(Fields<SpawnCollectablesSettings>& fields) {
    FIELDS(SpawnZones, PointCollectables, MaxAmount, TotalAmmoAmount);
}

void CurrencyConfig::Describe(Fields<CurrencyConfig>& fields) {
    FIELDS(CurrencyManagerDatabaseKey);
    fields("_settings", &CurrencyConfig::Settings);
    fields("_spawnCollectablesSettings", &CurrencyConfig::SpawnCollectablesSettings);
}

}  // namespace game
