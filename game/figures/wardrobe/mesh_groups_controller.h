#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "game/core/ids/uid.h"

namespace game {

class ItemsConfig;
class ItemsManager;

// For authoring: rewrites which triangle groups of the body the definition of one garment hides and shows.
class MeshGroupsController : public Component {
    REFLECTED(MeshGroupsController, Component)
    static void Describe(Fields<MeshGroupsController>& fields);

public:
    // A list for which the definition has no attribute is skipped. No event is raised.
    void SetGroups(std::vector<std::string> hideIds, std::vector<std::string> overrideIds);

private:
    void Construct(Needs needs) { needs(_itemsManager); }

    UIDRef<ItemsConfig> _data;
    const ItemsManager* _itemsManager = nullptr;
};

class ChestGroupsController : public MeshGroupsController {
    REFLECTED(ChestGroupsController, MeshGroupsController)
};
class PantsGroupsController : public MeshGroupsController {
    REFLECTED(PantsGroupsController, MeshGroupsController)
};
class BootsGroupsController : public MeshGroupsController {
    REFLECTED(BootsGroupsController, MeshGroupsController)
};

}  // namespace game
