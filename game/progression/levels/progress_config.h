#pragma once
#include <string>

#include "game/core/attributes/attributable_asset.h"
#include "game/core/attributes/numeric_attributes.h"

namespace game {

ATTRIBUTE(ExperienceRequired, FloatAttribute)  // from this level to the next one

// The player's levels: how long they are, how many there are, what each brings.
class ProgressData : public AttributableScriptableData {
    REFLECTED(ProgressData, AttributableScriptableData)
};

// The levels from which the special ammunition is meant to be used. Designers keep them here; no rule reads them.
struct ProgressSettings {
    static void Describe(Fields<ProgressSettings>& fields);

    int32_t ShotgunAmmoRequiredLevel = 0;
    int32_t MissileAmmoRequiredLevel = 0;
};

class ProgressConfig : public Asset {
    REFLECTED(ProgressConfig, Asset)
    static void Describe(Fields<ProgressConfig>& fields);

public:
    std::shared_ptr<game::ProgressData> ProgressData;
    game::ProgressSettings ProgressSettings;
    std::string ProgressDatabaseKey = "ProgressDatabaseKey";
};

}  // namespace game
