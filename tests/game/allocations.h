#pragma once
// Counts what a piece of code allocates.
#include <functional>

namespace game {

// Returns how often this thread called `new` meanwhile. The address sanitizer has its own `new`: under it the work is done,
// and the result is 0.
int CountAllocations(const std::function<void()>& work);

}  // namespace game
