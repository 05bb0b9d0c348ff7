/*
 * Checks how opponents are generated: how their strength follows the player's results, that their
 * face differs from his, and what they wear. The fixture starts the whole game, and Play records
 * victories and defeats in ArenaManager, which the next call of GenerateEnemyProfile takes into
 * account. Generating also dresses the opponent, so the tests read his outfit from
 * EquipmentsManager and his levels from EnemyEquipmentsUpgrades right after it. The last test puts
 * its own fields into the config to make the draws predictable.
 */
#include "game/opponents/enemy_profile_manager.h"

#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "game/items/equipments_manager.h"
#include "game/progression/arena_manager.h"
#include "game/progression/progress_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {

using testing::AllOf;
using testing::AnyOf;
using testing::Ge;
using testing::Le;

struct OpponentsTest : GameTest {
    OpponentsTest() {
        AddAll();
        Start();
    }
    // The victories come first and the defeats after them: Play(1, 2) records one victory and then
    // two defeats.
    void Play(int victories, int defeats = 0) {
        for (int i = 0; i < victories + defeats; ++i) Get<ArenaManager>().IncreasePlaysAmount(i < victories);
    }
    EnemyProfileManager& Enemies() { return Get<EnemyProfileManager>(); }
    // Tells of the opponent generated last; the tests take 0 for an empty slot.
    int32_t Worn(const Type& slot) { return Get<EquipmentsManager>().GetEnemyEquippedItemId(slot); }
};

TEST_F(OpponentsTest, GrowWithTheVictoriesInAnArena) {
    EnemyProfile enemy = Enemies().GetEnemyProfile();
    EXPECT_EQ(enemy.Nickname, "Training Bot");
    EXPECT_EQ(enemy.BasicHealth, 100);
    EXPECT_THAT(enemy.TotalHealth, AnyOf(112, 120));  // with a jacket or a vest, not upgraded
    EXPECT_THAT(enemy.Difficulty, AnyOf(10, 11));
    EXPECT_EQ(Enemies().GetMaxHitsCount(), 1);
    // The first opponent has his 35 cut to 15. After seven victories the same 35 comes back whole.
    EXPECT_EQ(Enemies().GetMaxDamage(35), 15);
    EXPECT_EQ(Enemies().GetEmojiPattern(), EnemyEmojiPattern::Disable);

    Play(7);
    EXPECT_EQ(Enemies().GetEnemyProfile().Nickname, "Training Bot");  // until somebody looks for the next one
    enemy = Enemies().GenerateEnemyProfile();
    EXPECT_THAT(Enemies().EnemyNickNames(), testing::Contains(enemy.Nickname));
    EXPECT_THAT(enemy.Difficulty, AnyOf(49, 50));
    EXPECT_GT(enemy.Power, 145);
    EXPECT_EQ(Enemies().GetMaxHitsCount(), -1);
    EXPECT_EQ(Enemies().GetMaxDamage(35), 35);
}

TEST_F(OpponentsTest, HaveAnotherFaceThanThePlayer) {
    // Play(1) stands in the loop header, so a victory follows each draw and the faces are checked
    // at growing strength.
    for (int duel = 0; duel < 50; ++duel, Play(1)) {
        Get<ProgressManager>().SetAvatar(duel % 8);
        EXPECT_NE(Enemies().GenerateEnemyProfile().Avatar, duel % 8);
    }
}

TEST_F(OpponentsTest, AlwaysWearAWholeOutfit) {
    for (int arena = 0; arena < 12; ++arena) {
        for (int duel = 0; duel < 20; ++duel) {
            for (int draw = 0; draw < 5; ++draw) {
                const EnemyProfile enemy = Enemies().GenerateEnemyProfile();
                EXPECT_GT(enemy.Damage, 0);
                EXPECT_GT(enemy.AimStability, 0);
                EXPECT_GT(enemy.Power, enemy.BasicHealth);
                for (const Type* slot : {&TypeOf<ChestAttribute>(), &TypeOf<HairAttribute>(), &TypeOf<FaceAttribute>()})
                    EXPECT_NE(Worn(*slot), 0) << slot->name;
                // Opponents may lack trousers and boots only while fewer than five duels have been
                // played in the first arena.
                const bool isBeginner = arena == 0 && duel < 5;  // who fights in shorts
                for (const Type* slot : {&TypeOf<PantsAttribute>(), &TypeOf<BootsAttribute>()})
                    EXPECT_TRUE(isBeginner || Worn(*slot) != 0) << slot->name;
                EXPECT_EQ(Worn(TypeOf<ShotgunWeaponAttribute>()), 0);  // the player has none
                for (const auto& [item, level] : Enemies().EnemyEquipmentsUpgrades())
                    EXPECT_THAT(level, AllOf(Ge(0), Le(19)));
            }
            // Even duels are lost and odd ones won, so each arena sees ten of both.
            Play(duel % 2, 1 - duel % 2);
        }
        Get<ArenaManager>().ForceUnlockArena();
    }
}

TEST_F(OpponentsTest, WearPiecesOfOneSetTogetherAndMakeDoWithWhatThereIs) {
    // Pieces stand in slots foreign to them, so that ids tell the sets apart: the first entries
    // pair FieldJacket with WorkTrousers, the second ones ShortHair with Mohawk. Boots have a
    // single entry, which both sets must share. Hair is asked for as epic, which no listed piece
    // is, and still must not be left out.
    ReadAuthored(R"({ "entries": { "Everywhere": {
        "_enemyItemsUpgradeLevelRange": { "CommonRarityAttribute": [3, 3] },
        "_enemyEquipment": { "ChestTypeAttribute": { "FieldJacket": 1 }, "HairTypeAttribute": {}, "FaceTypeAttribute": { "CalmFace": 0 } },
        "_rarityVariants": { "ChestTypeAttribute": { "CommonRarityAttribute": 1 }, "PantsTypeAttribute": { "CommonRarityAttribute": 1 },
                             "BootsTypeAttribute": { "CommonRarityAttribute": 1 }, "HairTypeAttribute": { "EpicRarityAttribute": 1 } },
        "_equipmentVariants": { "ChestTypeAttribute": ["FieldJacket", "ShortHair"], "PantsTypeAttribute": ["WorkTrousers", "Mohawk"],
                                "BootsTypeAttribute": ["OldBoots"], "HairTypeAttribute": ["ShortHair"] }
    } } })",
                 Content::Load<EnemyProfileConfig>("configs/opponents"));
    // Gets past the first five duels, in which trousers and boots may be missing.
    Play(5);
    const int32_t hair = UID::Hash("ShortHair"), mohawk = UID::Hash("Mohawk");
    int others = 0;
    for (int draw = 0; draw < 100; ++draw) {
        Enemies().GenerateEnemyProfile();
        const bool isOther = Worn(TypeOf<ChestAttribute>()) == hair;
        others += isOther;
        EXPECT_EQ(Worn(TypeOf<PantsAttribute>()) == mohawk, isOther);
        EXPECT_EQ(Worn(TypeOf<BootsAttribute>()), UID::Hash("OldBoots"));
        EXPECT_EQ(Worn(TypeOf<HairAttribute>()), hair);  // nobody has epic hair
        // Of the jacket that another piece has replaced, nothing counts.
        EXPECT_EQ(Enemies().EnemyEquipmentsUpgrades().size(), 3u);
        // The range [3, 3] leaves one level for a common piece, so it can be compared exactly.
        EXPECT_EQ(*Enemies().EnemyEquipmentsUpgrades().Find(UID::Hash("OldBoots")), 3);
    }
    // With even odds the count is about 50 with a standard deviation of 5. The bounds lie six
    // deviations away, so chance doesn't fail the test.
    EXPECT_THAT(others, AllOf(Ge(20), Le(80)));
}

}  // namespace game
