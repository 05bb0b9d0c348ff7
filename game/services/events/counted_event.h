#pragma once
// An event that tells the support which of its subscribers has failed, and still calls the others:
//
//     CountedEvent<bool> OnMatchPlayed;
//     ...
//     OnMatchPlayed.Raise(true, [](int index, int count) { Log::Error(...); });
#include <functional>
#include <utility>

#include "engine/base/event.h"
#include "engine/base/log.h"
#include "game/names.h"

namespace game {

template <class T>
class CountedEvent {
public:
    // It is called in front of the log line of the exception. The index counts from 0.
    using LogFailure = std::function<void(int index, int count)>;

    Subscription Subscribe(std::function<void(T)> subscriber) const {
        return _event.Subscribe([subscriber = std::move(subscriber)](T value, Delivery& delivery) {
            if (!delivery.logFailure) {
                ++delivery.count;
                return;
            }
            const int index = delivery.nextIndex++;
            try {
                subscriber(value);
            } catch (...) {
                (*delivery.logFailure)(index, delivery.count);
                Log::Exception();
            }
        });
    }

    // A delivery passes the subscribers twice. First it only counts them, because some may have left at the failure.
    void Raise(T value, const LogFailure& logFailure) const {
        Delivery delivery;
        _event.Raise(value, delivery);
        delivery.logFailure = &logFailure;
        _event.Raise(value, delivery);
    }

private:
    struct Delivery {
        int count = 0, nextIndex = 0;
        const LogFailure* logFailure = nullptr;  // none while the subscribers are counted
    };

    Event<T, Delivery&> _event;
};

}  // namespace game
