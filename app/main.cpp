#include <cstdlib>
#include <exception>
#include <iostream>

#include "app/options.h"
#include "app/run.h"

int main(int count, char** arguments) {
    try {
        const Options options = Options::Read(count, arguments);
        if (options.help)
            std::cout << Options::GetHelp();
        else
            Run(options).Play();
        return EXIT_SUCCESS;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return EXIT_FAILURE;
    }
}
