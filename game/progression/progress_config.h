#pragma once
#include <string>

#include "game/core/attributable_asset.h"
#include "game/core/numeric_attributes.h"

namespace game {

ATTRIBUTE(ExperienceRequired, FloatAttribute)  // from this level to the next one

// The player's levels: how long they are, how many there are, what each brings.
class ProgressData : public AttributableScriptableData {
    REFLECTED(ProgressData, AttributableScriptableData)
};

class ProgressConfig : public Asset {
    REFLECTED(ProgressConfig, Asset)
    static void Describe(Fields<ProgressConfig>& fields);

public:
    std::shared_ptr<game::ProgressData> ProgressData;
    std::string ProgressDatabaseKey = "ProgressDatabaseKey";
};

}  // namespace game
