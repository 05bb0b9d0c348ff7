#pragma once
// What a Construct parameter may be, and how a container answers it:
//     Service&                 that service; a missing one is an error that names who asked
//     Service*                 the same, or none
//     std::vector<IHandler*>   every registered instance of the interface, in registration order
//     Container&               the container itself
#include <vector>

#include "engine/base/object.h"

namespace engine {

class Type;
class Container;

// The identity of a service: the class or interface it is asked by; works for one that is only declared so far.
using ServiceKey = const Interface*;

// Implemented by the container (scene/container.cpp).
void* FindService(const Container& container, ServiceKey key);
void* RequireService(const Container& container, ServiceKey key, const Type& asker);
std::vector<void*> FindServices(const Container& container, ServiceKey key);

template <class Parameter>
struct Injected {
    static_assert(std::is_reference_v<Parameter> || std::is_pointer_v<Parameter>,
                  "Construct takes services by reference");
};
template <class T>
struct Injected<T&> {
    static T& From(const Container& container, const Type& asker) {
        if constexpr (std::is_same_v<std::remove_const_t<T>, Container>)
            return const_cast<Container&>(container);
        else
            return *static_cast<T*>(RequireService(container, &interfaceOf<std::remove_const_t<T>>, asker));
    }
};
template <class T>
struct Injected<T*> {
    static T* From(const Container& container, const Type&) {
        return static_cast<T*>(FindService(container, &interfaceOf<std::remove_const_t<T>>));
    }
};
template <class T>
struct Injected<std::vector<T*>> {
    static std::vector<T*> From(const Container& container, const Type&) {
        std::vector<T*> services;
        for (void* service : FindServices(container, &interfaceOf<T>)) services.push_back(static_cast<T*>(service));
        return services;
    }
};

}  // namespace engine
