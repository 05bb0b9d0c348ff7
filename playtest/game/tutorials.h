#pragma once
// Keeps the tutorials out of the way of tests, scripts and benchmarks that are about something else.
#include <string>
#include <vector>

namespace engine {
class Container;
}

namespace playtest {

// Passes all tutorials but the first duel's and the due ones. Their tabs and buttons are open from the next start on.
void PassMenuTutorials(engine::Container& services, const std::vector<std::string>& dueTutorials = {});

}  // namespace playtest
