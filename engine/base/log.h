#pragma once
// What the run tells its developers. Any thread may write:
//
//     Log::Warning("[Wall] remote hp needs 3 values: " + text);
//     try { ... } catch (...) { Log::Exception(); }
//
// Every message goes to the listeners. The process's error output gets what SetOutput says.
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
    std::string place;  // where it happened, one a line; may be empty
};

enum class LogOutput : uint8_t { Everything, Problems, Nothing };

class Log {
public:
    // Holds for the whole process, whose error output it concerns. Problems are warnings and errors.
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
    // Called on the thread that writes, one message at a time, until the answer is released. It may log itself.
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
