#pragma once
// A cancel token tells a running task to end early:
//
//     _search = CancelSource();
//     FindOpponent(_search.GetToken()).Forget();   // hands the token to its waits: co_await Seconds(2, token)
//     _search.Cancel();                            // the wait throws Cancelled
#include <functional>
#include <memory>

#include "engine/base/event.h"

namespace engine {

// Thrown by a wait that was cancelled. It is no std::exception, so that nobody catches and logs it by accident; where
// nobody handles it, it ends a task silently.
struct Cancelled {};

namespace detail {
struct CancelState {
    bool isCancelled = false;
    Event<> onCancel{Failures::Logged};
    Subscriptions links;
    void Cancel();
};
}  // namespace detail

class CancelToken {
public:
    CancelToken() = default;  // never cancelled
    bool IsCancelled() const { return _state && _state->isCancelled; }
    // Throws Cancelled.
    void Check() const {
        if (IsCancelled()) throw Cancelled();
    }
    // Calls the function inside the call of Cancel, or at once when the token is cancelled already.
    Subscription Subscribe(std::function<void()> function) const;

private:
    friend class CancelSource;
    explicit CancelToken(std::shared_ptr<detail::CancelState> state) : _state(std::move(state)) {}
    std::shared_ptr<detail::CancelState> _state;
};

// A source that is dropped cancels nothing.
class CancelSource {
public:
    CancelSource() = default;
    // The new source is also cancelled together with any of these tokens.
    template <std::same_as<CancelToken>... Tokens>
        requires(sizeof...(Tokens) > 0)
    explicit CancelSource(const Tokens&... tokens) {
        (Link(tokens), ...);
    }
    CancelSource(CancelSource&&) = default;
    CancelSource& operator=(CancelSource&&) = default;

    CancelToken GetToken() { return CancelToken(GetState()); }
    bool IsCancelled() const { return _state && _state->isCancelled; }
    void Cancel() { GetState()->Cancel(); }

private:
    const std::shared_ptr<detail::CancelState>& GetState();
    void Link(const CancelToken& token);

    std::shared_ptr<detail::CancelState> _state;  // made when it is first needed
};

}  // namespace engine
