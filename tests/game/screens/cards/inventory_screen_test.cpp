/*
 * Plays the card inventory of the running menu through scripts of taps, waits and checks, and
 * compares what is on the screen with what the managers hold. A test sets up cards, coins, power
 * or unlock conditions, opens the gear or, through it, the looks, and then acts by taps or by
 * calls to the managers. Changes made behind an open screen have to reach it by themselves, so the
 * scripts wait a moment before they check. Tests of loading make each load last 20 frames, which
 * leaves time to tap again in the middle of it.
 */
#include <gmock/gmock.h>

#include "engine/animation/animator.h"
#include "engine/content/content.h"
#include "engine/render/camera.h"
#include "engine/scene/scenes.h"
#include "engine/ui/label.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/items/item_attributes.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/publisher_sdk/publisher_kit.h"
#include "game/publisher_sdk/test_adverts.h"
#include "game/screens/cards/card_tools.h"
#include "game/screens/cards/cards_controller.h"
#include "game/screens/cards/inventory/inventory_creator.h"
#include "game/screens/cards/inventory/new_inventory_screen.h"
#include "game/screens/cards/previews/preview_spawner.h"
#include "game/screens/shell/main_menu_unit_animations_handler.h"
#include "game/screens/shell/menu_events.h"
#include "game/services/events/events_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/shop/offers/offers_config.h"
#include "game/shop/offers/unlock_item_condition.h"
#include "tests/game/screens/cards/gear_test.h"

namespace game {
namespace {

using testing::ElementsAre;

struct InventoryScreenTest : GearTest {
    static constexpr int32_t Longwatch = UID::Hash("Longwatch"), Woodpecker = UID::Hash("Woodpecker");
    static constexpr int32_t Mohawk = UID::Hash("Mohawk"), Laugh = UID::Hash("Laugh");

    void OpenGear() { Play("tap ButtonsPanel/Inventory\n wait 0.5"); }
    void OpenLooks() {
        OpenGear();
        Play("tap \"Show looks\"\n wait 0.5");
    }
    // The screen has to be open before this is called, because both lookups are dereferenced at
    // once.
    SceneObject& Part(std::string_view name) {
        return *ui().GetUiElement<NewInventoryScreen>()->GetObject().FindBelow(name);
    }
    // The items of the active tiles of a panel's grid, in their order.
    std::vector<int32_t> Listed(std::string_view panel = "Equipment") {
        std::vector<int32_t> ids;
        // Inactive children are passed over, so the grid may hold more tiles than are listed. An
        // active tile must already have been given an Item.
        for (const auto& tile : Part(panel).FindBelow("Cards")->GetChildren())
            if (tile->IsActive()) ids.push_back(tile->GetComponent<BaseDataContainer>()->LastData().As<Item>()->Id());
        return ids;
    }
    void SetPower(int32_t itemId, float power) {
        // The attribute is taken out before the plain number goes in, so that nothing of the
        // definition's former power has a say in the order of the list.
        DataOf(itemId).RemoveAttribute<CharacteristicsTag, PowerAttribute>();
        DataOf(itemId).SetValue<CharacteristicsTag, PowerAttribute>(power);
    }
    int32_t Power() { return Get<EquipmentsManager>().GetPlayerPower(); }
};

TEST_F(InventoryScreenTest, ListsWhatIsNotWornByPowerThenById) {
    for (const int32_t card : {Kestrel, PlateVest, Longwatch}) Own(card);
    SetPower(PlateVest, 500);
    SetPower(Kestrel, 40);
    SetPower(Longwatch, 40);
    // Both have a power of 40, so the id decides. The ids are hashes, whose order cannot be told
    // from the names, and minmax works it out.
    const auto [lower, higher] = std::minmax(Kestrel, Longwatch);
    OpenGear();
    EXPECT_THAT(Listed(), ElementsAre(PlateVest, lower, higher));
    Play("tap Filters/Weapons\n wait 0.1\n expect-blocked Filters/Weapons\n expect-state Filters/All Passive");
    EXPECT_THAT(Listed(), ElementsAre(lower, higher));

    Play("tap \"Card tile[Kestrel]/Press\"\n wait 0.5\n tap Buttons/Equip\n wait 0.2");
    // Kestrel leaves the list once it is worn, and Woodpecker, which it replaced, comes back in
    // behind Longwatch.
    EXPECT_THAT(Listed(), ElementsAre(Longwatch, Woodpecker));
    Play("tap Filters/Help\n expect \"Help list\"\n expect-not Sheet/List\n tap Filters/Clothes\n wait 0.1");
    EXPECT_THAT(Listed(), ElementsAre(PlateVest));
}

TEST_F(InventoryScreenTest, AnswersManyChangesDuringARebuildWithOneMore) {
    OpenGear();
    // Starts a rebuild by hand so that the ten changes below fall into the middle of it. The
    // loading sign must go after two frames, one for this rebuild and one for all the changes
    // together, and Kestrel must be listed once.
    Part("Equipment").GetComponent<CardsController>()->NewCardUpdate();
    for (int change = 0; change < 10; ++change) Own(Kestrel, change + 1);
    int frames = 0;
    for (; Part("Loading").IsActive(); ++frames) application->Frame();
    EXPECT_EQ(frames, 2);
    EXPECT_THAT(Listed(), ElementsAre(Kestrel));
}

TEST_F(InventoryScreenTest, ShowsTheLastOfTwoQuicklyChosenTabsOfLooks) {
    // With slow loads the tap on Faces comes while the emojis are still on their way, and their
    // late arrival must not fill the panel.
    application->content->framesForEachLoad = 20;
    Play(R"(tap ButtonsPanel/Inventory
            wait-for "Show looks"
            tap "Show looks"
            tap Filters/Emojis
            tap Filters/Faces
            wait 2)");
    // An empty list would let the loop below pass without checking anything.
    ASSERT_FALSE(Listed("Looks").empty());
    for (const int32_t look : Listed("Looks"))
        EXPECT_TRUE((DataOf(look).ContainAttribute<StaticsTag, FaceTypeAttribute>()));
}

TEST_F(InventoryScreenTest, FillsEachSlotOnceThoughItIsOpenedAgainWhileItsViewsLoad) {
    // The looks are left after 0.1 seconds, while the views are still loading, so the equipment
    // fills its slots a second time before the first filling has ended. A slot filled by both
    // would hold two containers.
    application->content->framesForEachLoad = 20;
    Play(R"(tap ButtonsPanel/Inventory
            wait-for "Show looks"
            tap "Show looks"
            wait 0.1
            tap "Show equipment"
            wait 2)");
    const auto creators = application->scenes->FindComponents<InventoryCreator>();
    ASSERT_FALSE(creators.empty());
    for (const InventoryCreator* creator : creators)
        for (const auto* slot : creator->GetObject().GetComponentsInChildren<DataContainerSlot>())
            EXPECT_EQ(slot->GetObject().GetComponentsInChildren<BaseDataContainer>().size(), 1u);
}

TEST_F(InventoryScreenTest, LeavesTheFigureToTheHomeScreenWhenTheLooksClose) {
    Animator& animator =
        *application->scenes->FindComponents<MainMenuUnitAnimationsHandler>().at(0)->GetComponent<Animator>();
    OpenLooks();
    // Goes home straight from the looks, without returning to the equipment first, so this way out
    // must also put the animator back into its Menu state.
    Play("tap ButtonsPanel/Home\n wait 1");
    EXPECT_EQ(animator.GetState(), "Menu");
}

TEST_F(InventoryScreenTest, AnnouncesTheLooksAndGivesTheCameraBack) {
    std::vector<bool> announced;
    const Subscription listener = Get<EventsManager>().Subscribe<OpenCustomizationWindowEvent>(
        [&](const OpenCustomizationWindowEvent& event) { announced.push_back(event.IsOpen); });
    OpenGear();
    const Transform& camera =
        Part("Figure").GetComponent<PreviewSpawner>()->ObjectPreviewContainer()->Camera().GetTransform();
    // The position is copied while the camera is a reference, so the later checks compare where it
    // is then with where it was before the looks opened.
    const vec3 home = camera.GetPosition();
    Play("tap \"Show looks\"");
    EXPECT_NE(camera.GetPosition(), home);
    Play("tap Filters/Faces\n tap \"Show equipment\"\n wait 1");
    EXPECT_EQ(camera.GetPosition(), home);
    // The tap on Faces adds no entry: changing tabs within the looks is neither an opening nor a
    // closing.
    EXPECT_THAT(announced, ElementsAre(true, false));
}

TEST_F(InventoryScreenTest, PutsAWeaponIntoTheFiguresHandsAndCountsThePowerUp) {
    // The top bar shows this counter only while the wall feature is off.
    application->scenes->FindObject("Top/Power", Inactive::Include)->SetActive(true);
    Own(Kestrel);
    // Taken after the card is owned but before it is equipped, so that the difference below is
    // what wearing it adds.
    const int32_t before = Power();
    OpenGear();
    Play("tap \"Cards/Card tile/Press\"\n wait 0.5\n tap Buttons/Equip\n wait 0.7");
    EXPECT_EQ(Worn<MainWeaponAttribute>(), Kestrel);
    // Equipping the main weapon sets this second slot as well, without a call of its own.
    EXPECT_EQ(Worn<FakeWeaponAttribute>(), Kestrel);
    // The counter still shows the old total when the 0.7 seconds are over, so the script checks
    // that first, then the difference, and only then waits for the new total. The numbers are
    // formatted after the equipping, so Power() is already the new one here.
    Play(Format(R"(expect-text "Power change/Total/Amount" {0}
                   expect-text "Power change/Change/Amount" {1}
                   expect-sprite "Power change/Change/Icon" icons/up
                   wait-text "Power change/Total/Amount" {2}
                   wait-gone "Power change/Total" 2
                   expect-text Top/Power/Counter/Amount {2}
                   expect-sprite "Rifle slot/Card tile/Press/Card/Face/Icon" items/rifle_rare)",
                before, Power() - before, Power()));
}

TEST_F(InventoryScreenTest, FillsAnEmptySlotAndFollowsTheStrongestWeapon) {
    const int32_t shotgun = UID::Hash("Doorbell");
    Own(shotgun);
    SetPower(shotgun, 500);
    OpenGear();
    Play("tap Filters/Help\n expect-not \"Shotgun slot/Card tile\"");
    const auto& best = *Part("Best weapon").GetComponentInChildren<BaseDataContainer>();
    // The shotgun is owned and has a power of 500, but it is not worn yet, so it does not count as
    // the best weapon.
    EXPECT_EQ(best.LastData().As<Item>()->Id(), Woodpecker);
    Get<EquipmentsManager>().EquipItem(TypeOf<ShotgunWeaponAttribute>(), shotgun);
    // No frame passes between the equipping and this check, so the panel has to follow within the
    // call itself. The tile in the slot is given 0.1 seconds.
    EXPECT_EQ(best.LastData().As<Item>()->Id(), shotgun);
    Play(Format("wait 0.1\n expect \"Shotgun slot/Card tile\"\n expect-text Sums/Damage/Amount {0}",
                DataOf(shotgun).GetValue<CharacteristicsTag, TotalDamageAttribute>()));
}

TEST_F(InventoryScreenTest, HidesTheBarOfACardAtItsLastLevelOrAboveIt) {
    OpenGear();
    const std::string bar = "\"Rifle slot/Card tile/Press/Card/Bar\"";
    Play("expect " + bar);
    // Levels are added, not set. Counted from level 0, this call reaches the last level and the
    // one below goes a step past it, where a test for equality alone would show the bar again.
    Get<UpgradeManager>().AddUpgradeLevel(Woodpecker, Get<UpgradeManager>().GetMaxUpgradeLevel(Woodpecker));
    Play("wait 0.1\n expect-not " + bar);
    Get<UpgradeManager>().AddUpgradeLevel(Woodpecker, 1);
    Play("wait 0.1\n expect-not " + bar);
}

TEST_F(InventoryScreenTest, TheCardsThatHeWearsFollowWhatHeOwns) {
    Own(Coins, 0);
    OpenGear();
    // The quote is left open here, and each use closes it after adding /Ready to the path.
    const std::string bar = "\"Rifle slot/Card tile/Press/Card/Bar";
    Play("expect-not " + bar + "/Ready\"");
    Own(Coins, 100000);
    Own(Woodpecker, 97);
    Play("wait 0.1\n expect " + bar + "/Ready\"");
    EXPECT_THAT(Part("Rifle slot").FindBelow("Bar")->FindBelow("Text")->GetComponent<Label>()->GetText(),
                testing::HasSubstr("97"));
    // The 97 cards stay and just the coins go, so it is the missing payment that has to take the
    // sign away.
    Get<InventoriesManager>().RemoveItem(Coins, 100000, "test");
    Play("wait 0.1\n expect-not " + bar + "/Ready\"");
}

TEST_F(InventoryScreenTest, BadgesItsTabWhileACardCanBeUpgraded) {
    Own(Coins, 0);
    // A hundred cards without a coin must not raise the badge, for an upgrade needs both.
    Own(Kestrel, 100);
    Play("wait 0.1\n expect-not Inventory/Badge");
    Own(Coins, 100000);
    Play("wait 0.1\n expect Inventory/Badge");
    // The coins are spared, so the badge has to go for want of cards and not of money.
    for (const auto& item : Get<InventoriesManager>().GetItems())
        if (item->Id() != Coins) Get<InventoriesManager>().RemoveAllItem(item->Id(), "test");
    Play("wait 0.1\n expect-not Inventory/Badge");
}

TEST_F(InventoryScreenTest, BadgesItsTabByTheRequirementOfTheCardsPresentLevel) {
    // The player's other cards are emptied first, since any of them could hold the badge up when
    // Kestrel no longer does.
    for (const auto& item : Get<InventoriesManager>().GetItems())
        Get<InventoriesManager>().RemoveAllItem(item->Id(), "test");
    Own(Coins, 100000);
    Own(Kestrel, 1);
    Play("wait 0.1\n expect Inventory/Badge");
    // One card is enough at the first level and too few at the next, so raising the level must
    // take the badge down. A check that kept to the first level's requirement would leave it up.
    Get<UpgradeManager>().AddUpgradeLevel(Kestrel, 1);
    Play("wait 0.1\n expect-not Inventory/Badge");
}

TEST_F(InventoryScreenTest, EquipsACardWhoseLastCopyPaidForAnUpgrade) {
    Own(Coins, 100000);
    Own(Kestrel, 1);
    OpenGear();
    // The upgrade uses up the only copy, so Kestrel stands at 0 when Equip is tapped. It has to
    // remain a card that can be worn.
    Play(R"(tap "Card tile[Kestrel]/Press"
            wait 0.5
            tap Upgrade/Buy
            wait 3
            expect-item Kestrel 0
            tap Buttons/Equip
            wait 0.5)");
    EXPECT_EQ(Worn<MainWeaponAttribute>(), Kestrel);
}

TEST_F(InventoryScreenTest, EquipsOnceHoweverFastTheButtonIsTapped) {
    Own(Kestrel);
    // Unlocks the look without meeting its condition, as a locked one offers no Equip button.
    RequireUnlockCondition(DataOf(Mohawk))->ForceSatisfy();
    OpenGear();
    Play("tap \"Card tile[Kestrel]/Press\"\n wait 0.5\n hammer Buttons/Equip 2\n wait 0.5");
    EXPECT_EQ(Worn<MainWeaponAttribute>(), Kestrel);
    // On a look that is already worn the same button takes it off, as the last lines of this test
    // show. A second tap that got through would therefore undo the first and leave Mohawk off.
    Play(
        "tap \"Show looks\"\n wait 0.5\n tap \"Look tile[Mohawk]/Press\"\n wait 0.5\n hammer Content/Equip 2\n wait "
        "0.5");
    EXPECT_EQ(Worn<HairAttribute>(), Mohawk);
    Play("tap \"Hair slot/Look tile/Press\"\n wait 0.5\n tap Content/Equip\n wait 0.5");
    EXPECT_NE(Worn<HairAttribute>(), Mohawk);
}

TEST_F(InventoryScreenTest, ADoubleTapOnTheCloseButtonOpensNothingBelow) {
    Own(Kestrel);
    OpenGear();
    // The jacket lies there.
    Play(R"(tap "Card tile[Kestrel]/Press"
            wait 1
            tap Window/Close
            wait 0.25
            tap-at 500 196
            wait 0.5
            expect-not Window/Close
            tap-at 500 196
            wait-for Window/Close)");
}

TEST_F(InventoryScreenTest, OpensFromTheRecommendedPowerOfTheArena) {
    Play("tap \"Get stronger\"\n wait-for \"Show looks\" 1\n expect-state ButtonsPanel/Inventory Active");
}

TEST_F(InventoryScreenTest, UnlocksALookWhileItsScreenIsOpen) {
    const auto condition = RequireUnlockCondition(DataOf(Mohawk));
    const int wins = condition->SatisfyingValue();
    // Leaves the player one token short. If the condition asked for 10, the tile and the card
    // would both read 9/10, and the card would have no Equip button.
    Get<TokensManager>().RegisterToken(condition->TokenId(), wins - 1);
    OpenLooks();
    Play(Format(R"(expect-text "Look tile[Mohawk]/Press/Deeds/Text" {0}/{1}
                   tap "Look tile[Mohawk]/Press"
                   wait 0.5
                   expect-not Content/Equip
                   expect-text Content/Deeds/Text {0}/{1})",
                wins - 1, wins));
    // The missing token arrives while the card is open, and both the tile and the card must drop
    // their locks without being opened again.
    Get<TokensManager>().RegisterToken(condition->TokenId());
    Play(R"(wait 0.1
            expect-not "Look tile[Mohawk]/Press/Lock"
            expect-not Hero/Card/Lock
            tap Content/Equip
            wait 1)");
    EXPECT_EQ(Worn<HairAttribute>(), Mohawk);
    Play("tap \"Hair slot/Look tile/Press\"\n wait 0.5\n expect Equip/Worn\n tap Content/Equip\n wait 1");
    // Taking Mohawk off does not leave the slot empty: ShortHair takes its place.
    EXPECT_EQ(Worn<HairAttribute>(), UID::Hash("ShortHair"));
}

TEST_F(InventoryScreenTest, SellsALookOnceHoweverOftenItsScreenWasFilled) {
    Own(Constants::HardCurrencyId, 0);
    // The same screen is filled twice without being closed. If the Buy button still answered for
    // Curls as well, one tap would bring two messages here and two payments further down.
    Play("open CastomizationsCardScreen owned Curls\n open CastomizationsCardScreen owned Beanie\n wait 0.5");
    Play("tap Content/Buy\n wait 0.1\n expect-count \"Not enough currency\" 1\n expect-not Content/Equip");
    Own(Constants::HardCurrencyId, 1000);
    Play("tap Content/Buy\n wait-for Content/Equip 2");
    // The price is read from Beanie's own offer, so the balance shows that it was paid once and
    // that nothing was paid for Curls.
    const auto& price = *Cast<ItemPrice>(RequireUnlockCondition(DataOf(UID::Hash("Beanie")))->OfferData()->Price());
    EXPECT_EQ(AmountOf(Constants::HardCurrencyId), 1000 - price.Amount());
}

TEST_F(InventoryScreenTest, ALookWhosePurchaseCannotBeSavedStaysLocked) {
    ExpectError("Offer failed");
    ExpectError("Is a directory");
    Own(Constants::HardCurrencyId, 1000);
    OpenLooks();
    Play("tap \"Look tile[Beanie]/Press\"\n wait 0.5");
    // Earlier writes are finished before the obstacle is put up, so that the purchase is the one
    // that runs into it.
    Get<DatabaseManager>().FlushPendingWrites();
    // A directory that bears the name of the temporary file makes the writing of it fail, which
    // gives the second of the errors expected above.
    const std::filesystem::path obstacle = folder.path / "PurchaseProtection.PendingWriteBatch.pending.tmp";
    std::filesystem::create_directory(obstacle);
    Play(R"(wait-for Content/Buy
            tap Content/Buy
            wait 0.5
            expect Hero/Card/Lock
            expect-not Content/Equip
            expect "Look tile[Beanie]/Press/Lock")");
    EXPECT_EQ(AmountOf(Constants::HardCurrencyId), 1000);
    std::filesystem::remove(obstacle);
    // With the obstacle gone the same purchase goes through, so the failed one has left nothing
    // behind that blocks it.
    Play("wait-for Content/Buy\n tap Content/Buy\n wait-for Content/Equip 2");
}

TEST_F(InventoryScreenTest, UnlocksALookByAVideoOnceOneIsReady) {
    auto& adverts = static_cast<TestAdverts&>(PublisherKit::GetAdverts());
    // Without a loaded video the button says so, and a tap on it must not fall through to a
    // payment in currency.
    adverts.isRewardedLoaded = false;
    Play(R"(open CastomizationsCardScreen owned Curls
            wait 0.5
            expect "Watch/No video"
            tap "Watch/No video"
            wait 0.5
            expect-count "Not enough currency" 0)");
    adverts.isRewardedLoaded = true;
    // The open card has to notice the video by itself within three seconds. Answering No must
    // bring the Watch button back and unlock nothing, and after repeated taps a single Yes is
    // enough to unlock the look.
    Play(R"(wait 3
            expect-not "Watch/No video"
            tap Content/Watch
            wait-for Answers/No
            tap Answers/No
            wait 0.2
            expect-count "Not enough currency" 0
            wait-for Content/Watch
            hammer Content/Watch 2
            wait 0.2
            expect-count "Not enough currency" 0
            wait-for Answers/Yes
            tap Answers/Yes
            wait-for Content/Equip)");
}

struct EmojiSlotsTest : InventoryScreenTest {
    // Stops at the open panel, with Laugh chosen but not yet given to a slot. The tests go on from
    // there by tapping a slot or something else.
    void Choose() {
        OpenLooks();
        Play("open EmojiCardScreen owned Laugh\n wait 0.5\n tap Content/Equip\n wait 0.5\n expect \"Equip panel\"");
    }
};

TEST_F(EmojiSlotsTest, TakeTheEmojiWhenItHasFlownAndPlayItsVideo) {
    Choose();
    // The second tap comes while the emoji is flying to slot 3 and must not redirect it. The slot
    // is not changed until the flight ends, so Laugh is not worn yet after 0.3 seconds but is
    // after 0.8.
    Play("tap \"Emoji 3/Choose\"\n wait 0.3\n tap \"Emoji 2/Choose\"");
    EXPECT_NE(Worn<Emoji3Attribute>(), Laugh);
    Play("wait 0.5\n expect-not \"Equip panel\"\n expect-not \"Emoji 3/Holder\"");
    EXPECT_TRUE(Part("Emoji 3").Find("Video")->IsActive());
    EXPECT_EQ(Worn<Emoji3Attribute>(), Laugh);
    EXPECT_NE(Worn<Emoji2Attribute>(), Laugh);
    // The still picture stays hidden while the video plays and comes back when it is over.
    Play("wait-shown \"Emoji 3/Holder/Emoji\" 3\n expect-sprite \"Emoji 3/Holder/Emoji\" emoji/laugh");
}

TEST_F(EmojiSlotsTest, DoNotWaitForAMissingVideo) {
    DataOf(Laugh).RemoveAttribute<StaticsTag, VideoAttribute>();
    Choose();
    // After the same 0.8 seconds the test above still finds the picture hidden by the video. With
    // no video to wait for, it must be there already.
    Play("tap \"Emoji 3/Choose\"\n wait 0.8\n expect-sprite \"Emoji 3/Holder/Emoji\" emoji/laugh");
}

TEST_F(EmojiSlotsTest, StayOpenUnderTapsOnATutorialsOverlay) {
    Choose();
    // A tap on this point closes the panel in the next test. Under the tutorial's screen it must
    // not get through.
    Play("open TutorScreen\n tap-at 270 700\n wait 1\n expect \"Equip panel\"");
}

TEST_F(EmojiSlotsTest, StayAsTheyAreAfterATapElsewhere) {
    Choose();
    Play("tap-at 270 700\n wait 1\n expect-not \"Equip panel\"\n expect-not \"Emoji 3/Choose\"");
    // A scale of 1 means that the slot has returned to rest and keeps nothing of the offered
    // choice.
    EXPECT_EQ(Part("Emoji 3").GetTransform().GetLocalScale(), vec3(1));
    EXPECT_NE(Worn<Emoji3Attribute>(), Laugh);
}

}  // namespace
}  // namespace game
