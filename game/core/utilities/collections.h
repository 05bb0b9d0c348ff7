#pragma once
// Operations on lists and maps that the standard library lacks.
#include <algorithm>
#include <numeric>
#include <stdexcept>
#include <unordered_set>
#include <utility>
#include <vector>

#include "engine/base/map.h"
#include "engine/base/random.h"
#include "engine/base/type.h"
#include "game/names.h"

namespace game {

// The elements at 0, step, 2 * step, ...
template <class T>
std::vector<T> Every(const std::vector<T>& list, size_t step) {
    std::vector<T> found;
    for (size_t i = 0; i < list.size(); i += step) found.push_back(list[i]);
    return found;
}

// Returns the first object of exactly this class, and throws when there is none. The list holds pointers to objects.
template <class T, class TList>
T& FirstOfType(const TList& list) {
    for (const auto& object : list)
        if (&object->GetType() == &TypeOf<T>()) return static_cast<T&>(*object);
    throw std::out_of_range("the list has no " + std::string(TypeOf<T>().name));
}

// Takes out the first element, and throws when there is none.
template <class T>
T SnatchFirst(std::vector<T>& list) {
    T first = std::move(list.at(0));
    list.erase(list.begin());
    return first;
}

template <class T>
T SnatchFirst(std::unordered_set<T>& set) {
    if (set.empty()) throw std::out_of_range("the set is empty");
    return std::move(set.extract(set.begin()).value());
}

// Takes out a random element, or returns a default value when there is none.
template <class T>
T SnatchRandom(std::vector<T>& list) {
    if (list.empty()) return T();
    const auto place = list.begin() + Random::Current().Range(0, static_cast<int>(list.size()));
    T taken = std::move(*place);
    list.erase(place);
    return taken;
}

// Sorts by what `key` returns for each element, the smallest first. Equal elements keep their order.
template <class T, class Key>
std::vector<T> SortedBy(const std::vector<T>& list, const Key& key) {
    std::vector<std::pair<decltype(key(list[0])), size_t>> order;
    for (const T& element : list) order.emplace_back(key(element), order.size());
    std::ranges::sort(order);
    std::vector<T> sorted;
    sorted.reserve(list.size());
    for (const auto& [value, index] : order) sorted.push_back(list[index]);
    return sorted;
}

// 0, 1, ..., count - 1
inline std::vector<int> GenerateNumsArray(int count) {
    std::vector<int> numbers(count);
    std::iota(numbers.begin(), numbers.end(), 0);
    return numbers;
}
inline std::vector<int> GenerateShuffledNumsArray(int count) {
    std::vector<int> numbers = GenerateNumsArray(count);
    Random::Current().shuffles.Shuffle(numbers);
    return numbers;
}

// Draws a key in proportion to its weight, and returns -1 when all weights are 0.
inline int GetRandomDictionaryKey(const Map<int, int>& weights) {
    int64_t total = 0;
    for (const auto& [key, weight] : weights) total += weight;
    if (!std::in_range<int>(total)) throw std::overflow_error("the sum of the weights has more than 32 bits");
    int draw = Random::Current().Range(0, static_cast<int>(total));
    for (const auto& [key, weight] : weights) {
        if (draw < weight) return key;
        draw -= weight;
    }
    return -1;
}

}  // namespace game
