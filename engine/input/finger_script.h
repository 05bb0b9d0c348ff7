#pragma once
// A player's fingers, written down: one step a line. A line that begins with # is a comment.
//
//     wait 2.5
//     wait-for HomeScreen/Play          until it is shown and can be pressed, for at most 20 s; or so: wait-for Play 60
//     tap HomeScreen/Play
//     hold Fire 1.2
//     tap-at 270 480                    pixels as in a picture of the screen, from its upper left corner
//     drag 100 800 400 800 0.5          from, to, seconds
//     aim Opponent/Head 3               moves over the screen until this thing of the scene is in its middle, for at most
//                                       3 s, and lifts
//     type PlayerName Bob               taps it and types the rest of the line
//     function-key 1                    presses F1, as a tester at a keyboard does
//     expect Shop                       it is on the screen
//     expect-not Shop
//     expect-text Coins 1,250           the rest of the line is its text
//     repeat                            the steps from here
//     until Result 300                  to here, until it is on the screen, for at most 300 s
//     picture shop.png
//     kill                              ends the process at once, as a phone would
//     quit
//
// A name is that of an object or the end of its path; one with blanks stands in "quotes". Seconds are those of the
// game, whatever its time scale. The fingers take the way of real ones: through Input.
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/object.h"
#include "engine/input/shown_elements.h"
#include "engine/tasks/task.h"

namespace engine {

class FingerScript : public Object {
    REFLECTED(FingerScript, Object)

public:
    using TakePicture = std::function<void(const std::filesystem::path&)>;

    // Fails with all mistakes in the text, a line for each; they call the script `name`.
    FingerScript(std::string name, std::string_view text, IShownElements& elements, TakePicture takePicture);

    // Plays it to the end in the current application. The failure of a step names its line and what was on the screen.
    Task<> Play();

private:
    struct Step {
        int line = 0;
        std::string source;  // the line
        const struct Verb* verb = nullptr;
        std::string name;
        std::string text;
        std::vector<float> numbers;
    };
    friend struct Verb;

    Step Read(int line, const std::string& source) const;

    Task<> Wait(Step step);
    Task<> WaitFor(Step step);
    Task<> Tap(Step step);
    Task<> Hold(Step step);
    Task<> TapAt(Step step);
    Task<> Drag(Step step);
    Task<> Aim(Step step);
    Task<> Type(Step step);
    Task<> FunctionKey(Step step);
    Task<> Expect(Step step);
    Task<> ExpectNot(Step step);
    Task<> ExpectText(Step step);
    Task<> Repeat(Step step);
    Task<> Until(Step step);
    Task<> Picture(Step step);
    Task<> Kill(Step step);
    Task<> Quit(Step step);

    Task<> Press(glm::vec2 from, glm::vec2 to, float seconds);
    glm::vec2 FindPressable(const Step& step) const;
    [[noreturn]] void Fail(const Step& step, const std::string& reason) const;

    const std::string _name;
    std::vector<Step> _steps;
    size_t _next = 0;  // step
    size_t _repeated = 0;
    double _repeatedSince = 0;
    IShownElements& _elements;
    const TakePicture _takePicture;
};

}  // namespace engine
