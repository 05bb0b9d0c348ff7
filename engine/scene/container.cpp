/*
 * Creates services on demand and wires them together. A look-up by interface key goes through a
 * service's own given list, then this container, then its parents, and GetObject makes what was
 * found on the spot, with Construct calls that can start further look-ups. Registering adds an
 * entry and clears the look-up cache. Build makes the services that have a role and runs their
 * start calls, after which Tick serves those that tick. Dispose goes through the created ones in
 * reverse, first to notify them and then to free them.
 */
#include "engine/scene/container.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/log.h"

namespace engine {

// One registered class. The object stays null until GetObject first needs it, and the two flags
// keep Construct and the start calls from being run again. Entries are held by pointer, so a
// reference to one survives the growth of _services.
struct Container::Service {
    const Type* type;
    std::shared_ptr<Object> object;
    std::vector<Injector::Given> given;
    bool isInjected = false;
    bool isInitialized = false;
};

void* Injector::Find(ServiceKey key) const {
    if (_given)
        for (const Given& given : *_given) {
            if (given.key == key) return given.service;
            // With() stores an Object under the key of Object, whatever its class, so comparing
            // keys isn't enough: the object itself is asked for the wanted interface.
            if (given.key != &interfaceOf<Object>) continue;
            Object& object = *static_cast<Object*>(given.service);
            if (void* service = object.GetType().CastTo(*key, object)) return service;
        }
    for (Container* container = &_container; container; container = container->_parent) {
        for (const Given& external : container->_externals)
            if (external.key == key) return external.service;
        if (const auto& services = container->FindServices(key); !services.empty()) {
            // The container that holds the service constructs it, so a parent's service is
            // injected from the parent upwards and sees nothing of the child that asked.
            Object& object = container->GetObject(*services.front());
            return object.GetType().CastTo(*key, object);
        }
    }
    return nullptr;
}

void* Injector::Require(ServiceKey key, const Type& asker) const {
    if (void* service = Find(key)) return service;
    throw std::runtime_error(std::string(asker.name) + " asks for a " + std::string(key->name) +
                             ", but none is registered");
}

// Lists the nearest container's services first. Externals and given dependencies aren't collected,
// although Find returns them.
std::vector<void*> Injector::FindAll(ServiceKey key) const {
    std::vector<void*> found;
    for (Container* container = &_container; container; container = container->_parent) {
        const std::vector<Container::Service*> services = container->FindServices(key);  // they may register others
        for (Container::Service* service : services) {
            Object& object = container->GetObject(*service);
            found.push_back(object.GetType().CastTo(*key, object));
        }
    }
    return found;
}

void Container::Registration::AddGiven(ServiceKey key, void* given) { _service.given.push_back({key, given}); }

Container::Container(Container* parent) : _parent(parent) {}
Container::~Container() { Dispose(); }

void Container::RegisterComponent(Object& component) {
    Add(component.GetType(), std::shared_ptr<Object>(std::shared_ptr<Object>(), &component));  // owns nothing
    // GetObject therefore hands the component out as it is and keeps it out of _created, so
    // Dispose leaves it alone. Build still runs the roles it has.
    _services.back()->isInjected = true;
}

Container::Registration Container::Add(const Type& type, std::shared_ptr<Object> object) {
    // A cached answer, even an empty one, could lack the new service.
    _found.clear();
    _services.push_back(std::make_unique<Service>(Service{.type = &type, .object = std::move(object), .given = {}}));
    return Registration(*_services.back());
}

const std::vector<Container::Service*>& Container::FindServices(ServiceKey key) {
    const auto [answer, isNew] = _found.try_emplace(key);
    if (isNew)
        for (const auto& service : _services)
            if (service->type->IsA(*key)) answer->second.push_back(service.get());
    return answer->second;
}

Object& Container::GetObject(Service& service) {
    if (!service.object) {
        if (!service.type->create) throw std::logic_error(std::string(service.type->name) + " can't be created");
        service.object = std::shared_ptr<Object>(service.type->create(), Retirer{});
    }
    // Marked before the call: two services may ask for each other; each gets the other while it is being constructed.
    if (!service.isInjected) {
        service.isInjected = true;
        const Injector injector(*this, &service.given);
        for (const Type* level : std::span(service.type->ancestors, service.type->depth + 1))
            if (level->construct) level->construct(*service.object, injector);
        // Entered after Construct, so services first made by those calls stand earlier. If A asks
        // for B, the list is B, A, and Dispose takes A before B.
        _created.push_back(&service);
    }
    return *service.object;
}

void Container::Inject(Object& object) {
    const Injector injector(*this);
    const Type& type = object.GetType();
    for (const Type* level : std::span(type.ancestors, type.depth + 1))
        if (level->construct) level->construct(object, injector);
}

template <class Role, class Call>
std::vector<const Type*> Container::RunRole(const char* role, const Call& call) {
    std::vector<const Type*> done;
    for (size_t i = 0; i < _services.size(); ++i) {
        Service& service = *_services[i];
        // Passes over what an earlier Build has finished and services that nobody has needed yet.
        if (service.isInitialized || !service.object) continue;
        if (Role* initializable = Cast<Role>(service.object.get())) try {
                call(*initializable);
                done.push_back(service.type);
            } catch (...) {
                Log::Exception(std::string(service.type->name) + "::" + role + " failed");
            }
    }
    return done;
}

std::vector<const Type*> Container::Build() {
    // By index: a service may register others meanwhile.
    for (size_t i = 0; i < _services.size(); ++i) {
        const Type& type = *_services[i]->type;
        if (type.IsA(interfaceOf<IInitializable>) || type.IsA(interfaceOf<IPostInitializable>) ||
            type.IsA(interfaceOf<ITickable>) || type.IsA(interfaceOf<IDisposable>))
            GetObject(*_services[i]);
    }
    std::vector<const Type*> initialized =
        RunRole<IInitializable>("Initialize", [](IInitializable& service) { service.Initialize(); });
    RunRole<IPostInitializable>("PostInitialize", [](IPostInitializable& service) { service.PostInitialize(); });
    for (const auto& service : _services) {
        if (!service->object || service->isInitialized) continue;
        // Set after both rounds, because RunRole skips marked services. It is set even when a
        // start call threw: a later Build doesn't try that service again, and it still ticks.
        service->isInitialized = true;
        if (auto* tickable = Cast<ITickable>(service->object.get())) _tickables.push_back(tickable);
    }
    return initialized;
}

void Container::Tick() {
    // By index, since a Tick may lead to another Build, which lengthens the list.
    for (size_t i = 0; i < _tickables.size(); ++i) try {
            _tickables[i]->Tick();
        } catch (...) {
            Log::Exception("a service's Tick failed");
        }
}

void Container::Dispose() {
    // These are bare pointers to the services, so they go before the objects do. A second Dispose,
    // as from the destructor, finds empty lists and does nothing.
    _tickables.clear();
    for (auto service = _created.rbegin(); service != _created.rend(); ++service)
        if (auto* disposable = Cast<IDisposable>((*service)->object.get())) try {
                disposable->Dispose();
            } catch (...) {
                Log::Exception(std::string((*service)->type->name) + "::Dispose failed");
            }
    // All have been disposed before the first is freed; the last created goes first.
    while (!_created.empty()) {
        _created.back()->object.reset();
        _created.pop_back();
    }
    _found.clear();
    _services.clear();
    _externals.clear();
}

}  // namespace engine
