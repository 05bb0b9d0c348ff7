#include "game/duel/currency_config.h"

#include "engine/base/register.h"

namespace game {
REGISTER(CurrencyConfig)

void CurrencySettings::Describe(Fields<CurrencySettings>& fields) {
    fields("MinWinsRequired", &CurrencySettings::MinWinsRequired)("MatchInterval", &CurrencySettings::MatchInterval);
    fields("LimitAmountPerMatch", &CurrencySettings::LimitAmountPerMatch);
    fields("PickableLimitPerTurn", &CurrencySettings::PickableLimitPerTurn);
    fields("MinDropAmount", &CurrencySettings::MinDropAmount)("MaxDropAmount", &CurrencySettings::MaxDropAmount);
    fields("Soft1MinDropAmount", &CurrencySettings::Soft1MinDropAmount);
    fields("Soft1MaxDropAmount", &CurrencySettings::Soft1MaxDropAmount);
    fields("Soft2MinDropAmount", &CurrencySettings::Soft2MinDropAmount);
    fields("Soft2MaxDropAmount", &CurrencySettings::Soft2MaxDropAmount);
    fields("HP1RestorePercent", &CurrencySettings::HP1RestorePercent);
    fields("HP2RestorePercent", &CurrencySettings::HP2RestorePercent);
}

void SpawnZone::Describe(Fields<SpawnZone>& fields) {
    fields("MinPosition", &SpawnZone::MinPosition)("MaxPosition", &SpawnZone::MaxPosition);
}

void WeightedCollectable::Describe(Fields<WeightedCollectable>& fields) {
    fields("_id", &WeightedCollectable::Id);
    DescribeWeight(fields);
}

void SpawnCollectablesSettings::Describe(Fields<SpawnCollectablesSettings>& fields) {
    fields("SpawnZones", &SpawnCollectablesSettings::SpawnZones);
    fields("PointCollectables", &SpawnCollectablesSettings::PointCollectables);
    fields("MaxAmount", &SpawnCollectablesSettings::MaxAmount);
    fields("TotalAmmoAmount", &SpawnCollectablesSettings::TotalAmmoAmount);
}

void CurrencyConfig::Describe(Fields<CurrencyConfig>& fields) {
    fields("CurrencyManagerDatabaseKey", &CurrencyConfig::CurrencyManagerDatabaseKey);
    fields("_settings", &CurrencyConfig::Settings);
    fields("_spawnCollectablesSettings", &CurrencyConfig::SpawnCollectablesSettings);
}

}  // namespace game
