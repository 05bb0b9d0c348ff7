/*
 * Delivers an event to the subscribers kept under its type's Interface, and has each failure
 * logged with the event's name, the subscriber's index and their count.
 */
#include "game/services/events/events_manager.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"

namespace game {

REGISTER(EventsManager)

void EventsManager::Fire(const Interface& event, const void* data) const {
    const auto* subscribers = _events.Find(&event);
    // No entry means that nobody has subscribed to this event.
    if (!subscribers) return;
    subscribers->Raise(data, [&event](int index, int count) {
        Log::Error(
            Format("[SupportDiagnostics] Event subscriber failed; event={0}; subscriberIndex={1}; subscribersCount={2}",
                   event.name, index, count));
    });
}

}  // namespace game
