/*
 * Builds a binary tree of boxes by halving the items at their median, and keeps it valid when
 * single boxes change. Build fills the nodes through Split, and Move later reaches an item's leaf
 * through _leaves and repairs the boxes above it. Move therefore needs an item that the last Build
 * knew.
 */
#include "engine/physics/bounds_tree.h"

#include <algorithm>

namespace engine {

void BoundsTree::Build(std::span<const Bounds> items) {
    _nodes.clear();
    _leaves.assign(items.size(), 0);
    if (items.empty()) return;
    std::vector<Place> order;
    order.reserve(items.size());
    for (const Bounds& bounds : items) order.push_back({bounds.min + bounds.max, static_cast<int>(order.size())});
    // Each of n items has a leaf, and n - 1 nodes join them: 5 items take 9 nodes.
    _nodes.reserve(items.size() * 2 - 1);
    _nodes.push_back({{}, 0, -1});
    Split(0, order, items);
}

void BoundsTree::Split(int node, std::span<Place> items, std::span<const Bounds> bounds) {
    if (items.size() == 1) {
        const int item = items[0].item;
        _nodes[node].bounds = bounds[item];
        // The complement of an item is negative even for item 0, which becomes -1, so it can't be
        // taken for a child.
        _nodes[node].first = ~item;
        _leaves[item] = node;
        return;
    }
    Bounds places;
    for (const Place& place : items) places.Include(place.position);
    const vec3 size = places.Size();
    const int axis = size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
    const auto middle = items.size() / 2;
    std::nth_element(items.begin(), items.begin() + middle, items.end(), [axis](const Place& a, const Place& b) {
        const float left = a.position[axis], right = b.position[axis];
        // The item number settles ties, so equal positions still have a definite order.
        return left < right || (left == right && a.item < b.item);
    });
    const int first = static_cast<int>(_nodes.size());
    _nodes[node].first = first;
    _nodes.push_back({{}, 0, node});
    _nodes.push_back({{}, 0, node});
    Split(first, items.first(middle), bounds);
    Split(first + 1, items.subspan(middle), bounds);
    _nodes[node].bounds = _nodes[first].bounds;
    _nodes[node].bounds.Include(_nodes[first + 1].bounds);
}

void BoundsTree::Move(int item, const Bounds& bounds) {
    int node = _leaves[item];
    _nodes[node].bounds = bounds;
    // Joining both children anew lets a box shrink as well as grow. The root's parent is -1, which
    // ends the climb.
    while ((node = _nodes[node].parent) >= 0) {
        const int first = _nodes[node].first;
        _nodes[node].bounds = _nodes[first].bounds;
        _nodes[node].bounds.Include(_nodes[first + 1].bounds);
    }
}

}  // namespace engine
