// The daily chests in finger scripts.
#include "game/progression/arenas/arena_events.h"
#include "game/progression/cases/cases_manager.h"
#include "game/services/events/events_manager.h"
#include "playtest/game/services.h"

namespace playtest {
namespace {

using namespace game;

// Each fired win stands for one finished game that the listeners of the event react to. The queue
// is emptied over a copy, because RemoveCaseFromQueue changes the very queue that the loop would
// otherwise be walking through.
Task<> GivenChests(FingerScript& script, Step step) {
    const EventsManager* events = co_await GetService<EventsManager>(script, step);
    CasesManager* cases = co_await GetService<CasesManager>(script, step);
    for (int win = 0; win < step.numbers[0]; ++win) events->Fire(GameWonEvent{});
    for (const CaseRef& lootCase : std::vector(cases->CaseIdToObtainQueue())) cases->RemoveCaseFromQueue(lootCase);
}

const Verbs verbs{{"given chests", "#", GivenChests}};

}  // namespace
}  // namespace playtest
