#pragma once
#include "engine/scene/container.h"
#include "game/items/customizations/customizations_config.h"

namespace game {

class DatabaseManager;

// The manager knows which option the player has selected in each customization slot, and saves it.
class CustomizationsManager : public Object, public IInitializable {
    REFLECTED(CustomizationsManager, Object, IInitializable)
public:
    Event<int32_t, int32_t> OnCustomizationOptionChanged{Failures::Logged};  // the slot's id, the option's id

    // A player with a save gets no initial options, not even for slots that his save lacks.
    void Initialize() override;

    CustomizationData* GetCustomizationData(int32_t slotId) const;  // or none
    // Returns the selected option. It is none when the slot is unknown, has no selection or no longer has that option.
    CustomizationOptionData* GetCustomizationOptionData(int32_t slotId) const;
    // Neither id is checked against the config.
    void SetCustomizationOption(int32_t slotId, int32_t optionId);
    void ProvideCustomizationsOptionsToDatabase();

private:
    using Selection = Map<int32_t, int32_t>;  // the option of each slot

    void Construct(Needs needs);

    const CustomizationsConfig* _customizationsConfig = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    Map<int32_t, CustomizationData*> _customizationsData;
    Selection _customizationsOptions;
};

}  // namespace game
