#pragma once
// Lets layout groups and fitters place their rectangles. This happens once a frame, and only for those that a change
// may have moved.
#include <vector>

#include "engine/ui/ui_component.h"

namespace engine {

class Layout {
public:
    // Call this after a change that may move or resize this rectangle or its children.
    void Request(RectTransform& rect);
    // Does all requested layout at once. Call it before you read positions right after a change.
    void Update();
    // Lays out this rectangle and the groups that depend on it at once, whether or not something has changed.
    void Rebuild(RectTransform& rect);

    // Returns the size that the components of a rectangle want, or 0 when none of them wants any.
    static WantedSize GetWantedSize(const RectTransform& rect, Axis axis);

private:
    static void Measure(RectTransform& rect, Axis axis);
    static void Arrange(RectTransform& rect, Axis axis);

    std::vector<Ref<RectTransform>> _waiting;
};

}  // namespace engine
