/*
 * Runs coroutine tasks, waits, cancellation, completions and sequences frame by frame and checks
 * in which order things happen. Coroutines and destructors append to one list of notes, and Guard
 * objects inside coroutines show when these are unwound. Service and Fighter stand for the two
 * kinds of owner: a fighter's sequences end when it is switched off, while a service's tasks go
 * on. The fixture advances time by 0.1 seconds a frame and collects logged messages separately, so
 * a test can tell a failure that reached its waiter from one that nobody saw.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <malloc.h>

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

std::vector<std::string> notes;
void Note(std::string note) { notes.push_back(std::move(note)); }

// Notes when it is destroyed: how clean-up code is seen.
struct Guard {
    explicit Guard(std::string name, std::function<void()> then = {}) : name(std::move(name)), then(std::move(then)) {}
    ~Guard() {
        // Noted before the callback, so what the callback causes is listed after it.
        Note("~" + name);
        if (then) then();
    }
    std::string name;
    std::function<void()> then;
};

class Service : public Object {
    REFLECTED(Service, Object)
public:
    ~Service() override { Note("~service"); }
    // Ends in the second frame of 0.1 seconds. A negative price fails only after the wait, so a
    // caller holds a running task before it sees the error.
    Task<int> Pay(int price, CancelToken token = {}) {
        const Guard guard("pay");
        co_await Seconds(0.2, token);
        if (price < 0) throw std::runtime_error("a negative price");
        Note("paid " + std::to_string(price));
        co_return price;
    }
    Task<> Call(std::function<void()> function) {
        co_await NextFrame();
        function();
        Note("called");
    }
    Task<> Loop() {
        const Guard guard("loop");
        // There is no way out by itself, so a "~loop" note means that the coroutine was ended from
        // outside.
        for (;;) co_await NextFrame();
    }
    // Keeps a task where other coroutines can await it, replace it or, by mistake, make it await
    // itself.
    Task<> loop;
};

// What a component is to the tasks.
class Fighter : public Object {
    REFLECTED(Fighter, Object)
public:
    using InScene = void;
    ~Fighter() override { Note("~fighter"); }

    void SetActive(bool active) {
        // Set before the sequences stop, because their clean-up code may call Start, which must
        // already see an inactive fighter.
        isActive = active;
        if (!active) sequences.Stop();
    }
    // The coroutine has run to its first wait before this is entered. With isActive false it is
    // dropped there and the id is 0.
    SequenceId Start(Task<> sequence) { return sequences.Start(std::move(sequence), isActive); }

    Task<> Wait(std::string name, std::function<void()> then = {}) {
        const Guard guard(name, then);
        for (;;) co_await NextFrame();
    }
    // Calls the function after a frame, then waits for another one.
    Task<> Do(std::string name, std::function<void()> function) {
        const Guard guard(name);
        co_await NextFrame();
        function();
        Note(name + " goes on");
        co_await NextFrame();
        Note(name + " ends");
    }
    // Takes a function rather than a task, so that the inner coroutine is begun from within this
    // one and its task is held in this one's frame.
    Task<> Await(std::string name, std::function<Task<>()> inner) {
        const Guard guard(name);
        co_await inner();
        Note(name + " goes on");
        co_await NextFrame();
        Note(name + " ends");
    }
    Task<> StopFirst(std::string name) {
        // Runs before Start has received the task, so Start finds the fighter inactive and drops
        // it at the wait below.
        SetActive(false);
        Note(name);
        co_await NextFrame();
        Note("NEVER");
    }
    Task<> Phase(int number) {
        phase = number;
        if (number == 1) co_await NextFrame();
        if (number < 4) {
            // Stops the caller's own sequence along with the others, yet this code runs on to its
            // next wait. Calling Stop instead of SetActive leaves the fighter active, so that the
            // next phase can be started.
            sequences.Stop();
            Start(Phase(number + 1));
            Note("rest of " + std::to_string(number));
        }
        co_await Seconds(0.35);
        Note("end of " + std::to_string(number));
    }

    bool isActive = true;
    int phase = 0;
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
    // Hands over the notes and empties the list, so each check sees just what is new.
    std::vector<std::string> Notes() { return std::exchange(notes, {}); }

    // Members are destroyed in reverse order, so the log outlives the listener and the application
    // that write to it.
    std::vector<std::string> log;
    // Held by pointer so that a test can shut the engine down while the fighter and the service
    // still exist.
    std::unique_ptr<Application> application = std::make_unique<Application>(ApplicationSettings{});
    std::shared_ptr<const void> listener =
        application->log->Listen([this](const LogMessage& message) { log.push_back(message.text); });
    std::shared_ptr<Fighter> fighter = Make<Fighter>();
    std::shared_ptr<Service> service = Make<Service>();
};

// ---- tasks

Task<int> Immediately(int value) { co_return value; }
// Nothing here really waits, so the task is complete when the call returns.
Task<int> ImmediateSum() { co_return co_await Immediately(2) + co_await Immediately(3); }
Task<int> Sum(Service& service) { co_return co_await service.Pay(2) + co_await service.Pay(3); }
Task<> CatchAndPay(Service& service) {
    try {
        co_await service.Pay(-1);
    } catch (const std::runtime_error& error) {
        Note(error.what());
    }
    co_await service.Pay(1);
}

TEST_F(TasksTest, StartAtOnceAndGiveResults) {
    EXPECT_EQ(ImmediateSum().GetResult(), 5);

    const Task<int> sum = Sum(*service);
    EXPECT_FALSE(sum.IsDone());
    // Asking too early is an error and does not block until the result is there.
    EXPECT_THROW(sum.GetResult(), std::logic_error);
    // Each payment takes two frames, so four are enough for both in turn.
    Run(4);
    EXPECT_EQ(sum.GetResult(), 5);
    EXPECT_THAT(Notes(), ElementsAre("paid 2", "~pay", "paid 3", "~pay"));
}

TEST_F(TasksTest, FailuresReachTheWaiterOrTheLog) {
    CatchAndPay(*service).Forget();
    Run(4);
    // The payment's guard goes before the message is noted: the inner coroutine is unwound before
    // its exception reaches the catch.
    EXPECT_THAT(Notes(), ElementsAre("~pay", "a negative price", "paid 1", "~pay"));
    EXPECT_THAT(log, IsEmpty());

    service->Pay(-1).Forget();
    {
        // Dropping the handle does not stop a service's task; its failure goes to the log as if it
        // had been forgotten.
        const auto dropped = service->Pay(-2);
    }
    Task<int> kept = service->Pay(-3);
    Run(2);
    // The third failure is held back, since the kept task could still be asked for it. HasFailed
    // does not count as asking.
    EXPECT_EQ(log.size(), 2u);
    EXPECT_TRUE(kept.HasFailed());
    EXPECT_FALSE(kept.IsCancelled());
    kept = Immediately(1);  // nobody has seen its failure
    EXPECT_THAT(log, ElementsAre("a negative price", "a negative price", "a negative price"));
}

Task<> AwaitLoop(Service& service) {
    co_await service.loop;
    Note("loop is done");
}

TEST_F(TasksTest, OneIsAwaitedByOneCoroutineAtATime) {
    service->loop = service->Call([] {});
    const Task<> first = AwaitLoop(*service);
    const Task<> second = AwaitLoop(*service);
    // The second waiter fails at once, while the first keeps its place.
    EXPECT_TRUE(second.HasFailed());
    service->loop = {};  // goes on, and so does who awaits it
    Run();
    EXPECT_THAT(Notes(), ElementsAre("called", "loop is done"));
    EXPECT_FALSE(first.HasFailed());
    // Awaiting an empty task does not wait.
    EXPECT_TRUE(AwaitLoop(*service).IsDone());
}

Task<> AwaitLoopLater(Service& service) {
    // Lets the caller store the task first; without this frame the member would still be empty and
    // there would be no circle.
    co_await NextFrame();
    co_await AwaitLoop(service);
}

TEST_F(TasksTest, OneThatAwaitsItselfFails) {
    service->loop = AwaitLoopLater(*service);
    Run();
    // The circle is reported as a failure instead of waiting for ever.
    EXPECT_TRUE(service->loop.HasFailed());
}

TEST_F(TasksTest, WhenAllWaitsForEachAndThenFails) {
    std::vector<Task<int>> payments;
    payments.push_back(service->Pay(1));
    payments.push_back(Immediately(2));
    const auto both = WhenAll(std::move(payments));
    // The failing payment does not end the others: the payment of 3 still completes before the
    // whole counts as failed.
    const auto failing = WhenAll(service->Pay(-1), service->Call([] {}), service->Pay(3));
    // Two frames suffice for the payments because they run side by side.
    Run(2);
    // Results come in the order of the list, although the second was ready first.
    EXPECT_THAT(both.GetResult(), ElementsAre(1, 2));
    EXPECT_TRUE(failing.HasFailed());
    EXPECT_THAT(Notes(), testing::Contains("paid 3"));
    EXPECT_TRUE(WhenAll(std::vector<Task<>>()).IsDone());
}

// ---- waits

Task<> NoteSteps(std::string name) {
    co_await StartOfFrame();
    Note(name + " start");
    co_await FixedStep();
    Note(name + " step");
    co_await NextFrame();  // began in this frame
    Note(name + " update");
    co_await AfterLateUpdates();
    Note(name + " late");
    co_await EndOfFrame();
    Note(name + " end");
}

TEST_F(TasksTest, GoOnInTheirStepOfTheFrame) {
    NoteSteps("a").Forget();
    NoteSteps("b").Forget();
    Run();
    // The wait for the next frame began inside this one, so the first frame ends there. Within a
    // step both coroutines go on before the next step begins.
    EXPECT_THAT(Notes(), ElementsAre("a start", "b start", "a step", "b step"));
    Run();
    EXPECT_THAT(Notes(), ElementsAre("a update", "b update", "a late", "b late", "a end", "b end"));
}

Task<> WaitFor(std::string name, double seconds, std::function<bool()> condition) {
    if (condition)
        co_await Until(condition);
    else
        co_await Seconds(seconds);
    Note(name);
}

TEST_F(TasksTest, GoOnInTheOrderInWhichTheyBeganToWait) {
    bool isReady = false;
    // Due in the third frame, like b's condition and e's wait, which begins two frames later. The
    // three then go on in the order in which they began, whatever kind of wait they use.
    WaitFor("a", 0.3, {}).Forget();
    WaitFor("b", 0, [&] { return isReady; }).Forget();
    WaitFor("c", 0.2, {}).Forget();
    // Even a wait of zero seconds lasts until the next frame.
    WaitFor("d", 0, {}).Forget();
    EXPECT_THAT(Notes(), IsEmpty());
    Run();
    EXPECT_THAT(Notes(), ElementsAre("d"));
    Run();
    EXPECT_THAT(Notes(), ElementsAre("c"));
    WaitFor("e", 0.1, {}).Forget();
    isReady = true;
    Run();
    EXPECT_THAT(Notes(), ElementsAre("a", "b", "e"));
}

Task<> WaitInEveryTime() {
    co_await UnscaledSeconds(0.5);
    Note("unscaled");
    co_await RealSeconds(0.5);
    Note("real");
    co_await Seconds(0.5);
    Note("scaled");
}

TEST_F(TasksTest, GameTimeStandsStillWhileItsScaleIsZero) {
    application->clock->SetTimeScale(0);
    WaitInEveryTime().Forget();
    // Twenty frames are 2 seconds of unscaled time, enough for both waits of 0.5, while the scaled
    // one makes no progress.
    Run(20);
    EXPECT_THAT(Notes(), ElementsAre("unscaled", "real"));
    application->clock->SetTimeScale(0.5);
    // At half speed 0.5 game seconds need 1 second, which is ten frames; after nine it still
    // waits.
    Run(9);
    EXPECT_THAT(Notes(), IsEmpty());
    Run();
    EXPECT_THAT(Notes(), ElementsAre("scaled"));
}

TEST_F(TasksTest, AConditionThatThrowsFailsItsTask) {
    const Task<> task = WaitFor("never", 0, []() -> bool { throw std::runtime_error("no"); });
    Run();
    EXPECT_TRUE(task.HasFailed());
}

// ---- cancellation

Task<> HandleCancel(Service& service, CancelToken token) {
    try {
        co_await service.Pay(1, token);
    } catch (const Cancelled&) {
        Note("cancelled");
        // Passed on so that the task itself ends as cancelled; swallowing it here would let the
        // task end normally.
        throw;
    }
}

TEST_F(TasksTest, ACancelledWaitUnwindsSilently) {
    CancelSource source;
    const Task<> task = HandleCancel(*service, source.GetToken());
    HandleCancel(*service, source.GetToken()).Forget();
    // Only marks the source: the waiting coroutines are unwound in the next frame, and a second
    // call changes nothing.
    source.Cancel();
    source.Cancel();
    EXPECT_THAT(Notes(), IsEmpty());
    Run();
    EXPECT_THAT(Notes(), ElementsAre("~pay", "cancelled", "~pay", "cancelled"));
    EXPECT_TRUE(task.IsCancelled());
    // With a token that is already cancelled the wait does not begin, so no frame is needed.
    EXPECT_TRUE(service->Pay(1, source.GetToken()).IsCancelled());
    // Cancellation is no failure, so even the forgotten task logs nothing.
    EXPECT_THAT(log, IsEmpty());
}

TEST_F(TasksTest, SourcesCanBeLinked) {
    CancelSource screen;
    CancelSource match;
    CancelSource both(screen.GetToken(), match.GetToken());
    CancelSource later(both.GetToken());
    // Spreads down through both to later, but not up to screen.
    match.Cancel();
    EXPECT_TRUE(later.IsCancelled());
    EXPECT_FALSE(screen.IsCancelled());
    // A source linked to a cancelled token starts out cancelled.
    EXPECT_TRUE(CancelSource(match.GetToken()).IsCancelled());
}

// ---- completions

Task<> AwaitAnswer(Completion<std::string> answer, CancelToken token) {
    // The completion was passed by value, yet it sees the answer set on the test's own object:
    // copies share one state.
    const std::string text = co_await answer.Wait(token);
    Note(text);
}

Task<> AwaitEnd(Completion<> end) { co_await end; }

TEST_F(TasksTest, CompletionsBringAnswersFromOutside) {
    Completion<std::string> answer;
    CancelSource source;
    const Task<> impatient = AwaitAnswer(answer, source.GetToken());
    AwaitAnswer(answer, {}).Forget();
    AwaitAnswer(answer, {}).Forget();
    // Ends the one wait that uses this token; the other two stay with the same completion.
    source.Cancel();
    Run();
    EXPECT_TRUE(impatient.IsCancelled());

    EXPECT_TRUE(answer.Set("yes"));
    // The first answer stands, and the return value tells whether this call was the one that
    // settled it.
    EXPECT_FALSE(answer.Set("no"));
    AwaitAnswer(answer, {}).Forget();
    // No frame has run since the answer: Set lets its waiters go on at once, and the late one
    // finds the answer ready.
    EXPECT_THAT(Notes(), ElementsAre("yes", "yes", "yes"));

    Completion<> broken;
    EXPECT_TRUE(broken.Fail(std::make_exception_ptr(std::runtime_error("no network"))));
    // A failure settles a completion just as an answer does.
    EXPECT_FALSE(broken.Set());
    EXPECT_THROW(AwaitEnd(broken).GetResult(), std::runtime_error);
}

TEST_F(TasksTest, WaitsThatHaveEndedTakeNoMemory) {
    const auto waitInManyFrames = [&](int count) {
        for (int i = 0; i < count; ++i) {
            const Completion<> end;
            AwaitEnd(end).Forget();
            end.Set();
            Run();
        }
    };
    // Lets buffers reach their usual size before the heap is measured.
    waitInManyFrames(1000);
    const size_t heap = mallinfo2().uordblks;
    waitInManyFrames(50'000);
    // Spread over 50,000 waits, the allowance is two bytes each, so keeping even one small block
    // per wait would exceed it.
    EXPECT_LT(mallinfo2().uordblks, heap + 100'000);
}

// ---- sequences

TEST_F(TasksTest, ASequenceEndsWhereItWaits) {
    fighter->Start(fighter->Await("outer", [&] { return fighter->Wait("inner"); }));
    fighter->Start(fighter->Wait("other"));
    const SequenceId alone = fighter->Start(fighter->Wait("alone"));
    Run();
    fighter->sequences.Stop(alone);
    EXPECT_THAT(Notes(), ElementsAre("~alone"));
    fighter->SetActive(false);
    // The awaited coroutine is unwound before the one that awaits it, and sequences go in the
    // order in which they were started.
    EXPECT_THAT(Notes(), ElementsAre("~inner", "~outer", "~other"));
    // The id 0 means that nothing was started.
    EXPECT_EQ(fighter->Start(fighter->Wait("too late")), 0u);
    EXPECT_THAT(Notes(), ElementsAre("~too late"));
}

TEST_F(TasksTest, ASequenceThatStopsItselfGoesOnToItsNextWait) {
    const auto stop = [&] { fighter->SetActive(false); };
    fighter->Start(fighter->Do("it", stop));
    Run(3);
    // "it ends" is missing: a running coroutine cannot be cut off in the middle, so it ends at its
    // next wait.
    EXPECT_THAT(Notes(), ElementsAre("it goes on", "~it"));

    // Stopping left the fighter inactive, and Start would refuse the next sequence.
    fighter->isActive = true;
    fighter->Start(fighter->Await("outer", [&] { return fighter->Do("inner", stop); }));
    Run(3);
    EXPECT_THAT(Notes(), ElementsAre("inner goes on", "~inner", "~outer"));

    fighter->isActive = true;
    fighter->Start(fighter->Await("outer", [&] { return service->Call(stop); }));  // ends without another wait
    Run(3);
    // The awaited call finishes normally, but the stopped sequence is unwound where it waited, so
    // "outer goes on" is missing.
    EXPECT_THAT(Notes(), ElementsAre("called", "~outer"));

    fighter->isActive = true;
    fighter->Start(fighter->StopFirst("in its first part"));
    Run(3);
    EXPECT_THAT(Notes(), ElementsAre("in its first part"));
}

TEST_F(TasksTest, ASequenceMayReplaceItself) {
    fighter->Start(fighter->Wait("bystander"));
    fighter->Start(fighter->Phase(1));
    Run();
    EXPECT_EQ(fighter->phase, 4);
    // Each Start runs the next phase up to its wait before it returns, so the notes come innermost
    // first. Of the four phases only the last one lives on.
    EXPECT_THAT(Notes(), ElementsAre("~bystander", "rest of 3", "rest of 2", "rest of 1"));
    Run(10);
    EXPECT_THAT(Notes(), ElementsAre("end of 4"));
}

TEST_F(TasksTest, OneSequenceMayStopAnotherThatIsDueToo) {
    const auto other = Make<Fighter>();
    // Began to wait first, so it goes first in the frame. The other is merely waiting and is
    // unwound on the spot, before "stopper goes on".
    fighter->Start(fighter->Do("stopper", [&] { other->SetActive(false); }));
    other->Start(other->Do("stopped", [] {}));
    Run(2);
    EXPECT_THAT(Notes(), ElementsAre("~stopped", "stopper goes on", "stopper ends", "~stopper"));
}

TEST_F(TasksTest, CleanUpCodeMayStartAndStopSequences) {
    Completion<std::string> answer;
    fighter->Start(fighter->Wait("first", [&] {
        // The sequence started below waits for this answer but is being stopped in the same go, so
        // it must not take it.
        answer.Set("NEVER");
        // Refused because the fighter is already inactive; the new coroutine is unwound at once,
        // which gives "~again".
        fighter->Start(fighter->Wait("again"));
        fighter->sequences.Stop();
    }));
    fighter->Start(AwaitAnswer(answer, {}));
    fighter->SetActive(false);
    EXPECT_THAT(Notes(), ElementsAre("~first", "~again"));
    Run();
    EXPECT_THAT(Notes(), IsEmpty());
}

TEST_F(TasksTest, WhatASequenceAwaitsEndsWithItUnlessItIsAServices) {
    fighter->Start(
        fighter->Await("outer", [&] { return WhenAll(fighter->Wait("walk"), service->Pay(5), fighter->Wait("aim")); }));
    fighter->SetActive(false);
    // The order among these is left open; what matters is that the payment is not among them.
    EXPECT_THAT(Notes(), testing::UnorderedElementsAre("~walk", "~aim", "~outer"));
    Run(2);
    EXPECT_THAT(Notes(), ElementsAre("paid 5", "~pay"));
}

// ---- objects that go

TEST_F(TasksTest, ATaskEndsAtItsNextWaitOnceItsObjectIsDestroyed) {
    fighter->show = fighter->Await("show", [&] { return WhenAll(service->Pay(1)); });
    // Removes the fighter while its own coroutine is running, so the code up to the next wait must
    // not touch members.
    fighter->Do("do", [&] { fighter.reset(); }).Forget();
    Run();
    EXPECT_THAT(Notes(), ElementsAre("do goes on", "~do"));
    Run(2);
    // The payment belongs to the service and completes. The show then ends instead of going on,
    // and the fighter's destructor runs after its last coroutine has been unwound.
    EXPECT_THAT(Notes(), ElementsAre("paid 1", "~pay", "~show", "~fighter"));
    EXPECT_THAT(log, IsEmpty());
}

// The unnamed parameter ties this free function's coroutine to a fighter, as methods are tied to
// their object.
Task<> Ask(Fighter&, std::function<bool()> condition) { co_await Until(condition); }

TEST_F(TasksTest, ADestroyedObjectIsAskedNothing) {
    bool wasAsked = false;
    Ask(*fighter, [&] { return wasAsked = true; }).Forget();
    fighter.reset();
    // The condition would be due in this frame, but its captures may belong to what is gone, so
    // the wait ends without calling it.
    Run();
    EXPECT_FALSE(wasAsked);
    EXPECT_THAT(Notes(), ElementsAre("~fighter"));
}

TEST_F(TasksTest, AtShutdownCoroutinesGoBeforeObjects) {
    service->loop = service->Loop();
    fighter->Start(fighter->Await("outer", [&] { return service->Loop(); }));
    Completion<std::string> answer;
    AwaitAnswer(answer, {}).Forget();
    // Starts a new loop from clean-up code during shutdown; that one has to be ended too, which
    // accounts for one of the three "~loop" notes.
    fighter->Wait("restarts", [&] { service->Loop().Forget(); }).Forget();
    application.reset();
    EXPECT_THAT(Notes(), testing::UnorderedElementsAre("~loop", "~outer", "~loop", "~restarts", "~loop"));
    // The service still exists, and the task it holds can still be asked how it ended.
    EXPECT_TRUE(service->loop.IsCancelled());
    service.reset();
    fighter.reset();
    EXPECT_THAT(Notes(), ElementsAre("~service", "~fighter"));
}

}  // namespace
}  // namespace engine
