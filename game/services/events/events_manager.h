#pragma once
// Lets screens and managers that don't know each other tell each other what happens, each event by a class of its own.
// An event is declared in its feature's folder, on the lowest floor that fires or hears it (shop/store/store_events.h):
//
//     WhileEnabled(_events->Subscribe<PurchaseCompleteEvent>([this](const PurchaseCompleteEvent& event) { ... }));
//     _events->Subscribe<RestorePurchasesRequestEvent>([this] { Restore(); });
//     _events->Fire(PurchaseCompleteEvent{true});
//
// Everybody has been told when Fire returns, in the order of subscription. Who fails is logged, and the others are still
// told.
#include <concepts>
#include <utility>

#include "engine/base/map.h"
#include "engine/base/object.h"
#include "game/services/events/counted_event.h"

namespace game {

class EventsManager : public Object {
    REFLECTED(EventsManager, Object)
public:
    template <class TEvent, class Callback>
    Subscription Subscribe(Callback callback) {
        return _events[&interfaceOf<TEvent>].Subscribe([callback = std::move(callback)](const void* event) mutable {
            if constexpr (std::invocable<Callback&>)
                callback();
            else
                callback(*static_cast<const TEvent*>(event));
        });
    }

    template <class TEvent>
    void Fire(const TEvent& event) const {
        Fire(interfaceOf<TEvent>, &event);
    }

private:
    void Fire(const Interface& event, const void* data) const;

    Map<const Interface*, CountedEvent<const void*>> _events;
};

}  // namespace game
