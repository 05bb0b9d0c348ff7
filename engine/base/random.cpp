/*
 * Draws repeatable random numbers. Next advances the 64-bit state and the other draws are built on
 * it: a float takes one step, Bits, Fraction and an int take two. The three shape functions draw
 * again until a point fits, so how far they advance the stream depends on the numbers drawn.
 */
#include "engine/base/random.h"

#include <cmath>

#include "engine/application.h"

// A machine that multiplies and adds in one step would round differently.
#pragma clang fp contract(off)

namespace engine {

namespace {
float SquaredLength(const glm::vec3& v) { return v.x * v.x + v.y * v.y + v.z * v.z; }
}  // namespace

Random& Random::Current() { return *Application::Current().random; }

// Permuted congruential generator (M. E. O'Neill, 2014): 64 bits of state, 32 of output; an odd step selects the
// stream.
RandomStream::RandomStream(uint64_t seed, uint64_t number) : _step(number << 1 | 1) {
    Next();
    _state += seed;
    Next();
}

uint32_t RandomStream::Next() {
    const uint64_t old = _state;
    _state = old * 6364136223846793005u + _step;
    const auto mixed = static_cast<uint32_t>((old >> 18 ^ old) >> 27);
    const auto turn = static_cast<uint32_t>(old >> 59);
    // Where turn is 0 the left shift is 0 as well; written as 32 - turn it would be 32, which is
    // undefined for 32 bits.
    return mixed >> turn | mixed << (-turn & 31);
}

uint64_t RandomStream::Bits() {
    // A statement of its own fixes which step gives the high half; within one expression the order
    // of two calls is open.
    const uint64_t high = Next();
    return high << 32 | Next();
}

double RandomStream::Fraction() { return static_cast<double>(Bits() >> 11) * 0x1p-53; }

float RandomStream::Range(float min, float max) {
    const double part = Next() / 4294967295.0;
    return static_cast<float>(min * (1 - part) + max * part);
}

int RandomStream::Range(int min, int max) {
    // The difference of two ints can exceed an int, hence 64 bits. Range(3, 0) has span -3, so
    // part is 0, -1 or -2 and the result 3, 2 or 1.
    const int64_t span = static_cast<int64_t>(max) - min;
    const auto part = static_cast<int64_t>(Fraction() * static_cast<double>(span));  // towards min, also backwards
    return static_cast<int>(min + part);
}

glm::vec2 RandomStream::InsideUnitCircle() {
    glm::vec2 point;
    do {
        point.x = Range(-1.f, 1.f);
        point.y = Range(-1.f, 1.f);
    } while (point.x * point.x + point.y * point.y > 1);
    return point;
}

glm::vec3 RandomStream::InsideUnitSphere() {
    glm::vec3 point;
    do {
        point.x = Range(-1.f, 1.f);
        point.y = Range(-1.f, 1.f);
        point.z = Range(-1.f, 1.f);
    } while (SquaredLength(point) > 1);
    return point;
}

glm::vec3 RandomStream::OnUnitSphere() {
    glm::vec3 point;
    do point = InsideUnitSphere();
    while (SquaredLength(point) < 0.01f);
    return point / std::sqrt(SquaredLength(point));
}

}  // namespace engine
