#pragma once
// A map that keeps the order in which keys were added: saves, content and events walk it in that order.
//
//     Map<std::string, int> counts;
//     counts["plank"] += 1;
//     if (const int* count = counts.Find("nail")) ...
//     for (const auto& [key, value] : counts) ...
//
// Functions that the standard containers also have keep their standard names. References to values stay valid until the
// next key is added or removed.
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Keys are compared with == and hashed with std::hash, unless this template is specialised for their type.
template <class K>
struct MapKeys {
    using Argument = const K&;
    static size_t Hash(const K& key) { return std::hash<K>()(key); }
    static bool Equal(const K& a, const K& b) { return a == b; }
};
template <>
struct MapKeys<std::string> {
    using Argument = std::string_view;
    static size_t Hash(std::string_view key) { return std::hash<std::string_view>()(key); }
    static bool Equal(std::string_view a, std::string_view b) { return a == b; }
};

template <class K, class V>
class Map {
public:
    struct Entry {
        K key;  // never changed in place
        V value;
        bool operator==(const Entry&) const = default;
    };
    using Argument = typename MapKeys<K>::Argument;
    using value_type = Entry;
    using iterator = typename std::vector<Entry>::iterator;
    using const_iterator = typename std::vector<Entry>::const_iterator;

    Map() = default;
    // If a key comes twice, its last value counts.
    Map(std::initializer_list<Entry> entries) {
        for (const Entry& entry : entries) (*this)[entry.key] = entry.value;
    }

    size_t size() const { return _entries.size(); }
    bool empty() const { return _entries.empty(); }
    iterator begin() { return _entries.begin(); }
    iterator end() { return _entries.end(); }
    const_iterator begin() const { return _entries.begin(); }
    const_iterator end() const { return _entries.end(); }
    void reserve(size_t count) { _entries.reserve(count); }
    void clear() {
        _entries.clear();
        _slots.clear();
    }

    // Returns none when the key isn't there.
    V* Find(Argument key) {
        const size_t index = IndexOf(key);
        return index < size() ? &_entries[index].value : nullptr;
    }
    const V* Find(Argument key) const { return const_cast<Map*>(this)->Find(key); }
    bool Contains(Argument key) const { return IndexOf(key) < size(); }

    // Returns the value of the key, and adds a default value first when the key is missing.
    V& operator[](Argument key) {
        if (V* value = Find(key)) return *value;
        return Append(K(key), V());
    }
    // Returns false, and changes nothing, when the key is there already.
    bool Add(K key, V value) {
        if (Contains(key)) return false;
        Append(std::move(key), std::move(value));
        return true;
    }
    // Closes the gap. Returns false when the key isn't there.
    bool Remove(Argument key) {
        const size_t index = IndexOf(key);
        if (index == size()) return false;
        _entries.erase(_entries.begin() + index);
        if (!_slots.empty()) FillSlots();
        return true;
    }

    // Equal maps have equal entries in the same order.
    bool operator==(const Map& other) const { return _entries == other._entries; }

private:
    static constexpr size_t MaxSearched = 8;  // up to here, walking the entries is faster than hashing

    // Returns size() when the key isn't there.
    size_t IndexOf(Argument key) const {
        if (_slots.empty()) {
            size_t index = 0;
            while (index < size() && !MapKeys<K>::Equal(_entries[index].key, key)) ++index;
            return index;
        }
        for (size_t slot = SlotOf(key);; slot = (slot + 1) & (_slots.size() - 1)) {
            const uint32_t next = _slots[slot];
            if (next == 0) return size();
            if (MapKeys<K>::Equal(_entries[next - 1].key, key)) return next - 1;
        }
    }
    V& Append(K key, V value) {
        _entries.push_back({std::move(key), std::move(value)});
        if (size() > MaxSearched || !_slots.empty()) {  // a map that has shrunk keeps its slots
            if (size() * 2 > _slots.size())
                FillSlots();
            else
                AddSlot(size() - 1);
        }
        return _entries.back().value;
    }

    size_t SlotOf(Argument key) const {
        return (MapKeys<K>::Hash(key) * 0x9E3779B97F4A7C15u >> 32) & (_slots.size() - 1);
    }
    void AddSlot(size_t index) {
        size_t slot = SlotOf(_entries[index].key);
        while (_slots[slot] != 0) slot = (slot + 1) & (_slots.size() - 1);
        _slots[slot] = static_cast<uint32_t>(index + 1);
    }
    void FillSlots() {
        size_t count = 4 * MaxSearched;
        while (count < size() * 3) count *= 2;
        _slots.assign(count, 0);
        for (size_t index = 0; index < size(); ++index) AddSlot(index);
    }

    std::vector<Entry> _entries;
    std::vector<uint32_t> _slots;  // open addressing: 0 or the entry's index + 1; a power of two of them, or none
};

}  // namespace engine
