#pragma once
// An event calls all its subscribers when its owner raises it:
//
//     Event<int> OnSpent;                                                       // the owner's: OnSpent.Raise(amount)
//     _spent = wallet.OnSpent.Subscribe([this](int amount) { Show(amount); });  // lasts as long as _spent
//
// A raise calls the subscribers that the event had when the raise began, in the order in which they subscribed. A
// subscriber may subscribe, unsubscribe, raise again and destroy the event or itself. What a subscriber throws reaches
// the raiser and ends the delivery, unless the event is made with `Failures::Logged`. Main thread only.
#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

namespace engine {

class Subscription;

enum class Failures : uint8_t {
    Thrown,  // to the raiser
    Logged,  // the other subscribers are still called
};

namespace detail {

// The subscribers of one event. A delivery keeps it alive when the event dies meanwhile.
class EventState;

struct Subscriber {
    EventState* event = nullptr;
    Subscription* handle = nullptr;
    uint64_t joined = 0;    // `joined` and `left` are readings of the event's counter.
    uint64_t left = ~0ull;  // The maximum means that it is still subscribed.
    virtual ~Subscriber() = default;
    void Detach();  // Call it before deleting the subscriber, whose function may own the subscription.
};

// Makes the state for the first subscriber; the subscriber belongs to it.
Subscription Subscribe(EventState*& state, Subscriber* subscriber);
void Release(EventState* state);

class Delivery {
public:
    explicit Delivery(EventState& state);
    ~Delivery();
    size_t GetCount() const { return _count; }
    // Returns none when the subscriber left before the delivery began, or when its owner is gone.
    Subscriber* Get(size_t index) const;

private:
    EventState& _state;
    const uint64_t _moment;
    const size_t _count;
};

void LogFailure();  // of the exception that is being handled

}  // namespace detail

// A subscription lasts as long as this handle, which the subscriber keeps as a member. It may outlive its event.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    Subscription(Subscription&& other) noexcept;
    Subscription& operator=(Subscription&& other) noexcept;
    // The subscriber is never called again, not even by a delivery that is running.
    ~Subscription();

    // A delivery that is running still reaches the subscriber, later ones don't.
    void Unsubscribe();
    // Returns whether the subscriber may still be called.
    explicit operator bool() const { return _subscriber; }

private:
    friend class detail::EventState;
    friend struct detail::Subscriber;
    explicit Subscription(detail::Subscriber* subscriber);

    detail::Subscriber* _subscriber = nullptr;
};

// These subscriptions end together.
class Subscriptions {
public:
    Subscriptions();
    Subscriptions(Subscriptions&&) noexcept;
    Subscriptions& operator=(Subscriptions&&) noexcept;
    ~Subscriptions();

    void Add(Subscription subscription);
    void Unsubscribe();

private:
    std::vector<Subscription> _list;
};

template <class... Arguments>
class Event {
public:
    using Function = std::function<void(Arguments...)>;

    Event() = default;
    explicit Event(Failures failures) : _failures(failures) {}
    // Subscribers are never copied: a copy starts without any, and the target of an assignment keeps its own.
    Event(const Event& other) : _failures(other._failures) {}
    Event(Event&& other) noexcept : _state(std::exchange(other._state, nullptr)), _failures(other._failures) {}
    Event& operator=(const Event&) { return *this; }
    ~Event() { detail::Release(_state); }

    Subscription Subscribe(Function function) const {
        return detail::Subscribe(_state, new Called(std::move(function)));
    }

    void Raise(Arguments... arguments) const {
        if (!_state) return;
        const Failures failures = _failures;  // the event may be gone after any call
        const detail::Delivery delivery(*_state);
        for (size_t i = 0; i < delivery.GetCount(); ++i) {
            auto* called = static_cast<Called*>(delivery.Get(i));
            if (!called) continue;
            if (failures == Failures::Thrown) {
                called->function(arguments...);
            } else {
                try {
                    called->function(arguments...);
                } catch (...) {
                    detail::LogFailure();
                }
            }
        }
    }

private:
    struct Called : detail::Subscriber {
        explicit Called(Function f) : function(std::move(f)) {}
        Function function;
    };

    mutable detail::EventState* _state = nullptr;  // made for the first subscriber
    Failures _failures = Failures::Thrown;
};

}  // namespace engine
