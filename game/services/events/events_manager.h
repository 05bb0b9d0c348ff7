#pragma once
// Lets screens and managers that don't know each other tell each other what happens, each event by a class of its own
// (events.h):
//
//     WhileEnabled(_events->Subscribe<PurchaseCompleteEvent>([this](const PurchaseCompleteEvent& event) { ... }));
//     _events->Subscribe<RestorePurchasesRequestEvent>([this] { Restore(); });
//     _events->Fire(PurchaseCompleteEvent{true});
//
// Everybody has been told when Fire returns, in the order of subscription. Who fails is logged, and the others are still
// told.
#include <concepts>
#include <exception>
#include <utility>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/map.h"
#include "engine/base/object.h"
#include "game/names.h"

namespace game {

class EventsManager : public Object {
    REFLECTED(EventsManager, Object)
public:
    template <class TEvent, class Callback>
    Subscription Subscribe(Callback callback) {
        return _events[&interfaceOf<TEvent>].Subscribe(
            [callback = std::move(callback)](const void* event, Delivery& delivery) mutable {
                delivery.Call([&] {
                    if constexpr (std::invocable<Callback&>)
                        callback();
                    else
                        callback(*static_cast<const TEvent*>(event));
                });
            });
    }

    template <class TEvent>
    void Fire(const TEvent& event) const {
        Fire(interfaceOf<TEvent>, &event);
    }

private:
    // One event on its way to its subscribers.
    struct Delivery {
        int count = 0;
        std::vector<std::pair<int, std::exception_ptr>> failures;

        template <class Action>
        void Call(const Action& action) {
            const int index = count++;
            try {
                action();
            } catch (...) {
                failures.emplace_back(index, std::current_exception());
            }
        }
    };

    void Fire(const Interface& event, const void* data) const;

    Map<const Interface*, Event<const void*, Delivery&>> _events;
};

}  // namespace game
