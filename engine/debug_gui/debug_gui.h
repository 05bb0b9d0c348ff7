#pragma once
// The controls of a DebugPanel: Dear ImGui on our own renderer and input, with sizes for fingers. It works without a
// screen too. Each panel has its own context, and so its own scale.
//
// Lengths are units of the panel, and places count from the screen's upper left corner. Controls stand below each other
// and are as wide as their area. Finger scripts find a control by its `name`, after those of the areas and groups around
// it: "Panel/Houses/Original".
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/render/ui_batch.h"
#include "engine/ui/overlay.h"
#include "engine/ui/rect.h"

struct ImGuiContext;

namespace engine {

class Component;
class Ui;
struct FingerSample;
struct WheelSample;

class DebugGui : public IOverlay {
public:
    using Body = std::function<void()>;
    struct Place {
        glm::vec2 corner, size;
    };
    static constexpr float ControlHeight = 44;

    // The controls are seen, and take fingers, while their owner is enabled.
    explicit DebugGui(const Component& owner);
    ~DebugGui() override;

    // Runs one frame, in which `body` calls the functions below. `scale` is the pixels of one unit.
    void RunPass(float scale, const Body& body);
    // Whether the last pass had a press of a button or a checkbox.
    bool WasPressed() const { return _wasPressed; }

    // ---- areas

    Place GetSafeArea() const;
    // A bare area, and one with a background and a margin.
    void Area(const std::string& name, glm::vec2 corner, glm::vec2 size, const Body& body);
    void Box(const std::string& name, glm::vec2 corner, glm::vec2 size, const Body& body);
    // Takes the rest of its area, but for so many controls below it. A swipe, the wheel and its bar scroll it, and it
    // remembers its position.
    void ScrollView(int controlsBelow, const Body& body);
    // A group only adds its name to those of its controls.
    void Group(const std::string& name, const Body& body);
    // Whether the mouse, or the finger that moved last, is over an area that this pass has had so far.
    bool IsPointerOver() const;

    // ---- controls; those with a value return the new one in the frame in which it changes

    void Label(std::string_view name, const std::string& text);
    void Heading(const std::string& text);
    void Space(float height);
    bool Button(std::string_view name, const std::string& text, float height = ControlHeight);
    std::optional<bool> ToggleButton(const std::string& text, bool isOn);
    std::optional<bool> Checkbox(std::string_view name, const std::string& text, bool isOn);
    // One of several buttons is selected, or none when `selected` is no index. `height` is that of all rows together.
    std::optional<size_t> SelectionGrid(const std::string& name, std::span<const char* const> texts, size_t selected,
                                        size_t columns, float height = ControlHeight);
    std::optional<float> Slider(std::string_view name, float value, float min, float max, float height);

    bool Covers(glm::vec2 screenPoint) const override;
    std::vector<ShownElement> ListShown() const override;

private:
    enum class Gesture { Press, Swipe, Slide };

    void Take(const FingerSample& sample);
    void Take(const WheelSample& sample);
    void FitFont();
    void FeedInput();
    void FillBatch();
    void Window(const std::string& name, const Place& place, bool isBox, const Body& body);
    void FollowSwipe();
    bool LitButton(std::string_view name, const std::string& text, glm::vec2 size, bool isLit);
    std::string MakeLabel(const std::string& text);
    void ListLastControl(std::string_view name, const std::string& text, bool isPressable);
    glm::vec2 ToPixels(glm::vec2 place) const;
    Rect ToPixels(glm::vec2 upperLeft, glm::vec2 lowerRight) const;

    const Component& _owner;
    Ui& _ui;
    ImGuiContext* const _context;
    Subscriptions _subscriptions;
    float _scale = 1;
    float _fontPixels = 0;
    std::unique_ptr<Texture> _font;

    std::optional<int> _finger;         // the one that operates the controls
    std::optional<glm::vec2> _pointer;  // pixels
    bool _hovers = false;               // A mouse stays where it is after its release, while a finger is gone.
    float _wheelNotches = 0;
    Gesture _gesture = Gesture::Press;

    // What the last pass made.
    std::string _path;
    int _controlCount = 0;
    bool _wasPressed = false;
    std::vector<Rect> _areas;  // pixels
    std::vector<ShownElement> _shown;
    UiBatch _batch;
};

}  // namespace engine
