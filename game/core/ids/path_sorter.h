#pragma once
// Orders things that are named by paths with slashes, folder by folder: "a", "a/c", "a-b", "b".
#include <algorithm>
#include <string>
#include <vector>

#include "game/core/utilities/collections.h"

namespace game {

class PathSorter {
public:
    // `pathOf` returns the path of an element. Elements with equal paths keep their order.
    template <class T, class PathOf>
    static std::vector<T> OrderedByPath(const std::vector<T>& list, const PathOf& pathOf) {
        return SortedBy(list, [&](const T& element) {
            // Whole paths compare as their segments do when the slash is the lowest character.
            std::string key(pathOf(element));
            std::ranges::replace(key, '/', '\0');
            return key;
        });
    }
    template <class T, class PathOf>
    static void SortByPath(std::vector<T>& list, const PathOf& pathOf) {
        list = OrderedByPath(list, pathOf);
    }
};

}  // namespace game
