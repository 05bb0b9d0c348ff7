/*
 * Governs how long coroutine frames live. A Task holds a coroutine and an awaiter is linked to it;
 * when both are gone, LetGo() destroys a finished one and usually lets an unfinished one run on
 * until the scheduler ends it. Destroy() cuts the links from holder and sequences, reports an
 * error that nobody fetched and frees the frame, whose memory may serve a later one of like size.
 */
#include "engine/tasks/task.h"

#include <new>

#include "engine/tasks/scheduler.h"
#include "engine/tasks/sequences.h"

namespace engine {

// ---- frames

namespace {

constexpr size_t SizeStep = 64;
constexpr size_t SizeCount = 16;  // larger frames are rare
struct FreeFrame {
    FreeFrame* next;
};
// No lock guards these lists, so frames must be made and freed on one thread.
FreeFrame* freeFrames[SizeCount];

#if __has_feature(address_sanitizer)
constexpr bool KeepsFrames = false;  // it sees only what is really freed
#else
constexpr bool KeepsFrames = true;
#endif

}  // namespace

void* Coroutine::operator new(size_t size) {
    // Sizes 1 to 64 give 0 and 65 to 128 give 1; 1025 is the first one beyond the lists.
    const size_t index = (size - 1) / SizeStep;
    if (!KeepsFrames || index >= SizeCount) return ::operator new(size);
    if (FreeFrame* frame = freeFrames[index]) {
        freeFrames[index] = frame->next;
        return frame;
    }
    // Whole steps are allocated, so the block fits any later frame of the same index.
    return ::operator new((index + 1) * SizeStep);
}

void Coroutine::operator delete(void* frame, size_t size) {
    const size_t index = (size - 1) / SizeStep;
    if (!KeepsFrames || index >= SizeCount)
        ::operator delete(frame);
    else
        freeFrames[index] = new (frame) FreeFrame{freeFrames[index]};
}

// ---- one coroutine

void PinnedObjects::AddAnother(const Object& object) {
    if (!_others) _others = new std::vector<const Object*>;
    object.Pin();
    _others->push_back(&object);
}

void PinnedObjects::ReleaseOthers() {
    for (const Object* object : *_others) object->Unpin();
    delete _others;
}

void Coroutine::CheckResult() {
    if (!_isDone) throw Cancelled();
    if (!_error) return;
    _errorIsKnown = true;
    std::rethrow_exception(_error);
}

bool Coroutine::Await(Coroutine& awaited) {
    if (awaited._waiter) throw std::logic_error("a task is awaited by one coroutine at a time");
    // A ring of awaiters would never wake, and the scheduler's walks along _waiter would not end.
    for (const Coroutine* c = this; c; c = c->_waiter)
        if (c == &awaited) throw std::logic_error("a task awaits itself");
    if (HasLostObject()) return false;
    awaited._waiter = this;
    _hasWaited = true;
    return true;
}

void Coroutine::StopAwaiting(Coroutine& awaited) {
    awaited._waiter = nullptr;
    if (!awaited._holder) awaited.LetGo();
}

std::coroutine_handle<> Coroutine::Finish() noexcept {
    _isDone = true;
    // A coroutine that never waited is still inside the call that started it, so the scheduler has
    // no record of it.
    if (_hasWaited) return Scheduler::Current().Finish(*this);
    const PinnedObjects released = std::move(_objects);  // its caller still has them
    return std::noop_coroutine();
}

void Coroutine::LetGo() {
    if (_isDone) {
        Destroy();
        return;
    }
    Scheduler& scheduler = Scheduler::Current();
    if (scheduler._isClosed || (scheduler._isDestroying && _endsWithSequence)) scheduler.End(*this);
}

void Coroutine::Destroy() {
    if (_holder) {
        // The Task outlives the frame and must not reach into it; IsCancelled() answers true from
        // now on.
        _holder->_coroutine = nullptr;
        _holder->_wasEnded = true;
    }
    if (_sequences) std::erase(_sequences->_running, this);
    if (_error && !_errorIsKnown) {
        try {
            std::rethrow_exception(_error);
        } catch (...) {
            detail::LogFailure();
        }
    }
    const PinnedObjects released = std::move(_objects);  // after the frame: they may hold its Task
    _handle.destroy();
}

// ---- the Task that holds it

AnyTask::AnyTask(AnyTask&& other) noexcept : _coroutine(other.Release()), _wasEnded(other._wasEnded) {
    if (_coroutine) _coroutine->_holder = this;
}

AnyTask& AnyTask::operator=(AnyTask&& other) noexcept {
    if (this == &other) return *this;
    Coroutine* const old = Release();
    _coroutine = other.Release();
    _wasEnded = other._wasEnded;
    if (_coroutine) _coroutine->_holder = this;
    // Comes last, since destructors that run here may look at this Task. An awaited coroutine is
    // left to StopAwaiting().
    if (old && !old->_waiter) old->LetGo();
    return *this;
}

AnyTask::~AnyTask() {
    Coroutine* const coroutine = Release();
    if (coroutine && !coroutine->_waiter) coroutine->LetGo();
}

Coroutine* AnyTask::Release() {
    if (_coroutine) _coroutine->_holder = nullptr;
    return std::exchange(_coroutine, nullptr);
}

bool AnyTask::IsCancelled() const {
    if (_wasEnded) return true;
    if (!_coroutine || !_coroutine->_error) return false;
    try {
        std::rethrow_exception(_coroutine->_error);
    } catch (const Cancelled&) {
        return true;
    } catch (...) {
        return false;
    }
}

void AnyTask::Forget() && {
    Coroutine* const coroutine = Release();
    // An unfinished one runs on and is ended by Scheduler::Finish(); a finished one would have
    // nobody left to free it.
    if (coroutine && coroutine->IsDone() && !coroutine->_waiter) coroutine->LetGo();
}

Task<> WhenAll(std::vector<Task<>> tasks) {
    std::exception_ptr error;
    // The tasks have already started, so awaiting them in turn takes as long as the longest: waits
    // of 2 and 3 seconds take 3. A failure doesn't keep the later ones from being awaited; the
    // first in list order is thrown at the end.
    for (auto& task : tasks) {
        try {
            co_await std::move(task);
        } catch (...) {
            if (!error) error = std::current_exception();
        }
    }
    if (error) std::rethrow_exception(error);
}

}  // namespace engine
