#pragma once
// How steps find what they name. A name is that of an object or the end of its path. Brackets choose among equal
// objects: "Card[2]/Buy" lies in the second card, "Card[Kestrel]/Buy" in the first card that shows this text.
#include <functional>
#include <optional>
#include <string>

#include "engine/scene/scene_object.h"
#include "playtest/script/finger_script.h"

namespace playtest {

// How long steps wait when they name no time, in seconds.
constexpr float UsualPatience = 20;

// The active objects of the user interface that have this name, in the order of their trees. They need not be seen.
std::vector<const SceneObject*> FindActive(std::string_view name);

// What the step names, if it is on the screen. Of several, the first that can be pressed, or else the first.
std::optional<ShownElement> FindShown(const FingerScript& script, const Step& step);
// The same, but the step fails without it.
ShownElement GetShown(const FingerScript& script, const Step& step);

// The first component of this class on or below what the step names. The step fails without one.
template <class T>
T& GetComponentOf(const FingerScript& script, const Step& step) {
    T* const component = GetShown(script, step).object->GetComponentInChildren<T>();
    if (!component) script.Fail(step, "it has no " + std::string(TypeOf<T>().name));
    return *component;
}

// Waits until `getObstacle` returns an empty text. After `seconds` the step fails with its last text.
Task<> WaitUntilClear(FingerScript& script, Step step, float seconds, std::function<std::string()> getObstacle);

}  // namespace playtest
