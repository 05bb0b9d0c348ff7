#pragma once
// A class gets its services in Construct. That is usually one line, because the types of the members tell which
// services are needed:
//
//     void Construct(Needs needs) { needs(_config, _databaseManager, _rewardsManager); }
//     const ArenaConfig* _config = nullptr;
//
// Construct may take further parameters for what it doesn't keep. The container returns these kinds:
//     Service&                 that service; a missing one is an error that names who asked
//     Service*                 the same, or none
//     std::vector<IHandler*>   every registered instance of the interface, in registration order
//     Container&               the container itself
#include <vector>

#include "engine/base/object.h"

namespace engine {

class Type;
class Container;

// The key of a service is the class or interface by which it is requested. A forward declaration is enough.
using ServiceKey = const Interface*;

// The injector supplies the parameters of one object's Construct. It looks first among what was given to this object
// alone, then in the container and its parents (container.h).
class Injector {
public:
    struct Given {
        ServiceKey key;
        void* service;
    };

    explicit Injector(Container& container, const std::vector<Given>* given = nullptr)
        : _container(container), _given(given) {}

    Container& GetContainer() const { return _container; }
    void* Find(ServiceKey key) const;                        // or none
    void* Require(ServiceKey key, const Type& asker) const;  // or an error that names the asker
    std::vector<void*> FindAll(ServiceKey key) const;

private:
    Container& _container;
    const std::vector<Given>* _given;
};

template <class Parameter>
struct Injected {
    static_assert(std::is_reference_v<Parameter> || std::is_pointer_v<Parameter>,
                  "Construct takes services by reference");
};
template <class T>
struct Injected<T&> {
    static T& From(const Injector& injector, const Type& asker) {
        if constexpr (std::is_same_v<std::remove_const_t<T>, Container>)
            return injector.GetContainer();
        else
            return *static_cast<T*>(injector.Require(&interfaceOf<std::remove_const_t<T>>, asker));
    }
};
template <class T>
struct Injected<T*> {
    static T* From(const Injector& injector, const Type&) {
        return static_cast<T*>(injector.Find(&interfaceOf<std::remove_const_t<T>>));
    }
};
template <class T>
struct Injected<std::vector<T*>> {
    static std::vector<T*> From(const Injector& injector, const Type&) {
        std::vector<T*> services;
        for (void* service : injector.FindAll(&interfaceOf<T>)) services.push_back(static_cast<T*>(service));
        return services;
    }
};

// Fills the members of a class with the services that their types name.
struct Needs {
    const Injector& injector;
    const Type& asker;

    // A missing service is an error that names who asked.
    template <class... T>
    void operator()(T*&... members) const {
        ((members = &Injected<T&>::From(injector, asker)), ...);
    }
    // Fills optional services, which stay null when missing, and lists of all services that implement an interface.
    template <class... M>
    void IfThere(M&... members) const {
        ((members = Injected<M>::From(injector, asker)), ...);
    }
};
template <>
struct Injected<Needs> {
    static Needs From(const Injector& injector, const Type& asker) { return {injector, asker}; }
};

}  // namespace engine
