#pragma once
#include "game/core/ids/base_config_with_ids.h"

namespace game {

// The definition of an item: what it is called, how it looks, what it can do, what it costs.
class ItemData : public AttributableScriptableData {
    REFLECTED(ItemData, AttributableScriptableData)
public:
    // Other content refers to an item by its name in the catalogue.
    static ItemData* FindByName(std::string_view name) {
        return Cast<ItemData>(&FromReference("configs/items#" + std::string(name)));
    }
};

class ItemsConfig : public BaseConfigWithIds<ItemData> {
    REFLECTED(ItemsConfig, BaseConfigWithIds<ItemData>)
};

}  // namespace game
