/*
 * Writes two lists of triangle group names into the item definition that its field names, which
 * the garment handlers read when they cover the body.
 */
#include "game/figures/wardrobe/mesh_groups_controller.h"

#include "engine/base/register.h"
#include "game/core/attributes/tags.h"
#include "game/items/items_manager.h"
#include "game/items/look_attributes.h"

namespace game {
REGISTER(MeshGroupsController)
REGISTER(ChestGroupsController)
REGISTER(PantsGroupsController)
REGISTER(BootsGroupsController)

void MeshGroupsController::Describe(Fields<MeshGroupsController>& fields) { FIELDS(_data); }

void MeshGroupsController::SetGroups(std::vector<std::string> hideIds, std::vector<std::string> overrideIds) {
    const ItemData* item = _itemsManager->GetItemData(_data);
    if (!item) return;
    // The item is const, but its attribute is not: the change lands in the definition itself, not
    // in a copy.
    if (auto* hidden = item->GetAttribute<StaticsTag, MeshGroupIdsAttribute>()) hidden->SetValue(std::move(hideIds));
    if (auto* shown = item->GetAttribute<StaticsTag, OverrideMeshGroupIdsAttribute>())
        shown->SetValue(std::move(overrideIds));
}

}  // namespace game
