// The command behind tools/new_attribute. It is run in the project's folder.
#include <iostream>

#include "tools/generate/generators.h"

namespace {

constexpr const char* Usage = R"(usage:
  tools/new_attribute class FOLDER NAME BASE [NAMESPACE]    an attribute that derives from any of the project
  tools/new_attribute handler FOLDER ATTRIBUTE [NAMESPACE]  a component that follows an attribute of the project
  tools/new_attribute simple FOLDER NAME BASE [VALUE_TYPE]  an attribute from names alone, and with a type its handler
The namespace is `game` unless another is given.
)";

// Returns false when the words fit no command, which makes main print the usage. Wrong arguments
// of a known command leave as exceptions instead.
bool Run(const std::vector<std::string>& words) {
    using namespace Experimental;
    // The count includes the command itself and allows one optional word more, so "simple" takes 4
    // or 5 words. The size is tested first, which keeps words[0] from being read when there are
    // none.
    const auto is = [&](const char* command, size_t count) {
        return (words.size() == count || words.size() == count + 1) && words[0] == command;
    };
    const auto optional = [&](size_t index, const char* otherwise) {
        return index < words.size() ? words[index] : otherwise;
    };

    if (is("simple", 4)) {
        SimpleAttributeGenerator::Generate(words[1], words[2], words[3], words.size() > 4, optional(4, ""));
        return true;
    }
    if (!is("class", 4) && !is("handler", 3)) return false;
    // The headers are read only once the command is known to need them; "simple" has returned
    // before.
    const ClassIndex classes(".", {"game"});
    if (words[0] == "class")
        AttributeGenerator::Generate(classes, classes.Find(words[3]), words[1], words[2], optional(4, "game"));
    else
        HandleCodeGenerator::GenerateAttributeHandler(classes, classes.Find(words[2]), words[1], optional(3, "game"));
    return true;
}

}  // namespace

// The exit code is 0 on success, 2 for a wrong call and 1 for an exception.
int main(int count, char** words) try {
    if (Run({words + 1, words + count})) return 0;
    std::cerr << Usage;
    return 2;
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
