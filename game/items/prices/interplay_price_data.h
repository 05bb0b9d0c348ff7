#pragma once
#include "game/items/inventories/items_container.h"
#include "game/items/prices/price.h"

namespace game {

// The price of an object in the world, and the container that pays it. Views get it boxed in a DataRef.
struct InterplayPriceData {
    Ref<IItemsContainer> ItemsContainer;
    std::shared_ptr<IPrice> ItemsPrice;
};

}  // namespace game
