#pragma once
// What every coroutine carries, whatever it returns. Only the files of this folder use it; see task.h.
#include <coroutine>
#include <cstdint>
#include <exception>
#include <utility>
#include <vector>

#include "engine/base/object.h"

namespace engine {

class AnyTask;
class Sequences;

// The objects that a coroutine works on: their memory waits for it.
class PinnedObjects {
public:
    PinnedObjects() = default;
    PinnedObjects(PinnedObjects&& other) noexcept : _first(other._first), _others(other._others) {
        other._first = nullptr;
        other._others = nullptr;
    }
    PinnedObjects& operator=(PinnedObjects&&) = delete;
    ~PinnedObjects() {
        if (_first) _first->Unpin();
        if (_others) ReleaseOthers();
    }
    void Add(const Object& object) {
        if (_first) return AddAnother(object);
        object.Pin();
        _first = &object;
    }

private:
    void AddAnother(const Object& object);
    void ReleaseOthers();

    const Object* _first = nullptr;
    std::vector<const Object*>* _others = nullptr;  // made when there are any
};

// A coroutine lives until it is done and neither held by a Task nor awaited.
class Coroutine {
public:
    Coroutine() = default;
    Coroutine(const Coroutine&) = delete;

    bool IsDone() const { return _isDone; }
    // The object whose member it is has been destroyed: it ends at its next wait.
    bool HasLostObject() const { return _owner && _owner->IsExpired(); }
    // Throws what it threw, or Cancelled when it isn't done.
    void CheckResult();

    // It waits for another coroutine. False when it must not: that one is then left alone.
    bool Await(Coroutine& awaited);
    void StopAwaiting(Coroutine& awaited);

    // Frames are small and come and go: they are taken from lists of free ones.
    static void* operator new(size_t size);
    static void operator delete(void* frame, size_t size);

protected:
    std::coroutine_handle<> Finish() noexcept;

    std::coroutine_handle<> _handle;
    PinnedObjects _objects;
    const Object* _owner = nullptr;
    std::exception_ptr _error;
    // Ends with the sequence that awaits it; others always run to their end.
    bool _endsWithSequence = true;

private:
    friend class AnyTask;
    friend class Scheduler;
    friend class Sequences;
    friend class Wait;

    // Nobody holds or awaits it any more.
    void LetGo();
    void Destroy();

    AnyTask* _holder = nullptr;
    Coroutine* _waiter = nullptr;
    Sequences* _sequences = nullptr;  // one of these
    uint64_t _startedAt = ++lastMoment;
    bool _hasWaited = false;
    bool _isDone = false;
    bool _isEnding = false;      // its frame goes as soon as nothing runs in it
    bool _errorIsKnown = false;  // somebody got it

    // Tells what came first: the start of a coroutine or the stop of the sequences that it was to join.
    inline static uint64_t lastMoment = 0;
};

}  // namespace engine
