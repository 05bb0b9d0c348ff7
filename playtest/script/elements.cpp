/*
 * Turns the names in steps into objects of the scenes and into elements on the screen. FindActive
 * starts at the roots of all scenes, and FindBelow works through the name bracket by bracket, with
 * Collect for the search and Choose for the choice. FindShown leaves names without brackets to the
 * elements of the script, and GetShown turns an empty result into a failed step. WaitUntilClear is
 * the shared way to wait for a condition frame by frame.
 */
#include "playtest/script/elements.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/numbers.h"
#include "engine/scene/scenes.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"

namespace playtest {

namespace {

using Objects = std::vector<const SceneObject*>;

// An inactive object hides everything below it. The cheap comparison with the object's own name
// comes first, so that a path is built only for likely matches. The search goes on below a match,
// and parents come before their children.
void Collect(const SceneObject& object, std::string_view name, Objects& found) {
    if (!object.IsActive()) return;
    if (Is<RectTransform>(&object.GetTransform()) && name.ends_with(object.GetName()) &&
        IsNamed(object.GetPath(), name))
        found.push_back(&object);
    for (const auto& child : object.GetChildren()) Collect(*child, name, found);
}

// `choice` is what stands in the brackets: a number from 1 on, or a text.
const SceneObject* Choose(const Objects& objects, std::string_view choice) {
    // Whatever reads as a number is a position, never a text: `[7]` means the seventh object even
    // if another one shows a 7. A number out of range chooses nothing.
    if (const auto number = ParseNumber(choice))
        return *number >= 1 && *number <= static_cast<double>(objects.size()) ? objects[ToInteger(*number) - 1]
                                                                              : nullptr;
    for (const SceneObject* object : objects)
        for (const Label* label : object->GetComponentsInChildren<Label>())
            if (label->GetPlainText() == choice) return object;
    return nullptr;
}

// In "Card[2]/Buy" the brackets are at 4 and 6, so "Card" is collected, "2" chooses the second,
// and the rest from 8 on, "Buy", is searched below that card alone. Without brackets both
// positions are `npos` and the whole name is collected.
Objects FindBelow(const Objects& roots, std::string_view name) {
    const size_t open = name.find('['), close = name.find(']', open);
    Objects found;
    for (const SceneObject* root : roots) Collect(*root, name.substr(0, open), found);
    if (close == name.npos) return found;

    const SceneObject* const chosen = Choose(found, name.substr(open + 1, close - open - 1));
    if (!chosen) return {};
    return close + 2 < name.size() ? FindBelow({chosen}, name.substr(close + 2)) : Objects{chosen};
}

}  // namespace

Objects FindActive(std::string_view name) {
    Objects roots;
    for (const auto& scene : Scenes::Current().GetAll())
        for (const auto& root : scene->GetRoots()) roots.push_back(root.get());
    return FindBelow(roots, name);
}

std::optional<ShownElement> FindShown(const FingerScript& script, const Step& step) {
    if (step.name.find('[') == step.name.npos) return script.GetElements().FindShown(step.name);
    for (const SceneObject* object : FindActive(step.name))
        if (auto element = Ui::Current().Describe(*object)) return element;
    return std::nullopt;
}

ShownElement GetShown(const FingerScript& script, const Step& step) {
    auto element = FindShown(script, step);
    if (!element) script.Fail(step, "it isn't on the screen");
    return *std::move(element);
}

// The condition is asked before the clock is, so it may already hold at once, and one that clears
// in the last frame still passes. With 0 seconds the first obstacle fails the step.
Task<> WaitUntilClear(FingerScript& script, Step step, float seconds, std::function<std::string()> getObstacle) {
    const double end = Clock::Current().GetUnscaledTime() + seconds;
    for (std::string obstacle = getObstacle(); !obstacle.empty(); obstacle = getObstacle()) {
        if (Clock::Current().GetUnscaledTime() >= end) script.Fail(step, Format("{0} after {1} s", obstacle, seconds));
        co_await EndOfFrame();
    }
}

}  // namespace playtest
