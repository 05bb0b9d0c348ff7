/*
 * Offers a fixture that adds the services for saves, items, units, tokens, rewards, purchases,
 * upgrades and arenas in its constructor, and leaves starting them to the test.
 */
#pragma once
// All that a player owns and reaches, with the real content. Tests add what else they need, then call Start().
#include "game/items/equipments_manager.h"
#include "game/items/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/progression/arena_manager.h"
#include "game/progression/reward_handlers.h"
#include "game/progression/upgrade_manager.h"
#include "game/services/events/events_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/shop/price_handlers.h"
#include "game/shop/purchase_protection.h"
#include "game/tokens/tokens_manager.h"
#include "game/units/units_manager.h"
#include "tests/game/game_test.h"

namespace game {

struct WholeEconomy : GameTest {
    WholeEconomy() {
        // This is also the order in which the services are added, once GameTest's own constructor
        // has run.
        AddAll<GameManager, DatabaseManager, TokensManager, EventsManager, ItemsManager, InventoriesManager,
               UnitsManager, EquipmentsManager, RewardsManager, ItemRewardHandler, TokenRewardHandler,
               ComplexRewardHandler, PurchasesManager, PurchaseProtection, ItemPriceHandler, ComplexPriceHandler,
               UpgradeManager, ArenaManager>();
    }
    // The fold calls Add for one type after another, from left to right.
    template <class... Services>
    void AddAll() {
        (Add<Services>(), ...);
    }
};

}  // namespace game
