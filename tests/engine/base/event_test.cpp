#include "engine/base/event.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

namespace engine {

class EventTest : public testing::Test {
protected:
    Subscription Note(const std::string& name, std::function<void()> then = {}) {
        return event->Subscribe([this, name, then] {
            calls += name;
            if (then) then();
        });
    }
    std::string Raise() {
        calls.clear();
        event->Raise();
        return calls;
    }

    std::unique_ptr<Event<>> event = std::make_unique<Event<>>();
    std::string calls;
};

TEST_F(EventTest, UnsubscribingWaitsForTheRunningDelivery) {
    Subscription b, d;
    auto a = Note("a", [&] {
        b.Unsubscribe();
        if (!d) d = Note("d");
    });
    b = Note("b");
    auto c = Note("c");
    EXPECT_EQ(Raise(), "abc");
    EXPECT_FALSE(b);
    EXPECT_EQ(Raise(), "acd");
}

TEST_F(EventTest, ASubscriptionThatDiesIsNeverCalledAgain) {
    Subscription b, c;
    auto a = Note("a", [&] {
        b = {};
        c.Unsubscribe();
        c = {};
    });
    b = Note("b");
    c = Note("c");
    EXPECT_EQ(Raise(), "a");
}

TEST_F(EventTest, ANestedRaiseHasItsOwnList) {
    Subscription b;
    bool nested = false;
    auto a = Note("a", [&] {
        if (std::exchange(nested, true)) return;
        b.Unsubscribe();
        event->Raise();
    });
    b = Note("b");
    auto c = Note("c");
    EXPECT_EQ(Raise(), "aacbc");
}

TEST_F(EventTest, MayDieWhileItIsRaised) {
    auto a = Note("a", [&] { event.reset(); });
    auto b = Note("b");
    Event<>* raised = event.get();
    raised->Raise();
    EXPECT_EQ(calls, "ab");
    EXPECT_FALSE(a);
    b.Unsubscribe();
}

TEST_F(EventTest, ASubscriberMayHoldItsOwnSubscription) {
    auto own = std::make_shared<Subscription>();
    *own = event->Subscribe([this, own] { calls += "a"; });
    std::weak_ptr<Subscription> watched = own;
    own.reset();
    EXPECT_EQ(Raise(), "a");
    watched.lock()->Unsubscribe();
    EXPECT_TRUE(watched.expired());
    EXPECT_EQ(Raise(), "");

    own = std::make_shared<Subscription>();
    *own = event->Subscribe([own] {});
    own.reset();
    event.reset();
}

TEST_F(EventTest, FailuresReachTheRaiserOrAreLogged) {
    const auto fail = [] { throw std::runtime_error("no"); };
    auto a = Note("a", fail);
    auto b = Note("b");
    EXPECT_THROW(Raise(), std::runtime_error);
    EXPECT_EQ(calls, "a");

    event = std::make_unique<Event<>>(Failures::Logged);
    a = Note("a", fail);
    b = Note("b");
    EXPECT_EQ(Raise(), "ab");
}

TEST_F(EventTest, CopiesHaveNoSubscribersAndMovedOnesKeepTheirs) {
    auto a = Note("a");
    const Event<> copy = *event;
    copy.Raise();
    EXPECT_EQ(calls, "");
    *event = copy;
    EXPECT_EQ(Raise(), "a");
    const Event<> moved = std::move(*event);
    EXPECT_EQ(Raise(), "");
    moved.Raise();
    EXPECT_EQ(calls, "a");
}

}  // namespace engine
