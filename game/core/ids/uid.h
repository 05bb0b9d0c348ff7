#pragma once
// The id of everything that has one: config entries, inventories, timers, tutorial steps, saved records. It is a 32-bit
// number; the name beside it is only for people to read and is never compared. A fixed id is the hash of a name, a new
// one is random.
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "engine/base/object.h"
#include "game/names.h"

namespace game {

class UID {
public:
    static const UID Empty;  // id 0
    static constexpr std::string_view UnnamedName = "Unnamed ID";

    UID() = default;  // id 0 without a name

    static UID FromId(int32_t id, std::string_view name = UnnamedName) { return UID(id, name); }
    // Always the same id for the same name.
    static UID FromString(std::string_view name) { return UID(Hash(name), name); }
    // Returns the id for a name in content: a fixed id of constants.h, or else the result of FromString.
    static UID FromName(std::string_view name);
    static UID NewRandom(std::string_view name = UnnamedName);

    int32_t Id() const { return _id; }
    operator int32_t() const { return _id; }
    bool IsEmpty() const { return _id == 0; }
    const std::string& Name() const { return _name; }
    void SetName(std::string_view name) { _name = name; }
    std::string ToString() const;                      // "Base (-1531171848)"
    std::string ToText() const { return ToString(); }  // as the engine's values call it

    friend bool operator==(const UID& a, const UID& b) { return a._id == b._id; }

    // FNV-1a over the bytes of the text.
    static constexpr int32_t Hash(std::string_view text) {
        uint32_t hash = 0x811C9DC5;
        for (const char byte : text) hash = (hash ^ static_cast<uint8_t>(byte)) * 0x01000193;
        return static_cast<int32_t>(hash);
    }

    // {"_id": ..., "_name": ...}. Content writes the name alone.
    Json ToJson() const;
    void FromJson(const Json& json);
    static UID FromKey(std::string_view key);
    // During the content check, this throws when the config doesn't list the id.
    void CheckIn(std::string_view configClass) const;

private:
    UID(int32_t id, std::string_view name) : _id(id), _name(name) {}

    int32_t _id = 0;
    std::string _name;
};

// One id in the list of a config, as the developers' lists show it.
struct UIDInfo {
    UIDInfo(UID id, std::string category = {}, Object* data = nullptr)
        : Id(std::move(id)), Category(std::move(category)), Data(data) {}

    UID Id;
    std::string Category;
    Ref<Object> Data;  // the entry itself, where there is one
};

// A config that knows which ids there are.
class IUIDContainer {
public:
    virtual ~IUIDContainer() = default;
    virtual std::vector<UIDInfo> GetIds() const = 0;
};

// The id of an entry of another config; the service of that config finds the entry. Typed by the config, so that a
// reference into one isn't taken for one into another.
template <class TConfig>
class UIDRef {
public:
    UIDRef() = default;
    UIDRef(int32_t id) : _uid(UID::FromId(id, "")) {}
    UIDRef(const UID& uid) : UIDRef(uid.Id()) {}

    int32_t Id() const { return _uid.Id(); }
    operator int32_t() const { return _uid.Id(); }
    std::string ToString() const { return _uid.Name().empty() ? TryGetName() : _uid.Name(); }
    std::string ToText() const { return ToString(); }  // as the engine's values call it
    // These return the id in decimal, because a reference can't look its entry up.
    std::string TryGetName() const { return TryGetName(Id()); }
    static std::string TryGetName(int32_t id) { return std::to_string(id); }

    friend bool operator==(const UIDRef& a, const UIDRef& b) { return a._uid == b._uid; }
    friend bool operator==(const UIDRef& a, const UID& b) { return a._uid == b; }
    friend bool operator==(const UIDRef& a, int32_t b) { return a.Id() == b; }

    Json ToJson() const { return _uid.ToJson(); }
    void FromJson(const Json& json) {
        _uid.FromJson(json);
        _uid.CheckIn(TypeName<TConfig>());
    }
    // The decimal id names the members of a map of references.
    std::string ToKey() const { return std::to_string(Id()); }
    void FromKey(std::string_view key) { _uid = UID::FromKey(key); }

private:
    UID _uid;  // the name as content or a save had it
};

}  // namespace game

template <>
struct std::hash<game::UID> {
    size_t operator()(const game::UID& uid) const { return std::hash<int32_t>()(uid.Id()); }
};
template <class TConfig>
struct std::hash<game::UIDRef<TConfig>> {
    size_t operator()(const game::UIDRef<TConfig>& reference) const { return std::hash<int32_t>()(reference.Id()); }
};
