/*
 * Reads the command line with the help of one table, which also yields the help text. An entry
 * holds an option's name, what its value is called and a function that writes into Options, so a
 * new option needs an entry and a field, but no change to the loop. Read looks up an argument,
 * takes the next one too if the entry names a value, and hands the text to the entry's function.
 */
#include "app/options.h"

#include <algorithm>
#include <stdexcept>
#include <vector>

#include "engine/base/numbers.h"

namespace {

struct Option {
    std::string_view name;
    std::string_view value;  // what the help calls it; empty when it takes none
    std::string_view help;
    // Gets the argument after the option, or the option's own name when it takes no value. A plain
    // pointer is enough because the lambdas capture nothing.
    void (*set)(Options&, const std::string&);
};

// A negative number gets the same message as a text that can't be parsed, so -1 is refused
// wherever an option reads its value through here.
double ReadNumber(const std::string& text) {
    const auto number = engine::ParseNumber(text);
    if (!number || *number < 0) throw std::invalid_argument("\"" + text + "\" is no number");
    return *number;
}

glm::ivec2 ReadSize(const std::string& text) {
    const size_t x = text.find('x');
    // In 1080x1920 the x is at 4, so the width is characters 0 to 3 and the height starts at 5.
    // Without an x, find returns npos, and npos + 1 would wrap to 0 and read 1080 as 1080x1080.
    // The min prevents that: the height becomes the empty rest of the text, which is refused.
    const double width = ReadNumber(text.substr(0, x)),
                 height = ReadNumber(text.substr(std::min(x, text.size() - 1) + 1));
    // The smaller side must reach 1 and the larger may not pass 8192, so 0x960 and 540x9000 both
    // fail here.
    if (std::min(width, height) < 1 || std::max(width, height) > 8192)
        throw std::invalid_argument("\"" + text + "\" is no size such as 1080x1920");
    return {width, height};
}

// The help lists the options in this order.
const std::vector<Option> all = {
    {"--headless", "", "no window and no sound, as fast as the machine allows, until a script or --seconds ends it",
     [](Options& options, const std::string&) { options.headless = true; }},
    {"--draw", "", "headless: draw every frame into memory, for effects that build up over several frames",
     [](Options& options, const std::string&) { options.draw = true; }},
    {"--seconds", "N", "end after N seconds of game time",
     [](Options& options, const std::string& text) { options.seconds = ReadNumber(text); }},
    {"--date", "DATE", "headless: the date at the start, 2026-01-05 or 2026-01-05T18:30:00Z",
     [](Options& options, const std::string& text) {
         options.date = engine::DateTime::Parse(text);
         if (!options.date) throw std::invalid_argument("\"" + text + "\" is no date");
     }},
    {"--data", "FOLDER", "keep the saves there; --headless and --show otherwise start without any",
     [](Options& options, const std::string& text) { options.data = text; }},
    {"--seed", "N", "runs with the same number have the same random events",
     [](Options& options, const std::string& text) { options.seed = static_cast<uint64_t>(ReadNumber(text)); }},
    {"--show", "CONTENT", "instead of the game, show a template below content/, such as samples/range",
     [](Options& options, const std::string& text) { options.show = text; }},
    {"--log", "", "in a window: print the whole log, not only warnings and errors",
     [](Options& options, const std::string&) { options.log = true; }},
    {"--size", "WxH", "pixels of the window or of pictures; otherwise 540x960, or a window that fits the display",
     [](Options& options, const std::string& text) {
         // Run needs hasSize as well, because the size alone can't tell a requested 540x960 from
         // the default.
         options.size = ReadSize(text);
         options.hasSize = true;
     }},
    {"--notch", "N", "headless: pixels at the upper edge that the phone's camera takes",
     [](Options& options, const std::string& text) { options.notch = static_cast<int>(ReadNumber(text)); }},
    {"--picture", "FILE.png", "write what the screen shows at the end",
     [](Options& options, const std::string& text) { options.picture = text; }},
#ifndef NDEBUG  // A release build plays no finger scripts.
    {"--screen", "CLASS",
     "open this screen in a new player's menu; \"CardWeaponInfoScreen Mule\" also says what it shows",
     [](Options& options, const std::string& text) { options.screen = text; }},
    {"--language", "CODE", "speak this language from now on, such as EN or RU",
     [](Options& options, const std::string& text) { options.language = text; }},
    {"--fingers", "FILE", "play a script of a player's fingers (docs/finger_scripts.md)",
     [](Options& options, const std::string& text) { options.fingers = text; }},
#endif
    {"--check-content", "", "read all authored content and list its mistakes",
     [](Options& options, const std::string&) { options.checkContent = true; }},
    {"--help", "", "this list", [](Options& options, const std::string&) { options.help = true; }},
};

}  // namespace

Options Options::Read(int count, char** arguments) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string name = arguments[i];
        // Only a whole argument matches a name, so --seed=5 is an unknown option while --seed 5
        // works.
        const auto option = std::ranges::find(all, name, &Option::name);
        if (option == all.end()) throw std::invalid_argument("there is no option " + name + "; --help lists them");
        // Moves i on to the value, and fails if the option was the last argument. The value is
        // taken as it is, even if it looks like an option: --data --headless names a folder.
        if (!option->value.empty() && ++i == count) throw std::invalid_argument(name + " needs a value");
        // The functions in the table don't know which option they serve, so its name is added
        // here, as in: --seconds: "abc" is no number.
        try {
            option->set(options, arguments[i]);
        } catch (const std::invalid_argument& error) {
            throw std::invalid_argument(name + ": " + error.what());
        }
    }
    // Checked after the loop, so that the two options may come in either order.
    if (options.date && !options.headless) throw std::invalid_argument("--date needs --headless");
    return options;
}

std::string Options::GetHelp() {
#ifdef NDEBUG
    std::string help = "usage: ./parapet [OPTION]...\n\n";
#else
    std::string help = "usage: ./play [OPTION]...\n\n";
#endif
    for (const Option& option : all) {
        std::string line = "  " + std::string(option.name) + " " + std::string(option.value);
        // Pads the name and value to 24 characters, so that the help texts line up. A longer pair
        // would be cut off here.
        line.resize(24, ' ');
        help += line + std::string(option.help) + "\n";
    }
    return help;
}
