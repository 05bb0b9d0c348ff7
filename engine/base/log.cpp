/*
 * Prints a message to stderr and then hands it to the application's listeners, on the thread that
 * logs. One recursive mutex guards the list and stays locked during the calls, so messages arrive
 * one at a time and a listener may itself log. Without an application, a message is only printed.
 */
#include "engine/base/log.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <exception>

#include "engine/application.h"

namespace engine {

namespace {

// Recursion joins the texts from the outermost exception inwards, as "outer: inner". A nested
// exception that isn't a std::exception ends the chain silently.
std::string TextOf(const std::exception& exception) {
    std::string text = exception.what();
    try {
        std::rethrow_if_nested(exception);
    } catch (const std::exception& inner) {
        text += ": " + TextOf(inner);
    } catch (...) {
    }
    return text;
}

// Needs an exception being handled: a bare throw without one terminates the program.
std::string TextOfCurrentException() {
    try {
        throw;
    } catch (const std::exception& exception) {
        return TextOf(exception);
    } catch (...) {
        return "an exception of an unknown class";
    }
}

std::atomic<LogOutput> printed = LogOutput::Everything;

void Print(const LogMessage& message) {
    if (printed == LogOutput::Nothing || (printed == LogOutput::Problems && message.level == LogLevel::Info)) return;
    constexpr const char* Names[] = {"Error: ", "Assert: ", "Warning: ", "", "Exception: "};
    const char* const name = Names[static_cast<int>(message.level)];
    if (message.place.empty())
        std::fprintf(stderr, "%s%s\n", name, message.text.c_str());
    else
        std::fprintf(stderr, "%s%s\n%s\n", name, message.text.c_str(), message.place.c_str());
}

}  // namespace

void Log::SetOutput(LogOutput output) { printed = output; }

void Log::Exception(std::string place) { Write({LogLevel::Exception, TextOfCurrentException(), std::move(place)}); }

std::shared_ptr<const void> Log::Listen(Listener listener) {
    const auto entry = std::make_shared<const Listener>(std::move(listener));
    const std::lock_guard lock(_listeners->mutex);
    _listeners->list.push_back(entry);
    // Its release waits for a running call, which uses what the listener refers to.
    return {entry.get(), [entry, listeners = _listeners](const void*) {
                // The handle shares ownership of the list, so it may be released after the Log is
                // gone.
                const std::lock_guard lock(listeners->mutex);
                std::erase(listeners->list, entry);
            }};
}

void Log::Write(const LogMessage& message) {
    if (!Application::Exists()) return Print(message);
    const auto listeners = Application::Current().log->_listeners;
    const std::lock_guard lock(listeners->mutex);
    Print(message);
    const auto& current = listeners->list;
    // Walks a copy, since a listener may add or release others. One released during the walk is
    // skipped; a new one starts with the next message.
    for (const auto& listener : std::vector(current)) {
        if (std::find(current.begin(), current.end(), listener) == current.end()) continue;
        try {
            (*listener)(message);
        } catch (...) {
            // Print, not Write: a listener that always throws would otherwise be called again
            // without end.
            Print({LogLevel::Exception, TextOfCurrentException(), "in a listener of the log"});
        }
    }
}

}  // namespace engine
