#pragma once
// Tells what a player sees and can press. The user interface implements it for finger scripts.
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
    bool pressable = false;    // A press at `position` reaches it and has an effect.
    std::string text;          // the texts of all labels on and below it, with spaces between them
    const SceneObject* object = nullptr;
};

class IShownElements {
public:
    virtual ~IShownElements() = default;

    // Finds the element on the screen that has this name, or whose path ends with it ("HomeScreen/Play"). Of several,
    // it returns the first that can be pressed, or else the first. An element that is inactive, transparent or outside
    // the screen isn't found.
    virtual std::optional<ShownElement> FindShown(std::string_view name) = 0;

    // Lists all that can be pressed or shows a text, from front to back. A failed script prints this.
    virtual std::vector<ShownElement> ListShown() = 0;
};

// True when `name` is the element's name or the end of its path.
inline bool IsNamed(std::string_view path, std::string_view name) {
    return path.ends_with(name) && (path.size() == name.size() || path[path.size() - name.size() - 1] == '/');
}

}  // namespace engine
