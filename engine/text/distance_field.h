#pragma once
// Draws a filled outline as a picture of distances: 128 on the border, more inside, less outside. Such a picture stays
// sharp at every size and gives outlines and soft shadows for free.
#include <cstdint>
#include <glm/vec2.hpp>
#include <span>
#include <vector>

namespace engine {

struct OutlineEdge {
    glm::vec2 from, to;  // pixels from the picture's lower left corner
};

// `edges` form closed contours; what they wind around is inside. `spread` is the distance in pixels at which the values
// reach 0 and 255; `growth` moves the border outwards by so many pixels. Rows run upwards.
std::vector<uint8_t> DrawDistances(std::span<const OutlineEdge> edges, int width, int height, float spread,
                                   float growth = 0);

}  // namespace engine
