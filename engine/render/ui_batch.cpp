/*
 * Gathers triangles into one array of vertices and one of indices, with draws that each cover a
 * gapless stretch of the indices. The indices of a piece are shifted by the number of vertices
 * before it, so they count from the start of the batch.
 */
#include "engine/render/ui_batch.h"

#include "engine/render/material.h"
#include "engine/render/texture.h"

namespace engine {

void UiBatch::Clear() {
    _vertices.clear();
    _indices.clear();
    _draws.clear();
}

void UiBatch::Add(const Look& look, std::span<const UiVertex> vertices, std::span<const uint16_t> indices) {
    if (indices.empty()) return;
    // Only the last draw can be joined, since joining an earlier one would change the order: looks
    // A, A, B, A give three draws.
    if (_draws.empty() || _draws.back().look != look) _draws.push_back({look, uint32_t(_indices.size()), 0});
    _draws.back().indexCount += uint32_t(indices.size());

    const uint32_t first = uint32_t(_vertices.size());
    _vertices.insert(_vertices.end(), vertices.begin(), vertices.end());
    for (const uint16_t index : indices) _indices.push_back(first + index);
}

void UiBatch::AddRectangle(const Look& look, glm::vec2 min, glm::vec2 max, glm::vec2 uvMin, glm::vec2 uvMax,
                           ColorBytes color) {
    const UiVertex corners[] = {{min, uvMin, color},
                                {{min.x, max.y}, {uvMin.x, uvMax.y}, color},
                                {max, uvMax, color},
                                {{max.x, min.y}, {uvMax.x, uvMin.y}, color}};
    // Both triangles share the diagonal from `min` to `max`.
    const uint16_t indices[] = {0, 1, 2, 0, 2, 3};
    Add(look, corners, indices);
}

}  // namespace engine
