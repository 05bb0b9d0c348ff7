#pragma once
// The running sequences of one component. A sequence is a Task that ends with its owner's activity: where it waits, its
// frame is destroyed there and destructors clean up; one that stops itself goes on to its next wait and ends there.
// Sequences that it awaits end with it; a service's task runs to its end.
#include "engine/tasks/task.h"

namespace engine {

using SequenceId = uint64_t;  // 0: none

class Sequences {
public:
    Sequences() = default;
    Sequences(const Sequences&) = delete;
    ~Sequences() { Stop(); }

    // A sequence has run to its first wait when it gets here; there it ends when its owner isn't active, or stopped its
    // sequences meanwhile. None when it is done already.
    SequenceId Start(Task<> sequence, bool ownerIsActive = true);
    void Stop();
    void Stop(SequenceId id);
    bool IsRunning(SequenceId id) const;

private:
    friend class Coroutine;
    friend class Scheduler;
    std::vector<Coroutine*> _running;
    uint64_t _stoppedAt = 0;
};

}  // namespace engine
