#pragma once
#include <set>
#include <string>

#include "game/core/ids/base_config_with_ids.h"

namespace game {

// Something that has levels: how many, what each costs and changes.
class UpgradeData : public AttributableScriptableData {
    REFLECTED(UpgradeData, AttributableScriptableData)
};

class UpgradeConfig : public BaseConfigWithIds<UpgradeData> {
    REFLECTED(UpgradeConfig, BaseConfigWithIds<UpgradeData>)
    static void Describe(Fields<UpgradeConfig>& fields);

public:
    std::string UpgradeDatabaseKey = "Upgrades";
    Map<UIDRef<UpgradeConfig>, int32_t> StartingUpgradeLevel;  // of a new player

    UpgradeData* GetUpgradeData(int32_t upgradeId) const { return GetData(upgradeId); }  // or none
    // The ids of the entries that carry TempUpgradeAttribute.
    std::set<int32_t> GetTempUpgrades() const;
};

}  // namespace game
