// Emojis and the smurf indicator in the duel's real scene. The tests take the place of its controller.
#include <gmock/gmock.h>

#include "engine/scene/scenes.h"
#include "engine/ui/groups.h"
#include "engine/ui/rect_transform.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/duel/emojis/emoji_slots.h"
#include "game/duel/emojis/enemy_emoji_controller.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/game_manager.h"
#include "game/duel/opponents/smurf.h"
#include "game/duel/result/final_screens.h"
#include "game/duel/view/hit_particle.h"
#include "game/figures/aiming_events.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/items_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/services/events/events_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/loading/scene_loading.h"
#include "tests/game/authored.h"
#include "tests/game/duel/duel_test.h"

namespace game {
namespace {

using namespace testing;
using Legacy::GamePhase;
using enum EnemyEmojiPattern;

// Seconds that Listen waits. It has to outlast the longest delay before a reaction, or a late
// emoji would be counted for the next cause.
constexpr double LongestDelay = 5.3;

// Plays the duel's scene with its Controller switched off, so that a test raises phases and near
// misses itself. Begin makes the scene, and Enter, MissNarrowly and Say give the opponent a cause.
// Listen then lets time pass and returns what Record collected from the events manager. Part and
// the helpers built on it need Begin first, because `duel` is null until then.
struct EmojisTest : DuelTest {
    struct Sent {
        std::string name;
        double time;
    };

    EmojisTest() {
        application->container->RegisterExternal(noScene.AddComponent<SceneLoading>());  // The result asks for it.
        // The player's emojis pass through this same event, so Record has to sort out the
        // opponent's.
        _onEvent = Get<GameplayEventsManager>().GameplayEvent.Subscribe(
            [this](GameplayEventType type, const DataRef& data) { Record(type, data); });
    }

    // With `hasWon` false neither the play nor the finished tutorial is recorded, which is how a
    // test gets the player's first duel.
    void Begin(EnemyEmojiPattern pattern, bool hasWon = true) {
        if (hasWon) {
            Get<ArenaManager>().IncreasePlaysAmount(true);
            Get<TutorialManager>().CompleteTutorialSequence(Constants::GameTutorialSequenceId);
        }
        // The pattern is set before the scene exists, because the opponent draws it when his
        // reactions are enabled.
        SetPattern(pattern);
        // The scene is made inactive so that its Controller can be switched off before the rest is
        // activated. Otherwise the controller would run the phases that the tests raise by hand.
        duel = &SceneObject::InstantiateInactive(Content::Load<SceneObject>("scenes/duel"));
        duel->Find("Controller")->SetActive(false);
        duel->SetActive(true);
        // This half second counts towards the delays in the scene: the button test adds 4.4 to it
        // and stands at 4.9 seconds.
        Pass(0.5);
    }
    // The opponent draws his pattern anew.
    void SwitchTo(EnemyEmojiPattern pattern) {
        // Disabling also drops a pending reaction, on which the test of cancelling relies.
        Reactions().SetEnabled(false);
        SetPattern(pattern);
        Reactions().SetEnabled(true);
    }
    // Leaves a single entry in the loaded config, so a draw by weight can give no other pattern.
    // It writes through a reference to the config, so it must run before the draw.
    static void SetPattern(EnemyEmojiPattern pattern) {
        auto& weights = Content::Load<EnemyProfileConfig>("configs/opponents").EmojiPatternsWeight;
        weights.clear();
        weights[pattern] = 1;
    }

    // Looks at any depth below the scene and dereferences without a check: the name must exist
    // there and its object must carry a T.
    template <class T>
    T& Part(std::string_view name) {
        return *duel->FindBelow(name)->GetComponent<T>();
    }
    EnemyEmojiController& Reactions() { return Part<EnemyEmojiController>("Reactions"); }
    // Raises the event directly on the manager of the inactive Controller. The listeners hear of
    // the phase although no duel is being run.
    void Enter(GamePhase phase) { Part<Legacy::GameManager>("Controller").OnPhaseChanged.Raise(phase); }
    void MissNarrowly() { Part<Legacy::HitParticle>("Plaques").OnNearMiss.Raise(); }
    // Each item goes out as PlayerTextEmoji, also one such as Laugh that the opponent would send
    // as an animation.
    void Say(std::string_view item) {
        Get<GameplayEventsManager>().PlayEmoji(GameplayEventType::PlayerTextEmoji, UID::FromName(item).Id());
    }
    // Returns what the opponent sends until nothing can be pending any more.
    std::vector<std::string> Listen() {
        // Emojis that came before the call are dropped. The new ones stay in `sent` afterwards, so
        // a test can still read their times.
        sent.clear();
        Pass(LongestDelay, 0.1);
        std::vector<std::string> names;
        for (const Sent& emoji : sent) names.push_back(emoji.name);
        return names;
    }
    // Returns how often he reacts when the same thing happens again and again.
    int CountReactions(int tries, const std::function<void()>& cause, const std::vector<std::string>& allowed) {
        // Each cause is followed by a full Listen, so no reaction can be replaced by the next one.
        // The check also holds when he stays silent, since Each accepts an empty list. Two emojis
        // for one cause would count as two.
        int count = 0;
        for (int i = 0; i < tries; ++i) {
            cause();
            const auto names = Listen();
            EXPECT_THAT(names, Each(AnyOfArray(allowed)));
            count += static_cast<int>(names.size());
        }
        return count;
    }

    SceneObject noScene;
    SceneObject* duel = nullptr;
    std::vector<Sent> sent;  // by the opponent

private:
    void Record(GameplayEventType type, const DataRef& data) {
        const bool isAnimated = type == GameplayEventType::EnemyAnimationEmoji;
        // Events of other types leave here, before the data is read. The passive opponent's test
        // raises a player's event with an empty DataRef, which the next line could not
        // dereference.
        if (!isAnimated && type != GameplayEventType::EnemyTextEmoji) return;
        const std::string name = data.As<ItemData>()->Id().Name();
        // The name has to agree with the type of the event: LolText must come as text, Laugh as an
        // animation.
        EXPECT_EQ(isAnimated, name.find("Text") == std::string::npos) << name;
        sent.push_back({name, application->clock->GetTime()});
    }

    // Declared after `sent` and therefore destroyed before it, since the handler writes to that
    // list.
    Subscription _onEvent;
};

// Matches a list of exactly one emoji, in either its animated or its text form.
auto IsOneOf(const char* emoji, const char* text) { return ElementsAre(AnyOf(StrEq(emoji), StrEq(text))); }

TEST_F(EmojisTest, AnEmotionalOpponentGreetsOnceCriesAndSaysGoodGame) {
    Begin(Emotional);
    const double start = application->clock->GetTime();
    Enter(GamePhase::PlayerShooting);
    // An assertion and not an expectation, because the next check reads sent[0] and needs it to
    // exist.
    ASSERT_THAT(Listen(), IsOneOf("HiEmojiId", "HiTextId"));
    EXPECT_GE(sent[0].time - start, 3);

    // Four causes share one Listen: an answer to any of them, or a second greeting, would break
    // the silence.
    for (const GamePhase phase : {GamePhase::PlayerHiding, GamePhase::PlayerHitted}) Enter(phase);
    MissNarrowly();
    Say("HiTextId");
    EXPECT_THAT(Listen(), IsEmpty());
    Enter(GamePhase::EnemyHitted);
    EXPECT_THAT(Listen(), IsOneOf("Cry", "OuchText"));
    Enter(GamePhase::Lose);
    EXPECT_THAT(Listen(), IsOneOf("GGEmojiId", "GGTextId"));
}

TEST_F(EmojisTest, AFriendlyOpponentWishesLuckAndThanksForAGoodGame) {
    Begin(Friendly);
    Enter(GamePhase::PlayerShooting);
    EXPECT_THAT(Listen(), IsOneOf("GoodLuck", "GoodLuckText"));
    // Neither the hit nor the animated GG moves him. Only the text GGTextId below earns his
    // thanks.
    Enter(GamePhase::EnemyHitted);
    Say("GGEmojiId");
    EXPECT_THAT(Listen(), IsEmpty());
    Say("GGTextId");
    EXPECT_THAT(Listen(), IsOneOf("Thanks", "ThanksText"));
    Enter(GamePhase::Win);
    EXPECT_THAT(Listen(), IsOneOf("GGEmojiId", "GGTextId"));
}

TEST_F(EmojisTest, APassiveOpponentOnlyReturnsGreetingsAndNeverAnswersHimself) {
    Begin(Passive);
    for (const char* item : {"HiEmojiId", "HiTextId", "GGEmojiId", "GGTextId"}) {
        Say(item);
        // He returns the very item he was sent. His own emoji comes through the same event, so if
        // he took it for the player's, a further one would turn up here or in the next Listen.
        EXPECT_THAT(Listen(), ElementsAre(item));
    }
    Say("Laugh");
    Enter(GamePhase::Win);
    EXPECT_THAT(Listen(), IsEmpty());

    // The error has to be announced before the event without an item is raised.
    ExpectError("no item");
    Get<GameplayEventsManager>().GameplayEvent.Raise(GameplayEventType::PlayerTextEmoji, DataRef());
}

TEST_F(EmojisTest, AnUnfriendlyOpponentLaughsAtEveryNearMissAndSometimesReactsToHits) {
    Begin(Unfriendly);
    auto& health = *Part<Legacy::Unit>("Opponent").GetAttribute<CharacteristicsTag, HealthAttribute>();
    const auto hitPlayer = [this] { Enter(GamePhase::PlayerHitted); };
    const auto hitOpponent = [this] { Enter(GamePhase::EnemyHitted); };
    EXPECT_EQ(CountReactions(5, [this] { MissNarrowly(); }, {"Laugh", "LolText"}), 5);
    // One reaction in four gives 15 of 60, so 7 to 23 pass. For his own hits the chance is one in
    // two: 30 of 60, so 21 to 39 pass.
    EXPECT_NEAR(CountReactions(60, hitPlayer, {"Oops", "OopsText"}), 15, 8);
    EXPECT_NEAR(CountReactions(60, hitOpponent, {"Evil", "Angry"}), 30, 9);
    // With no health left he reacts to each hit, so all 10 tries must count instead of about half.
    health.SetValue(0);
    EXPECT_EQ(CountReactions(10, hitOpponent, {"Evil", "Angry"}), 10);
    Enter(GamePhase::Win);
    EXPECT_THAT(Listen(), IsEmpty());
}

TEST_F(EmojisTest, AnOpponentWhoAnswersAtRandomDoesSoOneTimeInFour) {
    Begin(RandomAnswer);
    int answers = 0;
    for (int i = 0; i < 60; ++i) {
        Say("ThanksText");
        answers += static_cast<int>(Listen().size());
    }
    // A quarter of 60 is 15, and the margin of 8 leaves room for chance.
    EXPECT_NEAR(answers, 15, 8);
}

TEST_F(EmojisTest, TheFirstDuelHasNoEmojis) {
    // The emotional pattern would otherwise greet and say good game at these two phases, so the
    // silence comes from the first duel alone.
    Begin(Emotional, false);
    Enter(GamePhase::PlayerShooting);
    Enter(GamePhase::Win);
    EXPECT_THAT(Listen(), IsEmpty());
    Play("expect-not Chat/Open");
}

TEST_F(EmojisTest, ANewerReactionOrADisableCancelsThePendingOne) {
    Begin(Passive);
    // The second event comes once in the same moment and once 2.5 seconds into the delay of the
    // first.
    for (const double seconds : {0.0, 2.5}) {
        SCOPED_TRACE(seconds);
        Say("HiTextId");
        if (seconds > 0) Pass(seconds);
        Say("GGTextId");
        EXPECT_THAT(Listen(), ElementsAre("GGTextId"));

        Say("HiTextId");
        if (seconds > 0) Pass(seconds);
        // The pattern stays the same, so what is tested is that switching the reactions off and on
        // forgets the greeting.
        SwitchTo(Passive);
        EXPECT_THAT(Listen(), IsEmpty());
    }
}

TEST_F(EmojisTest, AnEmptyOrMissingListIsLoggedAndSendsNothing) {
    Begin(Emotional);
    // Hi now has an empty list and GG has none at all. The first phase below asks for Hi and the
    // second for GG, and the log must name both.
    ASSERT_THAT(ReadAuthored(R"({ "_emojiDictionary": { "Hi": [] } })", Reactions()), IsEmpty());
    ExpectError("no emoji of the type");
    for (const GamePhase phase : {GamePhase::PlayerShooting, GamePhase::Win}) {
        Enter(phase);
        EXPECT_THAT(Listen(), IsEmpty());
    }
    for (const char* type : {"type Hi", "type GG"}) EXPECT_THAT(log, HasSubstr(type));
}

TEST_F(EmojisTest, ThePanelSendsWhatIsEquippedAndALaterBubbleReplacesTheEarlierOfItsSide) {
    // Equipped before Begin, so that the scene finds the emoji in its second slot when it starts.
    Get<EquipmentsManager>().EquipItem(TypeOf<Emoji2Attribute>(), Constants::HiEmojiId);
    Begin(Disable);
    // The wait of 5 seconds lets the button appear. Sending an emoji closes the window by itself,
    // without a tap on Chat/Close.
    Play(R"(
        wait 5
        tap Chat/Open
        wait 0.3
        expect-not Chat/Open
        wait-for Chat/Close
        tap Chat/Close
        expect-not Chat/Window
        wait-for Chat/Open
        tap Chat/Open
        wait 0.3
        tap Emoji2
        expect-not Chat/Window
        wait 0.5
        expect-sprite "Player says/Video/Bubble/Still" emoji/hello
    )");
    // The opponent's bubble is up before the player's phrase is sent. The phrase must replace the
    // player's own video bubble and leave this one alone.
    Get<GameplayEventsManager>().PlayEmoji(GameplayEventType::EnemyTextEmoji, Constants::HiTextId);
    Play(R"(
        tap Chat/Open
        wait 0.3
        tap Phrases/Thanks
        wait 0.4
        expect-text "Player says/Phrase/Bubble/Text" Thanks!
        expect-text "Enemy says/Phrase/Bubble/Text" Hi!
        expect-not "Player says/Video/Bubble"
    )");
    Part<Legacy::FinalScreens>("Result").Show(true);
    Play("expect-not Chat/Open");
}

TEST_F(EmojisTest, ThePanelClosesWhenItWouldLieOverWhatThePlayerNeeds) {
    Begin(Disable);
    Play("wait 5");
    // The array is of std::function because each lambda has a type of its own.
    const std::function<void()> occasions[] = {[&] { Get<EventsManager>().Fire(AimingActiveEvent{true}); },
                                               [&] { Enter(GamePhase::PlayerHiding); }};
    // Each round ends with the button back on the screen, which the next round needs for its first
    // tap.
    for (const auto& occur : occasions) {
        Play("tap Chat/Open\n wait 0.3\n expect Chat/Window");
        occur();
        Play("expect-not Chat/Window\n wait-for Chat/Open");
    }
    Play("tap Chat/Open\n wait 0.3");
    // Unlike aiming or hiding, the result takes the button away together with the window.
    Part<Legacy::FinalScreens>("Result").Show(true);
    Play("expect-not Chat/Window\n expect-not Chat/Open\n expect-not Chat/Close");
}

TEST_F(EmojisTest, NeitherBubblesNorBannersCoverWhatThePlayerMustRead) {
    Begin(Disable);
    const auto getRows = [&](const char* name) {  // its lower and upper edge on the screen
        // Inactive objects are included, because bubbles and notices are hidden most of the time
        // but have their place already.
        SceneObject& element = *application->scenes->FindObject(name, Inactive::Include);
        const auto& rect = *Cast<RectTransform>(&element.GetTransform());
        return std::pair(rect.LocalToScreen(rect.GetRect().min).y, rect.LocalToScreen(rect.GetRect().max).y);
    };
    // Screen height grows upwards, so a bubble passes when its upper edge is no higher than the
    // lower edge of the text: 400 against 400 is still allowed.
    for (const char* bubble : {"Player says/Video", "Player says/Phrase", "Enemy says/Video", "Enemy says/Phrase"})
        for (const char* text : {"Timer/Enemy hides", "Timer/You hide", "Out of ammo/Notice"})
            EXPECT_LE(getRows(bubble).second, getRows(text).first) << bubble << " covers " << text;
    // The 1 lets a banner touch the health bar or overlap it by a rounding error.
    for (const char* banner : {"Task banner", "Unlock banner"})
        EXPECT_LE(getRows(banner).second, getRows("Enemy health/Bar").first + 1) << banner;
}

TEST_F(EmojisTest, TheButtonFadesInAfterFiveSecondsAndAnEmptySlotSendsNothing) {
    Begin(Disable);
    // The opponent wears no emojis.
    ASSERT_THAT(ReadAuthored(R"({ "_isPlayerEquipment": false })", Part<GameplayEmojiSlotController>("Emoji3")),
                IsEmpty());
    const AlphaGroup& button = *duel->FindBelow("Chat")->Find("Open")->GetComponent<AlphaGroup>();
    // With the half second from Begin this is 4.9 seconds, just before the button starts to show.
    Pass(4.4);
    EXPECT_EQ(button.GetAlpha(), 0);
    // Now at 5.25 seconds, about half way through a fade of half a second, so an alpha from 0.35
    // to 0.65 passes.
    Pass(0.35);
    EXPECT_NEAR(button.GetAlpha(), 0.5f, 0.15f);
    // The tap on the empty slot must leave the window open, since it closes when something is
    // sent.
    Play(R"(
        wait 0.5
        tap Chat/Open
        wait 0.3
        expect-not Emoji3/Emoji
        tap Emoji3
        wait 0.5
        expect Chat/Window
        expect-not "Player says/Video/Bubble"
    )");
}

TEST_F(EmojisTest, TheSmurfIndicatorKnowsOfAnOpponentWhoWasFoundBeforeTheDuel) {
    // Arenas are unlocked until the selected league has index 16. The assertion ends the test if
    // an unlock fails, so the loop can't run for ever.
    ArenaManager& arenas = Get<ArenaManager>();
    while (arenas.SelectedLeagueIndex() < 16) ASSERT_TRUE(arenas.TryUnlockArenas(arenas.GetFirstCup(16)));
    // The profile is made before the scene, so the indicator can't hear of the smurf by event and
    // has to ask for the present state when it starts.
    Get<EnemyProfileManager>().GenerateEnemyProfile();
    Begin(Disable);
    Play("expect Smurf");
    Get<EnemyProfileManager>().OnEnemySmurf.Raise(false);
    Play("expect-not Smurf");
}

TEST(SmurfWallHackParameters, GivesItsChanceOnlyWithinItsBandOfHealth) {
    const SmurfWallHackParameters band{._maxHealthPercent = 50, ._minHealthPercent = 20, ._wallHackChance = 30};
    // The percentage loses its fraction before it is compared: 50.9 counts as 50 and passes, 51
    // does not. The upper bound belongs to the band and the lower one doesn't, so 20.9 counts as
    // 20 and gives 0. Health of 42 out of 200 is 21 percent and passes.
    const struct {
        float health, maxHealth;
        int32_t chance;
    } cases[] = {{50, 100, 30}, {50.9f, 100, 30}, {51, 100, 0}, {20.9f, 100, 0}, {42, 200, 30}};
    for (const auto& [health, maxHealth, chance] : cases)
        EXPECT_EQ(band.CanWallHackShot(health, maxHealth), chance) << health << " of " << maxHealth;

    // The widest band there is, so that only the maximum health of 0 can cause the result 0. A
    // division by it would give no number or infinity, which can't be converted to an integer.
    const SmurfWallHackParameters any{._maxHealthPercent = INT32_MAX, ._minHealthPercent = -1, ._wallHackChance = 30};
    EXPECT_EQ(any.CanWallHackShot(0, 0), 0);
    EXPECT_EQ(any.CanWallHackShot(10, 0), 0);
}

}  // namespace
}  // namespace game
