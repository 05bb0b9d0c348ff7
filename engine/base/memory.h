#pragma once

namespace engine {

// Gives the system what the allocator keeps for later. This takes some milliseconds, so call it where nobody waits for
// a frame.
void ReturnUnusedMemory();

}  // namespace engine
