/*
 * Steps through the options of one customization slot. The object is displayed once at the start;
 * after that, each push of the button reads the slot's present choice from the manager and writes
 * the next one back. The component keeps no index of its own, so a choice made elsewhere is taken
 * into account.
 */
#include <algorithm>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/controls.h"
#include "game/items/customizations/customization_object.h"
#include "game/items/customizations/customizations_manager.h"

namespace game {

// Shows the CustomizationObject on its own object, and selects the slot's next option when the button is pressed.
class CustomizationSample : public Component {
    REFLECTED(CustomizationSample, Component)
    static void Describe(Fields<CustomizationSample>& fields) { FIELDS(_nextButton); }

    void Construct(Needs needs) { needs(_customizationsManager); }
    void OnStart() override {
        GetComponent<CustomizationObject>()->Display().Forget();
        WhileAlive(_nextButton->OnPushed.Subscribe([this] { SelectNext(); }));
    }
    void SelectNext() {
        const int32_t slotId = GetComponent<CustomizationObject>()->CustomizationDataId();
        const auto options = _customizationsManager->GetCustomizationData(slotId)->GetOptions();
        const auto* selected = _customizationsManager->GetCustomizationOptionData(slotId);
        // Options are compared by address, so the selected one must be the very object in the
        // list, not an equal copy.
        const auto found = std::ranges::find_if(options, [&](const auto& option) { return option.get() == selected; });
        // The remainder leads from the last option back to the first: with 3 options and index 2
        // selected, (2 + 1) % 3 gives 0. The slot needs at least one option.
        const size_t next = (found - options.begin() + 1) % options.size();
        _customizationsManager->SetCustomizationOption(slotId, options[next]->Id());
    }

    Ref<PushButton> _nextButton;
    CustomizationsManager* _customizationsManager = nullptr;
};
REGISTER(CustomizationSample)

}  // namespace game
