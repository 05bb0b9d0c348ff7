/*
 * Turns the command line into one of three outcomes: the help text, a check of the content, or a
 * run of the game. Whatever standard exception the chosen path throws ends in one handler, which
 * prints its text and makes the exit code a failure. The content check needs no window and no
 * frames: it builds an application on throwaway saves and adds up the mistakes found in the
 * content and the errors logged meanwhile.
 */
#include <cstdlib>
#include <exception>
#include <iostream>
#include <stdexcept>
#include <string>
#include <vector>

#include "app/options.h"
#include "app/run.h"
#include "app/temporary_folder.h"
#include "engine/base/log.h"
#include "engine/base/type.h"
#include "engine/content/content.h"
#include "engine/content/content_folder.h"
#include "engine/scene/container.h"
#include "game/services/installer.h"
#include "game/startup/game_scope.h"

namespace {

void CheckContent() {
    // Declared before the application and so destroyed after it: the folder still exists while the
    // application shuts down.
    const TemporaryFolder saves;
    const engine::Application application{{.data = saves.GetPath(), .content = engine::GetContentFolder()}};
    size_t errors = 0;  // The log prints them itself.
    const auto listener = application.log->Listen([&](const engine::LogMessage& message) {
        if (message.level != engine::LogLevel::Info && message.level != engine::LogLevel::Warning) ++errors;
    });
    const std::vector<std::string> mistakes = application.content->Check();
    for (const std::string& mistake : mistakes) std::cerr << mistake << '\n';
    if (mistakes.empty()) {  // Each service finds what its Construct asks for.
        engine::Container& container = *application.container;
        for (const game::Installer* installer : engine::Content::Load<game::GameScope>("game_scope").GetInstallers())
            installer->Install(container);
        container.GetAll<engine::Object>();
    }
    // Two mistakes and one logged error make a count of 3, which main turns into a failing exit
    // code.
    if (const size_t count = mistakes.size() + errors; count > 0)
        throw std::runtime_error("mistakes in content: " + std::to_string(count));
    std::cout << "The content has no mistakes.\n";
}

}  // namespace

int main(int count, char** arguments) {
    try {
        engine::Type::CheckNames();
        const Options options = Options::Read(count, arguments);
        if (options.help)
            std::cout << Options::GetHelp();
        else if (options.checkContent)
            CheckContent();
        else
            Run(options).Play();
        return EXIT_SUCCESS;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return EXIT_FAILURE;
    }
}
