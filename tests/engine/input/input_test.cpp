/*
 * Feeds raw samples into an Input and checks what comes out, both for code that looks at the
 * fingers once a frame and for subscribers that hear each sample. Feed only stores; Deliver,
 * called through Frame, moves the state on. It ends a frame's share before a change that would
 * hide an earlier one, and what is left waits in order for the next frame.
 */
#include "engine/input/input.h"

#include <gmock/gmock.h>

namespace engine {
namespace {

using Phase = Finger::Phase;
using testing::ElementsAre;

class InputTest : public testing::Test {
protected:
    void Touch(int finger, float x, float y) { _input.Feed(FingerSample{finger, true, {x, y}}); }
    void Lift(int finger, float x, float y) { _input.Feed(FingerSample{finger, false, {x, y}}); }
    void Mouse(bool touching, float x) {
        _input.Feed(FingerSample{.touching = touching, .position = {x, 0}, .mouse = true});
    }
    // What a component sees that looks once a frame: index and phase of each finger.
    std::vector<std::pair<int, Phase>> Frame() {
        _input.Deliver();
        std::vector<std::pair<int, Phase>> seen;
        for (const Finger& finger : _input.GetFingers()) seen.emplace_back(finger.index, finger.phase);
        return seen;
    }

    Input _input;
};

TEST_F(InputTest, ATapWithinOneFrameIsSeenByWhoeverLooksOnceAFrame) {
    Touch(0, 10, 10);
    Lift(0, 10, 10);
    Touch(0, 20, 20);
    // Fed behind the second touch, the key must wait with it: both arrive in the third frame,
    // though nothing about the key itself would hold it back.
    _input.Feed(KeySample{Key::A, true});
    EXPECT_THAT(Frame(), ElementsAre(std::pair(0, Phase::Began)));
    EXPECT_FALSE(_input.IsDown(Key::A)) << "what comes later stays later";
    EXPECT_THAT(Frame(), ElementsAre(std::pair(0, Phase::Ended)));
    EXPECT_THAT(Frame(), ElementsAre(std::pair(0, Phase::Began)));
    EXPECT_TRUE(_input.WentDown(Key::A));
    EXPECT_THAT(Frame(), ElementsAre(std::pair(0, Phase::Still)));
    EXPECT_TRUE(_input.IsDown(Key::A));
    EXPECT_FALSE(_input.WentDown(Key::A));
}

TEST_F(InputTest, FingersKeepTheirOrderAndTheirOwnMovement) {
    Touch(3, 10, 10);
    Touch(1, 50, 50);
    // Indices run from 0 to 9, so finger 10 is dropped and leaves no entry in the next frame.
    Touch(10, 0, 0);  // there are ten
    EXPECT_THAT(Frame(), ElementsAre(std::pair(3, Phase::Began), std::pair(1, Phase::Began)));
    // Two moves in one frame add up: 3 and then 4 give a delta of 7, while start stays where the
    // finger came down. Finger 3 stays in front since it came first; the list is not sorted by
    // index.
    Touch(1, 53, 50);
    Touch(1, 57, 50);
    EXPECT_THAT(Frame(), ElementsAre(std::pair(3, Phase::Still), std::pair(1, Phase::Moved)));
    EXPECT_EQ(_input.GetFingers()[1].delta, glm::vec2(7, 0));
    EXPECT_EQ(_input.GetFingers()[1].start, glm::vec2(50, 50));
    Lift(3, 10, 10);
    // A lifted finger is listed as Ended for one frame, then leaves the list, and the others move
    // up.
    EXPECT_THAT(Frame(), ElementsAre(std::pair(3, Phase::Ended), std::pair(1, Phase::Still)));
    EXPECT_THAT(Frame(), ElementsAre(std::pair(1, Phase::Still)));
}

TEST_F(InputTest, EachSampleTellsTheMovementSinceTheLastOne) {
    std::vector<float> moves;
    const Subscription subscription =
        _input.OnFinger.Subscribe([&](const FingerSample& sample) { moves.push_back(sample.delta.x); });
    Mouse(false, 100);
    Mouse(false, 130);  // hovers
    Mouse(true, 130);
    Mouse(true, 125);
    EXPECT_THAT(Frame(), ElementsAre(std::pair(0, Phase::Began)));
    // Hovering reaches subscribers but makes no finger. The first sample has nothing before it and
    // so tells 0, then 130 - 100 = 30, the press in place 0, and 125 - 130 = -5.
    EXPECT_THAT(moves, ElementsAre(0, 30, 0, -5));

    moves.clear();
    Mouse(false, 130);  // moves there, then lifts
    Mouse(false, 140);  // hovers again
    EXPECT_THAT(Frame(), ElementsAre(std::pair(0, Phase::Ended)));
    // The lift at 130 comes as two samples, a move of 5 from 125 and a lift of 0, so no movement
    // is lost. The hover adds 10.
    EXPECT_THAT(moves, ElementsAre(5, 0, 10));

    moves.clear();
    Touch(1, 10, 0);
    Frame();
    Lift(1, 12, 0);
    Touch(1, 200, 0);  // puts the finger down elsewhere
    Frame();
    Frame();
    // The new touch at 200 tells 0 and not 188, because a finger that was lifted has no last place
    // to count from.
    EXPECT_THAT(moves, ElementsAre(0, 2, 0, 0));
}

}  // namespace
}  // namespace engine
