/*
 * Works in two passes. First each edge lowers the squared distance of the pixels near it and notes
 * where it crosses the centre lines of the rows. Then each row is walked from left to right,
 * adding up the crossings to a winding number that gives the distance its sign, and the result is
 * scaled to a byte.
 */
#include "engine/text/distance_field.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

namespace engine {

namespace {

// Where the row's line through the pixel centres enters and leaves the shape.
struct Crossing {
    float x;
    int direction;
};

}  // namespace

std::vector<uint8_t> DrawDistances(std::span<const OutlineEdge> edges, int width, int height, float spread,
                                   float growth) {
    // Pixels farther away end as 0 or 255 anyway and keep this distance: with spread 10 and growth
    // 0, 11 pixels outside gives 128 - 140.25, clamped to 0.
    const float reach = spread + std::abs(growth) + 1;
    std::vector<float> nearest(size_t(width) * height, reach * reach);  // squared distance to the outline
    std::vector<std::vector<Crossing>> crossings(height);

    for (const auto& [from, to] : edges) {
        const glm::vec2 along = to - from;
        const float lengthSquared = glm::dot(along, along);
        if (lengthSquared == 0) continue;
        const int left = std::max(0, int(std::floor(std::min(from.x, to.x) - reach)));
        const int right = std::min(width, int(std::ceil(std::max(from.x, to.x) + reach)));
        const int bottom = std::max(0, int(std::floor(std::min(from.y, to.y) - reach)));
        const int top = std::min(height, int(std::ceil(std::max(from.y, to.y) + reach)));
        for (int y = bottom; y < top; ++y) {
            const float py = float(y) + 0.5f - from.y;
            float* row = &nearest[size_t(y) * width];
            for (int x = left; x < right; ++x) {
                const float px = float(x) + 0.5f - from.x;
                const float t = std::clamp((px * along.x + py * along.y) / lengthSquared, 0.f, 1.f);
                const float dx = px - along.x * t, dy = py - along.y * t;
                row[x] = std::min(row[x], dx * dx + dy * dy);
            }
            const float center = float(y) + 0.5f;
            // A corner exactly on the centre line must not count twice: at 2.5, an edge from 1 to
            // 2.5 doesn't cross, the next from 2.5 to 4 does. Level edges never pass this test, so
            // along.y isn't 0 below.
            if ((from.y <= center) != (to.y <= center))
                crossings[y].push_back({from.x + along.x * (center - from.y) / along.y, to.y > from.y ? 1 : -1});
        }
    }

    std::vector<uint8_t> pixels(nearest.size());
    for (int y = 0; y < height; ++y) {
        auto& row = crossings[y];
        std::ranges::sort(row, {}, &Crossing::x);
        int winding = 0;
        size_t next = 0;
        for (int x = 0; x < width; ++x) {
            while (next < row.size() && row[next].x <= float(x) + 0.5f) winding += row[next++].direction;
            const float distance = std::sqrt(nearest[size_t(y) * width + x]);
            // A hole that runs against its outer contour brings the winding from 1 back to 0,
            // which is outside.
            const float inside = (winding ? distance : -distance) + growth;
            pixels[size_t(y) * width + x] = uint8_t(std::clamp(128 + inside / spread * 127.5f, 0.f, 255.f));
        }
    }
    return pixels;
}

}  // namespace engine
