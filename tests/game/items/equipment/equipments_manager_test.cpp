/*
 * Checks how items go into equipment slots, what listeners hear, what is saved, and how the
 * player's power and best weapon follow from it. The fixture starts the game, gives the player
 * three Elm and then subscribes, so `told` holds what the test itself causes. A slot can be named
 * by its own attribute type or by a type of item that goes into it. Changes run through the
 * manager, which updates the slot, the mark on the owned stack and the saved record.
 */
#include "game/items/equipment/equipments_manager.h"

#include <gmock/gmock.h>

#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/equipments_config.h"
#include "game/items/equipment/equipments_record.h"
#include "game/items/item_attributes.h"
#include "game/progression/upgrades/best_weapon.h"
#include "tests/game/economy_test.h"

namespace game {

using testing::ElementsAre;

struct EquipmentsTest : EconomyTest {
    static constexpr const Type& Rifle = MainWeaponAttribute::type;
    static constexpr const Type& Shotgun = ShotgunWeaponAttribute::type;

    std::vector<std::string> told;
    Subscriptions subscriptions;

    EquipmentsTest() {
        Start();
        Inventories().AddItem(Elm, 3, {});
        const auto tell = [this](const char* what) {
            return [this, what](const EquipmentAttribute& slot, bool isPlayer) {
                // Oak leaving the player's slot reads "off 1" and Elm entering it reads "on 1
                // Elm". The digit is the isPlayer flag, and no item but Elm is named.
                told.push_back(what + std::to_string(isPlayer) + (slot.Value().Id() == Elm ? " Elm" : ""));
            };
        };
        subscriptions.Add(Equipments().OnItemEquipped.Subscribe(tell("on ")));
        subscriptions.Add(Equipments().OnItemUnequipped.Subscribe(tell("off ")));
    }
    EquipmentsManager& Equipments() { return Get<EquipmentsManager>(); }
    bool IsMarked(int32_t item) {
        // The item must be in the inventory, because GetItem gives null for one that isn't.
        return Inventories().GetItem(item)->ContainAttribute<DynamicsTag, SelectedStatusAttribute>();
    }
};

TEST_F(EquipmentsTest, PutOnAndTakeOffWhatThePlayerOwns) {
    EquipmentsManager& equipments = Equipments();
    EXPECT_EQ(equipments.GetEquippedItemId(Rifle), Oak);
    equipments.EquipItem(Rifle, Ash);                      // not owned
    equipments.EquipItem(FakeWeaponAttribute::type, Elm);  // no such slot
    equipments.EquipItem(FaceTypeAttribute(), Elm);        // goes nowhere
    // A refused item must not take Oak off first, so even "off" is absent.
    EXPECT_THAT(told, ElementsAre());
    equipments.EquipItem(WeaponTypeAttribute(), Elm);
    // The old item is announced before the new one, and the slot passed with "off" doesn't hold
    // Elm.
    EXPECT_THAT(told, ElementsAre("off 1", "on 1 Elm"));
    EXPECT_TRUE(IsMarked(Elm));
    EXPECT_TRUE(equipments.CheckEquipped(Elm));
    EXPECT_EQ(equipments.GetEquippedItemByType(WeaponTypeAttribute())->Amount(), 3);

    Restart();
    // The manager is fetched anew from here on, because `equipments` was obtained before the
    // restart.
    EXPECT_EQ(Equipments().GetEquippedItemId(Rifle), Elm);
    Equipments().UnequipItem(WeaponTypeAttribute());
    // Taking the rifle off doesn't leave the slot empty: it goes back to Oak, which a new player
    // starts with.
    EXPECT_EQ(Equipments().GetEquippedItemId(Rifle), Oak);
    EXPECT_FALSE(IsMarked(Elm));
}

TEST_F(EquipmentsTest, AnItemIsPutOnThoughAListenerFails) {
    ExpectError("no figure");
    // The listener fails on the event that comes first, so an exception that got through would
    // leave the change half done, without "on 1 Elm".
    subscriptions.Add(
        Equipments().OnItemUnequipped.Subscribe([](auto&&...) { throw std::runtime_error("no figure"); }));
    Equipments().EquipItem(Rifle, Elm);
    EXPECT_THAT(told, ElementsAre("off 1", "on 1 Elm"));
    EXPECT_EQ(Equipments().GetEquippedItemId(Rifle), Elm);
}

TEST_F(EquipmentsTest, ASlotTellsOfEachNewItem) {
    MainWeaponAttribute slot;
    std::vector<int32_t> items;
    const auto subscription = slot.OnValueChanged.Subscribe([&](int32_t item) { items.push_back(item); });
    // A fresh slot tells even of its first 0, the repeated 7 is silent, and SetInstance below
    // tells of the 9 that it copies in.
    for (const int32_t item : {0, 7, 7, 0}) slot.SetValue(item);
    slot.SetInstance(ShotgunWeaponAttribute(9));
    EXPECT_THAT(items, ElementsAre(0, 7, 0, 9));
}

TEST_F(EquipmentsTest, PowerIsHealthAndWhatIsWorn) {
    Inventories().AddItem(Vest, 1, {});
    Equipments().EquipItem(ChestTypeAttribute(), Vest);
    // The fraction goes only after adding: 116.4 gives 116, while cutting each part first would
    // give 100 + 10 + 5 = 115.
    EXPECT_EQ(Equipments().GetPlayerPower(), 116);  // 100.7 + 10.2 + 5.5
}

TEST_F(EquipmentsTest, ASavedItemThatIsMissingIsSkippedButNotForgotten) {
    const std::string key = Equipments().Config().EquipmentsDatabaseKey();
    const auto getSavedRifle = [&] {
        // Without the flush, the read could miss a change that is still waiting to be written.
        Get<DatabaseManager>().FlushPendingWrites();
        return Get<DatabaseManager>().Receive<EquipmentsRecord>(key)->ToJson()["$values"].GetList().at(0);
    };
    // The type name and the form of the value are pinned exactly, because existing saves are read
    // by them.
    EXPECT_EQ(getSavedRifle()["$type"].GetText(), "Implementations.Equipments.MainWeaponAttribute, Parapet");
    EXPECT_EQ(getSavedRifle()["_value"], Json(Json::Map{{"$type", "UIDRef"}, {"_id", Oak}, {"_name", nullptr}}));

    for (const int32_t missing : {404, Ash}) {  // one that the game lacks, and one that the player doesn't own
        // The hat entry stands first here, yet the rifle is first again after the next save.
        const EquipmentsRecord record{{{"HatAttribute", 1}, {"MainWeaponAttribute", missing}}};
        Get<DatabaseManager>().ProvideImmediatly(key, record);
        Restart();
        EXPECT_EQ(Equipments().GetEquippedItemId(Rifle), Oak);
        EXPECT_THAT(log, testing::HasSubstr("The saved item " + std::to_string(missing)));
        // Changing another slot makes the manager save the record again. The missing id has to
        // survive that, although Oak is in use in its place.
        Equipments().UnequipItem(Shotgun);
        EXPECT_EQ(getSavedRifle()["_value"]["_id"].GetInteger(), missing);
    }
    // A choice by the player does replace the remembered id.
    Equipments().EquipItem(Rifle, Elm);
    EXPECT_EQ(getSavedRifle()["_value"]["_id"].GetInteger(), Elm);
}

TEST_F(EquipmentsTest, TheBestWeaponIsTheFirstOfTheStrongest) {
    const auto findBest = [this](bool isPlayer) {
        const auto best = BestWeapon::Find(isPlayer, Equipments(), Get<ItemsManager>(), Get<EnemyProfileManager>());
        return best ? best->Id() : 0;
    };
    EXPECT_EQ(findBest(true), Oak);
    Inventories().AddItem(Ash, 1, {});
    Equipments().EquipItem(Shotgun, Ash);
    Equipments().EquipItem(Rifle, Elm);
    EXPECT_EQ(findBest(true), Elm);
    Equipments().EnemyEquipItem(ShotgunTypeAttribute(), Ash);
    EXPECT_EQ(findBest(false), Ash);
    // The enemy's weapon isn't taken from the inventory: its amount is 0, although the player owns
    // one Ash.
    EXPECT_EQ(Equipments().GetEnemyEquippedItem(Shotgun)->Amount(), 0);
    // The id 0 empties an enemy's slot. With both weapon slots empty there is no best weapon, and
    // findBest turns that null into 0.
    Equipments().EnemyEquipItem(WeaponTypeAttribute(), 0);
    Equipments().EnemyEquipItem(ShotgunTypeAttribute(), 0);
    EXPECT_EQ(findBest(false), 0);
}

}  // namespace game
