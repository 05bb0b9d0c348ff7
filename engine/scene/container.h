#pragma once
// Creates the services of a run or of a scene and hands them to whoever names them in its Construct.
//
//     container.Register<ArenaManager>().With(arenaConfig);  // one instance, made when first needed
//     container.Build();
//
// A service is found by its class, its base classes and every interface it has; where several fit, the first registered
// one is found, or all of them where a list is asked for. Build creates the services that have a role (one of the four
// interfaces below), in the order of registration.
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/base/injection.h"
#include "engine/base/type.h"

namespace engine {

struct IInitializable {
    virtual ~IInitializable() = default;
    virtual void Initialize() = 0;  // once, in the order of registration; a failing one is logged and the others go on
};
struct IPostInitializable {
    virtual ~IPostInitializable() = default;
    virtual void PostInitialize() = 0;  // once, after every Initialize
};
struct ITickable {
    virtual ~ITickable() = default;
    virtual void Tick() = 0;  // each frame, after the components' updates
};
struct IDisposable {
    virtual ~IDisposable() = default;
    virtual void Dispose() = 0;  // when the container is disposed, in reverse order of creation
};

class Container {
    struct Service;

public:
    explicit Container(Container* parent = nullptr);
    Container(const Container&) = delete;
    ~Container();

    class Registration {
    public:
        // Gives a dependency, usually a config, to this service alone. An Object is found by any of its classes and
        // interfaces.
        template <class T>
        Registration& With(T& given) {
            using Key = std::conditional_t<std::derived_from<T, Object>, Object, std::remove_const_t<T>>;
            AddGiven(&interfaceOf<Key>, static_cast<Key*>(const_cast<std::remove_const_t<T>*>(&given)));
            return *this;
        }

    private:
        friend class Container;
        explicit Registration(Service& service) : _service(service) {}
        void AddGiven(ServiceKey key, void* given);
        Service& _service;
    };

    template <std::derived_from<Object> T>
    Registration Register() {
        return Register(TypeOf<T>());
    }
    Registration Register(const Type& type) { return Add(type, nullptr); }
    // Registers a component of the scene, which the scene injects and destroys with its other components.
    void RegisterComponent(Object& component);
    // Registers something that isn't an Object. The container neither owns it nor injects into it.
    template <class T>
    void RegisterExternal(T& external) {
        _externals.push_back({&interfaceOf<T>, &external});
    }

    // Creates the services that have a role, runs Initialize, then PostInitialize. May be called again after more was
    // registered. Returns the classes that it has initialised, in that order.
    std::vector<const Type*> Build();
    void Tick();
    // Disposes everything; afterwards nothing is found.
    void Dispose();

    // Returns none when the service isn't registered here or above.
    template <class T>
    T* Find() {
        return static_cast<T*>(Injector(*this).Find(&interfaceOf<T>));
    }
    // A missing one is an error.
    template <class T>
    T& Get() {
        return *static_cast<T*>(Injector(*this).Require(&interfaceOf<T>, Object::type));
    }
    template <class T>
    std::vector<T*> GetAll() {
        return Injected<std::vector<T*>>::From(Injector(*this), Object::type);
    }
    // Returns the service, and registers it first when it is missing.
    template <std::derived_from<Object> T>
    T& GetOrRegister() {
        if (T* found = Find<T>()) return *found;
        Register<T>();
        return Get<T>();
    }

    // Calls Construct of every class level of an existing object, base first.
    void Inject(Object& object);

private:
    friend class Injector;

    Registration Add(const Type& type, std::shared_ptr<Object> object);
    const std::vector<Service*>& FindServices(ServiceKey key);
    Object& GetObject(Service& service);
    template <class Role, class Call>
    std::vector<const Type*> RunRole(const char* role, const Call& call);  // returns those that didn't fail

    Container* _parent;
    std::vector<std::unique_ptr<Service>> _services;               // in the order of registration
    std::unordered_map<ServiceKey, std::vector<Service*>> _found;  // A cache of earlier look-ups.
    std::vector<Injector::Given> _externals;
    std::vector<Service*> _created;  // in the order of creation
    std::vector<ITickable*> _tickables;
};

}  // namespace engine
