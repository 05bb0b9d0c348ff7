#pragma once
// The player's fingers on the screen, and what they touch. The mouse is finger 0. Positions are pixels from the lower
// left corner.
#include <cstdint>
#include <optional>

#include "engine/base/event.h"
#include "engine/base/object.h"
#include "engine/space/math.h"
#include "game/names.h"

namespace game {

class Interactable;

// A pointer is one sample of one finger.
struct Pointer {
    bool Contact = false;
    vec2 Position{0};
    vec2 Delta{0};                       // since the sample before
    std::optional<float> Pressure = {};  // none when the device doesn't tell
};

// A touch is the record of one finger. The InputManager keeps it for the whole run.
class Touch {
public:
    // Each sample raises one of them. Every sample without contact is a release, also that of a hovering mouse.
    Event<const Touch&> Press, Hold, Release;

    bool Contact() const { return _contact; }
    vec2 CurrentPosition() const { return _currentPosition; }
    vec2 InitPosition() const { return _initPosition; }    // of the press
    vec2 FinalPosition() const { return _finalPosition; }  // of the release; that of the press until then
    vec2 Delta() const;                                    // during this frame: zero while the finger rests
    vec2 AbsoluteDelta() const { return _absoluteDelta; }  // since the press
    std::optional<float> Pressure() const { return _pressure; }

    void Update(const Pointer& pointer);

private:
    bool _contact = false;
    vec2 _currentPosition{0}, _initPosition{0}, _finalPosition{0}, _delta{0}, _absoluteDelta{0};
    std::optional<float> _pressure;
    int64_t _frame = -1;  // of the last sample
};

struct InputData {
    Pointer pointer;
    const Touch* touch = nullptr;    // the record of the finger, which goes on changing
    Ref<Interactable> interactable;  // that this is about, or none
};

}  // namespace game
