#include <cstdlib>
#include <exception>
#include <iostream>
#include <stdexcept>
#include <string>
#include <vector>

#include "app/options.h"
#include "app/run.h"
#include "engine/base/log.h"
#include "engine/base/type.h"
#include "engine/content/content.h"
#include "engine/content/content_folder.h"

namespace {

void CheckContent() {
    const engine::Application application{{.data = {}, .content = engine::GetContentFolder()}};
    size_t errors = 0;  // The log prints them itself.
    const auto listener = application.log->Listen([&](const engine::LogMessage& message) {
        if (message.level != engine::LogLevel::Info && message.level != engine::LogLevel::Warning) ++errors;
    });
    const std::vector<std::string> mistakes = application.content->Check();
    for (const std::string& mistake : mistakes) std::cerr << mistake << '\n';
    if (const size_t count = mistakes.size() + errors; count > 0)
        throw std::runtime_error("mistakes in content: " + std::to_string(count));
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
