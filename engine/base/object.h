#pragma once
// A class is known by name at run time when it derives from Object, has REFLECTED in its body and has REGISTER in its
// .cpp (register.h). The header only declares; nothing is instantiated for a class outside its own .cpp.
//
//     class Plank : public Component, public IObjectToHit {
//         REFLECTED(Plank, Component, IObjectToHit)              // class, base class, interfaces
//         static void Describe(Fields<Plank>& fields);           // only when it has fields of its own
//     public:
//         ...
//
// The linker's "undefined symbol: game::Plank::type" means that REGISTER(Plank) is missing in plank.cpp.
//
// REFLECTED leaves the class in its private part. A class lists every interface that it can be found by, also those
// that one of its interfaces extends; it inherits those of its base class. Interfaces don't derive from Object.
#include <concepts>
#include <cstdint>
#include <memory>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>

namespace engine {

class Type;
struct Needs;
template <class T>
class Fields;
struct TypeAccess;
struct HookAccess;

// The name of a type as C++ writes it, without the outermost namespace: "Unit", "Legacy::Unit".
template <class T>
consteval std::string_view TypeName() {
    std::string_view text = __PRETTY_FUNCTION__;
    const auto begin = text.find("T = ") + 4;
    text = text.substr(begin, text.rfind(']') - begin);
    if (const auto colons = text.find("::"); colons != text.npos && colons < text.find('<'))
        text.remove_prefix(colons + 2);
    constexpr std::string_view Anonymous = "(anonymous namespace)::";
    if (text.starts_with(Anonymous)) text.remove_prefix(Anonymous.size());
    return text;
}

// The identity of an interface; works for one that is only declared so far.
struct Interface {
    std::string_view name;
};
template <class I>
inline constexpr Interface interfaceOf{TypeName<I>()};

// An object and all its Refs share one anchor, so that a Ref can outlive its object.
struct Anchor {
    class Object* object;  // none once the object is destroyed
    int refs = 1;
    int pins = 0;                  // The number of coroutines that run on the object and keep its memory alive.
    bool retired = false;          // The object is deleted when the last of these coroutines ends.
    class Object* copy = nullptr;  // The clone, while the object's tree is being cloned.

    void Release() {
        if (--refs == 0) delete this;
    }
};

// The root of every class that is known by name: data objects, attributes, components, assets, services.
// Copying an object copies no identity: references to the original stay with the original.
class Object {
public:
    using Self = Object;
    using Base = void;
    using Interfaces = std::tuple<>;
    static const Type type;

    Object() = default;
    Object(const Object&) noexcept {}
    Object& operator=(const Object&) noexcept { return *this; }
    virtual ~Object();

    virtual const Type& GetType() const = 0;

    // From here on every Ref to this object reads as empty; its memory may still be there.
    void Expire();
    bool IsExpired() const { return _anchor && !_anchor->object; }

    // A coroutine that runs on this object holds a pin; an object that is retired meanwhile is deleted with its last
    // pin.
    void Pin() const { ++GetAnchor().pins; }
    void Unpin() const;
    bool IsPinned() const { return _anchor && _anchor->pins > 0; }
    static void Retire(const Object* object);

    Anchor& GetAnchor() const;
    bool HasAnchor() const { return _anchor; }  // True once a Ref or a pin has been taken.

private:
    mutable Anchor* _anchor = nullptr;
};

struct Retirer {
    void operator()(const Object* object) const { Object::Retire(object); }
};

// Creates a data object that several owners share. Use it instead of std::make_shared, which would free the object
// while one of its coroutines still runs.
template <std::derived_from<Object> T, class... Arguments>
std::shared_ptr<T> Make(Arguments&&... arguments) {
    return std::shared_ptr<T>(new T(std::forward<Arguments>(arguments)...), Retirer{});
}

[[noreturn]] void FailEmptyRef();

// A Ref is a weak reference: it reads as empty once its object is destroyed. Use one to keep an engine object or an
// asset for longer than a call. T is a class or an interface.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    template <class U>
        requires std::convertible_to<U*, T*> && std::derived_from<U, Object>
    Ref(U* object) : Ref(object, object) {}
    // An interface and the object that implements it.
    Ref(T* pointer, const Object* owner) : _pointer(pointer), _anchor(owner ? &owner->GetAnchor() : nullptr) {
        if (_anchor) ++_anchor->refs;
    }
    // An interface alone: the object that implements it is found through it.
    template <std::same_as<T> U>
        requires(!std::derived_from<U, Object>)
    Ref(U* pointer) : Ref(pointer, dynamic_cast<const Object*>(pointer)) {}
    template <class U>
        requires(std::convertible_to<U*, T*> && !std::same_as<U, T>)
    Ref(const Ref<U>& other) : Ref(other.Get(), other.GetObject()) {}
    Ref(const Ref& other) : _pointer(other._pointer), _anchor(other._anchor) {
        if (_anchor) ++_anchor->refs;
    }
    Ref(Ref&& other) noexcept
        : _pointer(std::exchange(other._pointer, nullptr)), _anchor(std::exchange(other._anchor, nullptr)) {}
    Ref& operator=(Ref other) noexcept {
        std::swap(_pointer, other._pointer);
        std::swap(_anchor, other._anchor);
        return *this;
    }
    ~Ref() {
        if (_anchor) _anchor->Release();
    }

    T* Get() const { return _anchor && _anchor->object ? _pointer : nullptr; }
    Object* GetObject() const { return _anchor ? _anchor->object : nullptr; }
    // Dereferencing an empty Ref throws.
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* object = Get()) return *object;
        FailEmptyRef();
    }
    explicit operator bool() const { return Get() != nullptr; }
    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

private:
    T* _pointer = nullptr;
    Anchor* _anchor = nullptr;
};

template <class First, class... Rest>
struct ReflectedBases {
    using Base = First;
    using Interfaces = std::tuple<Rest*...>;
};

}  // namespace engine

#define REFLECTED(Class, ...)                                                      \
public:                                                                            \
    using Self = Class;                                                            \
    using Base = typename ::engine::ReflectedBases<__VA_ARGS__>::Base;             \
    using Interfaces = typename ::engine::ReflectedBases<__VA_ARGS__>::Interfaces; \
    static const ::engine::Type type;                                              \
    const ::engine::Type& GetType() const override { return type; }                \
                                                                                   \
private:                                                                           \
    template <class>                                                               \
    friend class ::engine::Fields;                                                 \
    friend struct ::engine::TypeAccess;                                            \
    friend struct ::engine::HookAccess;

// A class template between two registered classes. Content and saves never name it: they name the classes made from it.
// Its header includes register.h.
#define REFLECTED_TEMPLATE(Class, ...)                                             \
public:                                                                            \
    using Self = Class;                                                            \
    using Base = typename ::engine::ReflectedBases<__VA_ARGS__>::Base;             \
    using Interfaces = typename ::engine::ReflectedBases<__VA_ARGS__>::Interfaces; \
    inline static const ::engine::Type type = ::engine::MakeType<Class>();         \
    const ::engine::Type& GetType() const override { return type; }                \
                                                                                   \
private:                                                                           \
    template <class>                                                               \
    friend class ::engine::Fields;                                                 \
    friend struct ::engine::TypeAccess;                                            \
    friend struct ::engine::HookAccess;
