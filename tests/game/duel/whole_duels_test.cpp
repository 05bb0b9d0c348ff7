// Whole duels against generated opponents, played by a person of middling skill.
#include <gmock/gmock.h>

#include <iostream>

#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/content/content_folder.h"
#include "engine/scene/scenes.h"
#include "engine/ui/label.h"
#include "game/combat/combat_attributes.h"
#include "game/connection/connection_manager.h"
#include "game/core/ids/constants.h"
#include "game/duel/game_manager.h"
#include "game/duel/opponents/enemy_shooting.h"
#include "game/duel/opponents/hiding_bot.h"
#include "game/duel/turns/aim_input.h"
#include "game/duel/turns/magazine.h"
#include "game/duel/turns/player_hiding.h"
#include "game/duel/turns/player_shooting.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/loading/loading_manager.h"
#include "game/wall_meta/wall_feature.h"
#include "game/wall_meta/wall_manager.h"
#include "game/walls/blocks/block_wall.h"
#include "playtest/game/duel_player.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

using testing::IsEmpty;

// A game of somebody who has won before, and one duel in it.
struct UsedGame : GameTest {
    using GameTest::application, GameTest::Get, GameTest::KillAndRestart, GameTest::Pass, GameTest::Play;

    // Decides what wallEnabled is set to before the duel is loaded: true for Walls, false for
    // Barricades.
    enum class Cover { Barricades, Walls };

    // His wall is the one that the arena gives him, with `builds` steps more.
    UsedGame(uint64_t seed, int arena, int wins, Cover cover = Cover::Walls, int builds = 0) {
        // The same number seeds the application and, further down, the choice of slots in
        // BuildWall, so a seed stands for one whole setup.
        settings.seed = seed;
        AddAll();
        Start();
        Get<TutorialManager>().CompleteTutorialSequence(Constants::GameTutorialSequenceId);
        ArenaManager& arenas = Get<ArenaManager>();
        while (arenas.SelectedLeagueIndex() < arena) arenas.ForceCompleteCurrentArena();
        // Each win is booked twice by hand, once as a match and once as 15 cups, so that the
        // record and the cups agree. Eight wins bring 120 cups.
        for (int i = 0; i < wins; ++i) {
            arenas.IncreasePlaysAmount(true);
            Get<InventoriesManager>().AddItem(Constants::TrophiesCurrencyId, 15, "test");
        }
        Restart();
        Get<LoadingManager>().ReplaceFirstSet([] {});  // The menu would put its rewards in front of the duel.
        // Listening starts after the setup above, so its messages don't count. Whatever is neither
        // Info nor Warning is collected with its place for the tests to compare with an empty
        // text. The opponent's shots are counted by the log lines that begin with "Luck-", so a
        // change of that wording would leave opponentsShots at zero.
        _listener = application->log->Listen([this](const LogMessage& message) {
            const bool isError = message.level != LogLevel::Info && message.level != LogLevel::Warning;
            if (isError) errors += message.text + message.place + "\n";
            opponentsShots += message.text.starts_with("Luck-");
        });
        Pass(0.5);
        BuildWall(builds, RandomStream(seed));
        // Has to be set before the duel is loaded below, since the covers are already standing
        // when the constructor returns.
        WallFeatureData::Current().wallEnabled = cover == Cover::Walls;
        profile = Get<EnemyProfileManager>().GenerateEnemyProfile();
        Pass(2);
        LoadingManager& loading = Get<LoadingManager>();
        // Nobody waits for the load, so the Pass after it gives it the frames it needs. The tests
        // look up components of the duel right after construction.
        loading.Load(loading.GameplayLoadingData(), 0).Forget();
        Pass(1);
        // Taken when loading is over. Fight takes the list again at its end, and a file that was
        // read in between is missing from the second one.
        _unread = GetUnread();
    }
    // The application goes while the members of this class still exist. Left to the base class, it
    // would outlive errors and the counters, into which the log listener writes.
    ~UsedGame() override { application.reset(); }
    // Tests create a UsedGame as a local object and not through TEST_F. The class needs a body for
    // the pure virtual method of testing::Test, or it could not be instantiated.
    void TestBody() override {}

    // Raises random slots until `steps` upgrades are claimed. The stream is passed by value, so
    // the same seed picks the same slots. The unlocked slots must have room for all the steps,
    // because the loop ends by successful upgrades alone.
    void BuildWall(int steps, RandomStream chance) {
        WallManager& wall = Get<WallManager>();
        while (steps > 0) {
            const int column = chance.Range(0, wall.Layout().ColumnCount()), row = chance.Range(0, WallLayout::Rows);
            // A locked or finished slot costs a draw but not a step.
            if (wall.IsSlotLocked(column, row) || wall.State().Get(column, row) == WallBuildState::MaxState()) continue;
            // The wall gets just the bricks and coins that this upgrade costs, so building leaves
            // the player no richer. Both must be there before StartUpgrade.
            wall.AddBricks(wall.CostBricks(column, row));
            Get<InventoriesManager>().AddItem(Constants::SoftCurrencyId, wall.CostSoft(column, row), "test");
            wall.StartUpgrade(column, row);
            wall.CheatFinishJob();
            // A negative result fails the test and leaves this method. ASSERT macros return from a
            // void function, so they could not stand in the constructor itself.
            ASSERT_GE(wall.Claim(column, row), 0);
            --steps;
        }
    }

    // Gives both fighters a shotgun and a launcher.
    void Arm() {
        // The item goes into the inventory first and is then equipped, for the player and for his
        // opponent under the same type.
        const auto arm = [this](const EquipmentTypeAttribute& type, const char* name) {
            Get<InventoriesManager>().AddItem(UID::Hash(name), 1, {});
            Get<EquipmentsManager>().EquipItem(type, UID::Hash(name));
            Get<EquipmentsManager>().EnemyEquipItem(type, UID::Hash(name));
        };
        arm(ShotgunTypeAttribute(), "Doorbell");
        arm(RocketTypeAttribute(), "Thunderjug");
    }

    int32_t GetCups() { return Get<InventoriesManager>().GetItemAmount(Constants::TrophiesCurrencyId); }

    // The seed steers the player's behaviour. He acts once before each frame and lives as long as
    // the fight.
    void Fight(uint64_t seed) {
        DuelPlayer player(*application, seed);
        Fight([&] { player.Play(); });
    }
    // He shoots over the opponent's head, and never moves from the gap in his cover.
    void FightInTheOpen(double longest = 900) {
        constexpr double Pause = 3;  // seconds before a shot
        auto& aim = *application->scenes->FindComponents<Legacy::AimInput>().at(0);
        double nextShot = Pause;
        // Each time aiming becomes ready, the pause starts anew. If that happens at second 10, the
        // next shot falls at 13 and, without another ready signal, the following one at 16.
        const auto onReady =
            application->scenes->FindComponents<Legacy::PlayerShooting>().at(0)->OnAimingReady.Subscribe(
                [&] { nextShot = seconds + Pause; });
        // Swipes on in every frame and lets go when the pause is over. It doesn't ask whose turn
        // it is, so swipes also end while the opponent shoots.
        const auto play = [&] {
            aim.OnSwipeMove.Raise({0, 1});
            if (seconds < nextShot) return;
            aim.OnSwipeEnd.Raise();
            nextShot += Pause;
        };
        Fight(play, longest);
    }
    // Runs the duel frame by frame until it is booked or `longest` seconds have passed. The caller
    // has to look at isOver to tell the two apart, since isWon is false in both a lost and an
    // unfinished duel.
    void Fight(const std::function<void()>& play, double longest = 900) {
        const auto onPlayed = Get<ArenaManager>().OnMatchPlayed.Subscribe([this](bool won) {
            isOver = true;
            isWon = won;
        });
        const Scenes& scenes = *application->scenes;
        // One turn is one PlayerShooting phase. The other phases don't count.
        const auto onPhase = scenes.FindComponents<Legacy::GameManager>().at(0)->OnPhaseChanged.Subscribe(
            [this](Legacy::GamePhase phase) { turns += phase == Legacy::GamePhase::PlayerShooting; });
        const auto onShot =
            scenes.FindComponents<Legacy::PlayerShooting>().at(0)->OnShoot.Subscribe([this] { ++playersShots; });
        // A hit on the hiding player is the opponent's success, and a hit on a HidingBot below is
        // the player's. The counters are named after the one who shoots.
        const auto onHurt = scenes.FindComponents<Legacy::PlayerHiding>().at(0)->GotHit.Subscribe(
            [this](bool, int32_t, HealthAttribute*) { ++opponentsHits; });
        std::vector<Subscription> onHit;
        for (Legacy::HidingBot* bot : scenes.FindComponents<Legacy::HidingBot>())
            onHit.push_back(bot->GotHit.Subscribe([this](bool, int32_t, HealthAttribute*) { ++playersHits; }));
        // Time is taken from the game's clock and counted from here, so neither loading nor a slow
        // machine adds to the length of a duel.
        const double start = application->clock->GetTime();
        while (!isOver && seconds < longest) {
            // Input comes before the frame, so that this same frame can work with it.
            play();
            application->Frame(1.0 / 30);
            seconds = application->clock->GetTime() - start;
        }
        // Reading a file in the middle of a duel could make it stutter. A failure prints both
        // lists, and the name that is missing from the first is the file to add.
        EXPECT_EQ(GetUnread(), _unread) << "content/loading/duel.json forgets something";
    }

    // The leading space lets a caller append this to a line of its own. "player 4/9" means four
    // hits and nine shots.
    std::string Describe() const {
        return Format(" difficulty {0} {1} seconds {2} turns {3} player {4}/{5} opponent {6}/{7}", profile.Difficulty,
                      isWon ? "won" : "lost", std::lround(seconds), turns, playersHits, playersShots, opponentsHits,
                      opponentsShots);
    }

    EnemyProfile profile;
    std::string errors;
    bool isOver = false, isWon = false;
    double seconds = 0;
    int turns = 0, playersShots = 0, playersHits = 0, opponentsShots = 0, opponentsHits = 0;

private:
    // Effects and weapons that are still only files.
    static std::vector<std::string> GetUnread() {
        // Builds names as Content knows them, with the folder in front and without the extension:
        // sparks/hit.json in effects becomes effects/sparks/hit. Those that are loaded already are
        // then struck out.
        std::vector<std::string> names;
        for (const std::filesystem::path folder : {"effects", "weapons"})
            for (const std::filesystem::path& file : ListFiles(GetContentFolder() / folder))
                names.push_back((folder / file.parent_path() / file.stem()).generic_string());
        std::erase_if(names, [](const std::string& name) { return Content::IsLoaded(name); });
        return names;
    }

    std::vector<std::string> _unread;  // when the duel began
    std::shared_ptr<const void> _listener;
};

struct WholeDuels : testing::TestWithParam<int> {};

// With the wall feature off there is one behind each kind of barricade. The last one is fought behind block walls.
TEST_P(WholeDuels, EndAndAreBookedOnce) {
    // The parameter is the seed, the number of wins and the choice of cover at once: 8, 9 and 10
    // are fought behind barricades, 11 behind walls.
    const bool hasWalls = GetParam() > 10;
    UsedGame game(GetParam(), 0, GetParam(), hasWalls ? UsedGame::Cover::Walls : UsedGame::Cover::Barricades);
    // Proves that the switch in UsedGame took effect: two walls stand in the duel, or none.
    EXPECT_EQ(game.application->scenes->FindComponents<BlockWall>().size(), hasWalls ? 2 : 0);
    const int32_t wallMatches = game.Get<WallManager>().MatchesPlayed();
    const int32_t cups = game.GetCups();
    const int32_t duels = game.Get<ArenaManager>().GetTotalGames(GameResult::Total);
    game.Fight(GetParam());
    ASSERT_TRUE(game.isOver);
    // Time on the result screen, in which a late error or a second booking would show.
    game.Pass(5);
    EXPECT_THAT(game.errors, IsEmpty());
    // A victory brings 15 cups and a defeat takes 5, but never below zero. From 120 cups the
    // player comes to 135 or 115.
    const int32_t expected = game.isWon ? cups + 15 : std::max(cups - 5, 0);
    EXPECT_EQ(game.GetCups(), expected);

    game.KillAndRestart();  // on the result screen
    game.Pass(5);
    // The result was saved before the kill, and the new start must not book it again.
    EXPECT_EQ(game.GetCups(), expected);
    const SceneObject* cupsInMenu = game.application->scenes->FindObject("Cups/Amount");
    ASSERT_TRUE(cupsInMenu);
    EXPECT_EQ(cupsInMenu->GetComponent<Label>()->GetText(), std::to_string(expected));
    EXPECT_EQ(game.Get<ArenaManager>().GetTotalGames(GameResult::Total), duels + 1);
    // hasWalls adds one or nothing, because the wall counts a match only when it took part in it.
    EXPECT_EQ(game.Get<WallManager>().MatchesPlayed(), wallMatches + hasWalls);
}
INSTANTIATE_TEST_SUITE_P(Covers, WholeDuels, testing::Values(8, 9, 10, 11));

// Fight finds what is read.
TEST(AmidADuel, NothingIsReadWhateverFliesAndHits) {
    using enum Legacy::CollectableType;
    for (const auto cover : {UsedGame::Cover::Barricades, UsedGame::Cover::Walls}) {
        UsedGame game(1, 0, 8, cover);
        game.Arm();
        const Scenes& scenes = *game.application->scenes;
        // Every change of phase puts a shell and a missile into both magazines, so that the
        // effects of all the weapons get their turn within one duel.
        const auto onPhase =
            scenes.FindComponents<Legacy::GameManager>().at(0)->OnPhaseChanged.Subscribe([&](Legacy::GamePhase) {
                for (const char* magazine : {"Player magazine", "Enemy magazine"})
                    for (const auto cartridge : {Shell, Missile})
                        scenes.FindObject(magazine)->GetComponent<Legacy::Magazine>()->SetBullet(cartridge);
            });
        // This script runs before Fight, but the list of unread files dates from the constructor.
        // Whatever the lightning reads is therefore noticed at the end of Fight too.
        if (cover == UsedGame::Cover::Walls)
            game.Play(R"(
                wait-shown Hud/Scope 60
                wait 2.5
                aim Opponent/Figure/Hips/Spine/Chest/Neck/Head 3
                wait-thing "Lightning strike/Bolt" 3)");
        game.Fight(1);
        EXPECT_TRUE(game.isOver);
    }
}

TEST(OpponentsWhoMayNotHit, MissWithAllTheyHave) {
    using enum Legacy::CollectableType;
    for (const auto cartridge : {Shell, Missile}) {
        for (int seed = 1; seed <= 4; ++seed) {
            SCOPED_TRACE(Format("cartridge {0}, seed {1}", static_cast<int>(cartridge), seed));
            UsedGame game(seed, 0, 5);
            game.Arm();
            const Scenes& scenes = *game.application->scenes;
            Legacy::EnemyShooting& opponent = *scenes.FindComponents<Legacy::EnemyShooting>().at(0);
            // The opponent is switched off while his limit changes and on again afterwards, so
            // that he starts with the new limit.
            opponent.SetEnabled(false);
            Content::Load<EnemyProfileConfig>("configs/opponents").RoundHitsCount[5].MaxHitCount = 0;
            opponent.SetEnabled(true);
            auto& magazine = *scenes.FindObject("Enemy magazine")->GetComponent<Legacy::Magazine>();
            const auto onPhase = scenes.FindComponents<Legacy::GameManager>().at(0)->OnPhaseChanged.Subscribe(
                [&](Legacy::GamePhase phase) {
                    // The phase stands in the loop's condition, so other phases add nothing. In
                    // PlayerHiding, when the opponent shoots, six cartridges of the tested kind go
                    // in.
                    for (int i = 0; i < 6 && phase == Legacy::GamePhase::PlayerHiding; ++i)
                        magazine.SetBullet(cartridge);
                });
            // The player never takes cover here, so a miss cannot be put down to his barricade.
            // Two minutes give enough shots, and the duel needn't be over by then.
            game.FightInTheOpen(120);
            // Without this, an opponent who never fires would pass the next check.
            EXPECT_GT(game.opponentsShots, 10);
            EXPECT_EQ(game.opponentsHits, 0);
        }
    }
}

TEST(InHisFirstDuel, WhoStandsInTheOpenAndNeverHitsLosesAfterSomeMinutes) {
    for (int seed = 1; seed <= 4; ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        UsedGame game(seed, 0, 0);
        game.FightInTheOpen();
        // isWon starts as false, so a duel that ran out of time would look lost without isOver.
        EXPECT_TRUE(game.isOver && !game.isWon);
        // The defeat has to come after more than three minutes and before five are over.
        EXPECT_GT(game.seconds, 180);
        EXPECT_LT(game.seconds, 300);
    }
}

TEST(InTheFirstArena, NoCartridgeFellsAHealthyPlayer) {
    UsedGame game(1, 0, 0);
    const EnemyProfileManager& opponents = game.Get<EnemyProfileManager>();
    // The check of damage below looks at one hit at a time. That says enough only while cartridges
    // with several hits have no weight in this arena.
    EXPECT_EQ(opponents.EnemyShotgunAmmoSpawnWeight() + opponents.EnemyMissileAmmoSpawnWeight(), 0)
        << "these can hit more than once";
    const float health = game.application->scenes->FindComponents<Legacy::PlayerHiding>().at(0)->GetHealth().Value();
    constexpr int MostWins = 15;  // of somebody who mostly loses
    for (int wins = 0; wins <= MostWins; ++wins) {
        // One hit must leave more than a tenth of the health: of 100 points it may take less than
        // 90. The win is added after the check, so the printed number is the one that was tested,
        // from 0 to 15.
        EXPECT_LT(static_cast<float>(opponents.GetMaxDamage(1000)), health * 0.9f) << wins;
        game.Get<ArenaManager>().IncreasePlaysAmount(true);
    }
}

// A duel of a player who has built on his wall as he came along. The function returns its length in seconds, and prints a
// line about it for whoever changes opponents, weapons or covers.
double FightBehindWalls(int arena, int seed) {
    SCOPED_TRACE("seed " + std::to_string(seed));
    // Gives one to seven wins, and the wall grows with wins and arena. Seed 1002 in arena 2 has 2
    // wins and 1 + 8 = 9 steps, while seed 1001 in arena 1 has 1 win and 0 + 4 = 4.
    const int wins = seed % 7 + 1;
    UsedGame game(seed, arena, wins, UsedGame::Cover::Walls, wins / 2 + 4 * arena);
    game.Fight(seed);
    // An ASSERT cannot be used in a function that returns a value. A duel that was cut off comes
    // back with at least 900 seconds and so never passes for a short one.
    EXPECT_TRUE(game.isOver);
    EXPECT_THAT(game.errors, IsEmpty());
    std::cout << "seed " << seed << " arena " << arena << " victories " << wins << game.Describe() << std::endl;
    return game.seconds;
}

constexpr int WallArenas = 3;

TEST(BehindWalls, ADuelEndsInEachArena) {
    // A quick sample with seeds 1000 to 1002, which the slices below don't use.
    for (int arena = 0; arena < WallArenas; ++arena) FightBehindWalls(arena, 1000 + arena);
}

// The median of 201 duels must be short. They are played in one slice for each arena, and each slice must bring its share
// of the short ones. The first arena's own median must be short too, so it has the largest share.
constexpr int DuelsInArena = 67;
constexpr double ShortDuel = 100;  // seconds
// The shares add up to 101 of 201 duels. With 101 short ones, the middle duel of the sorted list
// is short as well, so the slices can be judged apart from each other. The two assertions below
// hold this when somebody changes a number.
constexpr int LeastShortDuels[WallArenas] = {39, 31, 31};
static_assert(2 * LeastShortDuels[0] > DuelsInArena);
static_assert(2 * (LeastShortDuels[0] + LeastShortDuels[1] + LeastShortDuels[2]) > WallArenas * DuelsInArena);

struct WallDuels : testing::TestWithParam<int> {};

TEST_P(WallDuels, AllEndAndMostAreShort) {
    const int arena = GetParam();
    int shortDuels = 0;
    // The seeds of the slices follow one another without overlap: 1 to 67, 68 to 134 and 135 to
    // 201.
    for (int i = 1; i <= DuelsInArena; ++i) shortDuels += FightBehindWalls(arena, arena * DuelsInArena + i) < ShortDuel;
    EXPECT_GE(shortDuels, LeastShortDuels[arena]);
}
INSTANTIATE_TEST_SUITE_P(OtherSlices, WallDuels, testing::Range(0, WallArenas));

// A duel with all three weapons, in which the player leaves the game, the connection goes and a developer ends the duel
// at random moments.
class TroubledDuel : UsedGame {
public:
    // The base class has loaded the duel by the time the members are set up, which lets them look
    // up its components. Wins run from five to seven.
    explicit TroubledDuel(uint64_t seed)
        : UsedGame(seed, 0, 5 + static_cast<int>(seed % 3)),  // from five wins on a duel needs a connection
          _chance(seed),
          _player(*application, seed) {
        // This is the loaded configuration itself and not a copy, so Frame can take the connection
        // away by changing Internet.
        _connection.DebugMode = _connection.Internet = true;
        _connection.CheckInterval = 2;
        Arm();
        Listen();
    }

    void PlayAndCheck() {
        // The loop before the check stops at the first booking. If time runs out instead, the
        // ASSERT leaves the method, since the checks of the result would mean nothing.
        constexpr double Longest = 900;  // seconds
        while (_bookings == 0 && Now() < Longest) Frame();
        ASSERT_EQ(_bookings, 1) << "the duel doesn't end";

        const std::string atResult = DescribeFight();
        // The troubles go on for twelve seconds behind the result: pauses, lost connections and
        // forced ends.
        for (const double end = Now() + 12; Now() < end;) Frame();
        // Asks for the opposite outcome, so that a second ending would show in the phases, the
        // bookings or the cups.
        _duel.ForceFinishGame(!isWon);
        EXPECT_EQ(DescribeFight(), atResult);
        EXPECT_EQ(_bookings, 1);
        // A lost duel has no Win phase, and a won one must not enter it twice.
        EXPECT_LE(_winPhases, 1);
        EXPECT_EQ(*Get<DatabaseManager>().Find<std::string>(Get<ArenaManager>().MatchStatusKey()), "Finished");
        EXPECT_TRUE(application->scenes->FindObject(isWon ? "Victory" : "Defeat"));
        for (const char* sign : {"Hud/Scope", "Counter/Timer", "Counter/Fire", "LoseConnectionScreen"})
            EXPECT_FALSE(application->scenes->FindObject(sign)) << sign;
        EXPECT_THAT(errors, IsEmpty());
    }

private:
    // Both the step of the clock and the base of HappensEvery. The two must be the same for the
    // average times to hold.
    static constexpr float FrameTime = 1.f / 20;

    template <class T>
    T& Find() {
        return *application->scenes->FindComponents<T>().at(0);
    }
    double Now() const { return application->clock->GetTime(); }
    // True once in `seconds` on average. For 40 seconds the chance is 0.05 / 40 in each frame, or
    // one frame in 800. Each call takes a number from _chance, so a call added or moved changes
    // what all later frames of a seed do.
    bool HappensEvery(float seconds) { return _chance.Fraction() < FrameTime / seconds; }

    void AddCartridge(const char* magazine) {
        using enum Legacy::CollectableType;
        const std::vector kinds{Bullet, Shell, Missile};
        application->scenes->FindObject(magazine)->GetComponent<Legacy::Magazine>()->SetBullet(_chance.Pick(kinds));
    }

    void Listen() {
        _subscriptions.Add(Get<ArenaManager>().OnMatchPlayed.Subscribe([this](bool won) {
            ++_bookings;
            isWon = won;
        }));
        _subscriptions.Add(Get<TokensManager>().OnTokenRegistered.Subscribe(
            [this](const TokenRef& token, int) { _damageReports += token.Id() == Constants::DealDamage; }));
        // Whoever is about to shoot gets one random cartridge more: the player in PlayerShooting,
        // the opponent in PlayerHiding.
        _subscriptions.Add(_duel.OnPhaseChanged.Subscribe([this](Legacy::GamePhase phase) {
            ++_phases;
            _winPhases += phase == Legacy::GamePhase::Win;
            if (phase == Legacy::GamePhase::PlayerShooting) AddCartridge("Player magazine");
            if (phase == Legacy::GamePhase::PlayerHiding) AddCartridge("Enemy magazine");
        }));
        _subscriptions.Add(Find<Legacy::PlayerShooting>().OnShoot.Subscribe([this] { ++playersShots; }));
        for (Legacy::HidingFighter* fighter : application->scenes->FindComponents<Legacy::HidingFighter>())
            _subscriptions.Add(fighter->GotHit.Subscribe([this](bool, int32_t, HealthAttribute*) { ++_knockOuts; }));
    }

    void Frame() {
        if (HappensEvery(40)) {
            application->OnPause.Raise(true);
            Clock& clock = *application->clock;
            // The clock jumps by up to eleven seconds between the pause and the return, as if the
            // player had been away that long.
            clock.SetUtcNow(clock.GetUtcNow() + TimeSpan::FromSeconds(_chance.Range(0.f, 11.f)));
            application->OnPause.Raise(false);
        }
        // The connection holds for 60 seconds on average and is then gone for about 7.
        if (HappensEvery(_connection.Internet ? 60 : 7)) _connection.Internet = !_connection.Internet;
        // The moments just after a shot are the delicate ones, so the end comes more often then.
        if (const int shots = playersShots + opponentsShots; std::exchange(_shots, shots) != shots) _lastShot = Now();
        // Within a second of a shot the chance is 0.05 / 12 in each frame, which makes about 8
        // percent over those 20 frames. At other times it is a tenth of that. Either side may be
        // declared the winner.
        if (HappensEvery(Now() - _lastShot < 1 ? 12 : 120)) _duel.ForceFinishGame(_chance.Range(0, 2) == 0);
        _player.Play();
        application->Frame(FrameTime);
    }

    // Nothing of this may change behind the result.
    std::string DescribeFight() {
        // One text for all counters, so that a failed comparison shows at once which of them
        // moved.
        return Format("{0} phases, {1} shots, {2} knock-outs, {3} damage reports, {4} cups", _phases,
                      playersShots + opponentsShots, _knockOuts, _damageReports, GetCups());
    }

    RandomStream _chance;
    DuelPlayer _player;
    // Members are set up in the order of their declaration and after the base class, so the duel's
    // scene exists when this looks for its manager.
    Legacy::GameManager& _duel = Find<Legacy::GameManager>();
    ConnectionConfig& _connection = Content::Load<ConnectionConfig>("configs/connection");
    int _bookings = 0, _phases = 0, _winPhases = 0, _shots = 0, _knockOuts = 0, _damageReports = 0;
    double _lastShot = -1;
    // Declared last and therefore destroyed first, while the counters that the handlers write to
    // are still there.
    Subscriptions _subscriptions;
};

// 200 duels in slices. ./test plays the first slice, and .ci/run plays the others side by side.
constexpr int Slices = 20, DuelsInSlice = 10;
struct TroubledDuels : testing::TestWithParam<int> {};

TEST_P(TroubledDuels, EndAreBookedOnceAndAreQuietBehindTheirResult) {
    // Slice 0 plays seeds 1 to 10, and slice 19 plays 191 to 200.
    for (int seed = GetParam() * DuelsInSlice + 1; seed <= (GetParam() + 1) * DuelsInSlice; ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        // Each seed gets a game of its own. A failed ASSERT inside ends that duel, and the loop
        // goes on with the next.
        TroubledDuel(seed).PlayAndCheck();
    }
}
INSTANTIATE_TEST_SUITE_P(FirstSlice, TroubledDuels, testing::Values(0));
INSTANTIATE_TEST_SUITE_P(OtherSlices, TroubledDuels, testing::Range(1, Slices));

}  // namespace
}  // namespace game
