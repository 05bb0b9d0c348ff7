#pragma once
// The game logs an error and goes on, so that a player can finish his duel. Tests and headless runs must not: they
// watch the log, and fail on each error, failed assertion and exception that nobody announced.
#include <memory>
#include <string>
#include <vector>

namespace engine {
class Application;
}

namespace playtest {

class ErrorWatch {
public:
    // Listens to the log of this application. What earlier ones logged still counts.
    void Watch(engine::Application& application);

    // An error that contains this text must be logged at least once, before or after this call.
    void Expect(std::string text) { _expected.push_back(std::move(text)); }
    // Errors that contain this text may be logged. An empty text allows all.
    void Allow(std::string text) { _allowed.push_back(std::move(text)); }

    // A line for each error that nobody announced and for each expected one that is missing. Empty when all is well.
    std::string GetComplaints() const;

private:
    std::vector<std::string> _logged, _expected, _allowed;
    std::shared_ptr<const void> _listener;
};

}  // namespace playtest
