/*
 * Gives a menu test short ways to read definitions, amounts and worn items from the game's
 * managers and to set what the player owns.
 */
#pragma once
// The real menu, for a player whose cards and coins the test decides.
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/tokens/tokens_manager.h"
#include "tests/game/screens/menu_test.h"

namespace game {

struct GearTest : MenuTest {
    static constexpr int32_t Coins = Constants::SoftCurrencyId;
    static constexpr int32_t Kestrel = UID::Hash("Kestrel"), PlateVest = UID::Hash("PlateVest");

    ItemData& DataOf(int32_t itemId) { return *Get<ItemsManager>().GetItemData(itemId); }
    int32_t AmountOf(int32_t itemId) { return Get<InventoriesManager>().GetItemAmount(itemId); }
    // The amount is absolute, since SetItemAmount overrides the one copy that AddItem brought:
    // owning 5 twice leaves 5. With 0 the item has still been added once before its count drops.
    void Own(int32_t itemId, int32_t amount = 1) {
        Get<InventoriesManager>().AddItem(itemId, 1, "test");
        Get<InventoriesManager>().SetItemAmount(itemId, amount, "test");
    }
    template <class Slot>
    int32_t Worn() {
        return Get<EquipmentsManager>().GetEquippedItemId(TypeOf<Slot>());
    }
};

}  // namespace game
