/*
 * Checks the life cycle of scene objects: the order of component hooks, what hooks may do to the
 * objects being walked, copying, transforms and lookup by path. Recorder components append
 * "label:hook" to a shared trace and can run a callback inside any hook. The fixture builds
 * inactive objects, and a test then activates them, runs frames and compares what Take returns.
 */
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/scenes.h"
#include "engine/tasks/waits.h"

namespace game {

using namespace engine;

static std::string trace;

class Note : public Object {
    REFLECTED(Note, Object)
    static void Describe(Fields<Note>& fields) { fields("pages", &Note::pages); }

public:
    std::vector<int> pages;
};
REGISTER(Note)

class Recorder : public Component {
    REFLECTED(Recorder, Component)
    static void Describe(Fields<Recorder>& fields) {
        // The copying test relies on these described fields: references are redirected and shared
        // data is duplicated through them.
        fields("_label", &Recorder::_label)("_friend", &Recorder::_friend)("_others", &Recorder::_others);
        fields("_data", &Recorder::_data)("_sameData", &Recorder::_sameData);
    }

public:
    std::string _label;
    Ref<Recorder> _friend;
    std::vector<Ref<SceneObject>> _others;
    std::shared_ptr<Note> _data, _sameData;
    std::function<void(const std::string& hook)> onHook;

    Task<> Blink() {
        // Its destructor runs when the coroutine is unwound, which is the only way out of the
        // endless loop below.
        struct End {
            ~End() { trace += "blink-end "; }
        } end;
        for (;;) {
            trace += "blink ";
            co_await NextFrame();
        }
    }
    void StartBlinking() { StartSequence(Blink()); }

protected:
    void Construct(Scenes&) { Say("construct"); }
    void OnCreate() override { Say("create"); }
    void OnEnable() override { Say("enable"); }
    void OnStart() override { Say("start"); }
    void OnUpdate() override { Say("update"); }
    void OnDisable() override { Say("disable"); }
    void OnDestroy() override { Say("destroy"); }

private:
    // Traces before it calls back, so whatever the callback sets off appears after the hook that
    // caused it.
    void Say(const std::string& hook) {
        trace += _label + ":" + hook + " ";
        if (onHook) onHook(hook);
    }
};
REGISTER(Recorder)

class SceneTest : public testing::Test {
protected:
    SceneTest() { trace.clear(); }

    // Makes an object with a recorder that has been constructed but neither created nor enabled.
    // Tests must activate it themselves.
    Recorder& Add(const std::string& label, SceneObject* parent = nullptr) {
        SceneObject& object = SceneObject::Create(label, parent);
        // Done before the component is added, so that its create and enable hooks wait until a
        // test activates the object.
        object.SetActive(false);
        auto& recorder = object.AddComponent<Recorder>();
        recorder._label = label;
        // Drops the construct entry, which was traced while the label was still empty.
        trace.clear();
        return recorder;
    }
    // Returns the trace and empties it, so each comparison covers just what happened since the
    // last one.
    std::string Take() { return std::exchange(trace, ""); }

    Application application{{}};
};

TEST_F(SceneTest, HooksComeInOrderAndOnlyWhereActive) {
    auto& a = Add("a");
    auto& b = Add("b", &a.GetObject());
    b.GetObject().SetActive(true);
    EXPECT_EQ(Take(), "");  // its parent is inactive
    a.GetObject().SetActive(true);
    // The whole branch is created before anything in it is enabled, so an enable hook can count on
    // created neighbours.
    EXPECT_EQ(Take(), "a:create b:create a:enable b:enable ");
    application.Frame();
    EXPECT_EQ(Take(), "a:start b:start a:update b:update ");
    b.SetEnabled(false);
    EXPECT_EQ(Take(), "b:disable ");
    // Disabling a component stops its updates but not its sequences. The first blink comes at
    // once, the second in the frame after the updates.
    b.StartBlinking();
    application.Frame();
    EXPECT_EQ(Take(), "blink a:update blink ");
    a.GetObject().SetActive(false);
    // Deactivating an object, even through its parent, does end the sequences. There is no second
    // b:disable because b was disabled already.
    EXPECT_EQ(Take(), "a:disable blink-end ");
    a.GetObject().Destroy();
    // Destroy only marks the object; the hooks come in the next frame, children before parents.
    EXPECT_EQ(Take(), "");
    const Ref<Recorder> ref(&b);
    application.Frame();
    EXPECT_EQ(Take(), "b:destroy a:destroy ");
    EXPECT_FALSE(ref);
}

TEST_F(SceneTest, HooksMaySwitchAndDestroyWhatIsBeingSwitched) {
    auto& parent = Add("p");
    auto& first = Add("1", &parent.GetObject());
    auto& second = Add("2", &parent.GetObject());
    auto& third = Add("3", &parent.GetObject());
    // Nothing is traced yet, since the parent is still inactive. All four are then switched by the
    // one call on the parent.
    for (auto* child : {&first, &second, &third}) child->GetObject().SetActive(true);
    first.onHook = [&](const std::string& hook) {
        if (hook == "enable") second.GetObject().DestroyNow();
    };
    third.onHook = [&](const std::string& hook) {
        if (hook == "enable") parent.GetObject().SetActive(false);
    };
    // Child 1 destroys child 2 before its turn, so 2 gets neither enable nor disable. Child 3 then
    // switches the parent off from within the activation, and just those already enabled are
    // disabled: p, 1 and 3.
    parent.GetObject().SetActive(true);
    EXPECT_EQ(
        Take(),
        "p:create 1:create 2:create 3:create p:enable 1:enable 2:destroy 3:enable p:disable 1:disable 3:disable ");
    application.Frame();
    // Everything that was enabled has been disabled again before its first frame, so no start or
    // update follows.
    EXPECT_EQ(Take(), "");
}

TEST_F(SceneTest, HooksMayDestroyWhatIsBeingDestroyed) {
    auto& parent = Add("p");
    auto& first = Add("1", &parent.GetObject());
    auto& second = Add("2", &parent.GetObject());
    auto& third = Add("3", &parent.GetObject());
    for (auto* recorder : {&first, &second, &third, &parent}) recorder->GetObject().SetActive(true);
    second.onHook = [&](const std::string& hook) {
        // By now the first child's destroy hook has run; asking again must not repeat it or upset
        // the walk over the children.
        if (hook == "destroy") first.GetObject().DestroyNow();
    };
    // Activating created the four objects, so they have destroy hooks to run. Switching them off
    // first keeps disable entries out of the compared trace.
    parent.GetObject().SetActive(false);
    Take();
    parent.GetObject().DestroyNow();
    EXPECT_EQ(Take(), "1:destroy 2:destroy 3:destroy p:destroy ");
}

TEST_F(SceneTest, WhatLeavesItsParentWhileItIsCreatedStarts) {
    auto& parent = Add("p");
    auto& child = Add("c", &parent.GetObject());
    child.GetObject().SetActive(true);
    child.onHook = [&](const std::string& hook) {
        // Without its inactive ancestor the child is active in its own right, so it is enabled
        // during the move, ahead of the parent. Starts and updates keep that order: c before p.
        if (hook == "create") child.GetObject().SetParent(nullptr);
    };
    parent.GetObject().SetActive(true);
    application.Frame();
    EXPECT_EQ(Take(), "p:create c:create c:enable p:enable c:start p:start c:update p:update ");
}

TEST_F(SceneTest, AThrowingHookStopsNothingElse) {
    auto& a = Add("a");
    auto& b = Add("b");
    a.onHook = [this](const std::string& hook) {
        if (hook != "update") return;
        EXPECT_EQ(application.scenes->GetRunningHook(), "a: Recorder::OnUpdate");
        throw std::runtime_error("broken");
    };
    std::string logged;
    // Just the last message's place is kept, so a later message from elsewhere would also break
    // the comparison.
    const auto listener = application.log->Listen([&](const LogMessage& message) { logged = message.place; });
    a.GetObject().SetActive(true);
    b.GetObject().SetActive(true);
    application.Frame();
    EXPECT_NE(trace.find("b:update"), std::string::npos);
    EXPECT_EQ(logged, "a: Recorder::OnUpdate failed");
    // The running hook is cleared even though it was left by an exception.
    EXPECT_EQ(application.scenes->GetRunningHook(), "");
}

TEST_F(SceneTest, CopiesLeadToCopiesAndShareWhatIsOutside) {
    auto& outside = Add("outside");
    auto& root = Add("root");
    auto& child = Add("child", &root.GetObject());
    child.GetObject().SetActive(true);
    // One reference points down within the copied tree, one up to its root and two outside it. The
    // first two must lead to the copies, the others to the same outside object.
    root._friend = &child;
    child._friend = &outside;
    child._others = {&root.GetObject(), &outside.GetObject()};
    root._data = Make<Note>();
    root._data->pages = {1, 2};
    child._sameData = root._data;

    SceneObject& copy = SceneObject::InstantiateInactive(root.GetObject());
    // The labels are already there, so fields are copied before Construct runs.
    EXPECT_EQ(Take(), "root:construct child:construct ");  // injected, not yet created
    auto& rootCopy = *copy.GetComponent<Recorder>();
    auto& childCopy = *copy.GetChildren()[0]->GetComponent<Recorder>();
    EXPECT_EQ(rootCopy._friend.Get(), &childCopy);
    EXPECT_EQ(childCopy._friend.Get(), &outside);
    EXPECT_EQ(childCopy._others[0].Get(), &copy);
    EXPECT_EQ(childCopy._others[1].Get(), &outside.GetObject());
    EXPECT_NE(rootCopy._data, root._data);
    EXPECT_EQ(rootCopy._data->pages, root._data->pages);
    // The note shared by two fields is duplicated once, and both copied fields share that
    // duplicate.
    EXPECT_EQ(rootCopy._data, childCopy._sameData);
    EXPECT_EQ(childCopy.GetObject().GetPath(), "root/child");
    copy.SetActive(true);
    EXPECT_EQ(Take(), "root:create child:create root:enable child:enable ");
}

TEST_F(SceneTest, PlacesFollowTheirParents) {
    SceneObject& parent = SceneObject::Create("parent");
    SceneObject& child = SceneObject::Create("child", &parent);
    parent.GetTransform().SetPosition({10, 0, 0});
    parent.GetTransform().SetEulerAngles({0, 90, 0});
    parent.GetTransform().SetLocalScale({2, 2, 2});
    child.GetTransform().SetLocalPosition({0, 0, 1});
    const auto isNear = [](const glm::vec3& a, const glm::vec3& b) { return glm::length(a - b) < 1e-4f; };
    // The local (0, 0, 1) is scaled to (0, 0, 2), turned by 90 degrees to (2, 0, 0) and moved by
    // 10 to (12, 0, 0).
    EXPECT_TRUE(isNear(child.GetTransform().GetPosition(), {12, 0, 0}));
    EXPECT_TRUE(isNear(child.GetTransform().GetForward(), {1, 0, 0}));
    child.SetParent(nullptr, Keep::World);
    EXPECT_TRUE(isNear(child.GetTransform().GetPosition(), {12, 0, 0}));
    EXPECT_TRUE(isNear(child.GetTransform().GetScale(), {2, 2, 2}));
    // Takes the child's present numbers as local ones, so (12, 0, 0) now means twelve units along
    // the parent's turned and doubled x axis.
    child.SetParent(&parent, Keep::Local);
    EXPECT_TRUE(isNear(child.GetTransform().GetLocalPosition(), {12, 0, 0}));
    parent.GetTransform().SetPosition({0, 0, 0});
    // Scaling gives (24, 0, 0), and the parent's quarter turn takes +x to -z.
    EXPECT_TRUE(isNear(child.GetTransform().GetPosition(), {0, 0, -24}));
}

TEST_F(SceneTest, ObjectsAreFoundByTheEndOfTheirPath) {
    SceneObject& home = SceneObject::Create("HomeScreen");
    // An earlier object of the same name under another parent, which a search by the last name
    // alone would find first.
    SceneObject::Create("Play", &SceneObject::Create("Other"));
    SceneObject& play = SceneObject::Create("Play", &home);
    EXPECT_EQ(application.scenes->FindObject("HomeScreen/Play"), &play);
    EXPECT_EQ(application.scenes->FindObject("HomeScreen/Pause"), nullptr);
    home.SetActive(false);
    // Play itself is still switched on; its inactive parent is enough to hide it from the default
    // search.
    EXPECT_EQ(application.scenes->FindObject("HomeScreen/Play"), nullptr);
    EXPECT_EQ(application.scenes->FindObject("HomeScreen/Play", Inactive::Include), &play);
}

}  // namespace game
