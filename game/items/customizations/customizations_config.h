#pragma once
// A customization is a cosmetic choice outside the equipment: a slot with a list of options, of which one is selected.
#include <string>

#include "game/core/ids/base_config_with_ids.h"

namespace game {

// An option is an attribute, so that its slot can list it. Its own StaticsTag group holds its UIDAttribute, and an
// ObjectificationAttribute when it has a look.
class CustomizationOptionData : public Attribute, public IAttributable {
    REFLECTED(CustomizationOptionData, Attribute, IAttributable)
    static void Describe(Fields<CustomizationOptionData>& fields);

public:
    const UID& Id() const;  // UID::Empty when it has none

    // An option is shared and never copied. The config remains its owner.
    void SetInstance(const Attribute& other) override { OnChanged.Raise(other); }
    std::shared_ptr<Attribute> CopyInstance() const override;
};

// A slot lists its options in its StaticsTag group.
class CustomizationData : public AttributableScriptableData {
    REFLECTED(CustomizationData, AttributableScriptableData)
public:
    std::vector<std::shared_ptr<CustomizationOptionData>> GetOptions() const;
};

class CustomizationsConfig : public BaseConfigWithIds<CustomizationData> {
    REFLECTED(CustomizationsConfig, BaseConfigWithIds<CustomizationData>)
    static void Describe(Fields<CustomizationsConfig>& fields);

public:
    using Reference = UIDRef<CustomizationsConfig>;  // to a slot or to an option

    const std::string& CustomizationDatabaseKey() const { return _customizationDatabaseKey; }
    // The option that a new player has in each slot.
    const Map<Reference, Reference>& CustomizationsInitOptions() const { return _customizationsInitOptions; }

    // Returns the ids of the slots and of their options.
    std::vector<UIDInfo> GetIds() const override;

private:
    std::string _customizationDatabaseKey;
    Map<Reference, Reference> _customizationsInitOptions;
};

}  // namespace game
