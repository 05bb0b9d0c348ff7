/*
 * Suggests the nearest known name by edit distance, counted in half steps so that a wrong capital
 * weighs less than a wrong letter.
 */
#include "engine/base/similar.h"

#include <algorithm>
#include <cctype>
#include <numeric>

namespace engine {

namespace {

// How many letters have to be changed, added or left out; capitals count half.
size_t GetDistance(std::string_view a, std::string_view b) {
    std::vector<size_t> distances(b.size() + 1);  // in halves
    std::iota(distances.begin(), distances.end(), 0);
    for (size_t& distance : distances) distance *= 2;
    // One row of the table is enough: distances[i + 1] holds the previous row's value until it is
    // overwritten, and diagonal keeps the one before it.
    for (const char letter : a) {
        size_t diagonal = distances[0];
        distances[0] += 2;
        for (size_t i = 0; i < b.size(); ++i) {
            const bool isSame = std::tolower(letter) == std::tolower(b[i]);
            const size_t changed = diagonal + (letter == b[i] ? 0 : isSame ? 1 : 2);
            diagonal = distances[i + 1];
            distances[i + 1] = std::min({changed, distances[i] + 2, diagonal + 2});
        }
    }
    return distances.back() / 2;
}

}  // namespace

std::string DidYouMean(std::string_view name, const std::vector<std::string_view>& names) {
    std::string_view nearest;
    // The limit grows with the name: 12 letters give 12 / 4 + 2 = 5, so 4 is the furthest distance
    // accepted. On a tie the earlier name wins.
    size_t least = name.size() / 4 + 2;
    for (const std::string_view other : names) {
        const size_t distance = GetDistance(name, other);
        if (distance >= least) continue;
        least = distance;
        nearest = other;
    }
    return nearest.empty() ? "" : "; did you mean " + std::string(nearest) + "?";
}

}  // namespace engine
