#include "engine/physics/bounds_tree.h"

#include <algorithm>
#include <numeric>

namespace engine {

void BoundsTree::Build(std::span<const Bounds> items) {
    _nodes.clear();
    _leaves.assign(items.size(), 0);
    if (items.empty()) return;
    std::vector<int> order(items.size());
    std::iota(order.begin(), order.end(), 0);
    _nodes.reserve(items.size() * 2 - 1);
    _nodes.push_back({{}, 0, -1});
    Split(0, order, items);
}

void BoundsTree::Split(int node, std::span<int> items, std::span<const Bounds> bounds) {
    Bounds centers;
    for (const int item : items) {
        _nodes[node].bounds.Include(bounds[item]);
        centers.Include(bounds[item].Center());
    }
    if (items.size() == 1) {
        _nodes[node].first = ~items[0];
        _leaves[items[0]] = node;
        return;
    }
    const vec3 size = centers.Size();
    const int axis = size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
    const auto middle = items.size() / 2;
    std::nth_element(items.begin(), items.begin() + middle, items.end(), [&](int a, int b) {
        const float left = bounds[a].min[axis] + bounds[a].max[axis], right = bounds[b].min[axis] + bounds[b].max[axis];
        return left < right || (left == right && a < b);
    });
    const int first = static_cast<int>(_nodes.size());
    _nodes[node].first = first;
    _nodes.push_back({{}, 0, node});
    _nodes.push_back({{}, 0, node});
    Split(first, items.first(middle), bounds);
    Split(first + 1, items.subspan(middle), bounds);
}

void BoundsTree::Move(int item, const Bounds& bounds) {
    int node = _leaves[item];
    _nodes[node].bounds = bounds;
    while ((node = _nodes[node].parent) >= 0) {
        const int first = _nodes[node].first;
        _nodes[node].bounds = _nodes[first].bounds;
        _nodes[node].bounds.Include(_nodes[first + 1].bounds);
    }
}

}  // namespace engine
