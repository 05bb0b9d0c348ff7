#pragma once
#include "game/items/items_config.h"

namespace game {

// Finds the definitions of items.
class ItemsManager : public Object {
    REFLECTED(ItemsManager, Object)
public:
    // Returns null for 0 and for an unknown id, because a save may hold items that no longer exist.
    ItemData* GetItemData(int32_t itemId) const { return _config->GetData(itemId); }
    const std::vector<std::shared_ptr<ItemData>>& GetAllItemData() const { return _config->Datas(); }

private:
    void Construct(Needs needs) { needs(_config); }

    const ItemsConfig* _config = nullptr;
};

}  // namespace game
