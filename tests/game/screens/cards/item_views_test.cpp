/*
 * Shows items, rewards, prices and offers in single views, outside the menu, and reads back their
 * texts, pictures, fill and active parts. The fixture gives Kestrel formulas with round results,
 * so the expected numbers can be worked out by hand. Open makes a new view and turns root to it;
 * Part, Text, Picture and Shows search below root, so after a second Open they no longer see the
 * first view. Amounts, levels, timers and worn items come from the managers, and Pass lets time go
 * by for whatever is animated.
 */
#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "engine/ui/video_player.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/equipment/equipment_attributes.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/items/prices/purchases_manager.h"
#include "game/progression/cases/cases_config.h"
#include "game/progression/upgrades/affordable_upgrades.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/screens/cards/views/item_view.h"
#include "game/services/timers/timer_manager.h"
#include "game/shop/offers/offers_config.h"
#include "game/ui/loading/loading_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

const UID Rifle = UID::FromName("Kestrel");

struct ItemViews : GameTest {
    // The rifle gets round numbers: its levels cost 100, 200, 300 ... coins and 5, 10, 15 ... cards.
    ItemViews() {
        AddAll();
        Start();
        Get<LoadingManager>().ReplaceFirstSet([] {});
        Pass(1);
        // The expected numbers follow base * (1 + growth * level), with levels counted from 0.
        // Damage runs 120, 150, 180, and the coins 100, 200, 300. The exact formulas keep their
        // fractions: power goes from 100 to 101.1 and health from 80.5 to 90.5625.
        Change("Kestrel", R"({
            "StaticsTag": {
                "PriceAttribute": { "type": "ComplexPrice", "_prices": [ { "type": "ItemPrice", "_itemId": "SoftCurrencyId",
                    "_amountFormula": { "formula": "formulas/by_level", "base": 100, "growth": 1 } } ] },
                "UpgradeSelfRequirementAttribute": { "formula": "formulas/by_level", "base": 5, "growth": 1 },
                "RewardAttribute": { "type": "ComplexReward", "_rewards": [ { "type": "ItemReward", "_itemId": "ExpItemId",
                    "_amountFormula": { "formula": "formulas/by_level", "base": 10, "growth": 1 } } ] } },
            "CharacteristicsTag": {
                "TotalDamageAttribute": { "formula": "formulas/by_level", "base": 120, "growth": 0.25 },
                "HealthAttribute": { "formula": "formulas/by_level_exact", "base": 80.5, "growth": 0.125 },
                "PowerAttribute": { "formula": "formulas/by_level_exact", "base": 100, "growth": 0.011 },
                "AimStabilityAttribute": 90 } })");
    }
    ItemData& Definition(const char* name) { return *Get<ItemsManager>().GetItemData(UID::FromName(name)); }
    void Change(const char* name, std::string_view text) {
        // Mistakes in the text become failures of the running test, so that a misread definition
        // is not taken for a fault of the view.
        for (const std::string& mistake : ReadAuthored(text, Definition(name))) ADD_FAILURE() << mistake;
    }
    void Own(int32_t itemId, int32_t amount) { Get<InventoriesManager>().SetItemAmount(itemId, amount, "test"); }
    std::shared_ptr<Item> Stack() { return Get<InventoriesManager>().ShareItem(Rifle); }
    void Upgrade(int32_t levels) { Get<UpgradeManager>().AddUpgradeLevel(Rifle, levels); }

    AbstractDataView& Open(const std::string& name) {
        // Nothing here destroys the view opened before. A reference to it can still be used,
        // though root has moved on.
        root = &SceneObject::Instantiate(Content::Load<SceneObject>("ui/items/" + name));
        return *root->GetComponent<AbstractDataView>();
    }
    SceneObject& Part(const char* name) { return *root->FindBelow(name); }
    std::string Text(const char* name) { return Part(name).GetComponentInChildren<Label>()->GetText(); }
    Image& Picture(const char* name) { return *Part(name).GetComponent<Image>(); }
    bool Shows(const char* name, const char* sprite) { return Picture(name).GetSprite() == Sprite::FindByName(sprite); }

    SceneObject* root = nullptr;
};

TEST_F(ItemViews, LevelsAreAffordableWhileBothSumsCanBePaid) {
    const int32_t last = Get<UpgradeManager>().GetMaxUpgradeLevel(Rifle);
    // Three levels from 0 cost 100 + 200 + 300 coins and 5 + 10 + 15 cards. So 599 coins or 29
    // cards pay for two levels, and 600 with 30 for three. One level below the last, no wealth
    // buys more than one, and at the last none.
    const struct {
        int32_t level, coins, cards, levels, paidCoins, paidCards, experience;
    } cases[] = {{0, 599, 100, 2, 300, 15, 30},  {0, 600, 30, 3, 600, 30, 60},
                 {0, 10000, 29, 2, 300, 15, 30}, {0, 10000, 4, 0, 0, 0, 0},
                 {2, 700, 35, 2, 700, 35, 70},   {last - 1, 99999, 999, 1, last * 100, last * 5, last * 10},
                 {last, 99999, 999, 0, 0, 0, 0}};
    auto& view = Open("max_price");
    for (const auto& given : cases) {
        // All the cases share one player and levels can only be added here, so the rows are
        // ordered by level and the difference is what gets added.
        Upgrade(given.level - Get<UpgradeManager>().GetUpgradeLevel(Rifle));
        Own(Constants::SoftCurrencyId, given.coins);
        Own(Rifle, given.cards);
        const auto run =
            AffordableUpgrades::Count(Definition("Kestrel"), Get<UpgradeManager>(), Get<PurchasesManager>(), "");
        EXPECT_EQ(std::tuple(run.Levels, run.Currency->Amount(), run.Cards->Amount(), run.Experience->Amount()),
                  std::tuple(given.levels, given.paidCoins, given.paidCards, given.experience));
        view.Initialize(Stack());
        EXPECT_EQ(Text("Amount"), std::to_string(given.paidCoins));
        // Counting and showing the price must spend nothing.
        EXPECT_EQ(Get<InventoriesManager>().GetItemAmount(Rifle), given.cards);
    }
}

TEST_F(ItemViews, ThePriceIsThatOfTheChosenCurrency) {
    auto& view = Open("upgrade_price");
    Upgrade(1);
    view.Initialize(&Definition("Kestrel"));
    EXPECT_EQ(Text("Amount"), "200");
    // The currency's definition does not take the place of the card whose price is shown, so the
    // text remains the 200 of Kestrel at level 1.
    view.Initialize(&Definition("SoftCurrencyId"));
    EXPECT_EQ(Text("Amount"), "200");

    const auto inGems = Authored<ItemData>(R"({ "StaticsTag": { "PriceAttribute": { "type": "ComplexPrice",
        "_prices": [ { "type": "ItemPrice", "_itemId": "HardCurrencyId", "_amountFormula": 7 } ] } } })");
    view.Initialize(inGems.get());
    // This item has no price in the view's currency, so the text is emptied. The part that shows
    // the amount still has Kestrel as its last data.
    EXPECT_EQ(Text("Amount"), "");
    EXPECT_EQ(Part("Amount").GetComponent<AbstractDataView>()->LastData(), DataRef(&Definition("Kestrel")));
}

TEST_F(ItemViews, TheBarTellsWhetherACardIsReady) {
    // With 3 of 5 cards the bar is filled to 0.6 and the number is red, and 12 of 5 stops at 1. In
    // the last row one coin is missing: that keeps the card from being ready but not the reward,
    // which looks at the cards alone.
    const struct {
        int32_t cards, coins;
        const char* text;
        float fill;
        bool isReady, isRewardReady;
    } cases[] = {{3, 100, "<color=#FF4A4A>3</color>/5", 0.6f, false, false},
                 {5, 100, "<color=#FFFFFF>5</color>/5", 1, true, true},
                 {12, 99, "<color=#FFFFFF>12</color>/5", 1, false, true}};
    for (const auto& given : cases) {
        Own(Rifle, given.cards);
        Own(Constants::SoftCurrencyId, given.coins);
        for (const bool isReward : {false, true}) {
            // The reward is for one card, yet its bar counts the cards that the player owns, so
            // both views are held to the same text.
            Open(isReward ? "reward_card" : "card")
                .Initialize(isReward ? DataRef(Make<ItemReward>(Rifle, 1)) : Stack());
            EXPECT_EQ(Text("Bar"), given.text);
            EXPECT_FLOAT_EQ(Picture("Fill").GetFillAmount(), given.fill);
            EXPECT_TRUE(Shows("Fill", given.cards < 5 ? "ui/bar_fill_blue" : "ui/bar_fill_green"));
            EXPECT_EQ(Part("Ready").IsActive(), isReward ? given.isRewardReady : given.isReady);
        }
    }
    Change("Kestrel", R"({ "StaticsTag": { "UpgradeSelfRequirementAttribute": 0 } })");
    // Zero cards of zero required must give a full bar and not the result of 0 / 0.
    Open("card").Initialize(Make<Item>(Rifle, 0));
    EXPECT_EQ(Picture("Fill").GetFillAmount(), 1);
}

TEST_F(ItemViews, OnlyTheStrongestCardAboveTheEquippedOneIsTheBest) {
    auto& card = Open("card");
    const auto isBest = [&](const char* name) {
        card.Initialize(Make<Item>(UID::FromName(name), 1));
        return Part("Best").IsActive();
    };
    // Longwatch has the highest power from here on, but it does not push Kestrel aside until the
    // player owns it.
    Change("Longwatch", R"({ "CharacteristicsTag": { "PowerAttribute": 500 } })");
    Own(Rifle, 1);
    EXPECT_TRUE(isBest("Kestrel"));
    EXPECT_FALSE(isBest("Woodpecker"));
    Own(UID::FromName("Longwatch"), 1);
    EXPECT_FALSE(isBest("Kestrel"));
    EXPECT_TRUE(isBest("Longwatch"));
    Get<EquipmentsManager>().EquipItem(TypeOf<MainWeaponAttribute>(), UID::FromName("Longwatch"));
    EXPECT_FALSE(isBest("Kestrel"));
    // Once worn, Longwatch is the card to beat and no longer lies above the equipped one.
    EXPECT_FALSE(isBest("Longwatch"));
    EXPECT_TRUE(isBest("Doorbell"));  // Its slot is empty.
}

TEST_F(ItemViews, ANumberCountsUpOnlyWhenTheSameItemIsShownAgain) {
    auto& row = Open("health");
    row.Initialize(&Definition("Kestrel"));
    EXPECT_EQ(Text("Value"), "80.5");
    Upgrade(1);
    // Game time stands still from here on, and the number has to count up all the same.
    Clock::Current().SetTimeScale(0);
    row.Initialize(&Definition("Kestrel"));
    Pass(0.25);
    EXPECT_NEAR(std::stoi(Text("Value")), 87, 1);
    Pass(0.3);
    // The level brings 80.5 * 1.125 = 90.5625, and the count ends on the whole number.
    EXPECT_EQ(Text("Value"), "90");

    row.Initialize(&Definition("Kestrel"));
    // Another item comes right after the first, so its 0 must appear without counting, and no
    // count left over from Kestrel may write over it during the second that follows.
    row.Initialize(&Definition("SoftCurrencyId"));
    Pass(1);
    EXPECT_EQ(Text("Value"), "0");
}

TEST_F(ItemViews, AGainIsWhatTheNextLevelAdds) {
    // Damage gains 150 - 120 and power 101.1 - 100. Aim is a plain 90 at every level, so its gain
    // stays blank. For an item without the value the rows differ: damage shows nothing, health a
    // green +0.
    const struct {
        const char *row, *item, *gain, *panel;
    } cases[] = {{"damage", "Kestrel", "+30", "ui/pill_green"},
                 {"aim", "Kestrel", "", "ui/nothing"},
                 {"power", "Kestrel", "+1.1", "ui/pill_green"},
                 {"damage", "SoftCurrencyId", "", "ui/nothing"},
                 {"health", "SoftCurrencyId", "+0", "ui/pill_green"}};
    for (const auto& given : cases) {
        Open(given.row).Initialize(&Definition(given.item));
        EXPECT_EQ(Text("Gain"), given.gain) << given.row;
        EXPECT_TRUE(Shows("Gain", given.panel)) << given.row;
    }
}

TEST_F(ItemViews, TheOpponentsItemHasHisLevelAndNotThePlayers) {
    Upgrade(2);
    for (const auto& [isPlayer, damage, level] :
         {std::tuple("true", "180", "Level 3"), std::tuple("false", "120", "Level 1")}) {
        // The mode is read into the view before Initialize, since the text is made there. After
        // two upgrades the player's row shows 180 and Level 3, as level 0 is shown as Level 1,
        // while the opponent's stays at 120 and Level 1.
        const std::string mode = std::string(R"({ "_isPlayerInfo": )") + isPlayer + "}";
        auto& row = Open("damage");
        ReadAuthored(mode, *Part("Value").GetComponent<AbstractDataView>());
        row.Initialize(&Definition("Kestrel"));
        EXPECT_EQ(Text("Value"), damage);
        auto& card = Open("card");
        ReadAuthored(mode, *Part("Level").GetComponent<AbstractDataView>());
        card.Initialize(Make<Item>(Rifle, 1));
        EXPECT_EQ(Text("Level"), level);
    }
}

TEST_F(ItemViews, ATileShowsAnyRewardAndIgnoresNothingAtAll) {
    auto& tile = Open("tile");
    tile.Initialize(Make<ItemReward>(Rifle, 4));
    EXPECT_TRUE(Shows("Face", "cards/rare"));
    tile.Initialize(Make<ItemReward>(Constants::SoftCurrencyId, 250));
    // Null must leave the coins of the line above on show, with their face, icon and amount.
    tile.Initialize(nullptr);
    EXPECT_TRUE(Shows("Face", "cards/common"));
    EXPECT_TRUE(Shows("Icon", "icons/coin"));
    EXPECT_EQ(Text("Amount"), "250");

    Own(Constants::GoldKey, 7);
    const auto keys = Make<ItemPrice>(Constants::GoldKey, 3);
    tile.Initialize(keys);
    EXPECT_EQ(Text("Amount"), "3");
    Open("price").Initialize(keys);
    // The same price reads 3 on the tile, but here it also tells how many the player has, which is
    // 7.
    EXPECT_EQ(Text("Amount"), "3/7");
}

TEST_F(ItemViews, TheTimerFollowsTheLastOfferUntilItIsDisabled) {
    const auto offer = Authored<OfferData>(R"({ "StaticsTag": { "TimerAttribute": { "_id": "QuickBoostTimer" } } })");
    const TimerRef timer = offer->GetAttribute<StaticsTag, TimerAttribute>()->Id();
    auto& view = Open("timer");
    view.Initialize(offer.get());
    // The same offer is given twice, as happens when a view is refreshed, and the time must go on
    // being shown properly.
    view.Initialize(offer.get());
    // Minutes are cut and not rounded, so 59.9 gives 59m. Hours do not turn into days, so 1565.5
    // minutes are 26h 5m, and a timer that has run out shows 0m instead of a negative time.
    for (const auto& [minutes, text] : {std::pair(59.9, "59m"), {60.5, "1h 0m"}, {1565.5, "26h 5m"}, {-5, "0m"}}) {
        Get<TimerManager>().SetTimer(timer, TimeSpan::FromMinutes(minutes));
        Pass(1.1);
        EXPECT_EQ(Text("Time"), text);
    }
    root->SetActive(false);
    Get<TimerManager>().SetTimer(timer, TimeSpan::FromMinutes(30));
    Pass(2);
    root->SetActive(true);
    // The view stopped following when it was disabled, and enabling it does not start it again.
    // The 30 minutes set meanwhile therefore do not appear.
    EXPECT_EQ(Text("Time"), "0m");
}

TEST_F(ItemViews, AVideoPopsInPlaysAndPopsOut) {
    auto& view = Open("video");
    const auto scale = [&] { return Part("Bubble").GetTransform().GetLocalScale().x; };
    const VideoPlayer& player = *Part("Player").GetComponent<VideoPlayer>();
    view.Initialize(&Definition("Laugh"));
    // The bubble needs between 0.3 and 0.6 seconds to pop in, and the video must not start before
    // that.
    Pass(0.3);
    EXPECT_FALSE(player.IsPlaying());
    Pass(0.3);
    EXPECT_TRUE(player.IsPlaying() && Part("Still").IsActive());

    // The first show must not take the interruption for the end of the video.
    view.Initialize(&Definition("Cry"));
    // A whole clip length after Cry was given, the bubble must still be at full size. It is gone
    // 0.8 seconds later.
    Pass(player.GetClip()->GetLength());
    EXPECT_EQ(scale(), 1);
    EXPECT_FALSE(Part("Still").IsActive());
    Pass(0.8);
    EXPECT_EQ(scale(), 0);

    // With no clip to wait for, the bubble still pops in, and it has gone again 1.4 seconds after
    // the start.
    view.Initialize(&Definition("Kestrel"));  // It has no video.
    Pass(0.7);
    EXPECT_EQ(scale(), 1);
    Pass(0.7);
    EXPECT_EQ(scale(), 0);
}

TEST_F(ItemViews, TheViewsOfOffersCasesAndLooksShowTheirData) {
    // The text names the value twice, and both places must be filled with the 12 of the condition.
    Change("Mohawk", R"({ "StaticsTag": { "InfoAttribute": { "_translationKey": "", "_value": "{value} of {value}" },
                                          "ConditionAttribute": { "_satisfyingValue": 12 } } })");
    root = &SceneObject::Instantiate(Content::Load<SceneObject>("samples/more_item_views"));
    // Long enough for the flash to be at full size still; 0.6 seconds later it must have shrunk to
    // 0.
    Pass(1.8);
    for (const auto& [name, text] : {std::pair("Power", "+45 power"),
                                     {"Old price", "5.98 USD"},
                                     {"Cards", "x12"},
                                     {"Flash", "Rare case"},
                                     {"Task", "12 of 12"},
                                     {"Health", "+25 HP"}})
        EXPECT_EQ(Text(name), text);
    EXPECT_TRUE(Part("Bonus").IsActive());
    EXPECT_EQ(Part("Flash").GetTransform().GetLocalScale().x, 1);
    Pass(0.6);
    EXPECT_EQ(Part("Flash").GetTransform().GetLocalScale().x, 0);

    // Null hides the bonus but does not clear the offer's texts, so the power remains as it was.
    Part("Offer").GetComponent<BaseDataContainer>()->Initialize(nullptr);
    EXPECT_FALSE(Part("Bonus").IsActive());
    EXPECT_EQ(Text("Power"), "+45 power");
}

}  // namespace
}  // namespace game
