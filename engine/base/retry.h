#pragma once
#include <chrono>
#include <string>
#include <system_error>
#include <thread>

#include "engine/base/log.h"

namespace engine {

// Calls `read` and returns its result. The system may refuse a sound file for a moment, for example when it has run out
// of handles, so a refusal is logged and tried again. The caller is blocked meanwhile, for 150 ms in all at most, and
// then gets the last error.
template <class Read>
auto RetryRefusedRead(Read read) {
    using namespace std::chrono_literals;
    for (const auto pause : {10ms, 20ms, 40ms, 80ms}) {
        try {
            return read();
        } catch (const std::system_error& error) {
            Log::Warning(std::string("A read was refused and is tried again: ") + error.what());
        }
        std::this_thread::sleep_for(pause);
    }
    return read();
}

}  // namespace engine
