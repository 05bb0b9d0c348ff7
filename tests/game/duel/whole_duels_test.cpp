// Whole duels against generated opponents, played by a person of middling skill.
#include <gmock/gmock.h>

#include <iostream>

#include "engine/base/log.h"
#include "engine/scene/scenes.h"
#include "engine/ui/label.h"
#include "game/core/constants.h"
#include "game/duel/game_manager.h"
#include "game/duel/player_hiding.h"
#include "game/duel/player_shooting.h"
#include "game/items/inventories_manager.h"
#include "game/opponents/bot_hiding.h"
#include "game/opponents/enemy_profile_manager.h"
#include "game/progression/arena_manager.h"
#include "game/services/loading/loading_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "tests/game/duel/duel_player.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

using testing::IsEmpty;

// A game of somebody who has won before, and one duel in it.
struct UsedGame : GameTest {
    using GameTest::application, GameTest::Get, GameTest::KillAndRestart, GameTest::Pass;

    UsedGame(uint64_t seed, int arena, int wins) {
        settings.seed = seed;
        AddAll();
        Start();
        Get<TutorialManager>().CompleteTutorialSequence(Constants::GameTutorialSequenceId);
        ArenaManager& arenas = Get<ArenaManager>();
        while (arenas.SelectedLeagueIndex() < arena) arenas.ForceCompleteCurrentArena();
        for (int i = 0; i < wins; ++i) {
            arenas.IncreasePlaysAmount(true);
            Get<InventoriesManager>().AddItem(Constants::TrophiesCurrencyId, 15, "test");
        }
        Restart();
        _listener = application->log->Listen([this](const LogMessage& message) {
            const bool isError = message.level != LogLevel::Info && message.level != LogLevel::Warning;
            if (isError) errors += message.text + message.place + "\n";
            opponentsShots += message.text.starts_with("Luck-");
        });
        profile = Get<EnemyProfileManager>().GenerateEnemyProfile();
        Pass(2);
        LoadingManager& loading = Get<LoadingManager>();
        loading.Load(loading.GameplayLoadingData(), 0).Forget();
        Pass(1);
    }
    ~UsedGame() override { application.reset(); }
    void TestBody() override {}

    int32_t GetCups() { return Get<InventoriesManager>().GetItemAmount(Constants::TrophiesCurrencyId); }

    void Fight(uint64_t seed, double longest = 900) {
        const auto onPlayed = Get<ArenaManager>().OnMatchPlayed.Subscribe([this](bool won) {
            isOver = true;
            isWon = won;
        });
        const Scenes& scenes = *application->scenes;
        const auto onPhase = scenes.FindComponents<Legacy::GameManager>().at(0)->OnPhaseChanged.Subscribe(
            [this](Legacy::GamePhase phase) { turns += phase == Legacy::GamePhase::PlayerShooting; });
        const auto onShot =
            scenes.FindComponents<Legacy::PlayerShooting>().at(0)->OnShoot.Subscribe([this] { ++playersShots; });
        const auto onHurt = scenes.FindComponents<Legacy::PlayerHiding>().at(0)->GotHit.Subscribe(
            [this](bool, int32_t, HealthAttribute*) { ++opponentsHits; });
        std::vector<Subscription> onHit;
        for (Legacy::BotHiding* bot : scenes.FindComponents<Legacy::BotHiding>())
            onHit.push_back(bot->GotHit.Subscribe([this](bool, int32_t, HealthAttribute*) { ++playersHits; }));
        DuelPlayer player(*application, seed);
        const double start = application->clock->GetTime();
        while (!isOver && seconds < longest) {
            player.Play();
            application->Frame(1.0 / 30);
            seconds = application->clock->GetTime() - start;
        }
    }

    EnemyProfile profile;
    std::string errors;
    bool isOver = false, isWon = false;
    double seconds = 0;
    int turns = 0, playersShots = 0, playersHits = 0, opponentsShots = 0, opponentsHits = 0;

private:
    std::shared_ptr<const void> _listener;
};

struct WholeDuels : testing::TestWithParam<int> {};

// One behind each kind of cover; two of them are lost.
TEST_P(WholeDuels, EndAndAreBookedOnce) {
    UsedGame game(GetParam(), 0, GetParam());
    const int32_t cups = game.GetCups();
    const int32_t duels = game.Get<ArenaManager>().GetTotalGames(GameResult::Total);
    game.Fight(GetParam());
    ASSERT_TRUE(game.isOver);
    game.Pass(5);
    EXPECT_THAT(game.errors, IsEmpty());
    const int32_t expected = game.isWon ? cups + 15 : std::max(cups - 5, 0);
    EXPECT_EQ(game.GetCups(), expected);

    game.KillAndRestart();  // on the result screen
    game.Pass(5);
    EXPECT_EQ(game.GetCups(), expected);
    const SceneObject* cupsInMenu = game.application->scenes->FindObject("Cups/Amount");
    ASSERT_TRUE(cupsInMenu);
    EXPECT_EQ(cupsInMenu->GetComponent<Label>()->GetText(), std::to_string(expected));
    EXPECT_EQ(game.Get<ArenaManager>().GetTotalGames(GameResult::Total), duels + 1);
}
INSTANTIATE_TEST_SUITE_P(Covers, WholeDuels, testing::Values(8, 9, 10));

// For whoever changes opponents, weapons or covers: tells how duels go in an arena.
//
//     game_tests --gtest_also_run_disabled_tests --gtest_filter='*TellHowDuelsGo/0'
struct ManyDuels : testing::TestWithParam<int> {};

TEST_P(ManyDuels, DISABLED_TellHowDuelsGo) {
    const int arena = GetParam();
    for (uint64_t seed = 1; seed <= 67; ++seed) {
        UsedGame game(seed, arena, static_cast<int>(seed % 8));
        game.Fight(seed);
        EXPECT_TRUE(game.isOver);
        EXPECT_THAT(game.errors, IsEmpty());
        std::cout << "arena " << arena << " victories " << seed % 8 << " difficulty " << game.profile.Difficulty
                  << (game.isWon ? " won" : " lost") << " seconds " << std::lround(game.seconds) << " turns "
                  << game.turns << " player " << game.playersHits << '/' << game.playersShots << " opponent "
                  << game.opponentsHits << '/' << game.opponentsShots << std::endl;
    }
}
INSTANTIATE_TEST_SUITE_P(Arenas, ManyDuels, testing::Range(0, 3));

}  // namespace
}  // namespace game
