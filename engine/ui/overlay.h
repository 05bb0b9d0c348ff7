#pragma once
// An overlay lies over all canvases without being part of one. It draws itself and reads the fingers itself. `Ui` keeps
// those fingers from the elements below it, and tells finger scripts what it shows.
#include <vector>

#include "engine/input/shown_elements.h"

namespace engine {

struct IOverlay {
    virtual ~IOverlay() = default;
    virtual bool Covers(glm::vec2 screenPoint) const = 0;
    virtual std::vector<ShownElement> ListShown() const = 0;
};

}  // namespace engine
