#include "engine/device/gallery.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <optional>
#include <vector>

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"

namespace engine {

REGISTER(Gallery)

namespace {

// A program that runs beside the game, and what it writes. It ends with this object.
class Program {
public:
    explicit Program(std::vector<std::string> command) {
        int ends[2];
        if (pipe2(ends, O_CLOEXEC) != 0) return;
        _output = ends[0];
        fcntl(_output, F_SETFL, O_NONBLOCK);
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
        std::vector<char*> arguments;
        for (std::string& part : command) arguments.push_back(part.data());
        arguments.push_back(nullptr);
        if (posix_spawnp(&_process, arguments[0], &actions, nullptr, arguments.data(), environ) != 0) {
            Log::Warning("There is no " + command[0] + " to choose files with.");
            _process = 0;
        }
        posix_spawn_file_actions_destroy(&actions);
        close(ends[1]);
    }
    ~Program() {
        if (_output >= 0) close(_output);
        if (_process == 0) return;
        kill(_process, SIGTERM);
        waitpid(_process, nullptr, 0);
    }
    Program(const Program&) = delete;

    // Its text once it is over; empty when it failed.
    std::optional<std::string> GetResult() {
        char part[512];
        ssize_t count;
        while ((count = read(_output, part, sizeof part)) > 0) _text.append(part, count);
        if (count < 0 && errno == EAGAIN) return std::nullopt;
        int status = 1;
        if (_process != 0) waitpid(std::exchange(_process, 0), &status, 0);
        return status == 0 ? _text : std::string();
    }

private:
    int _output = -1;
    pid_t _process = 0;
    std::string _text;
};

}  // namespace

Task<std::filesystem::path> Gallery::Pick(std::string title) {
    if (Application::Current().settings.headless) co_return picked;
    Program chooser({"zenity", "--file-selection", "--title=" + title, "--file-filter=*.png *.jpg *.jpeg"});
    for (;;) {
        if (const auto answer = chooser.GetResult()) co_return answer->substr(0, answer->find('\n'));
        co_await NextFrame();
    }
}

}  // namespace engine
