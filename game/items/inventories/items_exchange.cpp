#include "game/items/inventories/items_exchange.h"

#include "engine/base/register.h"

namespace game {
REGISTER(ItemsProviderAttribute)
REGISTER(ItemsReceiverAttribute)
}  // namespace game
