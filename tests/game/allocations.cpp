/*
 * Replaces the global operator new by one that counts per thread, and reports how far the count
 * has grown around a piece of work.
 */
#include "tests/game/allocations.h"

#include <cstdlib>
#include <new>

namespace {
thread_local int allocations = 0;
}

#if !__has_feature(address_sanitizer)
void* operator new(size_t size) {
    ++allocations;
    // malloc may return null for a size of 0, which would look like a failure, so one byte is
    // requested instead.
    if (void* memory = std::malloc(size == 0 ? 1 : size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
#endif

int game::CountAllocations(const std::function<void()>& work) {
    const int before = allocations;
    work();
    return allocations - before;
}
