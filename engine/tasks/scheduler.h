#pragma once
// Resumes the coroutines of one run when what they wait for has come. The application calls it at fixed places of each
// frame.
#include <array>
#include <cstdint>
#include <limits>
#include <vector>

#include "engine/tasks/coroutine.h"

namespace engine {

class Clock;
class Wait;

// The places of a frame where tasks go on.
enum class Step : uint8_t { FrameStart, FixedStep, Update, LateUpdate, FrameEnd, Never };
enum class TimeBase : uint8_t { Scaled, Unscaled, Real };

class Scheduler {
public:
    explicit Scheduler(const Clock& clock) : _clock(clock) {}
    ~Scheduler() { Close(); }
    Scheduler(const Scheduler&) = delete;
    static Scheduler& Current();  // the current application's

    // Goes on with all that is due in this step; FrameStart begins a frame.
    void Run(Step step);

    // Goes on with this wait now, whatever it is for.
    void Resume(Wait& wait);

    // Ends every coroutine that waits; from now on none waits any more.
    void Close();

private:
    friend class Coroutine;
    friend class Sequences;
    friend class Wait;

    // When a wait is due. A frame runs over all of them, so they are kept small and together.
    struct Entry {
        double due;
        Wait* wait;
        TimeBase base;
    };
    // The waits of one step, in the order in which they began.
    struct WaitList {
        std::vector<Entry> entries;
        size_t leftCount = 0;  // entries whose wait has left
    };
    static constexpr double AtOnce = -std::numeric_limits<double>::infinity();
    static constexpr double Left = std::numeric_limits<double>::infinity();

    // The coroutines that run now, each above the one that resumed it.
    struct Running {
        Coroutine* coroutine;
        Running* below;
    };

    void Join(Wait& wait);
    void Leave(Wait& wait);
    void Cancel(Wait& wait);
    WaitList& GetList(Step step) { return _waits[static_cast<size_t>(step)]; }
    static void CloseGaps(WaitList& list);

    std::coroutine_handle<> Finish(Coroutine& coroutine);
    // Destroys the frame as soon as nothing runs in it.
    void End(Coroutine& coroutine);
    bool IsRunning(const Coroutine& coroutine) const;
    static bool IsEnding(const Coroutine& coroutine);
    void SweepUp();

    double GetNow(TimeBase base) const;

    const Clock& _clock;
    std::array<WaitList, 6> _waits;
    size_t _oldUpdates = 0;  // waits for the update that began before this frame
    bool _isClosed = false;

    Running* _running = nullptr;
    bool _isDestroying = false;  // a coroutine that isn't done
    std::vector<Coroutine*> _ending;
    std::vector<PinnedObjects> _released;  // by coroutines that are done
};

}  // namespace engine
