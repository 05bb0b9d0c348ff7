#pragma once
// Notes in content/configs/ab_tests.json on which numbers of items and units a test changes. They are for designers.
#include <string>
#include <vector>

#include "game/core/ids/uid.h"
#include "game/services/ab_tests/ab_test_manager.h"

namespace game {

class ItemsConfig;
class UnitsConfig;

class ABTestOverrideAttributeValueInfo {
public:
    static void Describe(Fields<ABTestOverrideAttributeValueInfo>& fields);

    // Each is none when its text names no class.
    const Type* SelectedTagType() const;
    const Type* SelectedAttributeType() const;

    float Value = 0;

private:
    std::string _selectedTagType = "StaticsTag";
    std::string _selectedAttributeType = "HealthAttribute";
};

class ItemOverrideInfo : public IOverrideInfo {
    REFLECTED(ItemOverrideInfo, IOverrideInfo)
    static void Describe(Fields<ItemOverrideInfo>& fields);

public:
    UIDRef<ItemsConfig> ItemId;
    std::vector<ABTestOverrideAttributeValueInfo> ItemOverrides;
};

class UnitOverrideInfo : public IOverrideInfo {
    REFLECTED(UnitOverrideInfo, IOverrideInfo)
    static void Describe(Fields<UnitOverrideInfo>& fields);

public:
    UIDRef<UnitsConfig> ItemId;
    std::vector<ABTestOverrideAttributeValueInfo> ItemOverrides;
};

}  // namespace game
