#pragma once
// Keeps rectangles in the places that layout groups and fitters give them: once a frame, and only those below something
// that changed.
#include <vector>

#include "engine/ui/ui_component.h"

namespace engine {

class Layout {
public:
    // Something that matters for the place or size of this rectangle or of its children has changed.
    void Request(RectTransform& rect);
    // All that was requested, at once. Reading positions right after a change needs it.
    void Update();
    // This rectangle and the groups that hang together with it, at once, whether or not something changed.
    void Rebuild(RectTransform& rect);

    // What the components of a rectangle want together; 0 where none cares.
    static WantedSize GetWantedSize(const RectTransform& rect, Axis axis);

private:
    static void Measure(RectTransform& rect, Axis axis);
    static void Arrange(RectTransform& rect, Axis axis);

    std::vector<Ref<RectTransform>> _waiting;
};

}  // namespace engine
