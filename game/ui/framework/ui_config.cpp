/*
 * Builds a table from UI class to template out of the entries in the content folders, and answers
 * lookups by exact class. The const lookups fill it on first use, through mutable members, and
 * later ones find it ready.
 */
#include "game/ui/framework/ui_config.h"

#include <utility>

#include "engine/base/log.h"
#include "engine/base/register.h"

namespace game {

REGISTER(UiEntry)
REGISTER(UiConfig)

void UiEntry::Describe(Fields<UiEntry>& fields) { FIELDS(Class, IsSingleton, Layer, Sample); }
void UiElementParameters::Describe(Fields<UiElementParameters>& fields) {
    FIELDS(Contract, IsSingleton, Layer, Sample);
}
void UiConfig::Describe(Fields<UiConfig>& fields) { FIELDS(_folders, _elementsContracts); }

UiElementParameters UiConfig::GetUiElementParameters(const Type& type) const {
    const UiElementParameters* found = GetAll().Find(&type);
    return found ? *found : UiElementParameters();
}

const Map<const Type*, UiElementParameters>& UiConfig::GetAll() const {
    // The flag is set before the folders are read, so they are gone through once, even if that
    // fails midway.
    if (!std::exchange(_isGathered, true))
        for (const std::string& folder : _folders)
            for (const auto& [name, entry] : Content::FindEntries<UiEntry>(folder)) Add(name, *entry);
    return _elementsContracts;
}

void UiConfig::Add(const std::string& templateName, const UiEntry& entry) const {
    // A faulty entry is logged and skipped, and the gathering goes on with the next.
    if (!entry.Class || !entry.Class->IsA(TypeOf<UiElement>()))
        return Log::Error("The entry of " + templateName + " names no class of UI elements");
    // The first template of a class wins: if A and then B name the same class, A stays and B is
    // only logged.
    if (const UiElementParameters* other = _elementsContracts.Find(entry.Class))
        return Log::Error(std::string(entry.Class->name) + " has two templates: " +
                          other->Contract.GetAssetReference().GetName() + " and " + templateName);
    _elementsContracts[entry.Class] = {AddressableInstantiateContract<UiElement>(templateName), entry.IsSingleton,
                                       entry.Layer, entry.Sample};
}

}  // namespace game
