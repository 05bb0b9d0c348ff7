#pragma once
// A class states its fields once, in Describe. Saves, authored content, cloning of templates and overrides all read
// that one description:
//
//     void Plank::Describe(Fields<Plank>& fields) {
//         FIELDS(_splinters, _fallTime);                     // content names them as the members are named
//         fields("_startedAt", &Plank::_startedAt, Use::Saved);
//         fields.Call<&Plank::Break>("Break");               // content may bind it by name
//     }
//
// Save records spell out their names, as `_startedAt` does here, so that renaming a member can't lose a player's data.
// A plain struct takes part as a value when it has the same static Describe; it needs no REFLECTED and no REGISTER.
#include <array>
#include <functional>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/base/type.h"

namespace engine {

class Json;
class JsonConverter;
template <class K, class V>
class Map;
struct ValueType;

// Tells whether a field belongs in saves, in content, or in both.
enum class Use : uint8_t {
    Everywhere,
    Saved,      // saves only; content may not set it
    Authored,   // content only; saves leave it out
    ReadOnly,   // read from saves but never written, such as the old name of a renamed field
    WriteOnly,  // written into saves, never read back
    CloneOnly,  // neither: only copies of templates carry it
};

struct Field {
    std::string_view name;
    std::ptrdiff_t offset;  // from the object (or the struct) to the member
    const ValueType* type;
    Use use = Use::Everywhere;
    const JsonConverter* converter = nullptr;  // instead of the value type's own way

    void* In(void* owner) const { return static_cast<char*>(owner) + offset; }
    const void* In(const void* owner) const { return static_cast<const char*>(owner) + offset; }
};

// An operation without arguments that content binds by name ("#Screen:LoadingScreen.Close").
struct Method {
    std::string_view name;
    void (*call)(Object&);
};

class FieldList {
public:
    std::vector<Field> fields;
    std::vector<Method> methods;
};

// A ValueType holds the operations on a value of one C++ type, for code that has only the value's address. Each type
// has one (see ValueTypeOf), and only the members that belong to its Shape are set.
enum class Shape : uint8_t {
    Bool,
    Integer,
    Float,
    Text,
    Floats,
    Class,
    Struct,
    List,
    Optional,
    Map,
    Owned,
    Reference,
    Call,
    Custom
};

struct ValueType {
    Shape shape;
    std::string_view name;
    uint32_t size = 0;
    bool plain = false;                                  // may be copied as bytes
    void (*copy)(const void* from, void* to) = nullptr;  // assignment; for Owned and Reference it shares

    // Integer (also enums): its size and this. Floats: vectors, quaternions and colours; size / 4 of them.
    bool isSigned = false;
    std::span<const std::string_view> names =
        {};  // of an enum's values from 0 on, which content may write; may have gaps

    // Struct
    const FieldList& (*fields)() = nullptr;
    void (*afterRead)(void*) = nullptr;  // when it has a method AfterRead()

    // List: a contiguous run of `element`. Optional: the same with one element at most.
    const ValueType* element = nullptr;  // List: of the elements; Map: of the values
    size_t (*count)(const void*) = nullptr;
    void* (*data)(void*) = nullptr;
    void (*resize)(void*, size_t) = nullptr;  // Map: only to 0

    // Map, in insertion order
    const ValueType* key = nullptr;
    const void* (*keyAt)(const void*, size_t) = nullptr;
    void* (*valueAt)(void*, size_t) = nullptr;
    void* (*insert)(void*, const void* key) = nullptr;  // the key's value, a new one when the key isn't there
    void (*withNewKey)(const std::function<void(void* key)>& use) = nullptr;

    // Owned: a shared data object of any class that fits. Reference: a Ref to an engine object or an asset.
    // Class: a class by its name (const Type*).
    std::string_view target = {};  // the name of the declared class or interface
    bool (*accepts)(const Type&) = nullptr;
    const Type* declared = nullptr;  // the declared class; none for an interface
    Object* (*get)(const void*) = nullptr;
    void (*setOwned)(void*, std::shared_ptr<Object>) = nullptr;  // of a class that fits
    void (*setReference)(void*, Object*) = nullptr;              // of a class that fits, or none

    // Call: a Reference with one of the object's methods (call.h)
    void (*setMethod)(void*, const Method*) = nullptr;

    // Custom: the C++ type has `Json ToJson() const` and `void FromJson(const Json&)`, which throws on what it can't
    // read.
    void (*toJson)(const void*, Json&) = nullptr;
    void (*fromJson)(void*, const Json&) = nullptr;

    // These let a value name a member of a JSON object when it is the key of a map. The C++ type has `std::string
    // ToKey() const` and `void FromKey(std::string_view)`, which throws on what it can't read.
    std::string (*toKey)(const void*) = nullptr;
    void (*fromKey)(void*, std::string_view) = nullptr;
};

template <class M>
struct ValueTypeFor;  // specialised below; a container type of its own specialises it beside its class
template <class M>
const ValueType* ValueTypeOf() {
    return &ValueTypeFor<M>::value;
}

template <class T>
class Fields {
public:
    using Described = T;

    explicit Fields(FieldList& list) : _list(list) {}

    template <class M, class C>
        requires std::derived_from<T, C>
    Fields& operator()(std::string_view name, M C::* member, Use use = Use::Everywhere,
                       const JsonConverter* converter = nullptr) {
        _list.fields.push_back({name, OffsetOf(member), ValueTypeOf<M>(), use, converter});
        return *this;
    }

    // A void method without arguments.
    template <auto Operation>
    Fields& Call(std::string_view name) {
        _list.methods.push_back({name, [](Object& object) { (static_cast<T&>(object).*Operation)(); }});
        return *this;
    }

private:
    template <class M, class C>
    static std::ptrdiff_t OffsetOf(M C::* member) {
        alignas(T) static char room[sizeof(T)];
        T* self = reinterpret_cast<T*>(room);
        const char* start;
        if constexpr (std::derived_from<T, Object>)
            start = reinterpret_cast<char*>(static_cast<Object*>(self));
        else
            start = room;
        return reinterpret_cast<const char*>(&(self->*member)) - start;
    }

    FieldList& _list;
};

// Describes members under their own names. It stands in a Describe whose parameter is called `fields`.
#define FIELDS(...) fields FIELDS_SCAN(FIELDS_SCAN(FIELDS_SCAN(FIELDS_EACH(__VA_ARGS__))))
// The preprocessor has no loops: each scan of the text expands one further member, and there are some forty.
#define FIELDS_EACH(member, ...)                                             \
    (#member, &std::remove_reference_t<decltype(fields)>::Described::member) \
        __VA_OPT__(FIELDS_NEXT FIELDS_CALL(__VA_ARGS__))
#define FIELDS_NEXT() FIELDS_EACH
#define FIELDS_CALL ()
#define FIELDS_SCAN(...) FIELDS_SCAN_4(FIELDS_SCAN_4(FIELDS_SCAN_4(__VA_ARGS__)))
#define FIELDS_SCAN_4(...) FIELDS_SAME(FIELDS_SAME(FIELDS_SAME(__VA_ARGS__)))
#define FIELDS_SAME(...) __VA_ARGS__

// ---- how each kind of C++ type is described

namespace detail {
template <class M>
void Assign(const void* from, void* to) {
    *static_cast<M*>(to) = *static_cast<const M*>(from);
}
template <class M>
constexpr ValueType Basic(Shape shape) {
    ValueType type{.shape = shape, .name = TypeName<M>(), .size = sizeof(M)};
    type.plain = std::is_trivially_copyable_v<M>;
    type.copy = &Assign<M>;
    if constexpr (requires(M& value, const M& constant) { value.FromKey(constant.ToKey()); }) {
        type.toKey = [](const void* value) { return static_cast<const M*>(value)->ToKey(); };
        type.fromKey = [](void* value, std::string_view key) { static_cast<M*>(value)->FromKey(key); };
    }
    return type;
}

template <auto Value>
consteval std::string_view EnumeratorName() {
    std::string_view text = __PRETTY_FUNCTION__;
    text = text.substr(text.find("Value = ") + 8);
    text.remove_suffix(1);
    const auto colons = text.rfind("::");
    return text.starts_with('(') || colons == text.npos ? std::string_view() : text.substr(colons + 2);
}
template <class E, size_t... Values>
consteval auto EnumeratorNames(std::index_sequence<Values...>) {
    return std::array{EnumeratorName<static_cast<E>(Values)>()...};
}
template <class E>
inline constexpr auto enumeratorNames = EnumeratorNames<E>(std::make_index_sequence<48>());
}  // namespace detail

template <class M>
concept HasFields = requires(Fields<M>& fields) { M::Describe(fields); } && !std::derived_from<M, Object>;
template <class M>
concept HasJsonForm = requires(M& value, const M& constant, const Json& json) {
    constant.ToJson();
    value.FromJson(json);
};

template <>
struct ValueTypeFor<bool> {
    static constexpr ValueType value = detail::Basic<bool>(Shape::Bool);
};
template <class M>
    requires((std::integral<M> && !std::same_as<M, bool>) || std::is_enum_v<M>)
struct ValueTypeFor<M> {
    static constexpr ValueType value = [] {
        ValueType type = detail::Basic<M>(Shape::Integer);
        if constexpr (std::is_enum_v<M>) {
            type.isSigned = std::is_signed_v<std::underlying_type_t<M>>;
            if constexpr (!std::is_convertible_v<M, int>) type.names = detail::enumeratorNames<M>;
        } else {
            type.isSigned = std::is_signed_v<M>;
        }
        return type;
    }();
};
template <std::floating_point M>
struct ValueTypeFor<M> {
    static constexpr ValueType value = detail::Basic<M>(Shape::Float);
};
template <>
struct ValueTypeFor<std::string> {
    static constexpr ValueType value = detail::Basic<std::string>(Shape::Text);
};
template <class M>
    requires(std::same_as<M, glm::vec2> || std::same_as<M, glm::vec3> || std::same_as<M, glm::vec4> ||
             std::same_as<M, glm::quat>)
struct ValueTypeFor<M> {
    static constexpr ValueType value = detail::Basic<M>(Shape::Floats);
};
template <>
struct ValueTypeFor<const Type*> {
    static constexpr ValueType value = detail::Basic<const Type*>(Shape::Class);
};

template <HasFields M>
    requires(!HasJsonForm<M>)
struct ValueTypeFor<M> {
    static const FieldList& GetFields() {
        static const FieldList list = [] {
            FieldList made;
            Fields<M> fields(made);
            M::Describe(fields);
            return made;
        }();
        return list;
    }
    static constexpr ValueType value = [] {
        ValueType type = detail::Basic<M>(Shape::Struct);
        type.fields = &GetFields;
        if constexpr (requires(M& value) { value.AfterRead(); })
            type.afterRead = [](void* value) { static_cast<M*>(value)->AfterRead(); };
        return type;
    }();
};

template <HasJsonForm M>
struct ValueTypeFor<M> {
    static constexpr ValueType value = [] {
        ValueType type = detail::Basic<M>(Shape::Custom);
        type.toJson = [](const void* from, Json& json) { json = static_cast<const M*>(from)->ToJson(); };
        type.fromJson = [](void* to, const Json& json) { static_cast<M*>(to)->FromJson(json); };
        return type;
    }();
};

template <class E>
struct ValueTypeFor<std::vector<E>> {
    static_assert(!std::same_as<E, bool>, "a list of bool has no addresses: use a list of uint8_t");
    using List = std::vector<E>;
    static constexpr ValueType value = [] {
        ValueType type = detail::Basic<List>(Shape::List);
        type.element = &ValueTypeFor<E>::value;
        type.count = [](const void* list) { return static_cast<const List*>(list)->size(); };
        type.data = [](void* list) -> void* { return static_cast<List*>(list)->data(); };
        type.resize = [](void* list, size_t count) { static_cast<List*>(list)->resize(count); };
        return type;
    }();
};

template <class E>
struct ValueTypeFor<std::optional<E>> {
    using Optional = std::optional<E>;
    static constexpr ValueType value = [] {
        ValueType type = detail::Basic<Optional>(Shape::Optional);
        type.element = &ValueTypeFor<E>::value;
        type.count = [](const void* optional) -> size_t { return static_cast<const Optional*>(optional)->has_value(); };
        type.data = [](void* optional) -> void* { return &**static_cast<Optional*>(optional); };
        type.resize = [](void* optional, size_t count) {
            static_cast<Optional*>(optional)->reset();
            if (count > 0) static_cast<Optional*>(optional)->emplace();
        };
        return type;
    }();
};

template <class K, class V>
struct ValueTypeFor<Map<K, V>> {
    using M = Map<K, V>;
    static constexpr ValueType value = [] {
        ValueType type = detail::Basic<M>(Shape::Map);
        type.key = &ValueTypeFor<K>::value;
        type.element = &ValueTypeFor<V>::value;
        type.count = [](const void* map) { return static_cast<const M*>(map)->size(); };
        type.resize = [](void* map, size_t) { static_cast<M*>(map)->clear(); };
        type.keyAt = [](const void* map, size_t index) -> const void* {
            return &(static_cast<const M*>(map)->begin() + index)->key;
        };
        type.valueAt = [](void* map, size_t index) -> void* { return &(static_cast<M*>(map)->begin() + index)->value; };
        type.insert = [](void* map, const void* key) -> void* {
            return &(*static_cast<M*>(map))[*static_cast<const K*>(key)];
        };
        type.withNewKey = [](const std::function<void(void* key)>& use) {
            K key{};
            use(&key);
        };
        return type;
    }();
};

namespace detail {
template <class T>
bool Accepts(const Type& type) {
    if constexpr (std::derived_from<T, Object>)
        return type.IsA(TypeOf<T>());
    else
        return type.IsA(interfaceOf<T>);
}
template <class T>
Object* ToObject(T* pointer) {
    if constexpr (std::derived_from<T, Object>)
        return pointer;
    else
        return dynamic_cast<Object*>(pointer);
}
template <class T>
constexpr const Type* Declared() {
    if constexpr (std::derived_from<T, Object>)
        return &T::type;
    else
        return nullptr;
}
}  // namespace detail

template <class T>
struct ValueTypeFor<std::shared_ptr<T>> {
    using Pointer = std::shared_ptr<T>;
    static constexpr ValueType value = [] {
        ValueType type = detail::Basic<Pointer>(Shape::Owned);
        type.target = TypeName<std::remove_const_t<T>>();
        type.accepts = &detail::Accepts<std::remove_const_t<T>>;
        type.declared = detail::Declared<std::remove_const_t<T>>();
        type.get = [](const void* pointer) {
            return detail::ToObject(const_cast<std::remove_const_t<T>*>(static_cast<const Pointer*>(pointer)->get()));
        };
        type.setOwned = [](void* pointer, std::shared_ptr<Object> object) {
            T* cast = Cast<std::remove_const_t<T>>(object.get());
            *static_cast<Pointer*>(pointer) = Pointer(std::move(object), cast);
        };
        return type;
    }();
};

template <class T>
struct ValueTypeFor<Ref<T>> {
    static constexpr ValueType value = [] {
        ValueType type = detail::Basic<Ref<T>>(Shape::Reference);
        type.target = TypeName<std::remove_const_t<T>>();
        type.accepts = &detail::Accepts<std::remove_const_t<T>>;
        type.declared = detail::Declared<std::remove_const_t<T>>();
        type.get = [](const void* ref) { return static_cast<const Ref<T>*>(ref)->GetObject(); };
        type.setReference = [](void* ref, Object* object) {
            *static_cast<Ref<T>*>(ref) = Ref<T>(Cast<std::remove_const_t<T>>(object), object);
        };
        return type;
    }();
};

}  // namespace engine
