/*
 * Checks the profile screen against the counts of wins and losses and against awkward player
 * names, then the faces shown in the first duel. Statistics are changed through the managers while
 * the screen is open and pushed into it by hand; names go through a restart first, so what is
 * shown has been saved and loaded.
 */
#include "engine/base/format.h"
#include "engine/ui/label.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/screens/profile/player_profile_screen.h"
#include "tests/game/screens/menu_test.h"

namespace game {

struct PlayerProfileTest : MenuTest {
    SceneObject& Find(std::string_view path) {
        return *ui().GetUiElement<PlayerProfileScreen>()->GetObject().FindBelow(path);
    }
};

TEST_F(PlayerProfileTest, TheBarShowsTheShareOfWinsRoundedHalfToEven) {
    Play(
        "open PlayerProfileScreen\n wait 0.5\n expect-text Lost/Percent 0%\n expect-fill Ratio/Lost 0\n expect-not "
        "Won");
    auto& arenas = Get<ArenaManager>();
    auto& screen = *ui().GetUiElement<PlayerProfileScreen>();
    arenas.IncreasePlaysAmount(true);
    int losses = 0;
    // The one win stays and the losses add up from case to case. With 7 losses it is 1 of 8, or
    // 12.5 percent, which becomes 12; the bar follows the rounded number, so its fill is 0.88 and
    // not 0.875.
    for (const auto& [allLosses, percent] : {std::pair{0, 100}, {1, 50}, {2, 33}, {7, 12}}) {
        for (; losses < allLosses; ++losses) arenas.IncreasePlaysAmount(false);
        screen.SetStats();
        Play(Format("expect-text Lost/Percent {0}%\n expect-fill Ratio/Lost {1}\n expect-text Losses/Amount {2}",
                    percent, (100 - percent) / 100.0, losses));
    }

    const auto x = [&](std::string_view name) { return Find(name).GetTransform().GetLocalPosition().x; };
    const float width = Find("Lost").GetComponent<Image>()->GetRect().GetSize().x;
    screen.SetWinRatio(20);
    // Positions count from the middle of the bar: 20 percent lies at 0.2 - 0.5 = -0.3 of its
    // width.
    EXPECT_NEAR(x("Border"), -0.3f * width, 0.01f);
    EXPECT_NEAR(Find("Shrinking").GetTransform().GetLocalScale().x, 2 / 3.f, 1e-5f);
    EXPECT_LT(x("Percent"), x("Border"));
    screen.SetWinRatio(5);
    // At 5 percent the label changes over to the other side of the border.
    EXPECT_GT(x("Percent"), x("Border"));
}

TEST_F(PlayerProfileTest, AnyNameIsSavedAndShownAsItIs) {
    // The last name holds a zero byte and broken UTF-8. Its length of 6 is given because the
    // string would otherwise end at that zero.
    const std::string names[] = {"", std::string(10'000, 'W'), "<size=900><color=red>Bob", "\"a\\\n{0}\t",
                                 std::string("\xFF\xC3(\0\xF0\x9F", 6)};
    for (const std::string& name : names) {
        Get<ProgressManager>().SetPlayerName(name);
        Restart();
        WaitForMenu();
        Play("open PlayerProfileScreen\n wait-for Content/Name\n tap Content/Name\n wait 0.1");
        ASSERT_EQ(Get<ProgressManager>().PlayerName(), name);
        if (name.starts_with('<'))
            Play("expect-text Content/Name/View/Text " + name + "\n expect-text \"Power profile/Name\" " + name);

        // The caret stays inside the field, however long the name is.
        const RectTransform& text = Find("Caret").GetComponent<Image>()->GetRect();
        EXPECT_LE(text.GetLocalPosition().x, text.GetParentRect()->GetRect().max.x + 1);
    }
}

// Not a MenuTest, because that completes the tutorials and goes on to the menu, while this start
// has to lead into the duel with the training bot.
struct FirstDuelTest : GameTest {};

TEST_F(FirstDuelTest, TheTrainingBotHasAFaceOfHisOwn) {
    AddAll();
    Start();
    Play(R"(
        wait-text "Enemy health/Name" Training Bot
        expect-sprite "Enemy health/Frame/Avatar" avatars/training_bot
        expect-sprite "Player health/Frame/Avatar" avatars/1
    )");
}

}  // namespace game
