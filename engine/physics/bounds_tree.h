#pragma once
// A bounding volume hierarchy, which finds the few of many boxes that a ray or another box may touch. Items are
// numbered from 0. To move an item is cheap, but after many moves a new Build makes the searches faster.
#include <span>
#include <vector>

#include "engine/space/shapes.h"

namespace engine {

class BoundsTree {
public:
    void Build(std::span<const Bounds> items);
    void Move(int item, const Bounds& bounds);

    // Calls visit(item) for every box that a sphere of this radius (0: a ray) meets within `maxDistance`, roughly from
    // near to far. The visitor may shorten `maxDistance` as it goes.
    template <class Visit>
    void Along(const Ray& ray, float radius, const float& maxDistance, const Visit& visit) const;

    template <class Visit>
    void Touching(const Bounds& bounds, const Visit& visit) const;

private:
    struct Node {
        Bounds bounds;
        int32_t first;  // the first of the two neighbouring children, or ~item for a leaf
        int32_t parent;
    };
    static constexpr int MaxDepth = 40;  // Each level halves the items, so this is never reached.

    // Where an item lies, to sort by.
    struct Place {
        vec3 position;  // twice the middle of its bounds
        int item;
    };
    void Split(int node, std::span<Place> items, std::span<const Bounds> bounds);

    std::vector<Node> _nodes;
    std::vector<int> _leaves;  // the node of each item's leaf
};

template <class Visit>
void BoundsTree::Along(const Ray& ray, float radius, const float& maxDistance, const Visit& visit) const {
    if (_nodes.empty()) return;
    // The inverse stays finite for a ray along an axis, because 0 * infinity would be no number.
    vec3 inverse;
    for (int axis = 0; axis < 3; ++axis)
        inverse[axis] = 1 / (std::abs(ray.direction[axis]) < 1e-30f ? 1e-30f : ray.direction[axis]);
    const vec3 low = ray.origin + radius, high = ray.origin - radius;
    const auto enter = [&](const Node& node) {
        const vec3 a = (node.bounds.min - low) * inverse, b = (node.bounds.max - high) * inverse;
        const vec3 near = glm::min(a, b), far = glm::max(a, b);
        const float in = std::max(std::max(near.x, near.y), std::max(near.z, 0.f));
        const float out = std::min(std::min(far.x, far.y), std::min(far.z, maxDistance));
        return in <= out ? in : std::numeric_limits<float>::infinity();
    };

    struct Waiting {
        int node;
        float distance;
    };
    Waiting stack[MaxDepth];
    int count = 0;
    Waiting next{0, enter(_nodes[0])};
    while (true) {
        if (next.distance <= maxDistance && next.distance < std::numeric_limits<float>::infinity()) {
            const int first = _nodes[next.node].first;
            if (first >= 0) {
                Waiting near{first, enter(_nodes[first])}, far{first + 1, enter(_nodes[first + 1])};
                if (far.distance < near.distance) std::swap(near, far);
                if (far.distance < std::numeric_limits<float>::infinity()) stack[count++] = far;
                next = near;
                continue;
            }
            visit(~first);
        }
        if (count == 0) return;
        next = stack[--count];
    }
}

template <class Visit>
void BoundsTree::Touching(const Bounds& bounds, const Visit& visit) const {
    if (_nodes.empty()) return;
    int stack[MaxDepth];
    int count = 0;
    stack[count++] = 0;
    while (count > 0) {
        const Node& node = _nodes[stack[--count]];
        if (!node.bounds.Intersects(bounds)) continue;
        if (node.first < 0) {
            visit(~node.first);
        } else {
            stack[count++] = node.first + 1;
            stack[count++] = node.first;
        }
    }
}

}  // namespace engine
