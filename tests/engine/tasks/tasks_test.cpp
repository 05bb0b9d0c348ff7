#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/tasks/completion.h"
#include "engine/tasks/sequences.h"
#include "engine/tasks/waits.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using Notes = std::vector<std::string>;
Notes notes;

// Notes when it is destroyed: how clean-up code is seen.
struct Guard {
    explicit Guard(std::string name) : name(std::move(name)) {}
    ~Guard() { notes.push_back("~" + name); }
    std::string name;
};

class Service : public Object {
    REFLECTED(Service, Object)
public:
    Task<int> Pay(int price, CancelToken token = {}) {
        Guard guard("pay");
        co_await Seconds(0.2, token);
        if (price < 0) throw std::runtime_error("a negative price");
        notes.push_back("paid " + std::to_string(price));
        co_return price;
    }
    Task<> Call(std::function<void()> function, bool waits) {
        co_await NextFrame();
        function();
        if (waits) co_await NextFrame();
        notes.push_back("called");
    }
};

class Fighter : public Object {
    REFLECTED(Fighter, Object)
public:
    using InScene = void;

    void SetActive(bool active) {
        isActive = active;
        if (!active) sequences.Stop();
    }
    SequenceId Start(Task<> sequence) { return sequences.Start(std::move(sequence), isActive); }

    Task<> Idle(std::string name) {
        Guard guard(name);
        for (;;) co_await NextFrame();
    }
    Task<> Do(std::function<void()> function, std::string name) {
        Guard guard(name);
        co_await NextFrame();
        function();
        notes.push_back("after " + name);
        co_await NextFrame();
        notes.push_back("NEVER");
    }
    Task<> DoAndReturn(std::function<void()> function) {
        co_await NextFrame();
        function();
    }
    Task<> Outer(std::function<Task<>()> inner) {
        Guard guard("outer");
        co_await inner();
        notes.push_back("outer goes on");
        co_await NextFrame();
    }
    Task<> Run(std::function<Task<>()> action) { co_await action(); }

    bool isActive = true;
    Sequences sequences;
    Task<> show;
};

REGISTER(Service)
REGISTER(Fighter)

class TasksTest : public testing::Test {
protected:
    TasksTest() { notes.clear(); }

    void Run(int frames = 1) {
        while (frames--) application->Frame(0.1);
    }

    std::unique_ptr<Application> application = std::make_unique<Application>(ApplicationSettings{});
    std::vector<std::string> log;
    std::shared_ptr<const void> listener =
        application->log->Listen([this](const LogMessage& message) { log.push_back(message.text); });
    std::shared_ptr<Fighter> fighter = Make<Fighter>();
    std::shared_ptr<Service> service = Make<Service>();
};

// ---- tasks

Task<int> Sum(Service& service) { co_return co_await service.Pay(2) + co_await service.Pay(3); }
Task<int> Immediately(int value) { co_return value; }
Task<int> ImmediateSum() { co_return co_await Immediately(2) + co_await Immediately(3); }

TEST_F(TasksTest, StartAtOnceAndGiveResults) {
    EXPECT_EQ(ImmediateSum().GetResult(), 5);

    const Task<int> sum = Sum(*service);
    EXPECT_FALSE(sum.IsDone());
    EXPECT_THROW(sum.GetResult(), std::logic_error);
    Run(4);
    EXPECT_EQ(sum.GetResult(), 5);
    EXPECT_THAT(notes, ElementsAre("paid 2", "~pay", "paid 3", "~pay"));
}

TEST_F(TasksTest, FailuresReachTheWaiterOrTheLog) {
    service->Pay(-1).Forget();
    {
        const auto dropped = service->Pay(-2);
    }
    Task<int> kept = service->Pay(-3);
    Run(3);
    EXPECT_THAT(log, ElementsAre("a negative price", "a negative price"));
    EXPECT_TRUE(kept.HasFailed());
    EXPECT_THROW(kept.GetResult(), std::runtime_error);
    kept = Immediately(1);
    EXPECT_EQ(log.size(), 2u);
}

}  // namespace
}  // namespace engine
