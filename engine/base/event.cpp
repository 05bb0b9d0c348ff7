/*
 * Keeps an event's subscribers in the order they joined and lets them leave, or the event die,
 * while deliveries run. One counter stamps subscriptions and deliveries, and comparing stamps
 * decides whom a delivery still calls. Nothing is removed from the list while a delivery runs, so
 * indices stay valid; the last one to end sweeps out those who left or deletes a released state.
 */
#include "engine/base/event.h"

#include <algorithm>
#include <exception>
#include <memory>

#include "engine/base/log.h"
#include "engine/tasks/cancel.h"

namespace engine {

namespace detail {

class EventState {
public:
    ~EventState();
    Subscription Add(Subscriber* subscriber);
    void Leave(Subscriber& subscriber, bool atOnce);

private:
    friend class Delivery;
    friend void Release(EventState* state);
    void Sweep();

    std::vector<std::unique_ptr<Subscriber>> _subscribers;
    uint64_t _moment = 0;  // counts subscriptions and deliveries: tells which came first
    int _deliveries = 0;   // running ones
    bool _released = false;
};

void Subscriber::Detach() {
    if (handle) handle->_subscriber = nullptr;
    handle = nullptr;
}

// A function may own its own subscription, so all are detached first; otherwise that handle would
// call Leave on a dying state.
EventState::~EventState() {
    for (auto& subscriber : _subscribers) subscriber->Detach();
}

Subscription EventState::Add(Subscriber* subscriber) {
    _subscribers.emplace_back(subscriber);
    subscriber->event = this;
    subscriber->joined = ++_moment;
    return Subscription(subscriber);
}

void EventState::Leave(Subscriber& subscriber, bool atOnce) {
    // With the counter at 5, Unsubscribe sets 5: the delivery stamped 5 still calls the
    // subscriber, one stamped 6 doesn't. Zero lies below every stamp, and the minimum keeps an
    // earlier departure.
    subscriber.left = atOnce ? 0 : std::min(subscriber.left, _moment);
    if (_deliveries > 0) return;
    // Stamps rise with each Add and erasing keeps the order, so the list is sorted by them.
    const auto found = std::ranges::lower_bound(_subscribers, subscriber.joined, {},
                                                [](const auto& candidate) { return candidate->joined; });
    const auto gone = std::move(*found);  // dies last: what its function holds may use this event
    _subscribers.erase(found);
    gone->Detach();
}

Subscription Subscribe(EventState*& state, Subscriber* subscriber) {
    if (!state) state = new EventState;
    return state->Add(subscriber);
}

void Release(EventState* state) {
    if (!state) return;
    if (state->_deliveries > 0)
        state->_released = true;
    else
        delete state;
}

void EventState::Sweep() {
    std::vector<std::unique_ptr<Subscriber>> gone;
    for (auto& subscriber : _subscribers)
        if (subscriber->left != ~0ull) gone.push_back(std::move(subscriber));
    // The moved-out entries are dropped before `gone` deletes anything, since a dying function may
    // come back to this event.
    if (!gone.empty()) std::erase(_subscribers, nullptr);
    for (auto& subscriber : gone) subscriber->Detach();
}

// The count is fixed here, so subscribers appended during the delivery lie beyond it.
Delivery::Delivery(EventState& state) : _state(state), _moment(++state._moment), _count(state._subscribers.size()) {
    ++_state._deliveries;
}

Delivery::~Delivery() {
    if (--_state._deliveries > 0) return;
    if (_state._released)
        delete &_state;
    else
        _state.Sweep();
}

Subscriber* Delivery::Get(size_t index) const {
    Subscriber* subscriber = _state._subscribers[index].get();
    return subscriber->left >= _moment ? subscriber : nullptr;
}

// Call it only inside a catch block, as the bare throw would otherwise terminate. A cancellation
// isn't logged.
void LogFailure() {
    try {
        throw;
    } catch (const Cancelled&) {
    } catch (...) {
        Log::Exception();
    }
}

}  // namespace detail

Subscription::Subscription(detail::Subscriber* subscriber) : _subscriber(subscriber) { subscriber->handle = this; }

Subscription::Subscription(Subscription&& other) noexcept : _subscriber(std::exchange(other._subscriber, nullptr)) {
    if (_subscriber) _subscriber->handle = this;
}

Subscription& Subscription::operator=(Subscription&& other) noexcept {
    if (this == &other) return *this;
    // Ends the previous subscription only on return, when this handle already holds the new one.
    const Subscription old(std::move(*this));
    _subscriber = std::exchange(other._subscriber, nullptr);
    if (_subscriber) _subscriber->handle = this;
    return *this;
}

Subscription::~Subscription() {
    if (!_subscriber) return;
    // The subscriber may live until a running delivery ends, and Detach must not write into this
    // dead handle then.
    _subscriber->handle = nullptr;
    _subscriber->event->Leave(*_subscriber, true);
}

void Subscription::Unsubscribe() {
    if (_subscriber) _subscriber->event->Leave(*_subscriber, false);
}

Subscriptions::Subscriptions() = default;
Subscriptions::Subscriptions(Subscriptions&&) noexcept = default;
Subscriptions& Subscriptions::operator=(Subscriptions&&) noexcept = default;
Subscriptions::~Subscriptions() = default;

void Subscriptions::Add(Subscription subscription) { _list.push_back(std::move(subscription)); }

void Subscriptions::Unsubscribe() {
    for (auto& subscription : _list) subscription.Unsubscribe();
    // Handles whose subscribers wait for a running delivery stay, so destroying the list can still
    // stop them at once.
    std::erase_if(_list, [](const Subscription& subscription) { return !subscription; });
}

}  // namespace engine
