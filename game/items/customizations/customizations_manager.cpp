/*
 * Holds which option is selected in each slot, as a map from slot id to option id. Construct
 * indexes the configured slots, and Initialize fills the map from the saved record or from the
 * initial options. Later changes go through SetCustomizationOption, which tells listeners and
 * queues a save.
 */
#include "game/items/customizations/customizations_manager.h"

#include "game/services/saves/database_manager.h"

namespace game {

REGISTER(CustomizationsManager)

void CustomizationsManager::Construct(Needs needs) {
    needs(_customizationsConfig, _databaseManager);
    for (const auto& slot : _customizationsConfig->Datas())
        if (slot && !slot->Id().IsEmpty()) _customizationsData.Add(slot->Id(), slot.get());
}

void CustomizationsManager::Initialize() {
    const std::string& key = _customizationsConfig->CustomizationDatabaseKey();
    // An existing record is taken as it is, and initial options aren't merged into it.
    if (_databaseManager->Contain(key)) {
        if (const auto saved = _databaseManager->Find<Selection>(key)) _customizationsOptions = *saved;
        return;
    }
    for (const auto& [slot, option] : _customizationsConfig->CustomizationsInitOptions())
        _customizationsOptions[slot.Id()] = option.Id();
    // Without a record, the first slots that the game gets will begin with their initial options for everybody.
    if (!_customizationsOptions.empty()) ProvideCustomizationsOptionsToDatabase();
}

CustomizationData* CustomizationsManager::GetCustomizationData(int32_t slotId) const {
    CustomizationData* const* slot = _customizationsData.Find(slotId);
    return slot ? *slot : nullptr;
}

CustomizationOptionData* CustomizationsManager::GetCustomizationOptionData(int32_t slotId) const {
    const int32_t* selected = _customizationsOptions.Find(slotId);
    const CustomizationData* slot = GetCustomizationData(slotId);
    if (!selected || !slot) return nullptr;
    // A selected id that the slot doesn't list gives nullptr, as does a slot without a selection.
    for (const auto& option : slot->GetOptions())
        if (!option->Id().IsEmpty() && option->Id().Id() == *selected) return option.get();
    return nullptr;
}

void CustomizationsManager::SetCustomizationOption(int32_t slotId, int32_t optionId) {
    // Stored before the event is raised, because listeners such as CustomizationObject read the
    // selection back from here.
    _customizationsOptions[slotId] = optionId;
    OnCustomizationOptionChanged.Raise(slotId, optionId);
    ProvideCustomizationsOptionsToDatabase();
}

void CustomizationsManager::ProvideCustomizationsOptionsToDatabase() {
    _databaseManager->ProvideByQueue(_customizationsConfig->CustomizationDatabaseKey(), _customizationsOptions);
}

}  // namespace game
