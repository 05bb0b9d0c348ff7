/*
 * Plays tweens and sequences of them by hand-driven frames and compares the values they leave
 * behind. The fixture owns an Application and a Lamp; LightTo makes a linear tween on the lamp,
 * Play advances half a second a frame, and Watch records the light after each one, so the expected
 * lists can be worked out in the head. Sequence tests add a string of notes that shows the order
 * of callbacks. The Ease test needs no application and calls the curves directly.
 */
#include "engine/tween/tween.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/space/math.h"
#include "engine/tasks/task.h"

namespace engine {

// The thing that tweens change. Its light can be reached through a getter and a setter or as a
// bare field, and its count gives a target of whole numbers.
class Lamp : public Object {
    REFLECTED(Lamp, Object)
public:
    float GetLight() const { return light; }
    void SetLight(float value) { light = value; }

    float light = 0;
    int count = 0;
};
REGISTER(Lamp)

namespace {

using testing::ElementsAre;

class TweenTest : public testing::Test {
protected:
    // Half a second a frame.
    void Play(int frames) {
        for (int i = 0; i < frames; ++i) application.Frame(0.5);
    }
    Tween LightTo(float value, float seconds) {
        return Tween::To(lamp, &Lamp::GetLight, &Lamp::SetLight, value, seconds).With(Ease::Linear);
    }
    // The light after each frame.
    std::vector<float> Watch(int frames) {
        std::vector<float> seen;
        for (int i = 0; i < frames; ++i) {
            Play(1);
            seen.push_back(lamp.light);
        }
        return seen;
    }

    // Members are destroyed in reverse order, so the application outlives the lamp.
    Application application{ApplicationSettings{}};
    Lamp lamp;
};

TEST_F(TweenTest, StartsAtTheValueOfItsFirstFrameAndEndsExactly) {
    const Tween tween = LightTo(3, 1);
    lamp.light = 1;
    // The start is read in the first frame, not when the tween is made: from 1 to 3 half the way
    // is 2.
    EXPECT_THAT(Watch(3), ElementsAre(2, 3, 3));
    EXPECT_FALSE(tween.IsActive());

    LightTo(4, 1).After(0.5f);
    lamp.light = 0;
    // The first frame is used up by the delay, and the start of 0 is read after it.
    EXPECT_THAT(Watch(4), ElementsAre(0, 2, 4, 4));
}

TEST_F(TweenTest, EasesOutWhereNothingIsSaid) {
    Tween::To(lamp, &Lamp::light, 4, 1);
    Play(1);
    // Half the time gives three quarters of the way, the value that OutQuad has at 0.5 in the Ease
    // test.
    EXPECT_FLOAT_EQ(lamp.light, 3);
}

TEST_F(TweenTest, CountsInWholeNumbers) {
    std::vector<int> shown;
    Tween::Between(lamp, 0, 5, 2, [&](int count) { shown.push_back(count); }).With(Ease::Linear);
    Play(5);
    // The exact values are 1.25, 2.5, 3.75 and 5; they are rounded, with 2.5 going to 2. The fifth
    // frame reports nothing, as the tween has ended.
    EXPECT_THAT(shown, ElementsAre(1, 2, 4, 5));
}

TEST_F(TweenTest, LoopsAndTurnsBack) {
    LightTo(2, 1).Loop(2);
    // The end of the first round is also the start of the second, so the second frame shows 0 and
    // not 2.
    EXPECT_THAT(Watch(5), ElementsAre(1, 0, 1, 2, 2));
    lamp.light = 0;
    const Tween endless = LightTo(2, 1).BackAndForth();
    EXPECT_THAT(Watch(6), ElementsAre(1, 2, 1, 0, 1, 2));
    endless.Kill();
    EXPECT_THAT(Watch(1), ElementsAre(2));
}

TEST_F(TweenTest, FollowsTheGamesTimeUnlessUnscaled) {
    application.clock->SetTimeScale(0);
    int count = 0;
    LightTo(1, 1);
    // With a time scale of 0 the lamp's tween stands still, while this one runs on the unscaled
    // time of the frames.
    Tween::Between(lamp, 0, 2, 1, [&](int now) { count = now; }).With(Ease::Linear).Unscaled();
    Play(2);
    EXPECT_EQ(lamp.light, 0);
    EXPECT_EQ(count, 2);
}

TEST_F(TweenTest, CompletesOnlyWhenItIsNotKilled) {
    int completed = 0;
    const auto count = [&] { ++completed; };
    const Tween killed = LightTo(2, 1).OnComplete(count);
    Play(1);
    killed.Kill();
    // After Kill the handle may still be used, but neither call revives the tween or reports its
    // completion.
    killed.Complete();
    killed.Restart();
    EXPECT_THAT(Watch(2), ElementsAre(1, 1));
    EXPECT_EQ(completed, 0);

    const Tween jumped = LightTo(7, 1).OnComplete(count);
    jumped.Complete();
    EXPECT_EQ(lamp.light, 7);
    // The tween has already completed, so neither this nor the frames after it may count a second
    // time.
    jumped.Complete();
    Play(3);
    EXPECT_EQ(completed, 1);

    LightTo(8, 1).OnComplete(count);
    LightTo(9, 1).OnComplete(count);
    Tween::KillAll(lamp);
    Play(3);
    EXPECT_EQ(lamp.light, 7);
    EXPECT_EQ(completed, 1);
}

TEST_F(TweenTest, CanBePlayedAgainAndBackwardsAfterItsEnd) {
    lamp.light = 1;
    // The tween outlives its end: it keeps its start of 1 and its target of 3, and the same handle
    // moves it either way between them.
    const Tween press = LightTo(3, 1);
    press.Pause();
    EXPECT_THAT(Watch(2), ElementsAre(1, 1));
    press.Play();
    EXPECT_THAT(Watch(3), ElementsAre(2, 3, 3));
    press.PlayBackwards();
    EXPECT_THAT(Watch(1), ElementsAre(2));
    press.Play();
    EXPECT_THAT(Watch(1), ElementsAre(3));
    press.PlayBackwards();
    EXPECT_THAT(Watch(3), ElementsAre(2, 1, 1));
    press.Restart();
    EXPECT_THAT(Watch(1), ElementsAre(2));
    press.Rewind();
    // Rewind sets the start value at once, without a frame, and the tween then stays there.
    EXPECT_EQ(lamp.light, 1);
    EXPECT_THAT(Watch(1), ElementsAre(1));
}

TEST_F(TweenTest, EndsWithTheObjectThatItChanges) {
    int shown = 0, completed = 0;
    {
        Lamp other, owner;
        Tween::Between(other, 0, 9, 5, [&](int) { ++shown; }).OnComplete([&] { ++completed; });
        LightTo(9, 1).BoundTo(owner);
        Play(1);
    }
    // Six more seconds would finish both tweens. The first dies with the object it changes, the
    // second with the owner it is bound to, although its lamp lives on; neither counts as
    // completed.
    Play(12);
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(completed, 0);
    EXPECT_EQ(lamp.light, 4.5f);
}

TEST_F(TweenTest, GoesOnWithTheOthersWhenOneFails) {
    // The exception must neither leave Frame() nor keep the tween made after this one from its
    // step.
    Tween::Between(lamp, 0, 1, 1, [](int) { throw std::runtime_error("broken"); });
    LightTo(2, 1);
    EXPECT_THAT(Watch(2), ElementsAre(1, 2));
}

class Show : public Object {
    REFLECTED(Show, Object)
public:
    Task<> Run(Lamp& lamp) {
        _fade = Tween::To(lamp, &Lamp::light, 1, 1);
        co_await _fade;
        notes += "a";
        // This one has no end of its own, so the wait below lasts until Stop() kills it.
        _fade = Tween::To(lamp, &Lamp::light, 2, 1).BackAndForth();
        co_await _fade;
        notes += "b";
        // The tween is dead by now, and waiting for it goes straight on. Together with the
        // resumption inside Kill, this is why "b" and "c" appear without another frame.
        co_await _fade;
        notes += "c";
    }
    void Stop() { _fade.Kill(); }
    std::string notes;

private:
    Tween _fade;
};
REGISTER(Show)

TEST_F(TweenTest, IsAwaitedUntilItsEndOrDeath) {
    Show show;
    show.Run(lamp).Forget();
    Play(1);
    EXPECT_EQ(show.notes, "");
    Play(1);
    EXPECT_EQ(show.notes, "a");
    Play(8);
    EXPECT_EQ(show.notes, "a");
    show.Stop();
    EXPECT_EQ(show.notes, "abc");
}

class TweenSequenceTest : public TweenTest {
protected:
    std::function<void()> Note(std::string text) {
        return [this, text] { notes += text; };
    }
    std::string notes;
};

TEST_F(TweenSequenceTest, PlaysOnePartAfterTheOther) {
    // The parts take 1, 0.5 and 1 seconds; the joined count runs beside the first. The fade to 0
    // starts from the 2 it finds, and its own callback comes before that of the whole sequence.
    TweenSequence(lamp)
        .Append(LightTo(2, 1))
        .Join(Tween::To(lamp, &Lamp::count, 4, 1).With(Ease::Linear))
        .Call(Note("a"))
        .Wait(0.5f)
        .Append(LightTo(0, 1).OnComplete(Note("b")))
        .OnComplete(Note("c"));
    EXPECT_THAT(Watch(2), ElementsAre(1, 2));
    EXPECT_EQ(lamp.count, 4);
    EXPECT_EQ(notes, "a");
    EXPECT_THAT(Watch(4), ElementsAre(2, 1, 0, 0));
    EXPECT_EQ(notes, "abc");
}

TEST_F(TweenSequenceTest, MissesNothingInALongFrame) {
    TweenSequence(lamp).Append(LightTo(2, 1)).Call(Note("a")).Append(LightTo(5, 1)).Call(Note("b")).Loop(2);
    application.Frame(0.1);
    // This lands at 2.5 seconds, and a round takes 2. Both notes of the first round are due, and
    // the second round is half a second into its way from 0 to 2.
    application.Frame(2.4);
    EXPECT_EQ(notes, "ab");
    EXPECT_FLOAT_EQ(lamp.light, 1);
    application.Frame(100);
    EXPECT_EQ(notes, "abab");
    EXPECT_EQ(lamp.light, 5);
}

TEST_F(TweenSequenceTest, PlaysBackAndForth) {
    TweenSequence(lamp).Append(LightTo(1, 0.5f)).Append(LightTo(4, 0.5f)).BackAndForth(3);
    EXPECT_THAT(Watch(7), ElementsAre(1, 4, 1, 0, 1, 4, 4));
}

TEST_F(TweenSequenceTest, StopsAsOneAlsoFromWithin) {
    Tween sequence;
    // The callback refers to the handle, which is assigned before a frame runs. The part after the
    // call never begins.
    sequence = TweenSequence(lamp).Append(LightTo(1, 0.5f)).Call([&] { sequence.Kill(); }).Append(LightTo(4, 0.5f));
    EXPECT_THAT(Watch(3), ElementsAre(1, 1, 1));
}

TEST_F(TweenSequenceTest, LosesThePartsOfAKilledTarget) {
    Lamp other;
    TweenSequence(other)
        .Append(LightTo(2, 1))
        .Join(Tween::To(other, &Lamp::light, 2, 1).With(Ease::Linear))
        .OnComplete(Note("end"));
    Play(1);
    // This removes the part that changes the lamp, which stays at 1. The sequence belongs to the
    // other object, so it goes on and completes.
    Tween::KillAll(lamp);
    Play(1);
    EXPECT_EQ(lamp.light, 1);
    EXPECT_EQ(other.light, 2);
    EXPECT_EQ(notes, "end");
}

TEST(Ease, StartsAndEndsExactlyAndStaysTogether) {
    // Goes by the numbers of the enumerators, so an ease placed after InOutBounce would not be
    // tested.
    for (int i = 0; i <= int(Ease::InOutBounce); ++i) {
        const Ease ease = Ease(i);
        EXPECT_EQ(Eased(ease, 0), 0);
        EXPECT_EQ(Eased(ease, 1), 1);
        for (float t = 0; t < 1; t += 0.001f)
            EXPECT_NEAR(Eased(ease, t), Eased(ease, t + 0.001f), 0.05f) << i << " at " << t;
    }
    EXPECT_FLOAT_EQ(Eased(Ease::InOutCubic, 0.5f), 0.5f);
    EXPECT_FLOAT_EQ(Eased(Ease::OutQuad, 0.5f), 0.75f);
    EXPECT_GT(Eased(Ease::OutBack, 0.6f, 3), Eased(Ease::OutBack, 0.6f));
}

}  // namespace
}  // namespace engine
