// The steps in which the player does something.
#include <algorithm>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/utf8.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/scene/scenes.h"
#include "engine/tasks/waits.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text_input.h"
#include "engine/ui/ui.h"
#include "playtest/script/elements.h"
#include "playtest/script/fingers.h"

namespace playtest {
namespace {

constexpr float TapSeconds = 0.1f;

// Scripts count pixels as a picture does, from its upper left corner.
glm::vec2 ToScreen(float x, float y) { return {x, static_cast<float>(Application::Current().screen.size.y) - y}; }

void Touch(glm::vec2 position, int finger = 0) {
    Application::Current().input->Feed(
        FingerSample{.finger = finger, .touching = true, .position = position, .pressure = 1});
}

// Ends when the game has seen the finger leave.
Task<> Lift(glm::vec2 position) {
    Application::Current().input->Feed(FingerSample{.position = position});
    co_await NextFrame();
}

// Calls `move` once a frame with the part of the time that has passed. The last call gets 1.
Task<> During(float seconds, std::function<void(float)> move) {
    const Clock& clock = Clock::Current();
    const double start = clock.GetUnscaledTime();
    for (float part = 0; part < 1;) {
        co_await NextFrame();
        part = std::min(1.f, static_cast<float>(clock.GetUnscaledTime() - start) / std::max(seconds, 0.001f));
        move(part);
    }
}

Task<> Move(glm::vec2 from, glm::vec2 to, float seconds) {
    Touch(from);
    co_await During(seconds, [=](float part) {
        if (from != to) Touch(glm::mix(from, to, part));
    });
}

Task<> Press(glm::vec2 from, glm::vec2 to, float seconds) {
    co_await Move(from, to, seconds);
    co_await Lift(to);
}

glm::vec2 FindPressable(const FingerScript& script, const Step& step) {
    const ShownElement element = GetShown(script, step);
    if (!element.pressable) script.Fail(step, "it can't be pressed");
    return element.position;
}

Task<> Tap(FingerScript& script, Step step) {
    const glm::vec2 place = FindPressable(script, step);
    co_await Press(place, place, TapSeconds);
}

Task<> TapIfThere(FingerScript& script, Step step) {
    if (const auto element = FindShown(script, step); element && element->pressable) co_await Tap(script, step);
}

// A press or a release in each frame, whatever becomes of the element meanwhile.
Task<> Hammer(FingerScript& script, Step step) {
    const glm::vec2 place = FindPressable(script, step);
    for (int tap = 0; tap < static_cast<int>(step.numbers[0]); ++tap) {
        Touch(place);
        co_await NextFrame();
        co_await Lift(place);
    }
}

Task<> Hold(FingerScript& script, Step step) {
    const glm::vec2 place = FindPressable(script, step);
    co_await Press(place, place, step.numbers[0]);
}

Task<> TapAt(FingerScript&, Step step) {
    const glm::vec2 place = ToScreen(step.numbers[0], step.numbers[1]);
    co_await Press(place, place, TapSeconds);
}

Task<> Drag(FingerScript&, Step step) {
    co_await Press(ToScreen(step.numbers[0], step.numbers[1]), ToScreen(step.numbers[2], step.numbers[3]),
                   step.numbers[4]);
}

// Two fingers lie to the left and to the right of a point, and their distance changes.
Task<> Pinch(FingerScript&, Step step) {
    const glm::vec2 middle = ToScreen(step.numbers[0], step.numbers[1]);
    glm::vec2 half{0};
    const auto spread = [&](float part) {
        half.x = std::lerp(step.numbers[2], step.numbers[3], part) / 2;
        Touch(middle - half);
        Touch(middle + half, 1);
    };
    spread(0);
    co_await During(step.numbers[4], spread);
    co_await NextFrame();
    Application::Current().input->Feed(FingerSample{.finger = 1, .position = middle + half});
    co_await Lift(middle - half);
}

Task<> TurnWheel(FingerScript&, Step step) {
    Application::Current().input->Feed(WheelSample{ToScreen(step.numbers[0], step.numbers[1]), {0, step.numbers[2]}});
    co_await NextFrame();
}

Task<> Aim(FingerScript&, Step step) { return AimAt(step.name, step.numbers[0]); }

Task<> PressKey(Key key) {
    for (const bool isDown : {true, false}) {
        Application::Current().input->Feed(KeySample{key, isDown});
        co_await NextFrame();
    }
}

Task<> Type(FingerScript& script, Step step) {
    co_await Tap(script, step);
    Application::Current().input->Feed(TextSample{step.text});
    co_await NextFrame();
}

Task<> Erase(FingerScript& script, Step step) {
    co_await Tap(script, step);
    const auto* field = Cast<TextInput>(Ui::Current().pointers->GetFocus());
    if (!field) script.Fail(step, "it is no field");
    for (int left = CountCharacters(field->GetText()); left > 0; --left) co_await PressKey(Key::Backspace);
}

Task<> PressFunctionKey(FingerScript& script, Step step) {
    const float number = step.numbers[0];
    if (number < 1 || number > 12) script.Fail(step, "the function keys are 1 to 12");
    const auto key = static_cast<Key>(static_cast<int>(Key::F1) + static_cast<int>(number) - 1);
    co_await PressKey(key);
}

// `part` is (0, 0) for the lower left corner of the rectangle and (1, 1) for the upper right one.
glm::vec2 ToPixels(const Transform& transform, glm::vec2 part) {
    const auto& rect = static_cast<const RectTransform&>(transform);
    const glm::vec3 point(glm::mix(rect.GetRect().min, rect.GetRect().max, part), 1);
    const glm::vec3 pixel = Canvas::FindAbove(rect.GetObject())->GetRoot().GetToPixels(rect) * point;
    return glm::vec2(pixel) / pixel.z;
}

// Swipes until the element is near the middle of its list, or the list has reached its end.
Task<> ScrollTo(FingerScript& script, Step step) {
    constexpr int MostSwipes = 100;
    constexpr float SwipeSeconds = 0.2f, RestSeconds = 0.4f;
    float lastWay = std::numeric_limits<float>::infinity();
    for (int swipe = 0; swipe < MostSwipes; ++swipe) {
        const auto found = FindActive(step.name);
        const auto* list = found.empty() ? nullptr : found[0]->GetComponentInParents<ScrollView>();
        if (!list) script.Fail(step, "it is in no list that scrolls");

        const int axis = list->ScrollsHorizontally() ? 0 : 1;
        const glm::vec2 middle = ToPixels(list->GetViewport(), glm::vec2(0.5f));
        const float reach = ToPixels(list->GetViewport(), glm::vec2(0.9f))[axis] - middle[axis];
        const float way = middle[axis] - ToPixels(found[0]->GetTransform(), glm::vec2(0.5f))[axis];
        if (std::abs(way) < reach / 2 || std::abs(way) > lastWay - 1) break;
        lastWay = std::abs(way);

        glm::vec2 to = middle;
        to[axis] += std::clamp(way, -reach, reach);
        co_await Move(middle, to, SwipeSeconds);
        co_await UnscaledSeconds(RestSeconds);  // A finger that rests before it lifts gives the list no swing.
        co_await Lift(to);
        co_await UnscaledSeconds(RestSeconds);
    }
    GetShown(script, step);
}

const Verbs verbs{
    {"tap", "n", Tap},
    {"tap-if-there", "n", TapIfThere},
    {"hammer", "n#", Hammer},
    {"hold", "n#", Hold},
    {"tap-at", "##", TapAt},
    {"drag", "#####", Drag},
    {"pinch", "#####", Pinch},
    {"wheel", "###", TurnWheel},
    {"aim", "n#", Aim},
    {"type", "nt", Type},
    {"erase", "n", Erase},
    {"scroll-to", "n", ScrollTo},
    {"function-key", "#", PressFunctionKey},
};

}  // namespace

Task<> TapPixel(glm::vec2 pixel) { return Press(pixel, pixel, TapSeconds); }

// The finger moves like that of a player who looks at the target: the farther away it is, the faster.
Task<> AimAt(std::string name, float seconds) {
    constexpr float Haste = 0.04f;  // of the distance, in a frame
    constexpr float Near = 1;       // pixels
    const Clock& clock = Clock::Current();
    const glm::vec2 size = Application::Current().screen.size;
    const double end = clock.GetUnscaledTime() + seconds;
    glm::vec2 finger = size / 2.f;
    Touch(finger);
    for (int steady = 0; steady < 10 && clock.GetUnscaledTime() < end;) {
        co_await EndOfFrame();
        const SceneObject* thing = Scenes::Current().FindObject(name);
        const Camera* camera = Camera::GetMain();
        if (!thing || !camera) continue;
        const glm::vec2 way = glm::vec2(camera->WorldToScreen(thing->GetTransform().GetPosition())) - size / 2.f;
        steady = glm::length(way) < Near ? steady + 1 : 0;
        finger = glm::clamp(finger + way * Haste, glm::vec2(0), size);
        Touch(finger);
    }
    co_await Lift(finger);
}

}  // namespace playtest
