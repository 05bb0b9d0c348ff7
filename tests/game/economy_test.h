/*
 * Sets up the services that handle items, money, equipment, upgrades and rewards on small
 * configurations written out as JSON, so that tests know each number they rely on. The
 * configurations are members and exist before the constructor body hands them to their managers.
 * The constructor adds services but doesn't start them, so a deriving test can still adjust a
 * configuration first. The JSON texts refer to each other by name, and a renamed item, token or
 * slot has to change in all of them.
 */
#pragma once
// The services of what a player owns, with a small content of their own.
#include "game/core/formulas/attribute_formula_manager.h"
#include "game/core/ids/constants.h"
#include "game/items/equipment/equipments_config.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/equipment/units_manager.h"
#include "game/items/inventories/inventories_config.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/items/prices/price_handlers.h"
#include "game/items/prices/purchase_protection.h"
#include "game/items/rewards/reward_handlers.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/progression/leagues/leagues_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/device/notifications_manager.h"
#include "game/services/events/events_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/tokens/tokens_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {

struct EconomyTest : GameTest {
    static constexpr int32_t Coins = Constants::SoftCurrencyId, Gems = Constants::HardCurrencyId;
    // Temp has no entry in itemsConfig, unlike the other four.
    static constexpr int32_t Oak = UID::Hash("Oak"), Elm = UID::Hash("Elm"), Ash = UID::Hash("Ash"),
                             Vest = UID::Hash("Vest"), Temp = UID::Hash("Temp");

    // A new player owns 500 coins and one Oak. The inventory's name, "Base", is the one that
    // equipmentsConfig refers to.
    std::shared_ptr<InventoriesConfig> inventoriesConfig = Authored<InventoriesConfig>(R"({
        "_inventoryDatabaseKey": "Inventories", "_initialItems": {
        "Base": [ { "ItemIdRef": "SoftCurrencyId", "Amount": 500 }, { "ItemIdRef": "Oak", "Amount": 1 } ] } })");
    // Oak and Vest have fractions in their power, which shows where a sum is rounded: 10.2 + 5.5
    // is 15.7, while the parts cut off first give 15. Elm alone carries a token, which
    // tokensConfig must know. Vest has no upgrade key.
    std::shared_ptr<ItemsConfig> itemsConfig = Authored<ItemsConfig>(R"({ "entries": {
        "SoftCurrencyId": {},
        "HardCurrencyId": {},
        "Oak": { "StaticsTag": { "WeaponTypeAttribute": {}, "UpgradeKeyAttribute": "Oak",
                                 "AreaLevelRestrictionAttribute": 0 },
                 "CharacteristicsTag": { "PowerAttribute": 10.2, "DamageAttribute": 10, "AimStabilityAttribute": 50 } },
        "Elm": { "StaticsTag": { "WeaponTypeAttribute": {}, "UpgradeKeyAttribute": "Elm", "TokenIdAttribute": "HasElm",
                                 "AreaLevelRestrictionAttribute": 0 },
                 "CharacteristicsTag": { "PowerAttribute": 50 } },
        "Ash": { "StaticsTag": { "ShotgunTypeAttribute": {}, "UpgradeKeyAttribute": "Ash",
                                 "AreaLevelRestrictionAttribute": 0 },
                 "CharacteristicsTag": { "PowerAttribute": 50 } },
        "Vest": { "StaticsTag": { "ChestTypeAttribute": {} }, "CharacteristicsTag": { "PowerAttribute": 5.5 } } } })");
    // Leads from an item's type to the slot it fills, so a Vest goes to ChestAttribute. The player
    // starts with Oak in hand and two empty slots. The opponent has no slot for the chest.
    std::shared_ptr<EquipmentsConfig> equipmentsConfig = Authored<EquipmentsConfig>(R"({
        "_equipmentsInventoryId": "Base",
        "_defaultEquipmentAttributes": { "MainWeaponAttribute": "Oak", "ShotgunWeaponAttribute": {}, "ChestAttribute": {} },
        "_defaultEnemyEquipmentAttributes": { "MainWeaponAttribute": "Oak", "ShotgunWeaponAttribute": {} },
        "_equipmentAttributes": { "WeaponTypeAttribute": "MainWeaponAttribute",
                                  "ShotgunTypeAttribute": "ShotgunWeaponAttribute",
                                  "ChestTypeAttribute": "ChestAttribute" },
        "_playerPowerCalculatorAttributes": [ "MainWeaponAttribute", "ShotgunWeaponAttribute", "ChestAttribute" ] })");
    // The health has a fraction too, so a test can tell whether it was rounded.
    std::shared_ptr<UnitsConfig> unitsConfig = Authored<UnitsConfig>(R"({ "entries": {
        "Player": { "StaticsTag": { "PlayerTypeAttribute": {} }, "CharacteristicsTag": { "HealthAttribute": 100.7 } } } })");
    std::shared_ptr<TokensConfig> tokensConfig = Authored<TokensConfig>(
        R"({ "_tokensDatabaseKey": "Tokens", "entries": { "HasElm": {}, "GetShotgunTokenId": {} } })");
    // Elm begins at level 1 of 2 and has one upgrade left, which brings a test to the limit
    // quickly. Endless has no highest level at all.
    std::shared_ptr<UpgradeConfig> upgradeConfig = Authored<UpgradeConfig>(R"({ "StartingUpgradeLevel": { "Elm": 1 },
        "entries": { "Oak": { "StaticsTag": { "MaxLevelAttribute": 5 } }, "Elm": { "StaticsTag": { "MaxLevelAttribute": 2 } },
                     "Ash": { "StaticsTag": { "MaxLevelAttribute": 5 } }, "Endless": {} } })");
    // One arena with nothing but default values is enough for the manager to have a current one.
    std::shared_ptr<ArenaConfig> arenaConfig = Authored<ArenaConfig>(R"({ "_arenasInfo": [ {} ] })");
    std::shared_ptr<EnemyProfileConfig> opponentsConfig =
        Authored<EnemyProfileConfig>(R"({ "entries": { "Yard": {} } })");
    // Nothing is filled in here, but the objects must exist, because the constructor dereferences
    // them.
    std::shared_ptr<CasesConfig> casesConfig = Make<CasesConfig>();
    std::shared_ptr<ProgressConfig> progressConfig = Make<ProgressConfig>();

    // Managers with a configuration are added one by one with a reference to it. The rest need no
    // argument and go through AddAll in groups.
    EconomyTest() {
        AddAll<GameManager, DatabaseManager, AttributeFormulaManager>();
        Add<TokensManager>(*tokensConfig);
        Add<ItemsManager>(*itemsConfig);
        Add<UnitsManager>(*unitsConfig);
        Add<InventoriesManager>(*inventoriesConfig);
        Add<EquipmentsManager>(*equipmentsConfig);
        Add<UpgradeManager>(*upgradeConfig);
        Add<ArenaManager>(*arenaConfig);
        Add<CasesManager>(*casesConfig);
        Add<EnemyProfileManager>(*opponentsConfig);
        AddAll<EventsManager, RewardsManager, PurchasesManager, PurchaseProtection>();
        Add<ProgressManager>(*progressConfig);
        AddAll<AnalyticsManager, NotificationsManager, LeaguesManager>();
        AddAll<ItemRewardHandler, TokenRewardHandler, CaseRewardHandler, ComplexRewardHandler>();
        AddAll<ItemPriceHandler, VoidPriceHandler, ComplexPriceHandler>();
    }

    // Adds the services from left to right. The name hides the AddAll of GameTest in this fixture,
    // so a call without types adds nothing.
    template <class... Services>
    void AddAll() {
        (Add<Services>(), ...);
    }

    InventoriesManager& Inventories() { return Get<InventoriesManager>(); }
    int32_t AmountOf(int32_t itemId) { return Inventories().GetItemAmount(itemId); }
    // Returns whether the reward was accepted and leaves the check to the test, so refusals can be
    // tested as well.
    bool Receive(std::shared_ptr<IReward> reward, RewardSource source = InventoryRewardSource()) {
        return Get<RewardsManager>().TryReceive(std::move(reward), source).GetResult();
    }
};

}  // namespace game
