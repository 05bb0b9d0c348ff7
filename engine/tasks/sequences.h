#pragma once
// The running sequences of one component. A sequence is a Task that ends when its owner becomes inactive. A waiting
// sequence is destroyed on the spot, so its destructors clean up. A sequence that stops itself runs on to its next wait
// and ends there.
// Sequences that it awaits end with it; a service's task runs to its end.
#include "engine/tasks/task.h"

namespace engine {

using SequenceId = uint64_t;  // 0: none

class Sequences {
public:
    Sequences() = default;
    Sequences(const Sequences&) = delete;
    ~Sequences() { Stop(); }

    // The sequence has already run to its first wait. It ends there if its owner is inactive or has stopped its
    // sequences in the meantime. Returns 0 when the sequence is already done.
    SequenceId Start(Task<> sequence, bool ownerIsActive = true);
    void Stop();
    void Stop(SequenceId id);

private:
    friend class Coroutine;
    friend class Scheduler;
    std::vector<Coroutine*> _running;
    uint64_t _stoppedAt = 0;
};

}  // namespace engine
