#pragma once
// A function that takes time returns a Task and waits with co_await:
//
//     Task<int> Shop::Buy(Ref<Offer> offer) {
//         if (!co_await _store.Pay(offer->GetPrice())) co_return 0;
//         co_await Seconds(0.5f);                                     // waits.h
//         co_return offer->GetAmount();
//     }
//
// It starts at once, on its caller's stack, and runs to its first real wait; one that never waits is done when the call
// returns, and awaiting it doesn't yield. The coroutine keeps running when its Task is dropped; call Forget() to show
// that this is intended. What it throws reaches whoever awaits it, and is logged when nobody does. Main thread only.
//
// A coroutine takes its parameters by value. Only an Object is passed by reference, and its memory is then kept until
// the coroutine ends. A lambda may call a coroutine but must not be one. When an object is destroyed, its member
// coroutines are cancelled at their next wait.
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string_view>

#include "engine/tasks/cancel.h"
#include "engine/tasks/coroutine.h"

namespace engine {

// A class that belongs to a scene declares `using InScene = void;`. Its coroutines end with the sequence that awaits
// them. Those of all other objects, services above all, run to their end.
template <class T>
concept InScene = requires { typename T::InScene; };

class AnyTask {
public:
    AnyTask(AnyTask&& other) noexcept;
    AnyTask& operator=(AnyTask&& other) noexcept;

    bool IsDone() const { return !_coroutine || _coroutine->IsDone(); }
    // True when the task ended with an exception or was cancelled.
    bool HasFailed() const { return _wasEnded || (_coroutine && _coroutine->_error); }
    bool IsCancelled() const;

    // Nobody will await it.
    void Forget() &&;

protected:
    AnyTask() = default;
    explicit AnyTask(Coroutine& coroutine) : _coroutine(&coroutine) { coroutine._holder = this; }
    ~AnyTask();

    // This is null for an empty task, and for one that was ended with its sequence or at shutdown.
    Coroutine* _coroutine = nullptr;
    bool _wasEnded = false;

private:
    friend class Coroutine;
    friend class Scheduler;
    friend class Sequences;
    Coroutine* Release();
};

namespace detail {

template <class T>
struct ResultOf {
    std::optional<T> value;
    template <class U>
        requires std::convertible_to<U, T>
    void return_value(U&& result) {
        value.emplace(std::forward<U>(result));
    }
};
template <>
struct ResultOf<void> {
    void return_void() {}
};

// How the compiler runs a Task.
template <class T>
class Promise;

template <class T, bool Takes>
class TaskAwaiter;

}  // namespace detail

template <class T = void>
class [[nodiscard]] Task : public AnyTask {
public:
    // Done from the start.
    Task()
        requires std::is_void_v<T>
    = default;
    Task(Task&&) noexcept = default;
    Task& operator=(Task&&) noexcept = default;

    // Returns the result of a finished task, or rethrows its exception.
    std::add_lvalue_reference_t<const T> GetResult() const;

    // Moves the result out of a temporary, and copies it from a Task that somebody keeps. Only one coroutine may await
    // a task at a time.
    detail::TaskAwaiter<T, true> operator co_await() && {
        return detail::TaskAwaiter<T, true>(GetPromise(), _wasEnded);
    }
    detail::TaskAwaiter<T, false> operator co_await() const& {
        return detail::TaskAwaiter<T, false>(GetPromise(), _wasEnded);
    }

private:
    friend class detail::Promise<T>;
    explicit Task(detail::Promise<T>& promise) : AnyTask(promise) {}
    detail::Promise<T>* GetPromise() const { return static_cast<detail::Promise<T>*>(_coroutine); }
};

// Waits for all the tasks, and then rethrows the exception of the first one in the list that failed.
Task<> WhenAll(std::vector<Task<>> tasks);
template <class T>
Task<std::vector<T>> WhenAll(std::vector<Task<T>> tasks);
template <class... T>
Task<> WhenAll(Task<T>... tasks);

// ---- what the compiler needs

namespace detail {

template <class T>
class Promise : public Coroutine, public ResultOf<T> {
public:
    Promise() = default;
    template <class First, class... Others>
    explicit Promise(First& first, Others&... others) {
        if constexpr (std::derived_from<First, Object>) {
            _owner = &first;
            _endsWithSequence = InScene<First>;
        }
        Keep(first);
        (Keep(others), ...);
    }

    Task<T> get_return_object() {
        _handle = std::coroutine_handle<Promise>::from_promise(*this);
        return Task<T>(*this);
    }
    std::suspend_never initial_suspend() noexcept { return {}; }
    auto final_suspend() noexcept {
        struct Final {
            bool await_ready() noexcept { return false; }
            std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> self) noexcept {
                return self.promise().Finish();
            }
            void await_resume() noexcept {}
        };
        return Final{};
    }
    void unhandled_exception() { _error = std::current_exception(); }

private:
    template <class P>
    void Keep(P& parameter) {
        if constexpr (std::derived_from<P, Object>)
            _objects.Add(parameter);
        else if constexpr (std::is_pointer_v<P> && requires { sizeof(*parameter); })
            if constexpr (std::derived_from<std::remove_pointer_t<P>, Object>)
                if (parameter) _objects.Add(*parameter);
    }
};

template <class T, bool Takes>
class TaskAwaiter {
public:
    TaskAwaiter(Promise<T>* awaited, bool wasEnded) : _awaited(awaited), _wasEnded(wasEnded) {}
    TaskAwaiter(const TaskAwaiter&) = delete;
    ~TaskAwaiter() {
        if (_waiter) _waiter->StopAwaiting(*_awaited);
    }
    bool await_ready() const noexcept { return !_awaited || _awaited->IsDone(); }
    template <class P>
    bool await_suspend(std::coroutine_handle<P> waiter) {
        if (!waiter.promise().Await(*_awaited)) return false;
        _waiter = &waiter.promise();
        return true;
    }
    T await_resume() {
        if (_wasEnded || (_waiter && _waiter->HasLostObject())) throw Cancelled();
        if (_awaited) _awaited->CheckResult();
        if constexpr (!std::is_void_v<T>) {
            if constexpr (Takes)
                return std::move(*_awaited->value);
            else
                return *_awaited->value;
        }
    }

private:
    Promise<T>* const _awaited;
    const bool _wasEnded;
    Coroutine* _waiter = nullptr;
};

// A class that is no Object, or not complete here, can't be kept alive. The class of a lambda is never complete when
// its own coroutine is checked.
template <class P>
constexpr bool IsKept() {
    if constexpr (std::same_as<std::remove_cvref_t<P>, Type>)
        return true;  // for ever
    else if constexpr (requires { sizeof(std::remove_cvref_t<P>); })
        return std::derived_from<std::remove_cvref_t<P>, Object>;
    else
        return false;
}
template <class P>
constexpr bool isView = std::same_as<P, std::string_view>;
template <class E, size_t N>
constexpr bool isView<std::span<E, N>> = true;

template <class P>
constexpr bool IsSafeParameter() {
    if constexpr (std::is_reference_v<P>)
        return IsKept<P>();
    else
        return !isView<P> && !std::derived_from<P, Object>;
}

}  // namespace detail

template <class T>
std::add_lvalue_reference_t<const T> Task<T>::GetResult() const {
    if (_wasEnded) throw Cancelled();
    if (!IsDone()) throw std::logic_error("the task isn't done");
    if (_coroutine) _coroutine->CheckResult();
    if constexpr (!std::is_void_v<T>) return *GetPromise()->value;
}

template <class T>
Task<std::vector<T>> WhenAll(std::vector<Task<T>> tasks) {
    std::vector<T> results;
    std::exception_ptr error;
    for (auto& task : tasks) {
        try {
            results.push_back(co_await std::move(task));
        } catch (...) {
            if (!error) error = std::current_exception();
        }
    }
    if (error) std::rethrow_exception(error);
    co_return results;
}

namespace detail {
template <class T>
Task<> WithoutResult(Task<T> task) {
    co_await std::move(task);
}
}  // namespace detail

template <class... T>
Task<> WhenAll(Task<T>... tasks) {
    std::vector<Task<>> list;
    (list.push_back(detail::WithoutResult(std::move(tasks))), ...);
    return WhenAll(std::move(list));
}

}  // namespace engine

template <class T, class... Parameters>
struct std::coroutine_traits<engine::Task<T>, Parameters...> {
    static_assert((engine::detail::IsSafeParameter<Parameters>() && ...),
                  "a coroutine takes objects by reference and all else by value, no views; a lambda can't be one");
    using promise_type = engine::detail::Promise<T>;
};
