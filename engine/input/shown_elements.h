#pragma once
// What a player sees and can press, asked by name: the UI answers, finger scripts ask.
#include <glm/vec2.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class SceneObject;

struct ShownElement {
    std::string path;          // from the root of its scene: "Canvas/HomeScreen/Play"
    glm::vec2 position{0, 0};  // where a finger would press it, in screen pixels from the lower left corner
    bool pressable = false;    // a finger at `position` reaches it, and it takes the press
    std::string text;          // its own, or that of the labels in it, in order, with a space between
    const SceneObject* object = nullptr;
};

class IShownElements {
public:
    virtual ~IShownElements() = default;

    // The element that is on the screen now and has this name, or whose path ends with it ("HomeScreen/Play"). Of
    // several, the first that can be pressed, or else the first; none when it is not shown: inactive, transparent
    // or outside the screen.
    virtual std::optional<ShownElement> FindShown(std::string_view name) = 0;

    // All that can be pressed or shows a text, from front to back: what a failed script tells that it saw.
    virtual std::vector<ShownElement> ListShown() = 0;
};

// Whether an element of this path is meant by `name`.
inline bool IsNamed(std::string_view path, std::string_view name) {
    return path.ends_with(name) && (path.size() == name.size() || path[path.size() - name.size() - 1] == '/');
}

}  // namespace engine
