#pragma once
// The raw input of fingers, mouse and keys.
//
// The window, finger scripts and tests feed the same samples, and each frame delivers them. Subscribe to the events to get
// every sample, as the UI does to make pointer events of them. Or ask `GetFingers` and `IsDown` once a frame.
#include <bitset>
#include <deque>
#include <glm/vec2.hpp>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "engine/base/event.h"
#include "engine/input/key.h"

namespace engine {

// Something about one finger changed. The mouse is finger 0: touching while its left button is down.
struct FingerSample {
    static constexpr int Most = 10;

    int finger = 0;  // 0 to 9
    bool touching = false;
    glm::vec2 position{0, 0};  // screen pixels from the lower left corner
    glm::vec2 delta{0, 0};     // since this finger's previous sample; set on delivery
    float pressure = 0;        // 0 to 1; 0 when the device doesn't tell
    bool mouse = false;
};

struct WheelSample {
    glm::vec2 position{0, 0};  // of the pointer
    glm::vec2 notches{0, 0};   // right and up are positive
};

struct KeySample {
    Key key = Key::None;
    bool down = false;
};

struct TextSample {
    std::string text;  // UTF-8, as typed
};

using InputSample = std::variant<FingerSample, WheelSample, KeySample, TextSample>;

// A finger on the screen, or just lifted from it, in this frame.
struct Finger {
    enum class Phase { Began, Moved, Still, Ended };

    int index = 0;
    Phase phase = Phase::Still;
    glm::vec2 position{0, 0};
    glm::vec2 start{0, 0};  // where it touched down
    glm::vec2 delta{0, 0};  // during this frame
    float pressure = 0;
    bool mouse = false;
};

class Input {
public:
    // Keeps the sample for the next Deliver. An eleventh finger is ignored.
    void Feed(InputSample sample);

    // The application calls this once a frame. It raises the events of the samples in order. A release never comes in the
    // frame of its press, so that code that looks once a frame misses no press. It waits for the next frame, with all
    // samples behind it.
    void Deliver();

    Event<const FingerSample&> OnFinger{Failures::Logged};
    Event<const WheelSample&> OnWheel{Failures::Logged};
    Event<const KeySample&> OnKey{Failures::Logged};  // once for each change, no repeats
    Event<const TextSample&> OnText{Failures::Logged};

    // Returns the fingers in the order in which they touched down.
    const std::vector<Finger>& GetFingers() const { return _fingers; }
    // Returns the position of the mouse, or of the finger that changed last.
    glm::vec2 GetPointer() const { return _pointer; }

    bool IsDown(Key key) const { return _down[Slot(key)]; }
    bool WentDown(Key key) const { return _wentDown[Slot(key)]; }  // in this frame

    // While this is on, typing raises OnText, and a phone shows its keyboard.
    bool wantsText = false;

private:
    static constexpr size_t Keys = 512;
    static size_t Slot(Key key) { return static_cast<size_t>(key) % Keys; }
    Finger* Find(int index);
    bool MustWait(const InputSample& sample);
    void Take(FingerSample& sample);
    void Take(const WheelSample& sample);
    void Take(const KeySample& sample);
    void Take(const TextSample& sample);

    std::deque<InputSample> _waiting;
    std::vector<Finger> _fingers;
    std::optional<glm::vec2> _last[FingerSample::Most];  // where each finger was, the mouse also while it hovers
    glm::vec2 _pointer{0, 0};
    std::bitset<Keys> _down, _wentDown;
};

}  // namespace engine
