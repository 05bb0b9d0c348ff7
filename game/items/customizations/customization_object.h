#pragma once
#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/core/ids/uid.h"
#include "game/services/assets/asset_contract.h"

namespace game {

class AssetsManager;
class CustomizationsConfig;
class CustomizationsManager;

// The component shows the look of the option that is selected in one slot. It shows nothing until the selection
// changes while it is enabled, or until somebody calls Display.
class CustomizationObject : public Component {
    REFLECTED(CustomizationObject, Component)
    static void Describe(Fields<CustomizationObject>& fields);

public:
    const UIDRef<CustomizationsConfig>& CustomizationDataId() const { return _customizationDataId; }

    // Replaces the view with that of the selected option. The view stays when the option has no look.
    Task<> Display();

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_customizationsManager, _assetsManager); }

    Ref<Transform> _customizationViewContainer;  // the parent of the view
    UIDRef<CustomizationsConfig> _customizationDataId;

    CustomizationsManager* _customizationsManager = nullptr;
    AssetsManager* _assetsManager = nullptr;
    AddressableInstantiateContract<SceneObject> _customizationViewContract;  // that was last requested
    Ref<SceneObject> _customizationViewObject;
    int _requests = 0;
};

}  // namespace game
