/*
 * Keeps suspended coroutines in one list per step and resumes those whose time and condition have
 * come. Begin() joins a wait to a list, Run() picks it, Resume() takes it out and enters the
 * coroutine, and Finish() passes control on to the awaiting one. The stack of Running records
 * tells which frames are in use. End() destroys other frames at once and leaves these to
 * SweepUp(), which follows a resumption.
 */
#include "engine/tasks/scheduler.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/tasks/sequences.h"
#include "engine/tasks/waits.h"

namespace engine {

Scheduler& Scheduler::Current() { return *Application::Current().tasks; }

double Scheduler::GetNow(TimeBase base) const {
    switch (base) {
        case TimeBase::Scaled:
            return _clock.GetTime();
        case TimeBase::Unscaled:
            return _clock.GetUnscaledTime();
        case TimeBase::Real:
            return _clock.GetRealTime();
    }
}

// ---- the lists of waits

void Scheduler::Join(Wait& wait) {
    auto& entries = GetList(wait._step).entries;
    // What adding up many frames loses is no reason to wait for one more.
    constexpr double tolerance = 1e-4;
    const double due = wait._seconds > 0 ? GetNow(wait._base) + wait._seconds - tolerance : AtOnce;
    wait._place = static_cast<int>(entries.size());
    entries.push_back({due, &wait, wait._base});
}

void Scheduler::Leave(Wait& wait) {
    if (wait._place < 0) return;
    WaitList& list = GetList(wait._step);
    // The slot stays, since other waits know their places by index; its infinite due time keeps
    // Run() from touching the null wait.
    list.entries[wait._place] = {Left, nullptr, {}};
    ++list.leftCount;
    wait._place = -1;
}

void Scheduler::Cancel(Wait& wait) {
    wait._isCancelled = true;
    // No step runs the Never list, so the wait moves to one that is run; its coroutine wakes there
    // and await_resume() throws.
    if (wait._step == Step::Never) {
        Leave(wait);
        wait._step = Step::Update;
        Join(wait);
    }
    GetList(wait._step).entries[wait._place].due = AtOnce;
}

void Scheduler::Run(Step step) {
    WaitList& list = GetList(step);
    size_t count = list.entries.size();
    // Waits that join between the start of the frame and its update are left for the next frame:
    // with 3 entries now and 2 more by then, Update looks at 3.
    if (step == Step::FrameStart) _oldUpdates = GetList(Step::Update).entries.size();
    if (step == Step::Update) count = std::exchange(_oldUpdates, 0);

    const double now[] = {GetNow(TimeBase::Scaled), GetNow(TimeBase::Unscaled), GetNow(TimeBase::Real)};
    for (size_t i = 0; i < count; ++i) {
        // A copy, because a resumed coroutine may join new waits and so move the vector's memory.
        const Entry entry = list.entries[i];
        if (entry.due <= now[static_cast<size_t>(entry.base)] && entry.wait->IsDue()) Resume(*entry.wait);
    }
    CloseGaps(list);
    if (step == Step::FrameStart) CloseGaps(GetList(Step::Never));  // No step runs these waits.
}

void Scheduler::CloseGaps(WaitList& list) {
    if (list.leftCount <= list.entries.size() / 4) return;
    size_t kept = 0;
    for (const Entry& entry : list.entries) {
        if (!entry.wait) continue;
        entry.wait->_place = static_cast<int>(kept);
        list.entries[kept++] = entry;
    }
    list.entries.resize(kept);
    list.leftCount = 0;
}

// ---- running coroutines

void Scheduler::Resume(Wait& wait) {
    Coroutine& coroutine = *wait._waiter;
    // Leaves first: the resumed coroutine may destroy this wait.
    Leave(wait);
    if (IsEnding(coroutine)) return;
    Running running{&coroutine, _running};
    _running = &running;
    coroutine._handle.resume();
    _running = running.below;
    SweepUp();
}

std::coroutine_handle<> Scheduler::Finish(Coroutine& coroutine) {
    _released.push_back(std::move(coroutine._objects));
    if (coroutine._sequences) std::erase(std::exchange(coroutine._sequences, nullptr)->_running, &coroutine);
    Coroutine* const waiter = coroutine._waiter;
    if (!waiter && !coroutine._holder && !coroutine._isEnding) End(coroutine);
    if (!waiter || IsEnding(*waiter)) return std::noop_coroutine();
    // The waiter runs on within the same resumption, so the record must name it for IsRunning().
    _running->coroutine = waiter;
    return waiter->_handle;
}

void Scheduler::End(Coroutine& coroutine) {
    coroutine._isEnding = true;
    if (IsRunning(coroutine)) {
        _ending.push_back(&coroutine);
        return;
    }
    // While an unfinished frame is destroyed, LetGo() also ends the unfinished coroutines that it
    // held, except those that don't end with a sequence.
    const bool outer = std::exchange(_isDestroying, _isDestroying || !coroutine._isDone);
    coroutine.Destroy();
    _isDestroying = outer;
}

// Also when it waits for one that runs: that may still use what is in its frame.
bool Scheduler::IsRunning(const Coroutine& coroutine) const {
    for (const Running* running = _running; running; running = running->below)
        for (const Coroutine* c = running->coroutine; c; c = c->_waiter)
            if (c == &coroutine) return true;
    return false;
}

bool Scheduler::IsEnding(const Coroutine& coroutine) {
    for (const Coroutine* c = &coroutine; c; c = c->_waiter) {
        if (c->_isEnding) return true;
        // Such a coroutine shields itself and what it awaits: it runs to its end even if its
        // awaiter is ending, and Finish() then doesn't resume that awaiter.
        if (!c->_endsWithSequence) return false;
    }
    return false;
}

void Scheduler::SweepUp() {
    for (size_t i = 0; i < _ending.size();) {
        Coroutine& coroutine = *_ending[i];
        if (IsRunning(coroutine)) {
            ++i;
            continue;
        }
        _ending.erase(_ending.begin() + static_cast<std::ptrdiff_t>(i));
        End(coroutine);
        // End() runs destructors that may change the list, so the search starts over.
        i = 0;
    }
    if (!_released.empty()) const auto released = std::exchange(_released, {});
}

void Scheduler::Close() {
    // Set first, so that waits begun by destructors are refused and LetGo() ends the unfinished
    // coroutines it is given.
    _isClosed = true;
    for (const WaitList& list : _waits) {
        for (size_t i = 0; i < list.entries.size(); ++i) {
            if (!list.entries[i].wait) continue;
            Coroutine* root = list.entries[i].wait->_waiter;
            while (root->_waiter) root = root->_waiter;
            End(*root);
        }
    }
}

// ---- one wait

Wait::~Wait() {
    if (_place >= 0) Scheduler::Current().Leave(*this);
}

bool Wait::Begin(Coroutine& waiter) {
    _waiter = &waiter;
    Scheduler& scheduler = Scheduler::Current();
    _isCancelled = _token.IsCancelled() || waiter.HasLostObject() || scheduler._isClosed;
    if (_isCancelled) return false;
    waiter._hasWaited = true;
    scheduler.Join(*this);
    // The callback may come after the wait was resumed; its place is then -1 and there is nothing
    // to cancel.
    _onCancel = _token.Subscribe([this] {
        if (_place >= 0) Scheduler::Current().Cancel(*this);
    });
    return true;
}

bool Wait::IsDue() {
    if (_isCancelled || !_condition || _waiter->HasLostObject()) return true;
    try {
        return _condition();
    } catch (...) {
        // Kept for await_resume(), so that it reaches the waiting coroutine and not the loop in
        // Run().
        _error = std::current_exception();
        return true;
    }
}

void Wait::await_resume() {
    if (_isCancelled || _waiter->HasLostObject()) throw Cancelled();
    if (_error) std::rethrow_exception(_error);
}

}  // namespace engine
