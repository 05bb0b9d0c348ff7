/*
 * Checks the chances that the game shows for a case, first on the screens and then against real
 * openings. The first fixture overwrites one case with small pools whose shares can be worked out
 * by hand, taps its way to the tables and reads them as one text. The second takes the game's own
 * cases, opens each thousands of times and compares the shares of the cards with the tables,
 * within the limits of chance. Both change the game's data in place, so the changes hold for the
 * rest of a test.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <iostream>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/scope_guard.h"
#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/groups.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/progression/cases/case_attributes.h"
#include "game/progression/cases/cases_manager.h"
#include "game/screens/cards/card_info_screen.h"
#include "game/screens/cards/chances/chance_screens.h"
#include "game/screens/cards/chances/chance_table.h"
#include "game/tokens/tokens_manager.h"
#include "tests/game/authored.h"
#include "tests/game/screens/menu_test.h"

namespace game {
namespace {

using enum RarityInfo;
using testing::ElementsAre;

struct Chances : MenuTest {
    // An epic rifle stands in the rare pool, and two pools name an item that doesn't exist.
    Chances() {
        const auto mistakes = ReadAuthored(R"({
            "DropDatas": [
                { "_rarity": "CommonRarityAttribute", "_weight": 70, "_minQuantity": 3,
                  "_itemsToDrop": [ { "_id": "Woodpecker" }, { "_id": "OldBoots", "_weight": 3 }, { "_id": "Gone" } ] },
                { "_rarity": "EpicRarityAttribute", "_weight": 2.5, "_minQuantity": 9, "_itemsToDrop": [] },
                { "_rarity": "RareRarityAttribute", "_weight": 25, "_minQuantity": 1,
                  "_itemsToDrop": [ { "_id": "Kestrel" }, { "_id": "Longwatch" } ] } ],
            "GuaranteedDropDatas": [
                { "_minQuantity": 1, "_itemsToDrop": [ { "_id": "Gone" }, { "_id": "Doorbell" }, { "_id": "Kestrel" } ] },
                { "_minQuantity": 2, "_itemsToDrop": [ { "_id": "Kestrel" }, { "_id": "Woodpecker" }, { "_id": "Longwatch" } ] } ] })",
                                           data);
        // Unknown items are no mistake for the reader, so they reach the tables, which have to
        // cope with them.
        EXPECT_THAT(mistakes, testing::IsEmpty());
    }
    SceneObject& ShowCard() {
        return SceneObject::Instantiate(Content::Load<SceneObject>("samples/case_card"),
                                        &ui().GetUiContainer(UiLayers::Screens)->GetObject());
    }
    // The table's rarities and chances, from top to bottom.
    std::string ReadTable() {
        std::string texts;
        for (const Label* label : ui().GetUiElement<AllChanceScreen>()->GetObject().GetComponentsInChildren<Label>()) {
            const std::string& name = label->GetObject().GetName();
            // Inactive labels are left out, as they aren't seen. The others are joined with bars,
            // so a missing or extra row changes the text.
            if (label->IsActiveAndEnabled() && (name == "Rarity" || name == "Rate" || name == "Chance"))
                texts += label->GetText() + "|";
        }
        return texts;
    }

    // Refers to the game's own data, so the screens see each change. As a member it is set before
    // the constructor's body writes to it.
    CaseData& data = *Get<CasesManager>().GetCaseData(UID::FromName("IronCase"));
};

TEST_F(Chances, ACardLeadsToItsSummariesAndTheirTables) {
    const AlphaGroup& card = *ShowCard().GetComponent<AlphaGroup>();
    Play(R"(wait 1
            expect-text Random/Open/Amount X4 random cards
            expect-text Rare/Open/Amount X3 Rare
            expect-text Legendary/Open/Amount X0 Legendary
            tap Random/Open
            wait 1
            expect-text Content/Amount Cards: 4
            expect-text Common/Chance 70.00%
            expect-text Epic/Chance 2.50%
            tap Content/Chances
            wait 1)");
    // The card is invisible while its summary is open and comes back when that closes.
    EXPECT_EQ(card.GetAlpha(), 0);
    // The weights 1 and 3 split the common 70% into 17.5 and 52.5, and the unknown item takes no
    // share. The epic rifle leaves the rare pool and gets the 2.5% of the epic one, whose own list
    // is empty, so the other rifle keeps the whole 25%. The weights add up to 97.5 and are shown
    // without being scaled to 100.
    EXPECT_EQ(ReadTable(),
              "Common|Drop rate: 70%|17.5000%|52.5000%|Epic|Drop rate: 2.5%|2.5000%|Rare|Drop rate: 25%|25%|");
    Play("tap AllChanceScreen/Window/Close\n wait 1\n tap MultiChanceScreen/Window/Close\n wait 1");
    EXPECT_EQ(card.GetAlpha(), 1);

    Play("tap Rare/Open\n wait 1\n expect-text Content/Amount Rare cards: 3\n tap Content/Chances\n wait 1");
    // Guaranteed cards don't depend on the weights: the rate is 100%, which three rows share
    // evenly.
    EXPECT_EQ(ReadTable(), "Rare|Drop rate: 100%|33.3333%|33.3333%|33.3333%|");
}

TEST_F(Chances, TheShopNamesWhatTheTwoDearestCasesHold) {
    // The later paths begin with the screen's name, because several screens with a window are open
    // by then.
    Play(R"(open LegendaryBustersScreen
            wait 1
            expect-text Legendary/Open/Amount X1 Legendary
            expect-text Epic/Open/Amount X4 Epic
            expect-text Random/Open/Amount X18 random cards
            open EpicBustersBustersScreen
            wait 1
            tap EpicBustersBustersScreen/Window/Content/Drops/Random/Open
            wait 1
            expect-text LegendMultiChanceScreen/Window/Content/Note Two different cards, each with these chances)");
}

TEST_F(Chances, ARowOpensTheInfoOfItsKind) {
    Play("open AllChanceScreen IronCase\n wait 1\n tap Item[Woodpecker]/Info\n wait 1");
    EXPECT_TRUE(ui().ContainsUiElement<CardWeaponInfoScreen>());
    // The first info must be gone before the next row can be tapped.
    ui().HideUiElement<CardWeaponInfoScreen>();
    Play("wait 1\n tap Item[2]/Info\n wait 1");
    EXPECT_TRUE(ui().ContainsUiElement<CardInfoScreen>());
}

TEST_F(Chances, APoolWithoutWeightHasNoGroup) {
    // Without its pool the epic rifle vanishes from the table, and the rare one keeps its 25% as
    // before.
    data.DropDatas[1]->Weight = 0;
    Play("open MultiChanceScreen IronCase\n wait 1\n expect-not Pools/Epic\n tap Content/Chances\n wait 1");
    EXPECT_EQ(ReadTable(), "Common|Drop rate: 70%|17.5000%|52.5000%|Rare|Drop rate: 25%|25%|");
}

TEST_F(Chances, ATableThatIsStillLoadingGivesWayToTheNextOne) {
    auto& table = *ui().ShowUiElement<AllChanceScreen>(UiLayers::Popups).GetResult();
    // Set when the screen itself is already there, so that just the parts of the table load
    // slowly.
    application->content->framesForEachLoad = 5;
    for (int frames : {2, 6, 1}) {  // First the group is loading, then its first row.
        // Each call starts while the one before is still loading and has to put an end to it.
        table.Initialize(data, {Common, Rare}, /*isRandom=*/true);
        Pass(frames / 60.0);
    }
    table.Initialize(data, {Epic}, /*isRandom=*/false);
    Pass(1);
    // A row that arrived late from an abandoned table would show up in this text.
    EXPECT_EQ(ReadTable(), "Epic|Drop rate: 100%|100%|");
}

TEST_F(Chances, ASecondTapWhileTheSummaryLoadsDoesNoHarm) {
    const AlphaGroup& card = *ShowCard().GetComponent<AlphaGroup>();
    // The taps fall into the 20 frames of the load. If they opened two summaries, closing one
    // would leave the card invisible.
    Play("wait 1\n slow-loads 20\n hammer Rare/Open 6\n wait 1\n tap SoloChanceScreen/Window/Close\n wait 1");
    EXPECT_EQ(card.GetAlpha(), 1);
}

TEST_F(Chances, TheWeaponsThatThePlayerCanGetTakeTurns) {
    const auto restrict = [&](const char* name, int32_t arena) {
        Get<ItemsManager>()
            .GetItemData(UID::FromName(name))
            ->SetValue<StaticsTag, AreaLevelRestrictionAttribute>(arena);
    };
    // The Longwatch now needs a higher arena than the player has, and the Doorbell is open to him
    // but lacks its token. So two weapons are left, and there is no third marker.
    restrict("Longwatch", 1);
    restrict("Kestrel", 0);
    restrict("Doorbell", 0);
    SceneObject& card = ShowCard();
    // The first weapon still shows after 3.5 seconds, and the second one shows after 4.
    Play(R"(wait 1
            expect-count Markers/2 1
            expect-count Markers/3 0
            expect-text Weapons/Name Kestrel
            wait 2.5
            expect-text Weapons/Name Kestrel
            wait 0.5
            expect-text Weapons/Name Woodpecker
            expect Markers/2/Active)");

    Get<TokensManager>().RegisterToken(Constants::GetShotgunTokenId);
    // The card has to be switched off and on to take in the weapon that the new token allows.
    card.SetActive(false);
    card.SetActive(true);
    Pass(1);
    // The list ends with the first weapon again to show that the turns start over. The checks come
    // 1, 4.8, 8.6 and 12.4 seconds after the card is switched on.
    for (const std::string name : {"Kestrel", "Woodpecker", "Doorbell", "Kestrel"})
        Play("expect-text Weapons/Name " + name + "\n wait 3.8");
}

TEST_F(Chances, EachWeaponOfTheRichestCaseHasAMarker) {
    // Lifts the limit of each item that has one, so that with both tokens below no weapon is held
    // back.
    for (const auto& item : Get<ItemsManager>().GetAllItemData())
        if (auto* arena = item->GetAttribute<StaticsTag, AreaLevelRestrictionAttribute>()) arena->SetValue(0);
    Get<TokensManager>().RegisterToken(Constants::GetShotgunTokenId);
    Get<TokensManager>().RegisterToken(Constants::GetRocketTokenId);
    data.GuaranteedDropDatas = Get<CasesManager>().GetCaseData(UID::FromName("GoldenCase"))->GuaranteedDropDatas;
    const SceneObject& markers = *ShowCard().FindBelow("Markers");
    Pass(1);
    const size_t weapons = markers.GetComponentsInChildren<IndexButton>().size();
    EXPECT_GE(weapons, 7u);
    // Makes one round more than there are weapons, so the step from the last marker back to the
    // first is checked too.
    for (size_t switches = 0; switches <= weapons; ++switches) {
        // Each marker has one image, and the lit one has a second: seven weapons give eight
        // images.
        EXPECT_EQ(markers.GetComponentsInChildren<Image>().size(), weapons + 1) << switches;  // One is lit.
        Pass(3.8);
    }
}

// Compares the tables of the game's cases with what comes out of them. Run it with --gtest_also_run_disabled_tests to
// see 100,000 openings of each case.
struct Openings : GameTest {
    using Shares = Map<int32_t, double>;  // In percent, by item.

    // A table is exact for a player who owns every card and may get each of them.
    Openings() {
        AddAll();
        Start();
        Get<TokensManager>().RegisterToken(Constants::GetShotgunTokenId);
        Get<TokensManager>().RegisterToken(Constants::GetRocketTokenId);
        for (const auto& item : Get<ItemsManager>().GetAllItemData())
            if (auto* arena = item->GetAttribute<StaticsTag, AreaLevelRestrictionAttribute>()) {
                arena->SetValue(0);
                Get<InventoriesManager>().AddItem(item->Id(), 1, "test");
            }
    }
    Shares ReadTable(const CaseData& data, bool isRandom) {
        Shares shares;
        // An item that stands in several rows gets their sum, as an opening doesn't tell which row
        // a card came from.
        for (const RarityInfo rarity : {Common, Rare, Epic, Legendary})
            for (const auto& row : RarityChances::Of(data, rarity, isRandom, Get<ItemsManager>()).Rows)
                shares[row.Item->Id()] += row.Chance;
        return shares;
    }
    // Returns how often each item is the first card. A later draw leaves out the cards of the earlier ones.
    Shares Open(const CaseData& data, int openings) {
        Log::SetOutput(LogOutput::Nothing);
        // Restores the log even when an opening throws.
        const ScopeGuard restore([] { Log::SetOutput(LogOutput::Everything); });
        Shares shares;
        for (int i = 0; i < openings; ++i) {
            // Each opening adds its part of 100%, which is 0.05 points for 2,000 openings.
            shares[Cast<ItemReward>(Get<CasesManager>().OpenCaseSpecific(data.Id()).front())->ItemId()] +=
                100.0 / openings;
            // Otherwise the collected text would grow with each opening.
            log.clear();
        }
        return shares;
    }
    void Compare(const CaseData& data, bool isRandom, int openings) {
        Shares table = ReadTable(data, isRandom), seen = Open(data, openings);
        double worst = 0;
        // Gives a card that came out but isn't in the table an entry with chance 0, so that it is
        // compared too and fails.
        for (const auto& [item, share] : seen) table[item] += 0;
        for (const auto& [item, chance] : table) {
            // The standard deviation of a share in percent. A chance of 25% and 2,000 openings
            // give about 0.97, so 4.5 times that allows some 4.4 points; with 100,000 openings it
            // is about 0.6. The absolute value keeps the root valid when rounding lifts a chance
            // just above 100.
            const double deviation = std::sqrt(std::abs(chance * (100 - chance)) / openings);
            // At a chance of 0 or 100 the deviation is 0, and the added 0.01 still leaves room for
            // rounding.
            EXPECT_NEAR(seen[item], chance, 4.5 * deviation + 0.01)
                << data.Id().Name() << " " << Get<ItemsManager>().GetItemData(item)->Id().Name();
            worst = std::max(worst, std::abs(seen[item] - chance));
        }
        std::cout << Format("{0}, {1}: {2} cards, off by {3:0.00} points at most\n", data.Id().Name(),
                            isRandom ? "random" : "guaranteed", table.size(), worst);
    }
    void CompareAll(int openings) {
        for (const auto& data : Content::Load<CasesConfig>("configs/cases").Datas()) {
            // Just the first card of an opening is counted, so one guaranteed pool is enough.
            if (data->GuaranteedDropDatas.size() > 1) data->GuaranteedDropDatas.resize(1);
            if (!data->GuaranteedDropDatas.empty()) Compare(*data, /*isRandom=*/false, openings);
            // Comes after the guaranteed comparison, which needs the pool. With it gone, the first
            // card is a random one.
            data->GuaranteedDropDatas.clear();
            if (!data->DropDatas.empty()) Compare(*data, /*isRandom=*/true, openings);
        }
    }
};

// The shop names the first guaranteed pool in a line of its own, and both of the legendary case. It calls all other cards
// random.
TEST_F(Openings, TheSmallestStacksAddUpToThePromisedRandomCards) {
    for (const auto& data : Content::Load<CasesConfig>("configs/cases").Datas()) {
        if (data->ContainAttribute<StaticsTag, MaxCardsAmountAttribute>()) continue;
        const auto& guaranteed = data->GuaranteedDropDatas;
        // Each guaranteed pool takes one of the case's draws, and the rest are random.
        const auto randomDraws = data->GetValue<StaticsTag, RequiredCardsAmountAttribute>() - std::ssize(guaranteed);
        // Compares the pools by their smallest stack. The list must not be empty, or there is no
        // minimum to return.
        const auto smallest = std::ranges::min(data->DropDatas, {}, &CaseDropData::MinQuantity);
        // The worst luck is that each random draw hits the pool with the smallest stack. Four
        // draws of at least 3 cards and an unnamed pool of 2 would make 14.
        auto least = randomDraws * smallest->MinQuantity();
        const size_t named = data->Id() == UID::FromName("LegendaryCase") ? 2 : 1;
        // Guaranteed pools beyond the named ones count among the cards that the shop calls random.
        for (size_t i = named; i < guaranteed.size(); ++i) least += guaranteed[i]->MinQuantity();
        EXPECT_GE(least, CountRandomCards(*data)) << data->Id().Name();
        if (data->Id() == UID::FromName("GoldenCase")) EXPECT_EQ(randomDraws, 2) << "as its summary says";
    }
}

TEST_F(Openings, AgreeWithTheTables) { CompareAll(2'000); }
// Fifty times as many openings narrow the tolerance to about a seventh, which takes too long for
// each run.
TEST_F(Openings, DISABLED_AgreeWithTheTablesClosely) { CompareAll(100'000); }

}  // namespace
}  // namespace game
