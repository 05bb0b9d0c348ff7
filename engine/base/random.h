#pragma once
// Random numbers that can be repeated: one seed gives the same numbers on every machine.
#include <cstdint>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <utility>

namespace engine {

// One sequence of random numbers. What must look the same each time, such as a wall, has a stream of its own.
class RandomStream {
public:
    // Streams with the same seed but different numbers are independent.
    explicit RandomStream(uint64_t seed, uint64_t number = 0);

    float Value() { return Range(0.f, 1.f); }  // from 0 to 1, both included
    double Fraction();                         // from 0 up to 1, without 1
    float Range(float min, float max);         // both included
    int Range(int min, int max);               // without max; min where the two are equal
    uint64_t Bits();                           // 64 of them

    glm::vec2 InsideUnitCircle();
    glm::vec3 InsideUnitSphere();
    glm::vec3 OnUnitSphere();

    // `list` is a non-empty list.
    template <class List>
    auto& Pick(List& list) {
        return list[Range(0, static_cast<int>(list.size()))];
    }
    template <class List>
    void Shuffle(List& list) {
        for (int n = static_cast<int>(list.size()); n > 1; --n) std::swap(list[Range(0, n)], list[n - 1]);
    }

private:
    uint32_t Next();

    uint64_t _state = 0;
    uint64_t _step;
};

// The random numbers of a run. Shuffles, ids and mere looks such as sparks have their own streams, so that one more
// spark changes no duel.
class Random : public RandomStream {
public:
    static Random& Current();  // the current application's

    explicit Random(uint64_t seed) : RandomStream(seed), shuffles(seed, 1), ids(seed, 2), looks(seed, 3) {}

    RandomStream shuffles;
    RandomStream ids;
    RandomStream looks;
};

}  // namespace engine
