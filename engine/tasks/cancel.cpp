/*
 * Passes a cancellation through a shared state to subscribers and linked sources.
 */
#include "engine/tasks/cancel.h"

namespace engine {

void detail::CancelState::Cancel() {
    // The flag goes up first, so a subscriber that cancels again raises nothing.
    if (!std::exchange(isCancelled, true)) onCancel.Raise();
}

Subscription CancelToken::Subscribe(std::function<void()> function) const {
    if (!_state) return {};
    if (!_state->isCancelled) return _state->onCancel.Subscribe(std::move(function));
    function();
    return {};
}

const std::shared_ptr<detail::CancelState>& CancelSource::GetState() {
    if (!_state) _state = std::make_shared<detail::CancelState>();
    return _state;
}

void CancelSource::Link(const CancelToken& token) {
    // GetState() runs before the argument is made, so _state is set when the lambda takes its
    // pointer.
    GetState()->links.Add(token.Subscribe([state = _state.get()] { state->Cancel(); }));
}

}  // namespace engine
