#pragma once
// A Completion turns a callback into something that a coroutine can await:
//
//     Task<bool> Adverts::Show() {
//         Completion<bool> shown;
//         _sdk.Show([shown](bool isRewarded) { shown.Set(isRewarded); });
//         co_return co_await shown;                                        // or shown.Wait(token)
//     }
//
// Copies share one state. Set it on the main thread: the waiting coroutines resume inside that call. Any number of
// coroutines may await it, even after it was set.
#include <optional>
#include <variant>

#include "engine/tasks/waits.h"

namespace engine {

template <class T = void>
class Completion {
    struct State;
    using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

public:
    class Awaiter;

    // These return false, and change nothing, when it was complete already.
    bool Set(Value value) const {
        return Complete([&](State& state) { state.value = std::move(value); });
    }
    bool Set() const
        requires std::is_void_v<T>
    {
        return Set(Value());
    }
    bool Fail(std::exception_ptr error) const {
        return Complete([&](State& state) { state.error = std::move(error); });
    }
    bool Cancel() const { return Fail(std::make_exception_ptr(Cancelled())); }

    bool IsDone() const { return _state->isDone; }
    Awaiter Wait(CancelToken token = {}) const { return Awaiter(_state, std::move(token)); }
    Awaiter operator co_await() const { return Wait(); }

private:
    struct State {
        bool isDone = false;
        std::optional<Value> value;
        std::exception_ptr error;
        std::vector<Awaiter*> waiting;
    };

    template <class Change>
    bool Complete(Change change) const {
        const std::shared_ptr<State> state = _state;
        if (state->isDone) return false;
        state->isDone = true;
        change(*state);
        while (!state->waiting.empty()) state->waiting.front()->GoOn();
        return true;
    }

    std::shared_ptr<State> _state = std::make_shared<State>();
};

template <class T>
class Completion<T>::Awaiter {
public:
    Awaiter(std::shared_ptr<State> state, CancelToken token)
        : _state(std::move(state)), _wait(Step::Never, std::move(token)) {}
    Awaiter(const Awaiter&) = delete;
    ~Awaiter() { std::erase(_state->waiting, this); }

    bool await_ready() const noexcept { return _state->isDone; }
    template <class P>
    bool await_suspend(std::coroutine_handle<P> waiter) {
        _hasWaited = true;
        if (!_wait.await_suspend(waiter)) return false;
        _state->waiting.push_back(this);
        return true;
    }
    T await_resume() {
        if (_hasWaited) _wait.await_resume();
        if (_state->error) std::rethrow_exception(_state->error);
        if constexpr (!std::is_void_v<T>) return *_state->value;
    }

private:
    friend class Completion;
    void GoOn() {
        std::erase(_state->waiting, this);
        Scheduler::Current().Resume(_wait);
    }

    std::shared_ptr<State> _state;
    engine::Wait _wait;
    bool _hasWaited = false;
};

}  // namespace engine
