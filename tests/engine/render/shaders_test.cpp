#include <gtest/gtest.h>

#include <regex>
#include <set>

#include "engine/application.h"
#include "engine/base/files.h"
#include "engine/device/window.h"
#include "engine/render/gpu.h"
#include "tests/engine/render/phone_gpu.h"

namespace engine {
namespace {

const std::filesystem::path Folder = "content/shaders";
const std::regex Include("#include \"(.+)\""), Switch("(?:#ifn?def |defined\\()(\\w+)");

// What the pattern's group matches in a shader and in all that the shader includes.
std::set<std::string> FindAll(const std::regex& pattern, const std::filesystem::path& file) {
    std::set<std::string> all;
    const std::string text = ReadFile(Folder / file);
    for (std::sregex_iterator found(text.begin(), text.end(), pattern), end; found != end; ++found)
        all.insert(found->str(1));
    for (std::sregex_iterator found(text.begin(), text.end(), Include), end; found != end; ++found)
        all.merge(FindAll(pattern, found->str(1)));
    return all;
}

// A file that another one includes is no shader of its own. The log tells what the compiler said.
TEST(Shaders, CompileWithoutSwitchesWithEachAndWithAll) {
    const Application application{{}};
    const Window window{{.title = "test", .size = {8, 8}, .inMemory = true}};
    const PhoneGpu phone;  // Halves are what a compiler may complain about.
    Gpu gpu(Folder);

    const auto files = ListFiles(Folder);
    std::set<std::string> shaders(files.begin(), files.end());
    for (const auto& file : files)
        for (const std::string& part : FindAll(Include, file)) shaders.erase(part);
    ASSERT_TRUE(shaders.contains("lit.glsl"));

    for (const std::filesystem::path file : shaders) {
        std::set<std::string> names = FindAll(Switch, file);
        names.erase("VERTEX");
        std::vector<std::vector<std::string>> choices{{}, {names.begin(), names.end()}};
        for (const std::string& name : names) choices.push_back({name});
        const std::string shader = file.parent_path() / file.stem();
        for (const auto& switches : choices)
            EXPECT_TRUE(gpu.FindProgram(shader, switches, Gpu::Pass::Picture, false))
                << shader << " with " << testing::PrintToString(switches);
    }
}

}  // namespace
}  // namespace engine
