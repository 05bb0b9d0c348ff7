/*
 * Cases are opened on the real screen in the menu, from the list of rewards to the moment when the
 * screen closes. MakeStatus builds the rewards, and Open grants them, waits for the screen and
 * starts its run, which shows a case model or goes straight to the cards. Single cards or a
 * summary follow, and Collect takes a run from there to its end. The pointer to the screen stays
 * in use after closing, because Collect then checks that the models went back to the pool.
 */
#include <gmock/gmock.h>

#include "engine/animation/animator.h"
#include "engine/animation/clip_player.h"
#include "engine/content/content.h"
#include "engine/particles/particle_effect.h"
#include "engine/render/graphics.h"
#include "engine/scene/scenes.h"
#include "engine/ui/image.h"
#include "game/core/attributes/tags.h"
#include "game/items/counters/currency_animation.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/screens/cards/new_card_screen.h"
#include "game/screens/cases/case_behaviour.h"
#include "game/screens/cases/case_instance.h"
#include "game/screens/cases/new_open_case_screen.h"
#include "game/screens/cases/reward_card_container.h"
#include "game/screens/cases/secondary_reward_screen.h"
#include "game/ui/buttons/button.h"
#include "tests/game/screens/menu_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

using Gains = std::vector<std::pair<std::string, int32_t>>;

// Keeps the order, the duplicates and the zero amounts of the list, since merging and leaving out
// are the screen's work. The case counts as the first in the queue unless a test changes that.
CaseRewardStatus MakeStatus(const char* name, const Gains& gains) {
    CaseRewardStatus status;
    status.CaseId = UID::Hash(name);
    status.FirstCaseInQueue = true;
    for (const auto& [item, amount] : gains)
        status.Rewards.push_back(Make<ItemReward>(UID::FromName(item).Id(), amount));
    return status;
}

// Two items and two currencies, all different and above zero, so they make four cards, and "Left"
// says 3 while the first one is out.
const Gains Usual{{"Kestrel", 2}, {"OldBoots", 3}, {"SoftCurrencyId", 40}, {"HardCurrencyId", 5}};

struct OpenCaseTest : MenuTest {
    // Grants the rewards first, as the menu does.
    void Open(const CaseRewardStatus& status) {
        // Zero amounts and rewards that are no items are not granted, but they stay in the status
        // that the screen gets.
        for (const auto& reward : status.Rewards)
            if (const auto* items = Cast<ItemReward>(reward.get()); items->Amount() > 0)
                Get<InventoriesManager>().AddItem(items->ItemId().Id(), items->Amount(), "test");
        // Showing is asynchronous, so frames have to run until the result exists. Only then can
        // the screen be initialized, which starts the run.
        const auto showing = ui().ShowUiElement<NewOpenCaseScreen>(UiLayers::Loading);
        while (!showing.IsDone()) application->Frame();
        screen = &showing.GetResult()->GetObject();
        showing.GetResult()->Initialize(status);
    }
    // Without a case model the cards come at once, and when Swap is there the first card is out.
    void OpenPack(const Gains& gains) {
        CaseRewardStatus status = MakeStatus("CardPack", gains);
        status.NoOpenCase = true;
        Open(status);
        Play("wait-for Swap");
    }
    // Skips the single cards, and expects that the summary has so many and that nothing stays behind.
    void Collect(size_t cards) {
        Play("repeat\n tap-if-there Skip\n wait 0.1\n until-pressable Collect 30");
        EXPECT_EQ(CountCards(), cards);
        Play("tap Collect\n wait-gone OpenCase\n wait 0.1");
        EXPECT_FALSE(ui().ContainsUiElement<NewOpenCaseScreen>());
        // Returned models may still hang below the screen as inactive objects, so these are
        // included. A run without a model has nothing to check here.
        for (const auto* model : screen->GetComponentsInChildren<CaseInstance>(Inactive::Include))
            EXPECT_TRUE(model->isPooled);
    }
    size_t CountCards() const {
        // Cards that are not in use stay in the grid as inactive children and must not count.
        return std::ranges::count_if(screen->Find("Summary/Grid")->GetChildren(),
                                     [](auto& card) { return card->IsActive(); });
    }
    // Null when no model is active, as with a card pack.
    CaseInstance* GetModel() const { return screen->GetComponentInChildren<CaseInstance>(); }
    bool IsShown(std::string_view path) const { return screen->Find(path)->IsActive(); }

    SceneObject* screen = nullptr;
};

TEST(CaseDisplayList, MergesItemsAndPutsTheCurrenciesLast) {
    const CaseRewardStatus status = MakeStatus("Any", {{"HardCurrencyId", 5},
                                                       {"SoftCurrencyId", 40},
                                                       {"B", 2},
                                                       {"C", 0},
                                                       {"A", 1},
                                                       {"B", 3},
                                                       {"SoftCurrencyId", 10}});
    std::vector<std::pair<int32_t, int32_t>> shown;
    for (const auto& reward : CaseBehaviour::BuildDisplayList(status, {}))
        shown.emplace_back(reward->ItemId().Id(), reward->Amount());
    const auto gain = [](const char* item, int32_t amount) { return std::pair(UID::FromName(item).Id(), amount); };
    // B comes twice, and 2 + 3 = 5 takes the place of the first one. C has the amount 0 and drops
    // out. The soft currency adds up to 50 and goes before the hard one, although the hard one
    // came first.
    EXPECT_THAT(shown, ElementsAre(gain("B", 5), gain("A", 1), gain("SoftCurrencyId", 50), gain("HardCurrencyId", 5)));
    // Merging must work on copies. If it added to the given reward, this B would now be 5 and the
    // status would be wrong for whoever reads it next.
    EXPECT_EQ(Cast<ItemReward>(status.Rewards[2].get())->Amount(), 2);
}

TEST_F(OpenCaseTest, EachCasePlaysItsOwnWay) {
    // A case with showsSingleCards turns its cards one by one, the others lay them all out in the
    // summary. The effect is null for packs, which have no model, and is not read for them.
    const struct {
        const char* name;
        bool isFirst, hasModel, showsSingleCards;
        const char* effect;
    } cases[] = {
        {"WoodenCase", true, true, false, "Ahead/Spin"},  {"IronCase", false, true, true, "Ahead/Spin"},
        {"GoldenCase", true, true, true, "Ahead/Spin"},   {"LegendaryCase", false, true, true, "Ahead/Spin legendary"},
        {"ShotgunCase", true, true, true, "Ahead/Spin"},  {"RocketCase", true, true, true, "Ahead/Spin"},
        {"WoodenCase", false, true, false, "Ahead/Spin"},  // Its model comes from the pool now.
        {"CardPack", true, false, true, nullptr},         {"CardPack", false, false, true, nullptr},
    };
    // Taken before the first case, so that a camera left behind by any of the runs shows up as a
    // higher count.
    const size_t cameras = Graphics::Current().GetCameras().size();
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        CaseRewardStatus status = MakeStatus(each.name, Usual);
        status.FirstCaseInQueue = each.isFirst;
        status.NoOpenCase = !each.hasModel;
        Open(status);
        Pass(1.3);
        // This has to be an assertion, because the model is dereferenced below.
        ASSERT_EQ(GetModel() != nullptr, each.hasModel);
        if (each.hasModel) {
            const Camera& camera = *screen->GetComponentInChildren<Camera>();
            EXPECT_NEAR(camera.WorldToViewport(GetModel()->GetTransform().GetPosition()).y, 0.4f, 0.1f);
            EXPECT_TRUE(screen->Find(each.effect)->GetComponent<ParticleEffect>()->IsPlaying());
            const float cameraZ = camera.GetTransform().GetPosition().z;
            Pass(0.5);
            EXPECT_GT(camera.GetTransform().GetPosition().z, cameraZ + 0.1f);  // The camera moves in.
            // Gives the case time to open and make way for the cards. A pack needs no such wait.
            Pass(3);
        }
        EXPECT_EQ(IsShown("Cards"), each.showsSingleCards);
        EXPECT_EQ(IsShown("Summary"), !each.showsSingleCards);
        // The camera that showed the model must be gone as soon as the cards are there.
        EXPECT_EQ(Graphics::Current().GetCameras().size(), cameras);
        Collect(4);
    }
}

TEST_F(OpenCaseTest, ATapCompletesACardAndTheNextOneTurnsToAnother) {
    OpenPack(Usual);
    // The first tap ends the card's animation and does not go on, so Left stays at 3 while the
    // amount is already complete.
    Play(R"(expect-text Left 3
            tap Swap
            expect-text Item/Card/Front/Amount x2
            expect-not Item/Card/Front/Lock)");
    // Completing the card also takes the mark of a new item away. The extra parentheses keep the
    // comma between the template arguments from splitting the macro's argument.
    EXPECT_FALSE(
        (Get<InventoriesManager>().GetItem(UID::Hash("Kestrel"))->GetAttribute<DynamicsTag, NewItemAttribute>()));
    // Next appears between 1.2 and 1.6 seconds after the card is complete. From then on a tap
    // brings the following card, and on a card that is still moving a tap completes it first. So
    // the taps go from Kestrel to the boots with 2 left, over the coins with 1 left, to the gems
    // with 0 left.
    Play(R"(expect-text Left 3
            wait 1.2
            expect-not Next
            wait 0.4
            expect Next
            tap Swap
            expect-text Left 2
            expect-not Next
            tap Swap
            tap Swap
            wait 0.9
            tap Swap
            expect-text Coins/Card/Front/Amount x40
            tap Swap
            expect-text Left 0)");
    // The coins' step is still waiting. When it ends, the gems' animations must still count as running.
    Play("wait 0.6\n tap Swap\n expect-text Gems/Card/Front/Amount x5\n wait 1.2\n expect-not Next\n tap Swap");
    // The last tap above had no card left to turn to and so led to the summary.
    Collect(4);
}

// The first case lays its cards out together, and so leaves them the mark of new items.
TEST_F(OpenCaseTest, OnlyACardThatHeHasNeverHadIsLocked) {
    constexpr int32_t Kestrel = UID::Hash("Kestrel"), Longwatch = UID::Hash("Longwatch");
    Get<InventoriesManager>().AddItem(Kestrel, 3, "test");
    Get<InventoriesManager>().AddItem(Longwatch, 1, "test");
    // The upgrade level outlives the item, so Longwatch has been owned although its count is back
    // at zero.
    Get<UpgradeManager>().AddUpgradeLevel(Longwatch, 1);
    Get<InventoriesManager>().RemoveItem(Longwatch, 1, "test");  // The upgrade took it.
    // All three are granted before the screen appears, so their counts are above zero by then and
    // cannot tell which one is new. Only PlateVest has never been there before.
    OpenPack({{"Kestrel", 2}, {"Longwatch", 2}, {"PlateVest", 3}});
    // The cards come in the order of the pack, and two taps lead from one to the next: one
    // completes the card, the other turns it.
    Play(R"(wait-shown Item/Card/Front/Amount
            expect-not Item/Card/Front/Lock/Padlock
            tap Swap
            tap Swap
            wait 0.9
            expect-text Item/Info/Name Longwatch
            expect-not Item/Card/Front/Lock/Padlock
            tap Swap
            tap Swap
            wait-shown Item/Card/Front/Lock/Padlock)");
}

TEST_F(OpenCaseTest, TapsInEveryFrameBreakNothing) {
    // Three taps in one frame can complete a card and turn to another before the screen has had a
    // frame to react.
    for (const int tapsInAFrame : {1, 3}) {
        Open(MakeStatus("GoldenCase", Usual));
        size_t cards = 0;
        for (int frame = 0; frame < 600 && screen->IsActive(); ++frame) {
            for (int tap = 0; tap < tapsInAFrame; ++tap)
                for (const char* name : {"Cards/Swap", "Collect"})
                    screen->Find(name)->GetComponent<Button>()->OnPointerClick.Raise();
            application->Frame();
            // The cards go away with the screen, so the highest count is kept. It must be exactly
            // 4: no card is skipped and none is laid out twice.
            cards = std::max(cards, CountCards());
        }
        EXPECT_FALSE(screen->IsActive());
        EXPECT_EQ(cards, 4u);
    }
}

TEST_F(OpenCaseTest, TheUpgradeAnimationStartsOnceWhenTheCountCrossesTheRequirement) {
    const struct {
        const char* item;
        int32_t amount, starts;
    } gains[] = {
        {"Kestrel", 500, 1},         // The count jumps over the requirement.
        {"Kestrel", 2, 0},           // It was there before.
        {"BricksCurrencyId", 3, 0},  // This item has no requirement.
    };
    for (const auto& [item, amount, expectedStarts] : gains) {
        SCOPED_TRACE(amount);
        OpenPack({{item, amount}});
        const SceneObject& bar = *screen->Find("Cards/Item/Info/Bar");
        int starts = 0;
        for (int frame = 0; frame < 360; ++frame) {
            application->Frame();
            // A running clip is counted and stopped in the same frame, so one start counts once
            // and a second start would count again.
            starts += bar.GetComponent<ClipPlayer>()->IsPlaying();
            bar.GetComponent<ClipPlayer>()->Stop();
        }
        EXPECT_EQ(starts, expectedStarts);
        EXPECT_EQ(IsShown("Cards/Item/Info/Upgrade"), expectedStarts == 1);
        // The bar is full in all three rows, also for the item without a requirement.
        EXPECT_EQ(bar.Find("Fill")->GetComponent<Image>()->GetFillAmount(), 1);
        Collect(1);
    }
}

TEST_F(OpenCaseTest, TheSummaryComesWhateverGoesWrongWithTheCase) {
    Open(MakeStatus("IronCase", Usual));
    Pass(0.2);
    // Without its animator the case never gets to report that it is open, so the screen has to
    // stop waiting by itself.
    GetModel()->GetComponent<Animator>()->SetEnabled(false);
    Collect(4);
    EXPECT_THAT(log, HasSubstr("gave up waiting for the case to open"));

    Open(MakeStatus("CardPack", Usual));  // It has no model, while the rare case's is still published.
    Pass(1);
    EXPECT_TRUE(IsShown("Summary"));
    Collect(4);

    // An empty list of rewards still has to lead to a summary that can be closed.
    Open(MakeStatus("IronCase", {}));
    Collect(0);

    ExpectError("an empty reference is used");
    // The screen object is used again by the next Open, so the case then has no place to appear.
    // The cards must come in spite of that error.
    screen->Find("Stage/Spawn point")->DestroyNow();
    Open(MakeStatus("IronCase", Usual));
    Collect(4);
}

TEST_F(OpenCaseTest, ARunThatWasHiddenDoesNotDisturbTheNextCase) {
    // These moments fall into different parts of the run, from its first frames to the time when
    // cards are turning.
    for (const double seconds : {0.05, 0.25, 2.0, 4.5}) {
        SCOPED_TRACE(seconds);
        Open(MakeStatus("GoldenCase", Usual));
        Pass(seconds);
        // This takes the screen away in the middle of its run, without the normal closing.
        screen->GetComponent<UiElement>()->SetContainer(nullptr);
        CaseRewardStatus status = MakeStatus("IronCase", {{"OldBoots", 1}, {"Kestrel", 1}});
        status.FirstCaseInQueue = false;
        Open(status);
        Pass(1);
        // The model of the hidden run must be gone by now, or there would be two.
        EXPECT_EQ(screen->GetComponentsInChildren<CaseInstance>().size(), 1u);
        // The new run has two cards, so one tap to complete and one to turn leave 0. A step left
        // over from the hidden run would upset this count.
        Play("wait-for Swap 4\n tap Swap\n tap Swap\n expect-text Left 0");
        Collect(2);
    }
}

TEST_F(OpenCaseTest, EachCurrencyThatCameFliesWhenTheScreenCloses) {
    OpenPack({{"Kestrel", 1}, {"SoftCurrencyId", 40}, {"SoftCurrencyId", 10}, {"HardCurrencyId", 0}});
    // The two amounts of soft currency share a card and the zero gets none, which leaves that card
    // and Kestrel's.
    Collect(2);
    EXPECT_EQ(
        std::ranges::count_if(application->scenes->FindComponents<CurrencyAnimation>(), &Component::IsActiveAndEnabled),
        2);
}

TEST_F(OpenCaseTest, TheWeaponCasesBringTheirWeaponsInTheFirstArena) {
    for (const char* name : {"ShotgunCase", "RocketCase"}) {
        const auto& weapons = Get<CasesManager>().GetCaseData(UID::Hash(name))->GuaranteedDropDatas.at(0)->ItemsToDrop;
        const auto rewards = Get<CasesManager>().OpenCaseSpecific(UID::Hash(name));
        // The guaranteed drop comes first in the rewards. The search compares ids, as the two
        // lists hold different types.
        EXPECT_NE(std::ranges::find(weapons, Cast<ItemReward>(rewards.at(0).get())->ItemId(), &WeightedItemDrop::Id),
                  weapons.end());
    }
}

TEST_F(OpenCaseTest, ThePopupOfTheWeaponCasesGrantsEachOnce) {
    // A reference to the live queue, so the expectations below see what the popup adds.
    auto& queue = Get<CasesManager>().CaseIdToObtainQueue();
    const auto showAndClose = [&](std::optional<bool> isAll) {
        auto* popup = ui().ShowUiElement<SecondaryRewardScreen>(UiLayers::Popups).GetResult();
        // Without a value the popup is shown but never initialized.
        if (isAll) {
            popup->Initialize(*isAll);
            EXPECT_EQ(popup->GetObject().FindBelow("Rocket")->IsActive(), *isAll);
        }
        Play("wait 0.5\n tap WeaponCases/Window/Content/Row/Open\n wait 0.5");
    };
    const CaseRef shotgun(UID::Hash("ShotgunCase")), rocket(UID::Hash("RocketCase"));
    showAndClose(false);
    EXPECT_THAT(queue, ElementsAre(shotgun));
    showAndClose(true);
    // Shotgun is in the queue already and is not added a second time, so only Rocket is new.
    EXPECT_THAT(queue, ElementsAre(shotgun, rocket));
    queue.clear();
    showAndClose(std::nullopt);
    // A popup that was never told what to give must add nothing when it is opened.
    EXPECT_THAT(queue, ElementsAre());
}

TEST_F(OpenCaseTest, ARewardCardOpensTheScreenOfItsKind) {
    Play("open YouLostScreen");
    // Taps the card in the slot and tells whether a screen of the type came up. While it is up,
    // the button below must be blocked. The screen is hidden again, so that the next call cannot
    // find the old one.
    const auto opens = [&](const std::string& slot, const Type& type) {
        Play("wait 0.5\n tap \"Picture/" + slot + "/Received card/Details\"\n wait 0.5");
        const bool isShown = ui().ContainsUiElement(ui().GetUiContainer(UiLayers::Popups), type);
        if (isShown) Play("expect-blocked Done");
        ui().HideAllUiElement(type);
        return isShown;
    };
    EXPECT_TRUE(opens("Rifle", TypeOf<NewWeaponCardScreen>()));
    EXPECT_TRUE(opens("Chest", TypeOf<NewCardScreen>()));
    application->scenes->FindObject("Picture/Chest")
        ->GetComponentInChildren<RewardCardContainer>()
        ->SetIsInteractable(false);
    EXPECT_FALSE(opens("Chest", TypeOf<NewCardScreen>()));
}

}  // namespace
}  // namespace game
