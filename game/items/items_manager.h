#pragma once
#include "game/items/items_config.h"

namespace game {

// Finds the definitions of items.
class ItemsManager : public Object {
    REFLECTED(ItemsManager, Object)
public:
    // None for 0 and for an id that no item has: a save may hold items that are no more.
    ItemData* GetItemData(int32_t itemId) const { return _config->GetData(itemId); }
    const std::vector<std::shared_ptr<ItemData>>& GetAllItemData() const { return _config->Datas(); }

private:
    void Construct(Needs needs) { needs(_config); }

    const ItemsConfig* _config = nullptr;
};

}  // namespace game
