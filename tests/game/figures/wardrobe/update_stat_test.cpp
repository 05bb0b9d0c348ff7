/*
 * Checks that a store sums up the power of the worn equipment and follows when a vest is put on
 * and taken off.
 */
#include "engine/scene/scene_object.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/attribute_handler.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/figures/wardrobe/update_stat_from_equipment_handler.h"
#include "tests/game/economy_test.h"

namespace game {

TEST_F(EconomyTest, AStoreAddsUpWhatThePlayerWears) {
    Start();
    Inventories().AddItem(Vest, 1, {});
    SceneObject& view = SceneObject::Create("View");
    // The view stays inactive until the slots and stats are in place, so that the handler becomes
    // active with a complete store.
    view.SetActive(false);
    auto& stats = view.AddComponent<AttributableComponent>();
    stats.AddAttribute<EquipmentsTag, MainWeaponAttribute>();
    stats.AddAttribute<EquipmentsTag, ChestAttribute>();
    stats.AddAttribute<CharacteristicsTag, PowerAttribute>(3.f);
    stats.AddAttribute<CharacteristicsTag, HealthAttribute>(3.f);
    view.AddComponent<UpdateStatFromEquipmentHandler>();
    view.SetActive(true);
    const auto power = [&] { return stats.GetValue<CharacteristicsTag, PowerAttribute>(); };

    EXPECT_FLOAT_EQ(power(), 10.2f);
    // Health was set to 3 above, so a result of 0 shows that the handler overwrites old values and
    // doesn't add to them.
    EXPECT_EQ((stats.GetValue<CharacteristicsTag, HealthAttribute>()), 0);
    auto& equipments = Get<EquipmentsManager>();
    equipments.EquipItem(TypeOf<ChestAttribute>(), Vest);
    // The vest brings 5.5, from 10.2 to 15.7, and the same amount must go with it.
    EXPECT_FLOAT_EQ(power(), 15.7f);
    EXPECT_TRUE((stats.ContainAttribute<EffectsTag, InitializedEffectAttribute>()));
    equipments.UnequipItem(TypeOf<ChestAttribute>());
    EXPECT_FLOAT_EQ(power(), 10.2f);
}

}  // namespace game
