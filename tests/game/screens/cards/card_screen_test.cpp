/*
 * Buys upgrades on the card screens and checks that the player pays exactly what he should, or
 * nothing. Most tests take the same path: Open hands out coins and cards and shows the screen, a
 * script taps its buttons, and Now is compared with the state before or with what After works out
 * from the card's own formulas. All amounts are compared at once, so a purchase that takes coins
 * but gives no level can't slip through. The last suite does the same with save files copied in
 * the middle of a payment.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <map>
#include <set>
#include <sstream>

#include "engine/ui/groups.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/items/rewards/reward_attributes.h"
#include "game/progression/upgrades/affordable_upgrades.h"
#include "game/progression/upgrades/upgrade_attributes.h"
#include "game/progression/upgrades/upgrade_formula_nodes.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/screens/cards/new_card_screen.h"
#include "game/services/saves/database_manager.h"
#include "game/ui/animations/floating_label.h"
#include "game/ui/buttons/button.h"
#include "tests/game/screens/cards/gear_test.h"

namespace game {
namespace {

// Everything that an upgrade of the rifle changes.
struct Wealth {
    // Now and After fill these by position, so the order must stay the same there.
    int32_t coins = 0, cards = 0, experience = 0, level = 0, upgrades = 0;
    // Also gives the equality that EXPECT_EQ needs and the order that a set would need.
    auto operator<=>(const Wealth&) const = default;
    friend std::ostream& operator<<(std::ostream& text, const Wealth& wealth) {
        return text << wealth.coins << " coins, " << wealth.cards << " cards, " << wealth.experience
                    << " experience, level " << wealth.level << ", " << wealth.upgrades << " upgrades";
    }
};

struct CardScreenTest : GearTest {
    // So little experience never turns into a level of the player.
    CardScreenTest() { GetUpgradeExperience(DataOf(Kestrel))->SetAmount(2); }

    Wealth Now() {
        return {AmountOf(Coins), AmountOf(Kestrel), AmountOf(Constants::ExpItemId),
                Get<UpgradeManager>().GetUpgradeLevel(Kestrel),
                Get<TokensManager>().GetTokenAmount(Constants::UpgradeWeapon)};
    }
    // The coins and cards that the first levels take, and the experience that they give.
    Wealth CostOf(int32_t levels) {
        // The formulas take the level that the card has before the upgrade, so three levels are
        // the sum for 0, 1 and 2. Level and upgrades stay 0 in the result, as they are no cost.
        const ItemData& card = DataOf(Kestrel);
        Wealth sum;
        for (int32_t level = 0; level < levels; ++level) {
            FormulaContext context;
            context.Set<SelfUpgradeLevel>(level);
            sum.coins += GetUpgradeCurrencyPrice(card)->GetValueWithContext(context);
            sum.cards += card.GetAttribute<StaticsTag, UpgradeSelfRequirementAttribute>()->GetValueWithContext(context);
            sum.experience += GetUpgradeExperience(card)->GetValueWithContext(context);
        }
        return sum;
    }
    Wealth After(const Wealth& before, int32_t levels) {
        const Wealth cost = CostOf(levels);
        // Holds for a rifle that starts at level 0 with no experience and no counted upgrades: the
        // last three values are set, not added to those from before.
        return {before.coins - cost.coins, before.cards - cost.cards, cost.experience, levels, levels};
    }
    Wealth Open(int32_t coins, int32_t cards) {
        Own(Coins, coins);
        Own(Kestrel, cards);
        Play("open NewWeaponCardScreen owned Kestrel\n wait 0.5");
        // Read when the screen is already open, so that it is the state right before the first
        // tap.
        return Now();
    }
    SceneObject& Part(std::string_view name) {
        // The screen must be open and have such a part, as both are dereferenced.
        return *ui().GetUiElement<NewWeaponCardScreen>()->GetObject().FindBelow(name);
    }
    void Click(std::string_view group) {
        Button& button = *Part(group).Find("Buy")->GetComponent<Button>();
        // Raises the click without a tap, so it also reaches the handler of a button that is
        // hidden or locked.
        button.OnButtonClick.Raise(button);
    }
};

TEST_F(CardScreenTest, BuysOneLevelAndLocksItsButtonsMeanwhile) {
    // Enough for three levels, so that the button for all levels is there and could do damage
    // while the first upgrade runs.
    const Wealth before = Open(CostOf(3).coins, CostOf(3).cards);
    // The tap on the second button comes 0.2 seconds into the upgrade and must be ignored. The
    // lock still holds after 2.2 seconds and is gone after 2.7. The card shows its level plus one,
    // so level 1 reads as "Level 2".
    Play(R"(tap Upgrade/Buy
            wait 0.2
            expect Upgrade/Progress
            expect-blocked Window/Close
            expect-blocked Buttons/Equip
            tap "All levels/Buy"
            wait 2
            expect-blocked Window/Close
            wait 0.5
            expect-not Upgrade/Progress
            expect-text Card/Level Level 2
            expect-state Upgrade/Buy Active)");
    EXPECT_EQ(Now(), After(before, 1));
    EXPECT_EQ(Part("About").GetComponent<AlphaGroup>()->GetAlpha(), 1);
    Play("tap Window/Close\n wait-gone Window 1");
}

TEST_F(CardScreenTest, BuysAsManyLevelsAsTheScarcerThingAllows) {
    // The coins would do for five levels, but one card is missing for the fourth, so three are
    // bought.
    const Wealth before = Open(CostOf(5).coins, CostOf(4).cards - 1);
    Play("tap \"All levels/Buy\"\n wait 3\n expect-not \"All levels\"\n expect-state Upgrade/Buy Passive");
    EXPECT_EQ(Now(), After(before, 3));
}

TEST_F(CardScreenTest, TakesNothingWhenCardsAreMissing) {
    const Wealth before = Open(100000, 0);
    Play("tap Upgrade/Buy\n wait 0.1");
    EXPECT_TRUE(ui().GetUiElement<NewWeaponCardScreen>()->GetObject().GetComponentInChildren<FloatingLabel>());
    const Image& bar = *Part("Cards").Find("Bar/Fill")->GetComponent<Image>();
    // The bar is dim 0.1 and 0.4 seconds after the tap and fully visible again after 0.7.
    EXPECT_LT(bar.GetColor().a, 0.5f);
    Pass(0.3);
    EXPECT_LT(bar.GetColor().a, 0.5f) << "It flashes twice.";
    Pass(0.3);
    EXPECT_EQ(bar.GetColor().a, 1);
    EXPECT_EQ(Now(), before);
}

TEST_F(CardScreenTest, TakesNothingWhenCoinsAreMissing) {
    // One coin too few, with plenty of cards, so that just the coins can be the reason for the
    // refusal.
    const Wealth before = Open(CostOf(1).coins - 1, 100);
    Play("expect-state Upgrade/Buy NoCurrency\n tap Upgrade/Buy\n wait 0.1\n expect-not Upgrade/Progress");
    Click("All levels");  // A view that is out of date may still show this button.
    // Closing must still work, which it wouldn't if a refused purchase left the screen locked.
    Play("wait 0.1\n tap Window/Close\n wait-gone Window 1");
    EXPECT_EQ(Now(), before);
}

// An update of the game may have lowered the last level, so that a card stands above it.
TEST_F(CardScreenTest, TakesNothingForACardAtItsLastLevelOrAboveIt) {
    // Brings the rifle from level 0 to its last one. The first round tests it there, and the
    // second tests it one level above, after the addition at the end of the loop.
    Get<UpgradeManager>().AddUpgradeLevel(Kestrel, Get<UpgradeManager>().GetMaxUpgradeLevel(Kestrel));
    for (int above = 0; above < 2; ++above) {
        const Wealth before = Open(1000000, 10000);
        // The button may be missing at the last level, so the tap is optional. The click below
        // reaches its handler in either case.
        Play("expect Buttons/Max\n tap-if-there Upgrade/Buy\n expect-not \"All levels\"");
        Click("Upgrade");
        EXPECT_EQ(Now(), before);
        Play("tap Window/Close\n wait-gone Window 1");
        Get<UpgradeManager>().AddUpgradeLevel(Kestrel, 1);
    }
}

TEST_F(CardScreenTest, FollowsWhatTheOwnerReceives) {
    // One coin short, so that the coins received next are what makes the button active.
    Open(CostOf(1).coins - 1, CostOf(1).cards);
    Play("expect-state Upgrade/Buy NoCurrency");
    Own(Coins, 100000);
    // The screen isn't opened again, so it has to notice the new amount by itself.
    Play("wait 0.1\n expect-state Upgrade/Buy Active");
    Own(Kestrel, 97);
    Play("wait 0.1\n expect \"All levels\"");
    EXPECT_THAT(Part("Cards").FindBelow("Text")->GetComponent<Label>()->GetText(), testing::HasSubstr("97"));

    // An upgrade keeps its buttons locked whatever comes meanwhile, and then shows all of it.
    Play("tap Upgrade/Buy\n wait 0.1");
    const auto& button = *Part("Upgrade").FindBelow("Buy")->GetComponent<Button>();
    EXPECT_FALSE(button.IsInteractable());
    Pass(2);
    // A change of the amount refreshes the view, and that must not unlock the buttons before the
    // upgrade ends. They are still locked about 2.2 seconds after the tap and free a second later.
    Own(Kestrel, 58);
    Pass(0.1);
    EXPECT_FALSE(button.IsInteractable());
    Pass(1);
    EXPECT_TRUE(button.IsInteractable());
    EXPECT_THAT(Part("Cards").FindBelow("Text")->GetComponent<Label>()->GetText(), testing::HasSubstr("58"));
}

TEST_F(CardScreenTest, TakesNothingForACardWithBrokenContent) {
    const Wealth before = Open(100000, 100);
    // Done after the screen has opened, so that the purchase itself meets the broken reward. Coins
    // and cards would suffice, and yet neither may be taken.
    DataOf(Kestrel).GetAttribute<StaticsTag, RewardAttribute>()->SetValue(Make<ItemReward>(Coins, 1));
    ExpectError("is no ComplexReward");
    Play("tap Upgrade/Buy\n wait 0.1");
    // The error is expected once for each of the two buttons.
    ExpectError("is no ComplexReward");
    Play("tap \"All levels/Buy\"\n wait 0.1\n tap Window/Close\n wait-gone Window 1");
    EXPECT_EQ(Now(), before);
}

TEST_F(CardScreenTest, IsUsableAgainAfterItWasHiddenDuringAnUpgrade) {
    // One level is bought before the screen is hidden and one after it is shown again.
    const Wealth after = After(Open(100000, 100), 2);
    Play("tap Upgrade/Buy\n wait 0.5");
    ui().HideUiElement<NewWeaponCardScreen>();
    // Three seconds are longer than an upgrade keeps its buttons locked, so a lock left behind
    // would stop the second tap. The restart shows that both levels were saved.
    Play("wait 3\n open NewWeaponCardScreen owned Kestrel\n wait 0.5\n tap Upgrade/Buy\n wait 1\n restart");
    EXPECT_EQ(Now(), after);
}

TEST_F(CardScreenTest, CountsAGarmentsUpgradeAsThatOfAnItem) {
    Own(Coins, 100000);
    Own(PlateVest, 100);
    // The vest is no weapon, so its upgrade may raise just the token for items.
    Play(R"(open NewCardScreen owned PlateVest
            wait 0.5
            tap Upgrade/Buy
            expect-token UpgradeItem 1
            expect-token UpgradeWeapon 0)");
}

// The parameter names the button. A kill leaves the save files as they are at that moment, so the test copies them at
// each step of the payment and in each frame afterwards, and then starts the game from every copy.
struct UpgradeKillTest : CardScreenTest, testing::WithParamInterface<const char*> {
    using Files = std::map<std::filesystem::path, std::string>;

    Files ReadSaves() {
        // Maps path to content, so two copies are equal when all files are. A set of them keeps
        // each distinct state once.
        Files files;
        for (const auto& file : std::filesystem::directory_iterator(folder.path))
            if (file.is_regular_file())
                files[file.path()] = (std::stringstream() << std::ifstream(file.path()).rdbuf()).str();
        return files;
    }
    Wealth StartFrom(const Files& files) {
        // Files that the copy doesn't have must go too, or the game would start from a mixture.
        // The loop runs over a copy of the list, so removing files doesn't disturb it.
        for (const auto& [path, text] : ReadSaves()) std::filesystem::remove(path);
        // The stream is a temporary, so the file is written and closed before the game starts.
        for (const auto& [path, text] : files) std::ofstream(path) << text;
        KillAndRestart();
        return Now();
    }
};

TEST_P(UpgradeKillTest, KeepsAllOrNothing) {
    const Wealth before = Open(CostOf(3).coins, CostOf(3).cards);
    // The parameter is a character pointer, and the string view makes this compare the text
    // instead of the address.
    const Wealth after = After(before, GetParam() == std::string_view("Upgrade") ? 1 : 3);
    // Brings the coins and cards just received to the files. Otherwise a copy made during the
    // payment could lack them and differ from the state before.
    Get<DatabaseManager>().FlushPendingWrites();
    // Most frames change no file, so the sets stay small and the game needn't be started again for
    // each of 180 frames.
    std::set<Files> duringPayment, afterPayment;
    {
        const auto copy = [&](const auto&...) { duringPayment.insert(ReadSaves()); };
        // Ends with the block, so that no copy made by a later event gets among those of the
        // payment.
        Subscriptions steps;
        steps.Add(Get<InventoriesManager>().OnItemRemoved.Subscribe(copy));
        steps.Add(Get<InventoriesManager>().OnItemAdded.Subscribe(copy));
        steps.Add(Get<UpgradeManager>().OnUpgraded.Subscribe(copy));
        steps.Add(Get<TokensManager>().OnTokenRegistered.Subscribe(copy));
        // The whole payment runs inside this call, and the subscriptions above copy the files at
        // its steps.
        Click(GetParam());
    }
    for (int frame = 0; frame < 180; ++frame) {
        // The first copy comes before any frame has run, so the payment must be in the files as
        // soon as the click returns.
        afterPayment.insert(ReadSaves());
        application->Frame();
    }
    // Without a single event the loop below would pass and prove nothing.
    ASSERT_FALSE(duringPayment.empty());
    // A kill in the middle must give back everything, even what was already taken in memory.
    for (const Files& files : duringPayment) EXPECT_EQ(StartFrom(files), before);
    for (const Files& files : afterPayment) EXPECT_EQ(StartFrom(files), after);
}
// The suite names its tests by index because "All levels" has a space, which a test name can't
// contain.
INSTANTIATE_TEST_SUITE_P(Buttons, UpgradeKillTest, testing::Values("Upgrade", "All levels"),
                         [](const auto& test) { return test.index == 0 ? "OneLevel" : "Max"; });

}  // namespace
}  // namespace game
