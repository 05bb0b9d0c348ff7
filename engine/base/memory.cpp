// Memory that the game gives back it needs again soon, in a frame or with the next save. To get it anew from the system
// takes longer than writing a whole save into it, so the allocator keeps it until ReturnUnusedMemory.
#include "engine/base/memory.h"

#include <cstdlib>

#ifdef __GLIBC__
#include <malloc.h>

namespace {

[[maybe_unused]] const bool keepsMemory = [] {
    constexpr int Kept = 32 << 20;  // bytes
    return mallopt(M_MMAP_THRESHOLD, Kept) && mallopt(M_TRIM_THRESHOLD, 2 * Kept);
}();

}  // namespace

void engine::ReturnUnusedMemory() { malloc_trim(0); }
#else
void engine::ReturnUnusedMemory() {}
#endif
