#pragma once
// Reflection: a Type gives the name, bases and fields of a class at run time, and creates objects of it.
#include <span>
#include <string>
#include <vector>

#include "engine/base/object.h"

namespace engine {

class Injector;
struct Field;
struct Method;
class FieldList;

// Each class has exactly one Type, so types are compared by address.
class Type {
public:
    static constexpr int MaxDepth = 12;
    struct InterfaceEntry {
        const Interface* interface;
        void* (*cast)(Object&);
    };

    std::string_view name;  // in saves and content: the C++ name without the outermost namespace
    const Type* base = nullptr;
    int depth = 0;
    const Type* ancestors[MaxDepth] = {};        // from Object down to this class, by depth
    std::span<const InterfaceEntry> interfaces;  // those this class adds to its base's, itself first

    // These point to what the class itself declares, not its bases. Each is null when the class has no such function.
    Object* (*create)() = nullptr;  // none for an abstract class
    void (*describe)(FieldList&) = nullptr;
    void (*construct)(Object&, const Injector&) = nullptr;
    void (*afterRead)(Object&) = nullptr;
    Object* (*fromFile)(const std::string& path) = nullptr;  // by a static FromFile; see content.h
    Object* (*findByName)(std::string_view name) = nullptr;  // by a static FindByName; see content.h
    uint32_t hooks = 0;  // which hooks of a component it or a base overrides (component.h)

    constexpr bool IsA(const Type& other) const { return other.depth <= depth && ancestors[other.depth] == &other; }
    bool IsA(const Interface& interface) const;
    // The object as this interface, or none when its class doesn't have it.
    void* CastTo(const Interface& interface, Object& object) const;

    // The list includes inherited fields, with those of the base class first.
    const std::vector<Field>& GetFields() const;
    const Field* FindField(std::string_view fieldName) const;
    const Method* FindMethod(std::string_view methodName) const;

    // Returns none when no such class is registered.
    static const Type* Find(std::string_view typeName);
    // Every registered class that is a `base`, by name.
    static std::vector<const Type*> FindAll(const Type& base);
    // Throws when two classes have one name; called once at the start.
    static void CheckNames();

    // Both are made at their first use.
    mutable const FieldList* allFields = nullptr;
    mutable const class CopyPlan* copyPlan = nullptr;  // scene/cloner.cpp
};

template <class T>
constexpr const Type& TypeOf() {
    static_assert(std::same_as<typename T::Self, T>, "the class lacks REFLECTED");
    return T::type;
}

// The object as a T (a class or an interface), or none when it isn't one.
template <class T>
T* Cast(Object* object) {
    if (!object) return nullptr;
    if constexpr (std::derived_from<T, Object>)
        return object->GetType().IsA(TypeOf<std::remove_const_t<T>>()) ? static_cast<T*>(object) : nullptr;
    else
        return static_cast<T*>(object->GetType().CastTo(interfaceOf<std::remove_const_t<T>>, *object));
}
template <class T>
const T* Cast(const Object* object) {
    return Cast<T>(const_cast<Object*>(object));
}
template <class T, class U>
std::shared_ptr<T> Cast(const std::shared_ptr<U>& object) {
    T* cast = Cast<T>(static_cast<Object*>(object.get()));
    return cast ? std::shared_ptr<T>(object, cast) : nullptr;
}
template <class T>
bool Is(const Object* object) {
    if (!object) return false;
    if constexpr (std::derived_from<T, Object>)
        return object->GetType().IsA(TypeOf<T>());
    else
        return object->GetType().IsA(interfaceOf<T>);
}

}  // namespace engine
