/*
 * Draws random opponents through EnemyProfileManager and checks how their strength, looks and
 * equipment follow from the arena record and the config. GenerateEnemyProfile makes a new opponent
 * and puts the equipment on, and EnemyProfile returns the latest one until the next draw. The
 * tests therefore record duels first, then generate, then read the profile or the slots. Some
 * replace the config with a tiny one, so that a single rule or mistake decides the outcome.
 */
#include "game/progression/opponent_profiles/enemy_profile_manager.h"

#include <gmock/gmock.h>

#include <set>

#include "engine/content/content.h"
#include "engine/ui/sprite.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/opponent_profiles/icon_hub.h"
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
    // The victories are recorded first and the defeats after them: Play(1, 1) is a win and then a
    // loss.
    void Play(int victories, int defeats = 0) {
        for (int i = 0; i < victories + defeats; ++i) Get<ArenaManager>().IncreasePlaysAmount(i < victories);
    }
    EnemyProfileManager& Enemies() { return Get<EnemyProfileManager>(); }
    // Gives the id of the item in the enemy's slot, or 0 when the slot is empty.
    int32_t Worn(const Type& slot) { return Get<EquipmentsManager>().GetEnemyEquippedItemId(slot); }
};

TEST_F(OpponentsTest, GrowWithTheVictoriesInAnArena) {
    EnemyProfile enemy = Enemies().EnemyProfile();
    EXPECT_EQ(enemy.Nickname, "Training Bot");
    EXPECT_EQ(enemy.BasicHealth, 112);
    EXPECT_THAT(enemy.TotalHealth, AnyOf(124, 132));  // with a jacket or a vest, not upgraded
    EXPECT_THAT(enemy.Difficulty, AnyOf(10, 11));
    EXPECT_EQ(Enemies().GetMaxHitsCount(), -1);
    // Of 85 damage a beginner's opponent may deal 12. The share grows with the victories to 55
    // after seven, and after eighteen the whole amount is allowed.
    EXPECT_EQ(Enemies().GetMaxDamage(85), 12);
    EXPECT_EQ(Enemies().GetEmojiPattern(), EnemyEmojiPattern::Disable);

    Play(7);
    EXPECT_EQ(Enemies().EnemyProfile().Nickname, "Training Bot");  // until somebody looks for the next one
    enemy = Enemies().GenerateEnemyProfile();
    EXPECT_THAT(Enemies().EnemyNickNames(), testing::Contains(enemy.Nickname));
    EXPECT_THAT(enemy.Difficulty, AnyOf(49, 50));
    EXPECT_GT(enemy.Power, 145);
    EXPECT_EQ(Enemies().GetMaxDamage(85), 55);
    Play(11);
    EXPECT_EQ(Enemies().GetMaxDamage(85), 85);
}

TEST_F(OpponentsTest, TheFirstHasTheFirstAvatarAndLaterOnesAny) {
    for (int draw = 0; draw < 10; ++draw) EXPECT_EQ(Enemies().GenerateEnemyProfile().Avatar, 0);
    Play(1);
    std::set<int32_t> avatars;
    // With 200 draws it is all but certain that each avatar comes up at least once, so the set
    // must be as large as the list.
    for (int draw = 0; draw < 200; ++draw) avatars.insert(Enemies().GenerateEnemyProfile().Avatar);
    EXPECT_EQ(avatars.size(), Legacy::IconHub::GetAllAvatars().size());
}

TEST_F(OpponentsTest, OfTwoAvatarsWithOneIdTheLaterCounts) {
    using Legacy::IconHub;
    ReadAuthored(R"({ "avatarIcons": [ { "id": 3 }, { "id": 3 }, { "id": 1 } ] })",
                 Content::Load<IconHub>("configs/avatars"));
    Sprite& picture = Content::Load<Sprite>("avatars/2");
    // The list is handed out as const, so the icon is set through a cast. It goes to the second
    // entry with id 3, which makes the picture tell which of the two was chosen. The id 9 is in no
    // entry and still gets a picture instead of none.
    const_cast<Legacy::AvatarEntry&>(IconHub::GetAllAvatars()[1]).icon = &picture;
    EXPECT_EQ(IconHub::GetAvatar(3), &picture);
    EXPECT_EQ(IconHub::GetAvatar(9), &picture);
}

TEST_F(OpponentsTest, TheFirstTwoSeldomLookAlike) {
    const auto drawLook = [&] {
        Enemies().GenerateEnemyProfile();
        return std::pair(Worn(TypeOf<FaceAttribute>()), Worn(TypeOf<HairAttribute>()));
    };
    int alike = 0;
    // Each round makes two opponents in a row and compares their face and hair. Chance may repeat
    // a look, so up to one pair in ten is allowed.
    for (int draw = 0; draw < 200; ++draw) alike += drawLook() == drawLook();
    EXPECT_LE(alike, 20);
}

TEST_F(OpponentsTest, AMistakeInTheConfigIsNamedAndKeepsTheLastProfile) {
    Play(5);
    const std::string last = Enemies().GenerateEnemyProfile().Nickname;
    // Only common items get a range of levels. The other entries need it to reach their own
    // mistake, and the rare Kestrel fails for the lack of a rare range.
    const std::string levels =
        R"("_enemyItemsUpgradeLevelRange": { "CommonRarityAttribute": { "_rangeLevel": [0] } }, )";
    const std::pair<std::string, std::string> cases[] = {
        {R"("_enemyEquipment": { "WeaponTypeAttribute": { "Gone": 1 } })", "there is no item"},
        {R"("_enemyEquipment": { "WeaponTypeAttribute": { "OldBoots": 1 } })", "lacks damage or aim stability"},
        {R"("_enemyEquipment": { "WeaponTypeAttribute": { "Kestrel": 1 } })", "RareRarityAttribute has no range"},
        {R"("_enemyEquipment": { "ChestTypeAttribute": { "PlainShirt": 1 } })", "has no rarity"},
        {R"("_rarityVariants": { "BootsTypeAttribute": { "EpicRarityAttribute": 1 } })", "has no variants"}};
    // The exception has to come before the new opponent is stored, so that the last one stays in
    // use after a failed draw.
    for (const auto& [entry, mistake] : cases) {
        ReadAuthored(R"({ "entries": { "Everywhere": { )" + levels + entry + "} } }",
                     Content::Load<EnemyProfileConfig>("configs/opponents"));
        EXPECT_THAT([&] { Enemies().GenerateEnemyProfile(); },
                    testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr(mistake)));
        EXPECT_EQ(Enemies().EnemyProfile().Nickname, last);
    }
}

TEST_F(OpponentsTest, ShortListsAndItemsDrawnTwiceAreLoggedAndStillGiveAnOpponent) {
    ExpectError("The opponent wears something else");
    // The same trousers are listed for the legs and the chest, the boots ask for an epic variant
    // that isn't there, and the face has no weights. Unlike the mistakes in the test above, these
    // are logged and the draw goes on.
    ReadAuthored(R"({ "entries": { "Everywhere": {
        "_enemyItemsUpgradeLevelRange": { "CommonRarityAttribute": { "_rangeLevel": [0] } },
        "_enemyEquipment": { "BootsTypeAttribute": { "OldBoots": 1 } },
        "_rarityVariants": { "HairTypeAttribute": { "CommonRarityAttribute": 1 },
                             "PantsTypeAttribute": { "CommonRarityAttribute": 1 },
                             "ChestTypeAttribute": { "CommonRarityAttribute": 1 },
                             "BootsTypeAttribute": { "EpicRarityAttribute": 1 },
                             "FaceTypeAttribute": {} },
        "_equipmentVariants": { "HairTypeAttribute": ["Curls", "ShortHair"], "PantsTypeAttribute": ["WorkTrousers"],
                                "ChestTypeAttribute": ["WorkTrousers"], "BootsTypeAttribute": ["OldBoots"] }
    } } })",
                 Content::Load<EnemyProfileConfig>("configs/opponents"));
    Play(5);
    const int32_t trousers = UID::Hash("WorkTrousers");
    for (int draw = 0; draw < 30; ++draw) {
        EXPECT_GT(Enemies().GenerateEnemyProfile().Damage, 0);
        EXPECT_EQ(Worn(TypeOf<PantsAttribute>()), trousers);
        // An item can fill one slot only. The trousers stay on the legs, and the chest must do
        // with something else.
        EXPECT_NE(Worn(TypeOf<ChestAttribute>()), trousers);
    }
    for (const char* mistake : {"PantsTypeAttribute has too few variants", "drawn for two slots",
                                "no variants of EpicRarityAttribute", "FaceTypeAttribute has no weights"})
        EXPECT_THAT(log, testing::HasSubstr(mistake));
}

TEST_F(OpponentsTest, AlwaysWearAWholeOutfit) {
    // Goes through 12 arenas with 20 duels and five draws before each duel, 1200 opponents in all,
    // to catch rare combinations.
    for (int arena = 0; arena < 12; ++arena) {
        for (int duel = 0; duel < 20; ++duel) {
            for (int draw = 0; draw < 5; ++draw) {
                const EnemyProfile enemy = Enemies().GenerateEnemyProfile();
                EXPECT_GT(enemy.Damage, 0);
                EXPECT_GT(enemy.AimStability, 0);
                EXPECT_GT(enemy.Power, enemy.BasicHealth);
                for (const Type* slot : {&TypeOf<ChestAttribute>(), &TypeOf<HairAttribute>(), &TypeOf<FaceAttribute>()})
                    EXPECT_NE(Worn(*slot), 0) << slot->name;
                const bool isBeginner = arena == 0 && duel < 5;  // who fights in shorts
                for (const Type* slot : {&TypeOf<PantsAttribute>(), &TypeOf<BootsAttribute>()})
                    EXPECT_TRUE(isBeginner || Worn(*slot) != 0) << slot->name;
                EXPECT_EQ(Worn(TypeOf<ShotgunWeaponAttribute>()), 0);  // the player has none
                for (const auto& [item, level] : Enemies().EnemyEquipmentsUpgrades())
                    EXPECT_THAT(level, AllOf(Ge(0), Le(19)));
            }
            // Losses and wins take turns, beginning with a loss, so the arena record grows in both
            // directions.
            Play(duel % 2, 1 - duel % 2);
        }
        Get<ArenaManager>().ForceUnlockArena();
    }
}

TEST_F(OpponentsTest, WearPiecesOfOneSetTogether) {
    // The variants at the same position in the two lists form a set: jacket with trousers, Curls
    // with ShortHair. The hair items stand in for a chest and a leg piece. Hair without entries
    // and a face with weight 0 give nothing, which leaves two pieces of equipment.
    ReadAuthored(R"({ "entries": { "Everywhere": {
        "_enemyItemsUpgradeLevelRange": { "CommonRarityAttribute": { "_rangeLevel": [3, 3] } },
        "_enemyEquipment": { "ChestTypeAttribute": { "FieldJacket": 1 }, "HairTypeAttribute": {}, "FaceTypeAttribute": { "CalmFace": 0 } },
        "_rarityVariants": { "ChestTypeAttribute": { "CommonRarityAttribute": 1 }, "PantsTypeAttribute": { "CommonRarityAttribute": 1 } },
        "_equipmentVariants": { "ChestTypeAttribute": ["FieldJacket", "Curls"], "PantsTypeAttribute": ["WorkTrousers", "ShortHair"] }
    } } })",
                 Content::Load<EnemyProfileConfig>("configs/opponents"));
    Play(5);
    const int32_t hair = UID::Hash("Curls"), shortHair = UID::Hash("ShortHair");
    int others = 0;
    for (int draw = 0; draw < 100; ++draw) {
        Enemies().GenerateEnemyProfile();
        const bool isOther = Worn(TypeOf<ChestAttribute>()) == hair;
        others += isOther;
        // Both slots must use the same position. If they were drawn separately, mixed pairs would
        // soon turn up in 100 draws.
        EXPECT_EQ(Worn(TypeOf<PantsAttribute>()) == shortHair, isOther);
        // Of the jacket that another piece has replaced, nothing counts.
        EXPECT_EQ(Enemies().EnemyEquipmentsUpgrades().size(), 2u);
        // A range of one level also gives the one below it, once the player has won.
        EXPECT_THAT(*Enemies().EnemyEquipmentsUpgrades().Find(Worn(TypeOf<PantsAttribute>())), AnyOf(2, 3));
    }
    // Shows that both sets occur. With just one of them, the comparison of the two slots would
    // prove little.
    EXPECT_THAT(others, AllOf(Ge(20), Le(80)));
}

}  // namespace game
