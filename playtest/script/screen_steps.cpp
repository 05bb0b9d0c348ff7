// The steps in which the player looks at the screen.
#include "engine/base/format.h"
#include "engine/content/content.h"
#include "engine/content/palette.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/scenes.h"
#include "engine/tasks/waits.h"
#include "engine/ui/image.h"
#include "engine/ui/sprite.h"
#include "playtest/script/elements.h"

namespace playtest {
namespace {

// The number is optional in verbs that take "n?", so the list may be empty: "wait-for Home/Play"
// uses the usual patience, "wait-for Home/Play 5" uses 5.
float GetPatience(const Step& step) { return step.numbers.empty() ? UsualPatience : step.numbers[0]; }

// Each of these returns an empty text when all is well.

std::string WhyNotPressable(const std::optional<ShownElement>& element) {
    // A missing element is told apart from a blocked one, and must be ruled out before `pressable`
    // can be read.
    return !element ? "it isn't on the screen" : element->pressable ? "" : "it can't be pressed";
}

std::string WhyNotGone(const std::optional<ShownElement>& element) {
    return element ? element->path + " is on the screen" : "";
}

// The text must match exactly, including case and spaces. A missing element gives a reason too, so
// a wait for a text also waits for its element.
std::string WhyNotText(const std::optional<ShownElement>& element, const std::string& text) {
    if (!element) return "it isn't on the screen";
    return element->text == text ? "" : Format("its text is \"{0}\"", element->text);
}

Task<> Wait(FingerScript&, Step step) { co_await UnscaledSeconds(step.numbers[0]); }

Task<> WaitFor(FingerScript& script, Step step) {
    // The condition looks the element up anew at each call, since it may appear, vanish or change
    // during the wait. The references it captures stay valid because `step` lives in this
    // coroutine until the wait is over.
    co_await WaitUntilClear(script, step, GetPatience(step), [&] { return WhyNotPressable(FindShown(script, step)); });
}

// Searches the scene by name rather than the shown elements, so the thing needs no place on the
// screen.
Task<> WaitThing(FingerScript& script, Step step) {
    co_await WaitUntilClear(script, step, GetPatience(step),
                            [&] { return Scenes::Current().FindObject(step.name) ? "" : "it isn't in the scene"; });
}

Task<> WaitShown(FingerScript& script, Step step) {
    // Unlike wait-for, this is content with an element that can't be pressed.
    co_await WaitUntilClear(script, step, GetPatience(step),
                            [&] { return FindShown(script, step) ? "" : "it isn't on the screen"; });
}

Task<> WaitGone(FingerScript& script, Step step) {
    co_await WaitUntilClear(script, step, GetPatience(step), [&] { return WhyNotGone(FindShown(script, step)); });
}

// The text takes the rest of the line, which leaves no room for a number, so the patience is
// fixed.
Task<> WaitText(FingerScript& script, Step step) {
    co_await WaitUntilClear(script, step, UsualPatience,
                            [&] { return WhyNotText(FindShown(script, step), step.text); });
}

// The element itself isn't needed. The call is made for the failure it raises when nothing is
// shown.
Task<> Expect(FingerScript& script, Step step) {
    GetShown(script, step);
    co_return;
}

// Looks once, at this moment. An element that is still on its way out fails here, while wait-gone
// gives it time.
Task<> ExpectNot(FingerScript& script, Step step) {
    if (const std::string why = WhyNotGone(FindShown(script, step)); !why.empty()) script.Fail(step, why);
    co_return;
}

Task<> ExpectText(FingerScript& script, Step step) {
    if (const std::string why = WhyNotText(FindShown(script, step), step.text); !why.empty()) script.Fail(step, why);
    co_return;
}

// The element must be shown and yet not pressable, so a missing one doesn't count as blocked.
Task<> ExpectBlocked(FingerScript& script, Step step) {
    if (GetShown(script, step).pressable) script.Fail(step, "it can be pressed");
    co_return;
}

// Counts active objects, whether or not FindShown would find them. A count of 0 is allowed, and a
// number with a fraction never matches.
Task<> ExpectCount(FingerScript& script, Step step) {
    const size_t count = FindActive(step.name).size();
    if (static_cast<float>(count) != step.numbers[0]) script.Fail(step, Format("there are {0}", count));
    co_return;
}

// An inactive part counts as missing. The reason depends on `thing`, so the message says which of
// the two names wasn't found.
Task<> ExpectPart(FingerScript& script, Step step) {
    const SceneObject* thing = Scenes::Current().FindObject(step.name);
    const SceneObject* part = thing ? thing->FindBelow(step.text) : nullptr;
    if (!part || !part->IsActive()) script.Fail(step, thing ? "it has no such part" : "it isn't in the scene");
    co_return;
}

// Compares addresses: the image must hold the very object that Load returns for this path, and a
// sprite with equal content but another address fails.
Task<> ExpectSprite(FingerScript& script, Step step) {
    if (GetComponentOf<Image>(script, step).GetSprite() != &Content::Load<Sprite>(step.text))
        script.Fail(step, "it shows another sprite");
    co_return;
}

// The colour must equal the palette's entry exactly, with no tolerance, so one that is still
// fading fails.
Task<> ExpectColor(FingerScript& script, Step step) {
    const Color& color = GetComponentOf<Graphic>(script, step).GetColor();
    if (color != Palette::Find(step.text))
        script.Fail(step, Format("its colour is {0} {1} {2} {3}", color.r, color.g, color.b, color.a));
    co_return;
}

// The fill may be off by 0.01: for an expected 0.5, 0.495 passes and 0.52 fails.
Task<> ExpectFill(FingerScript& script, Step step) {
    constexpr float Tolerance = 0.01f;
    const float fill = GetComponentOf<Image>(script, step).GetFillAmount();
    if (std::abs(fill - step.numbers[0]) > Tolerance) script.Fail(step, Format("it is filled to {0}", fill));
    co_return;
}

// The script has room for one loop start only, so loops can't be nested.
Task<> Repeat(FingerScript& script, Step) {
    script.BeginLoop();
    co_return;
}

// The order of the two tests matters, because TryRepeatLoop moves the script back. Once the
// element is shown it isn't called, and the script goes on behind the loop. Otherwise the loop
// runs again until its seconds are used up, and then the step fails. Time is looked at only here,
// so a turn that has begun is played to its end.
Task<> RepeatUntil(FingerScript& script, Step step) {
    if (!FindShown(script, step) && !script.TryRepeatLoop(step.numbers[0])) script.Fail(step, "it isn't on the screen");
    co_return;
}

// Works like RepeatUntil, but a shown element that is blocked keeps the loop going. The failure
// gives the reason found in the last turn.
Task<> RepeatUntilPressable(FingerScript& script, Step step) {
    const std::string why = WhyNotPressable(FindShown(script, step));
    if (!why.empty() && !script.TryRepeatLoop(step.numbers[0])) script.Fail(step, why);
    co_return;
}

Task<> Picture(FingerScript& script, Step step) {
    // An empty std::function throws when called, so a host without pictures is caught here with a
    // message that names the step.
    if (!script.GetHost().takePicture) script.Fail(step, "only the program itself takes pictures");
    script.GetHost().takePicture(step.text);
    co_return;
}

const Verbs verbs{
    {"wait", "#", Wait},
    {"wait-for", "n?", WaitFor},
    {"wait-shown", "n?", WaitShown},
    {"wait-gone", "n?", WaitGone},
    {"wait-thing", "n?", WaitThing},
    {"wait-text", "nt", WaitText},
    {"expect", "n", Expect},
    {"expect-not", "n", ExpectNot},
    {"expect-text", "nt", ExpectText},
    {"expect-blocked", "n", ExpectBlocked},
    {"expect-count", "n#", ExpectCount},
    {"expect-part", "nt", ExpectPart},
    {"expect-sprite", "nt", ExpectSprite},
    {"expect-color", "nt", ExpectColor},
    {"expect-fill", "n#", ExpectFill},
    {"repeat", "", Repeat},
    {"until", "n#", RepeatUntil},
    {"until-pressable", "n#", RepeatUntilPressable},
    {"picture", "t", Picture},
};

}  // namespace
}  // namespace playtest
