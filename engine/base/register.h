/*
 * Builds the Type record of a class at compile time and hands it to a Registration when the
 * program starts. MakeType asks the checks in TypeAccess which optional members the class has, and
 * for each one found stores a function that works on a plain Object. Members that are not found
 * leave the entry as a new Type has it, so readers of a Type test an entry before calling it. The
 * class must supply Self, Base, Interfaces and a static `type`.
 */
#pragma once
// REGISTER(Class) in the class's own .cpp makes it known by name. A family of small classes shares one .cpp.
#include "engine/base/fields.h"
#include "engine/base/injection.h"
#include "engine/base/type.h"

namespace engine {

struct TypeAccess {
    template <class T>
    static Object* Create() {
        return new T();
    }

    template <class T>
    static void Describe(FieldList& list) {
        Fields<T> fields(list);
        T::Describe(fields);
    }

    // A static Describe of the class itself, not one that it inherits.
    template <class T>
    static consteval bool DescribesItself() {
        if constexpr (!requires { &T::Describe; }) {
            return false;
        } else {
            // An inherited Describe takes the Fields of the class that declares it, so its pointer
            // type differs from the one expected for T. It is accepted only if it is the very type
            // that Base has; otherwise the build stops.
            constexpr bool own = std::is_same_v<decltype(&T::Describe), void (*)(Fields<T>&)>;
            if constexpr (!own) {
                constexpr bool inherited = [] {
                    if constexpr (requires { &T::Base::Describe; })
                        return std::is_same_v<decltype(&T::Describe), decltype(&T::Base::Describe)>;
                    else
                        return false;
                }();
                static_assert(inherited, "Describe takes Fields<its own class>&");
            }
            return own;
        }
    }

    // A pointer to an inherited method has the type of the declaring class. If B inherits
    // AfterRead from A, &B::AfterRead is a void (A::*)(), so C is A and the answer for B is false.
    template <class T, class C>
    static consteval bool DeclaredIn(void (C::*)()) {
        return std::is_same_v<T, C>;
    }
    template <class T>
    static consteval bool HasAfterRead() {
        if constexpr (requires { &T::AfterRead; })
            return DeclaredIn<T>(&T::AfterRead);
        else
            return false;
    }
    template <class T>
    static void AfterRead(Object& object) {
        static_cast<T&>(object).AfterRead();
    }

    // Construct(service&, ...) of the class itself; inherited ones are called for the level that declares them.
    template <class T>
    static consteval bool HasConstruct() {
        if constexpr (requires { &T::Construct; }) {
            return ConstructsItself<T>(&T::Construct);
        } else {
            static_assert(!requires(T& t) { t.Construct(); }, "Construct is never overloaded");
            return false;
        }
    }
    template <class T, class C, class... Services>
    static consteval bool ConstructsItself(void (C::*)(Services...)) {
        return std::is_same_v<T, C>;
    }
    // Passing &T::Construct lets Inject deduce the service types from the signature. Arguments of
    // a call are evaluated in no fixed order, so the services must not depend on being looked up
    // from left to right.
    template <class T>
    static void Construct(Object& object, const Injector& injector) {
        Inject(static_cast<T&>(object), injector, &T::Construct);
    }
    template <class T, class C, class... Services>
    static void Inject(T& object, const Injector& injector, void (C::*construct)(Services...)) {
        (object.*construct)(Injected<Services>::From(injector, T::type)...);
    }

    // The caller gets a raw pointer and owns the object from then on.
    template <class T>
    static Object* FromFile(const std::string& path) {
        return T::FromFile(path).release();
    }
    template <class T>
    static Object* FindByName(std::string_view name) {
        return T::FindByName(name);
    }

    template <class T, class I>
    static void* CastTo(Object& object) {
        return static_cast<I*>(static_cast<T*>(&object));
    }
    template <class T, class Tuple>
    struct InterfaceTable;
    template <class T, class... I>
    struct InterfaceTable<T, std::tuple<I*...>> {
        static constexpr Type::InterfaceEntry entries[] = {{&interfaceOf<T>, &CastTo<T, T>},
                                                           {&interfaceOf<I>, &CastTo<T, I>}...};
    };

    template <class T>
    static constexpr void AddAncestors(Type& type) {
        // The base is added first, so the ancestors run from the root to the class itself.
        if constexpr (!std::is_void_v<typename T::Base>) AddAncestors<typename T::Base>(type);
        type.ancestors[type.depth++] = &T::type;
    }
};

template <class T>
constexpr Type MakeType() {
    static_assert(std::same_as<typename T::Self, T>, "the class lacks REFLECTED");
    static_assert(std::derived_from<T, typename T::Base>, "REFLECTED names another base than the class has");
    Type type;
    type.name = TypeName<T>();
    TypeAccess::AddAncestors<T>(type);
    // AddAncestors leaves depth one past the last entry. For A, B and C, each derived from the one
    // before, C gets depth 2 and its base is entry 1, B. A class whose Base is void never gets
    // here, as the assertion above rejects it.
    --type.depth;
    type.base = type.ancestors[type.depth - 1];
    type.interfaces = TypeAccess::InterfaceTable<T, typename T::Interfaces>::entries;
    if constexpr (!std::is_abstract_v<T> && requires { T(); }) type.create = &TypeAccess::Create<T>;
    if constexpr (TypeAccess::DescribesItself<T>()) type.describe = &TypeAccess::Describe<T>;
    if constexpr (TypeAccess::HasConstruct<T>()) type.construct = &TypeAccess::Construct<T>;
    if constexpr (TypeAccess::HasAfterRead<T>()) type.afterRead = &TypeAccess::AfterRead<T>;
    if constexpr (requires(const std::string& path) { std::unique_ptr<T>(T::FromFile(path)); })
        type.fromFile = &TypeAccess::FromFile<T>;
    if constexpr (requires(T* found) { found = T::FindByName(std::string_view()); })
        type.findByName = &TypeAccess::FindByName<T>;
    if constexpr (requires { T::template OverriddenHooks<T>(); }) type.hooks = T::template OverriddenHooks<T>();
    return type;
}

struct Registration {
    explicit Registration(const Type& type);
};

}  // namespace engine

// Two steps are needed because ## does not expand its operands: the outer macro first turns
// __COUNTER__ into a number. Several REGISTER lines in one .cpp thus get different variables.
#define REGISTER_JOIN_(a, b) a##b
#define REGISTER_JOIN(a, b) REGISTER_JOIN_(a, b)
// constinit makes the Type complete before constructors of globals run, so a Registration never
// receives a half-built one.
#define REGISTER(Class)                                                       \
    constinit const ::engine::Type Class::type = ::engine::MakeType<Class>(); \
    static const ::engine::Registration REGISTER_JOIN(registration, __COUNTER__){Class::type};
