#include "engine/tasks/cancel.h"

#include "engine/tasks/task.h"
#include "engine/tasks/waits.h"

namespace engine {

void detail::CancelState::Cancel() {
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
    GetState()->links.Add(token.Subscribe([state = _state.get()] { state->Cancel(); }));
}

static Task<> CancelLater(std::weak_ptr<detail::CancelState> state, double seconds) {
    co_await RealSeconds(seconds);
    if (const auto alive = state.lock()) alive->Cancel();
}

void CancelSource::CancelAfter(double seconds) { CancelLater(GetState(), seconds).Forget(); }

}  // namespace engine
