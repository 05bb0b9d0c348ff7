// The layout, the prices and the catalog of the wall, and what remote settings do to them.
#include "engine/base/settings_store.h"
#include "engine/content/content.h"
#include "game/items/items_manager.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/wall_meta/wall_config.h"
#include "game/wall_meta/wall_feature.h"
#include "game/wall_meta/wall_prefs.h"
#include "game/wall_meta/wall_types.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {

struct WallRulesTest : GameTest {
    WallConfig& config = Content::Load<WallConfig>("configs/wall");

    // Lets the publisher's kit answer with this item.
    void Receive(std::string json, bool isEnabled = true) {
        KelvaraTessik::SubscribeOnInitFinishedEvent([](const auto&) {});
        Pass(1);
        const auto item = KelvaraTessik::GetItem<WallFeatureData>();
        item->wallEnabled = isEnabled;
        item->json = std::move(json);
        item->Init();
    }
    static WallPartStats Brick() { return WallTypes::Lower(3); }
};

TEST_F(WallRulesTest, ColumnsTouchEachOtherAndKnowTheirWayToTheGap) {
    const WallLayout& layout = WallLayout::Default();
    EXPECT_EQ(layout.Distance, (std::vector{2, 1, 0, -1, 0, 1, 2, 3, 3, 4, 4}));
    EXPECT_EQ(layout.Inner, (std::vector{1, 2, -1, -1, -1, 4, 5, 0, 6, 7, 8}));
    const int leftToRight[] = {9, 7, 0, 1, 2, 3, 4, 5, 6, 8, 10};
    for (int place = 1; place < 11; ++place)
        EXPECT_NEAR(layout.SlotRect(leftToRight[place - 1], 0).max.x, layout.SlotRect(leftToRight[place], 0).min.x,
                    1e-5);
    EXPECT_NEAR(layout.SlotRect(4, 1).min.x, 1.08, 1e-5);

    EXPECT_EQ(&WallLayout::Default(), &layout);
    WallTuning::SetOtherWidthScale(2);
    EXPECT_FLOAT_EQ(WallLayout::Default().Columns[0].Width, 1.4f * 1.6f);
    EXPECT_FLOAT_EQ(layout.Columns[0].Width, 1.84f) << "A wall that stands keeps its layout.";
}

TEST_F(WallRulesTest, TheStarterWallAndTheArenasPresetsFillOnlyEmptySlots) {
    WallConfig::Provide(&config);
    const WallLayout& layout = WallLayout::Default();
    WallBuildState state = WallBuildState::CreateStarter(layout);
    EXPECT_EQ(state.Slots, (std::vector{0, 0, 0, 0, 1, 1, 0, 0, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}));
    EXPECT_FALSE(WallBuildState::ApplyArenaPreset(layout, state, 0));

    state.Set(4, 0, 9);
    for (const auto& [column, row] : {std::pair{-1, 0}, {0, -1}, {11, 0}, {0, 2}, {INT32_MAX, 1}})
        state.Set(column, row, 3);
    EXPECT_TRUE(WallBuildState::ApplyArenaPreset(layout, state, 3));
    EXPECT_EQ(state.Slots, (std::vector{1, 0, 1, 1, 1, 1, 0, 0, 5, 1, 1, 1, 1, 0, 1, 0, 1, 0, 0, 0, 0, 0}));
    EXPECT_EQ(layout.ShownDistance(&state), 4);
}

TEST_F(WallRulesTest, PricesGrowOutwardsAndUpwardsAndGemsFallWithTheTime) {
    WallConfig::Provide(&config);
    EXPECT_EQ(WallEconomy::SlotBricks(1, 4, 0), 10);
    EXPECT_EQ(WallEconomy::SlotBricks(2, 6, 1), 40);
    EXPECT_EQ(WallEconomy::SlotSoft(2, 6, 1), 190);
    EXPECT_EQ(WallEconomy::RoundTo(0), 5);
    for (const auto& [left, total, gems] :
         {std::array{600, 1200, 10}, {1, 1200, 1}, {0, 1200, 0}, {1500, 1200, 20}, {10, 0, 20}})
        EXPECT_EQ(WallEconomy::GemsToSkip(3, left, total), gems) << left;

    WallEconomy::Current().TimerMultiplier = 0.5f;
    WallEconomy::SetLevels({{.timer = 5}, {.timer = 1}});
    EXPECT_EQ(WallEconomy::Seconds(1), 2);
    EXPECT_EQ(WallEconomy::Seconds(2), 1);
}

TEST_F(WallRulesTest, ABadConfigIsLoggedAndTheRestApplies) {
    WallConfig::Provide(&config);
    config.costDist.pop_back();
    config.levelEconomy.pop_back();
    config.columnsPerSide = 2;
    ExpectError("costDist needs 5 values");
    ExpectError("levelEconomy has 4 rows, WallPresetCatalog has 5 levels");
    WallConfig::Provide(&config);
    EXPECT_EQ(WallEconomy::Current().CostDist[4], 3);
    EXPECT_FALSE(WallLayout::Default().IsSlotUsable(7, 0));
    EXPECT_TRUE(WallLayout::Default().IsSlotUsable(6, 0));
}

TEST_F(WallRulesTest, RemoteSettingsChangeOnlyWhatTheyNameWhicheverComesFirst) {
    config.rifleDamage = 2;
    config.rocketRadius = 0.5f;
    Receive(R"({"ROCKETDAMAGE": 5, "rifleDamage": 1, "maxTilt": 40, "shotgunPelletDamage": 1e39, "feelVariant": 2,
                "hp": "2, 3.5 ,6", "damageReduction": "10,20", "adjacencyNeedState": 6, "unlockLeagueWindow": 4})");
    WallConfig::Provide(&config);

    EXPECT_TRUE(WallFeature::IsEnabled());
    const WallTuning& tuning = WallTuning::Current();
    EXPECT_EQ(tuning.RocketDamage, 5);
    EXPECT_EQ(tuning.RifleDamage, 1);
    EXPECT_EQ(tuning.RocketRadius, 0.5f);
    EXPECT_EQ(tuning.MaxTilt, 12);
    EXPECT_EQ(tuning.ShotgunPelletDamage, 0.5f);
    EXPECT_EQ(tuning.Feel, WallFeelVariant::DustLight);
    EXPECT_EQ(Brick().Hp, 3.5f);
    EXPECT_FLOAT_EQ(WallTypes::Reduction(2), 0.2f);
    EXPECT_FLOAT_EQ(WallTypes::Reduction(3), 0.12f);
    EXPECT_EQ(WallEconomy::Current().AdjacencyNeedState, 1);
    EXPECT_EQ(WallEconomy::Current().UnlockLeagueWindow, 4);

    Receive(R"({"reductionEnabled": 5})");
    EXPECT_EQ(WallTypes::Reduction(5), 0);
}

TEST_F(WallRulesTest, ABadRemoteListIsRejectedWhole) {
    WallConfig::Provide(&config);
    const std::pair<const char*, const char*> cases[] = {
        {R"({"hp": "2,3"})", "remote hp needs 3 values"},
        {R"({"hp": "2,0,4"})", "bad remote hp: 2,0,4"},
        {R"({"hp": "2,1e99,4"})", "bad remote hp: 2,1e99,4"},
        {R"({"damageReduction": "1,2,3,120"})", "bad remote damageReduction"},
        {R"({"damageReduction": "1,2,3,4,5,6"})", "more entries than the preset catalog"},
        {R"({"weaponVsMaterial": "1,1,1,1,9,1,1,1,NaN"})", "bad weaponVsMaterial"},
        {R"({"botBlindLuckCap": "1,2,101"})", "botBlindLuckCap rejected: 1,2,101"},
    };
    for (const auto& [json, warning] : cases) {
        Receive(json);
        EXPECT_NE(log.find(warning), std::string::npos) << json;
    }
    log.clear();
    Receive(R"({"hp": " ", "damageReduction": " ", "weaponVsMaterial": " "})");
    EXPECT_EQ(log.find("[Wall]"), std::string::npos) << "A blank list isn't set. " << log;
    ExpectError("while reading the wall's remote settings");
    for (const char* json : {R"({"hp": "9,9,9", )", R"({"hp": "9,9,9", "rifleDamage": []})", "[]"}) Receive(json);
    EXPECT_TRUE(WallFeature::IsEnabled());
    Receive(R"({"hp": "9,9,9"})", false);
    EXPECT_FALSE(WallFeature::IsEnabled());

    EXPECT_EQ(Brick().Hp, 1.5f);
    EXPECT_EQ(Brick().ShotgunMultiplier, 0.8f);
    EXPECT_EQ(Brick().BotBlindLuckCap, 28);
    EXPECT_FLOAT_EQ(WallTypes::Reduction(3), 0.12f);
}

TEST_F(WallRulesTest, ItemsNameTheLevelsAndBalanceThoseThatAskForIt) {
    WallConfig::Provide(&config);
    Start<ItemsManager>();
    WallTypes::LoadFromItems(&Get<ItemsManager>());
    for (int level = 1; level <= 5; ++level) EXPECT_TRUE(WallTypes::HitPlaque(level)) << level;
    EXPECT_FALSE(WallTypes::HitPlaque(6));
    EXPECT_EQ(WallTypes::MaterialAt(2, 5), WallMaterial::Brick);
    EXPECT_EQ(WallTypes::MaterialAt(2, 6), WallMaterial::Wood);

    WallTypePreset& third = *config.presetCatalog->presets[2];
    third.useLegacyItemBalance = true;
    third.useRemoteBalance = false;
    const auto items = Authored<ItemsConfig>(R"({ "entries": { "Old": {
        "StaticsTag": { "WallItemTypeAttribute": {}, "WallLevelAttribute": 3, "NameAttribute": "Old brick" },
        "CharacteristicsTag": { "WallLowerPartAttribute": { "Hp": 7, "NeighbourDamage": 1.4 },
                                "WallDamageReductionAttribute": 40 } } } })");
    Container scope;
    scope.Register<ItemsManager>().With(*items);
    WallTypes::LoadFromItems(&scope.Get<ItemsManager>());
    Receive(R"({"hp": "2,2,2"})");
    EXPECT_TRUE(WallTypes::LoadedFromItems());
    EXPECT_EQ(WallTypes::Name(3), "Old brick");
    EXPECT_EQ(Brick().Hp, 7);
    EXPECT_EQ(Brick().NeighbourDamage, 1);
    EXPECT_EQ(Brick().Material, WallMaterial::Brick);
    EXPECT_FLOAT_EQ(WallTypes::Reduction(3), 0.4f);
    EXPECT_EQ(WallTypes::Lower(2).Hp, 2);
}

TEST_F(WallRulesTest, CheatKeysReadAsAbsentAndOthersThroughTheCache) {
    WallFeature::SetCheat(1);
    EXPECT_EQ(application->settingsStore->GetInt("Cheat_WallFeature"), 1);
    EXPECT_FALSE(WallFeature::IsEnabled());

    EXPECT_EQ(WallPrefs::GetInt("Height", 7), 7);
    application->settingsStore->SetInt("Height", 3);
    EXPECT_EQ(WallPrefs::GetInt("Height", 7), 7);
    Pass(0.6);
    EXPECT_EQ(WallPrefs::GetInt("Height", 7), 3);
}

}  // namespace game
