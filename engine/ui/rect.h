/*
 * Holds a box as its two corners and answers questions about it, for code that picks x or y of a
 * vector by axis number.
 */
#pragma once
#include <glm/common.hpp>
#include <glm/vec2.hpp>

namespace engine {

template <class T>
class Fields;

enum class Axis : uint8_t { Horizontal = 0, Vertical = 1 };

// A rectangle along the axes; x right, y up.
struct Rect {
    glm::vec2 min{0}, max{0};

    glm::vec2 GetSize() const { return max - min; }
    glm::vec2 GetCenter() const { return (min + max) * 0.5f; }
    float GetWidth() const { return max.x - min.x; }
    float GetHeight() const { return max.y - min.y; }
    bool IsEmpty() const { return max.x <= min.x || max.y <= min.y; }
    bool Contains(glm::vec2 point) const {
        return point.x >= min.x && point.y >= min.y && point.x <= max.x && point.y <= max.y;
    }
    // Boxes that don't overlap give an inside-out one, which IsEmpty detects: 0 to 2 cut to 5 to 8
    // gives 5 to 2.
    Rect CutTo(const Rect& other) const { return {glm::max(min, other.min), glm::min(max, other.max)}; }

    friend bool operator==(const Rect&, const Rect&) = default;
    static void Describe(Fields<Rect>& fields);
};

}  // namespace engine
