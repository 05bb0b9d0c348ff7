/*
 * Reads slots and their options out of attribute groups and gathers the ids of both.
 */
#include "game/items/customizations/customizations_config.h"

#include "game/core/attributes/tags.h"
#include "game/core/ids/uid_attribute.h"

namespace game {

REGISTER(CustomizationOptionData)
REGISTER(CustomizationData)
REGISTER(CustomizationsConfig)

void CustomizationOptionData::Describe(Fields<CustomizationOptionData>& fields) { DescribeAttributes(fields); }

const UID& CustomizationOptionData::Id() const {
    const auto* id = GetAttribute<StaticsTag, UIDAttribute>();
    return id ? id->Value() : UID::Empty;
}

std::shared_ptr<Attribute> CustomizationOptionData::CopyInstance() const {
    // Builds a shared_ptr that points to this option but owns nothing, so dropping it never
    // deletes the option. It must not outlive the config.
    return {std::shared_ptr<void>(), const_cast<CustomizationOptionData*>(this)};
}

std::vector<std::shared_ptr<CustomizationOptionData>> CustomizationData::GetOptions() const {
    return GetAttributes<StaticsTag, CustomizationOptionData>();
}

void CustomizationsConfig::Describe(Fields<CustomizationsConfig>& fields) {
    FIELDS(_customizationDatabaseKey, _customizationsInitOptions);
}

std::vector<UIDInfo> CustomizationsConfig::GetIds() const {
    std::vector<UIDInfo> ids = BaseConfigWithIds::GetIds();
    // The base class supplies the slot ids; each option follows with its slot's name and a pointer
    // to itself.
    for (const auto& slot : Datas())
        for (const auto& option : slot->GetOptions()) ids.emplace_back(option->Id(), slot->Id().Name(), option.get());
    return ids;
}

}  // namespace game
