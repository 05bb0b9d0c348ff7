/*
 * Measures the letters of the labels in all scenes and describes those that don't fit their place.
 * ListCutTexts picks the labels that are shown and passes them to FindFault, which checks the size
 * and the line breaks and then climbs through the parents to compare the letters with the pictures
 * behind them, or with the screen if there is none. The first fault ends the search, so a label
 * adds at most one line. For scripts, `watch-texts` creates a TextWatch that repeats this while
 * the game runs and logs faults that last.
 */
#include "playtest/script/cut_texts.h"

#include <algorithm>
#include <limits>
#include <set>

#include "engine/application.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/utf8.h"
#include "engine/render/ui_batch.h"
#include "engine/scene/scenes.h"
#include "engine/tasks/waits.h"
#include "engine/ui/groups.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"
#include "playtest/script/finger_script.h"

namespace playtest {

using namespace engine;

namespace {

// What a text may stick out unnoticed, in units of the canvas.
constexpr float Slack = 3;
constexpr float SmallestReadable = 25;  // the size of a font

// The strokes of its letters, in the rectangle's space.
Rect GetInk(const Label& label) {
    constexpr float RoomForOutline = 10.0f / 64;  // em, which each letter's picture has around it
    constexpr float Infinity = std::numeric_limits<float>::infinity();
    // Starts inside out, so that the first vertex replaces both corners. Without any plain vertex
    // it stays so, and FindFault's test for empty ink is there for this case.
    Rect ink{glm::vec2(Infinity), glm::vec2(-Infinity)};
    for (const UiVertex& vertex : label.GetPicture().GetVertices()) {
        if (vertex.growth != 0 || vertex.softness != 0) continue;  // an outline or a shadow
        ink.min = glm::min(ink.min, vertex.position);
        ink.max = glm::max(ink.max, vertex.position);
    }
    // The quads are larger than the strokes, by an amount that grows with the font: 10 units on
    // each side at size 64, 5 at size 32.
    const float room = RoomForOutline * label.GetShownFontSize();
    return {ink.min + room, ink.max - room};
}

// `toBox` may turn or mirror the rectangle, so the corners are sorted again after it. The slack is
// then granted in the space of the box: in a box from 0 to 100, ink from -2 to 102 shrinks to 1
// and 99 and passes, while ink that starts at -4 still begins at -1 and fails.
bool IsWithin(const Label& label, const Rect& ink, const Rect& box, auto&& toBox) {
    const glm::vec2 a = toBox(label.GetRect(), ink.min), b = toBox(label.GetRect(), ink.max);
    return box.Contains(glm::min(a, b) + Slack) && box.Contains(glm::max(a, b) - Slack);
}

// A break shows as a drop in height between two neighbouring letters. `i` counts characters and
// not bytes, as GetPlaceOf needs it. `last` starts as a blank, so the place before the first
// character is never asked for.
bool IsBrokenInsideWord(const Label& label) {
    const std::string text = label.GetPlainText();
    std::string_view rest = text;
    char32_t last = ' ';
    for (int i = 0; !rest.empty(); ++i) {
        const char32_t code = TakeCharacter(rest);
        // Blanks, hyphens and most punctuation are no letters, and neither is anything from U+2000
        // on. Chinese and Japanese text may thus break between any two characters.
        const auto isLetter = [](char32_t c) { return (c >= '0' && c <= '9') || (c >= 'A' && c < 0x2000); };
        if (isLetter(last) && isLetter(code) && label.GetPlaceOf(i).y < label.GetPlaceOf(i - 1).y - 1) return true;
        last = code;
    }
    return false;
}

// Returns the end of a sentence that begins with the label, or an empty text when all is well.
std::string FindFault(const Label& label) {
    const Rect ink = GetInk(label);
    if (ink.IsEmpty()) return {};
    if (label.GetShownFontSize() < SmallestReadable) return "is too small to read";
    if (label.Wraps() && IsBrokenInsideWord(label)) return "is broken inside a word";
    bool hasPanel = false;
    std::string_view last;  // the name of the object below
    for (const SceneObject* above = &label.GetObject(); above; last = above->GetName(), above = above->GetParent()) {
        const auto* rect = Cast<RectTransform>(&above->GetTransform());
        if (!rect) break;
        // A mask ends the climb without a fault. Pictures between the label and the mask have been
        // tested by then, so a text that sticks out of its button in a scrolled list is still
        // found.
        if (const auto* mask = above->GetComponent<RectMask>(); mask && mask->IsActiveAndEnabled()) return {};
        const auto* image = above->GetComponent<Image>();
        // A picture that is off or fully transparent is no background that the player could see.
        if (!image || !image->IsActiveAndEnabled() || image->GetColor().a == 0) continue;
        auto toImage = [&](const RectTransform& from, glm::vec2 point) {
            return glm::vec2(rect->ToLocal(from.ToWorld({point, 0})));
        };
        // The panel is the nearest picture that holds the middle of the text. A popup's window must always hold it.
        const bool isPopup = last == "Content" && above->GetName() == "Window";
        // After the first panel only a popup's window is still compared. A text on a button in a
        // popup must therefore fit both the button and the window, but not a frame between them.
        const bool isPanel = !hasPanel && rect->GetRect().Contains(toImage(label.GetRect(), ink.GetCenter()));
        if (!isPopup && !isPanel) continue;
        if (!IsWithin(label, ink, rect->GetRect(), toImage)) return "runs out of " + above->GetName();
        hasPanel = true;
    }
    // A text on a panel isn't compared with the screen, even if the panel itself lies partly
    // outside.
    if (hasPanel) return {};
    const Rect screen{{0, 0}, glm::vec2(Application::Current().screen.size)};
    auto toScreen = [](const RectTransform& from, glm::vec2 point) { return from.LocalToScreen(point); };
    return IsWithin(label, ink, screen, toScreen) ? "" : "runs out of the screen";
}

// Looks twice a second, and logs as an error what it finds twice in a row: a text may fly in from outside the screen.
class TextWatch : public Component {
    REFLECTED(TextWatch, Component)
protected:
    void OnStart() override { StartSequence(Watch()); }

private:
    // Faults are compared as whole lines with path and text, so a label whose text changes between
    // two looks starts anew. One that is there at 0.5 s and at 1 s is logged at 1 s, and `_told`
    // keeps it from being logged again. Unscaled time lets the watch go on while the game's time
    // stands still.
    Task<> Watch() {
        for (std::vector<std::string> last;;) {
            co_await UnscaledSeconds(0.5f);
            std::vector<std::string> now = ListCutTexts();
            for (const std::string& fault : now)
                if (std::ranges::find(last, fault) != last.end() && _told.insert(fault).second)
                    Log::Error("[Texts] " + fault);
            last = std::move(now);
        }
    }

    std::set<std::string> _told;
};
REGISTER(TextWatch)

Task<> WatchTexts(FingerScript&, Step) {
    SceneObject& watch = SceneObject::Create("Text watch");
    watch.KeepAcrossScenes();
    watch.AddComponent<TextWatch>();
    co_return;
}

const Verbs verbs{{"watch-texts", "", WatchTexts}};

}  // namespace

std::vector<std::string> ListCutTexts() {
    std::vector<std::string> faults;
    for (const auto& scene : Scenes::Current().GetAll()) {
        for (const auto& root : scene->GetRoots()) {
            // The labels below are checked one by one, but an inactive root is skipped with its
            // whole tree.
            if (!root->IsActive()) continue;
            for (const Label* label : root->GetComponentsInChildren<Label>()) {
                if (!label->IsActiveAndEnabled() || !Ui::Current().Describe(label->GetObject())) continue;
                if (const std::string fault = FindFault(*label); !fault.empty())
                    faults.push_back(
                        Format("{0} \"{1}\" {2}", label->GetObject().GetPath(), label->GetPlainText(), fault));
            }
        }
    }
    return faults;
}

}  // namespace playtest
