/*
 * Plays clips and animator controllers, written as JSON, on a small tree of objects and compares
 * the outcome with values worked out by hand. Clips are read first and handed to a ClipPlayer or
 * to the states of a controller, then the application runs frames of a tenth of a second, which
 * move the objects. Components of the test itself write down events, field changes and state
 * changes, so that order and number can be checked as well as final values. Players and states get
 * clips by reference or bare pointer, so each test keeps its clips alive while frames run.
 */
#include "engine/animation/animator.h"

#include <gtest/gtest.h>

#include "engine/animation/clip.h"
#include "engine/animation/clip_player.h"
#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/base/serializer.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"

namespace engine {

// Notes what animations do to it.
class Sign : public Component, public IAnimationEventReceiver {
    REFLECTED(Sign, Component, IAnimationEventReceiver)
    static void Describe(Fields<Sign>& fields) { fields("_alpha", &Sign::alpha)("_lines", &Sign::lines); }
    // The count shows whether a sample wrote to this component or left it alone because nothing
    // differed.
    void AfterRead() { ++changes; }

public:
    // Texts are strung together, so one comparison checks both the order of events and how often
    // each came.
    void ReceiveEvent(const AnimationEvent& event) override { heard += event.text; }

    float alpha = 1;
    // A whole number, to check that tracks can drive fields that aren't floats.
    int lines = 0;
    int changes = 0;
    std::string heard;
};
REGISTER(Sign)

class StateWatcher : public AnimatorBehaviour {
    REFLECTED(StateWatcher, AnimatorBehaviour)
    static void Describe(Fields<StateWatcher>& fields) { fields("_id", &StateWatcher::id); }

public:
    void OnEnter(Animator& animator, int layer) override { Note(animator, layer, "+"); }
    void OnExit(Animator& animator, int layer) override { Note(animator, layer, "-"); }
    void Note(Animator& animator, int, const std::string& what) {
        // Writes to the Sign beside the animator, which must exist because the pointer isn't
        // checked. Entering "low" adds "+low " and leaving it adds "-low ".
        animator.GetComponent<Sign>()->heard += what + id + " ";
    }
    std::string id;
};
// Lets the text of a controller name this class as "$type".
REGISTER(StateWatcher)

namespace {

class AnimationTest : public testing::Test {
protected:
    std::unique_ptr<Clip> Read(std::string_view text) {
        auto clip = std::make_unique<Clip>();
        // Text that makes no valid clip throws here, which the test of refused clips relies on.
        ReadJson(text, *clip);
        return clip;
    }
    // A tenth of a second each.
    void Play(int frames) {
        for (int i = 0; i < frames; ++i) application.Frame(0.1);
    }

    // Members are built in the order they are declared, so the application must stay above the
    // objects that are created in it.
    Application application{{}};
    SceneObject& root = SceneObject::Create("Root");
    SceneObject& panel = SceneObject::Create("Panel", &root);
    SceneObject& arm = SceneObject::Create("Arm", &panel);
    Sign& sign = root.AddComponent<Sign>();
    Sign& panelSign = panel.AddComponent<Sign>();
};

TEST_F(AnimationTest, ClipsMoveBonesFieldsAndFlagsAndTellTheirEvents) {
    // The target "Panel:Sign._alpha" means a field of a component, and "Panel.scale" a property of
    // the object. The last track aims at an object that doesn't exist and must not disturb the
    // others.
    const auto clip = Read(R"({ "length": 1, "events": [{"time": 0, "text": "a"}, {"time": 1, "text": "b"}], "tracks": [
        { "target": "Panel:Sign._alpha", "keys": [[0, 0], [1, 1]], "straight": true },
        { "target": "Panel:Sign._lines", "keys": [[0, 2], [1, 4]], "straight": true },
        { "target": "Arm.rotation", "keys": [[0, 0, 0, 0], [1, 0, 0, 90]] },
        { "target": "Panel.scale", "keys": [[0, 1], [0.5, 3], [1, 2]] },
        { "target": "Panel.active", "keys": [[0, 1], [0.5, 0], [0.9, 1]] },
        { "target": "Nobody.position", "keys": [[0, 1, 1, 1]] } ] })");
    ClipPlayer& player = root.AddComponent<ClipPlayer>();
    player.Play(*clip);
    // The first frame shows the clip at 0, so the sixth stands at 0.5 seconds. There alpha is half
    // way from 0 to 1, the lines half way from 2 to 4, the arm at half of 90 degrees, and the
    // scale exactly on its middle key.
    Play(6);
    EXPECT_FLOAT_EQ(panelSign.alpha, 0.5f);
    EXPECT_EQ(panelSign.lines, 3);
    EXPECT_EQ(panel.GetTransform().GetLocalScale(), vec3(3));
    EXPECT_NEAR(AngleBetween(arm.GetTransform().GetLocalRotation(), Euler(0, 0, 45)), 0, 0.1f);
    // Flags switch at their keys instead of blending. The player sits on the root, so it goes on
    // although the panel is now inactive.
    EXPECT_FALSE(panel.IsActive());
    EXPECT_EQ(sign.heard, "a");
    EXPECT_TRUE(player.IsPlaying());
    // Six more frames pass the end at 1 second. The event that lies exactly on the end must still
    // be told, and the last values stay.
    Play(6);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_TRUE(panel.IsActive());
    EXPECT_EQ(panelSign.alpha, 1);
    EXPECT_EQ(sign.heard, "ab");

    // The fields already hold their values for time 1, so sampling there must not count as a
    // change, while going back to 0.25 must.
    const int changes = panelSign.changes;
    player.Sample(1, *clip);
    EXPECT_EQ(panelSign.changes, changes);
    player.Sample(0.25f, *clip);
    EXPECT_GT(panelSign.changes, changes);
    EXPECT_FLOAT_EQ(panelSign.alpha, 0.25f);
}

TEST_F(AnimationTest, LoopingClipsTellEveryEventOnceATurn) {
    const auto clip = Read(R"({ "length": 0.25, "loops": true, "events": [{"time": 0.1, "text": "x"}] })");
    root.AddComponent<ClipPlayer>().Play(*clip);
    // Eleven frames reach 1 second, which is four turns of 0.25. The event falls at 0.1, 0.35, 0.6
    // and 0.85, hence four letters, though frames and turns don't line up.
    Play(11);
    EXPECT_EQ(sign.heard, "xxxx");
}

TEST_F(AnimationTest, ClipsThatDontFitTogetherAreRefused) {
    // In turn: a track without keys, a key without a value, keys that go back in time, and a
    // rotation with one number instead of three.
    for (const char* wrong :
         {R"({"tracks": [{"target": "A.scale"}]})", R"({"tracks": [{"target": "A.scale", "keys": [[0, 1], [1]]}]})",
          R"({"tracks": [{"target": "A.scale", "keys": [[1, 1], [0, 1]]}]})",
          R"({"tracks": [{"target": "A.rotation", "keys": [[0, 90]]}]})"})
        EXPECT_ANY_THROW(Read(wrong)) << wrong;
}

class AnimatorTest : public AnimationTest {
protected:
    // Moves the panel to a height.
    std::unique_ptr<Clip> To(float height, const char* more = "") {
        // A single key holds the panel at this height all the time, so the height tells which
        // state plays and how far two are blended. `more` lands inside the list of tracks and must
        // begin with a comma.
        return Read(R"({ "tracks": [ { "target": "Panel.position", "keys": [[0, 0, )" + std::to_string(height) +
                    ", 0]] }" + more + "] }");
    }
    float Height() { return panel.GetTransform().GetLocalPosition().y; }

    Animator& Animate(std::string_view layers, const std::vector<Clip*>& clips) {
        ReadJson(layers, controller);
        size_t next = 0;
        // Clips are dealt out in the order of the states, across all layers. A null pointer leaves
        // its state without a clip, and so keeps the later ones in step.
        for (auto& layer : controller.layers)
            for (auto& state : layer.states)
                if (next < clips.size()) state.animation = clips[next++];
        Animator& animator = root.AddComponent<Animator>();
        animator.SetController(&controller);
        return animator;
    }
    AnimatorController controller;
};

TEST_F(AnimatorTest, FollowsParametersFromStateToState) {
    const auto low = To(1), high = To(3), jump = To(9);
    // Power is 2 from the start, so only Up holds back the way to High. The transition to Jump
    // names no "from" and is open from every state, even from Jump itself.
    Animator& animator = Animate(R"({ "parameters": { "Power": 2 }, "layers": [ {
        "states": [ {"name": "Low", "behaviours": [ {"$type": "StateWatcher", "_id": "low"} ]}, {"name": "High"},
                    {"name": "Jump", "behaviours": [ {"$type": "StateWatcher", "_id": "jump"} ]} ],
        "transitions": [ { "from": "Low", "to": "High", "when": ["Up", "Power > 1"], "seconds": 0.2 },
                         { "from": "High", "to": "Low", "when": ["!Up"], "seconds": 0 },
                         { "to": "Jump", "when": ["Jump", "Kind = 4"], "seconds": 0 },
                         { "from": "Jump", "to": "Low", "after": 0.5, "seconds": 0 } ] } ] })",
                                 {low.get(), high.get(), jump.get()});
    Play(1);
    EXPECT_FLOAT_EQ(Height(), 1);
    animator.SetBool("Up", true);
    // The blend takes 0.2 seconds, two frames: after the first the height is half way between 1
    // and 3, after the second it is 3.
    Play(1);
    EXPECT_TRUE(animator.IsInTransition(0));
    EXPECT_FLOAT_EQ(Height(), 2);
    Play(1);
    EXPECT_FALSE(animator.IsInTransition(0));
    EXPECT_FLOAT_EQ(Height(), 3);

    animator.SetTrigger("Jump");
    Play(2);
    EXPECT_EQ(animator.GetState(), "High");  // the trigger waits for its other condition
    animator.SetInt("Kind", 4);
    animator.SetBool("Up", false);
    // Both ways out of High are open now. The one to Low, listed first, is taken in this frame,
    // and the trigger is still there to start Jump in the next.
    Play(1);
    EXPECT_FLOAT_EQ(Height(), 1);
    Play(1);
    EXPECT_FLOAT_EQ(Height(), 9);
    Play(3);
    animator.SetTrigger("Jump");  // starts it again
    // Jump began seven frames before this point and would have ended after 0.5. It still plays
    // because the trigger started it afresh four frames ago.
    Play(4);
    EXPECT_EQ(animator.GetState(), "Jump");
    Play(4);
    EXPECT_EQ(animator.GetState(), "Low");
    // High has no watcher and leaves no trace. A state is left before the next is entered, and the
    // restart of Jump counts as both.
    EXPECT_EQ(sign.heard, "+low -low +low -low +jump -jump +jump -jump +low ");
}

TEST_F(AnimatorTest, LayersCoverEachOtherByTheirWeight) {
    // This is the arm's resting height, set before the animator exists. It shows up again once no
    // clip of the base layer moves the arm.
    arm.GetTransform().SetLocalPosition({0, 7, 0});
    const auto base = To(1, R"(, { "target": "Arm.position", "keys": [[0, 0, 1, 0]] })");
    const auto upper = To(5, R"(, { "target": "Arm.position", "keys": [[0, 0, 5, 0]] })");
    Animator& animator = Animate(R"({ "layers": [ { "states": [ {"name": "Base"}, {"name": "Nothing"} ] },
                                        { "weight": 0, "below": "Arm", "states": [ {"name": "Upper"} ] } ] })",
                                 {base.get(), nullptr, upper.get()});
    const auto armHeight = [&] { return arm.GetTransform().GetLocalPosition().y; };
    Play(1);
    EXPECT_FLOAT_EQ(armHeight(), 1);
    animator.SetLayerWeight(1, 0.5f);
    Play(1);
    // Half the weight blends 1 and 5 to 3. The panel stays at 1 although the upper clip would move
    // it to 5, because that layer only reaches the arm.
    EXPECT_FLOAT_EQ(armHeight(), 3);
    EXPECT_FLOAT_EQ(Height(), 1);
    animator.Play("Nothing");
    Play(1);
    // The base layer now leaves the arm at its rest of 7, and half the way from there to 5 is 6.
    // The panel falls back to its own rest, 0.
    EXPECT_FLOAT_EQ(armHeight(), 6);  // half way from where it rests
    EXPECT_FLOAT_EQ(Height(), 0);
}

TEST_F(AnimatorTest, BeginsAnewWithItsObjectUnlessItKeepsItsState) {
    const auto low = To(1), high = To(3);
    Animator& animator =
        Animate(R"({ "layers": [ { "states": [ {"name": "Low"}, {"name": "High"} ] } ] })", {low.get(), high.get()});
    // No frame is played in here, so both the jump to High and the reset by switching the object
    // off and on must work at once.
    const auto stateAfterBreak = [&] {
        animator.Play("High");
        animator.SetFloat("Speed", 2);
        root.SetActive(false);
        root.SetActive(true);
        return animator.GetState();
    };
    EXPECT_EQ(stateAfterBreak(), "Low");
    // The parameter is forgotten along with the state, and one without a value reads as 0.
    EXPECT_EQ(animator.GetFloat("Speed"), 0);
    animator.keepsState = true;
    EXPECT_EQ(stateAfterBreak(), "High");
    EXPECT_EQ(animator.GetFloat("Speed"), 2);
}

TEST_F(AnimatorTest, RefusesControllersThatDontFitTogether) {
    // In turn: a layer without states, a transition to a state that doesn't exist, and a condition
    // that compares with a word instead of a number.
    for (const char* wrong :
         {R"({"layers": [{}]})", R"({"layers": [{"states": [{"name": "A"}], "transitions": [{"to": "B"}]}]})",
          R"({"layers": [{"states": [{"name": "A"}], "transitions": [{"to": "A", "when": ["X > y"]}]}]})"})
        EXPECT_ANY_THROW(ReadJson(wrong, controller)) << wrong;
}

}  // namespace
}  // namespace engine
