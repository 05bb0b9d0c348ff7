#pragma once
// The log for developers. Any thread may write to it:
//
//     Log::Warning("[Wall] remote hp needs 3 values: " + text);
//     try { ... } catch (...) { Log::Exception(); }
//
// Every message goes to the listeners. SetOutput chooses which messages also go to stderr.
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class LogLevel : uint8_t { Error, Assert, Warning, Info, Exception };

struct LogMessage {
    LogLevel level;
    std::string text;
    std::string place;  // Where it happened, with one location on each line. It may be empty.
};

enum class LogOutput : uint8_t { Everything, Problems, Nothing };

class Log {
public:
    // The setting applies to the whole process. Problems are warnings and errors.
    static void SetOutput(LogOutput output);

    static void Info(std::string text) { Write({LogLevel::Info, std::move(text), {}}); }
    static void Warning(std::string text) { Write({LogLevel::Warning, std::move(text), {}}); }
    static void Error(std::string text) { Write({LogLevel::Error, std::move(text), {}}); }
    static void Assert(bool holds, std::string_view text) {
        if (!holds) Write({LogLevel::Assert, std::string(text), {}});
    }
    // The exception that is being handled, with those that it carries inside (std::throw_with_nested).
    static void Exception(std::string place = {});

    using Listener = std::function<void(const LogMessage&)>;
    // The listener is called on the thread that logs, one message at a time, until the returned handle is released. A
    // listener may log messages of its own.
    [[nodiscard]] std::shared_ptr<const void> Listen(Listener listener);

private:
    static void Write(const LogMessage& message);

    struct Listeners {
        std::recursive_mutex mutex;
        std::vector<std::shared_ptr<const Listener>> list;
    };
    const std::shared_ptr<Listeners> _listeners = std::make_shared<Listeners>();
};

}  // namespace engine
