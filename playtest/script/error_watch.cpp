/*
 * Collects what an application logs above a warning and compares it with the texts that were
 * announced. The comparison waits until GetComplaints, so the order of errors and announcements
 * doesn't matter.
 */
#include "playtest/script/error_watch.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/log.h"

namespace playtest {

using namespace engine;

void ErrorWatch::Watch(Application& application) {
    // The listener keeps `this`, so the watch must stay at its address while it listens. Watching
    // another application replaces the listener and leaves `_logged` as it is.
    _listener = application.log->Listen([this](const LogMessage& message) {
        if (message.level == LogLevel::Info || message.level == LogLevel::Warning) return;
        std::string text = message.place.empty() ? message.text : message.text + " (" + message.place + ")";
        // An error that repeats in each frame is kept once, and so yields one complaint.
        if (std::ranges::find(_logged, text) == _logged.end()) _logged.push_back(std::move(text));
    });
}

std::string ErrorWatch::GetComplaints() const {
    std::string complaints;
    const auto complain = [&](const std::string& line) { complaints += (complaints.empty() ? "" : "\n") + line; };
    for (const std::string& error : _logged) {
        const auto announces = [&](const std::string& text) { return error.find(text) != error.npos; };
        if (std::ranges::none_of(_expected, announces) && std::ranges::none_of(_allowed, announces))
            complain("This error was logged and not announced: " + error);
    }
    for (const std::string& text : _expected)
        if (std::ranges::none_of(_logged, [&](const std::string& error) { return error.find(text) != error.npos; }))
            complain("This error was announced and not logged: " + text);
    return complaints;
}

}  // namespace playtest
