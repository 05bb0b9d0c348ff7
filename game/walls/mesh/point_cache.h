#pragma once
#include <array>
#include <bit>
#include <cstdint>

#include "engine/space/math.h"
#include "game/names.h"

namespace game {

// Remembers a value for a few points. A block has several vertices at each point of its outline, on both of its faces.
template <class T>
class PointCache {
public:
    void Clear() { _used = 0; }

    T GetOr(const vec3& point, auto compute) {
        const auto bits = std::bit_cast<std::array<uint32_t, 3>>(point);
        const uint32_t slot = (bits[0] * 0x9E3779B1 + bits[1] * 0x85EBCA6B + bits[2] * 0xC2B2AE35) >> (32 - SlotBits);
        Entry& entry = _entries[slot];
        if (!(_used >> slot & 1) || entry.Point != point) entry = {point, compute()};
        _used |= uint64_t{1} << slot;
        return entry.Value;
    }

private:
    static constexpr int SlotBits = 6;

    struct Entry {
        vec3 Point{0};
        T Value{};
    };

    std::array<Entry, 1 << SlotBits> _entries;
    uint64_t _used = 0;  // a bit for each entry
};

}  // namespace game
