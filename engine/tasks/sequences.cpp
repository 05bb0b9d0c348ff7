/*
 * Takes started tasks over from their holders and ends them together or one by one. Moments from
 * one counter serve as ids and also show whether a stop came after a start.
 */
#include "engine/tasks/sequences.h"

#include <algorithm>

#include "engine/tasks/scheduler.h"

namespace engine {

SequenceId Sequences::Start(Task<> sequence, bool ownerIsActive) {
    if (sequence.IsDone()) return 0;
    Coroutine& coroutine = *sequence.Release();
    if (!coroutine._endsWithSequence) return 0;
    // A sequence that started at moment 5 and calls Stop() before its first wait sets _stoppedAt
    // to 6, so it is ended here.
    if (!ownerIsActive || coroutine._startedAt < _stoppedAt) {
        Scheduler::Current().End(coroutine);
        return 0;
    }
    coroutine._sequences = this;
    _running.push_back(&coroutine);
    return coroutine._startedAt;
}

void Sequences::Stop() {
    _stoppedAt = ++Coroutine::lastMoment;
    // The list is emptied first, since destructors that End() runs may start or stop sequences
    // here.
    const auto stopped = std::exchange(_running, {});
    for (Coroutine* coroutine : stopped) {
        coroutine->_sequences = nullptr;
        coroutine->_isEnding = true;  // none of them goes on while another's destructors run
    }
    for (Coroutine* coroutine : stopped) Scheduler::Current().End(*coroutine);
}

void Sequences::Stop(SequenceId id) {
    const auto found = std::ranges::find(_running, id, &Coroutine::_startedAt);
    if (found == _running.end()) return;
    Coroutine& coroutine = **found;
    coroutine._sequences = nullptr;
    _running.erase(found);
    Scheduler::Current().End(coroutine);
}

}  // namespace engine
