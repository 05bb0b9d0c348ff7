#pragma once
// The behaviour of a scene object. Override the hooks you need: only those are called, in this order:
//
//     Construct(Service&, ...)   every class level may have one: the services it works with (base/injection.h)
//     OnCreate                   once, when the object is active for the first time
//     OnEnable                   each time it becomes active and enabled
//     OnStart                    once, before its first update, when all that was loaded with it is enabled
//     OnFixedUpdate, OnUpdate, OnLateUpdate
//     OnDisable, OnDestroy       OnDestroy only after an OnCreate
//
// An exception in a hook is logged with the object's path, and the frame goes on.
#include <optional>

#include "engine/base/event.h"
#include "engine/base/object.h"
#include "engine/tasks/cancel.h"
#include "engine/tasks/sequences.h"

namespace engine {

class Collider;
class Container;
class SceneObject;
class Transform;
struct Collision;

enum Hook : uint32_t {
    HookFixedUpdate = 1,
    HookUpdate = 2,
    HookLateUpdate = 4,
    HookAppPause = 8,
    HookAppFocus = 16,
    HookAppQuit = 32,
    HookMoved = 64,
};
inline constexpr int HookListCount = 6;  // the hooks before HookMoved, each with a list of those to call (scenes.h)

struct HookAccess;

class Component : public Object {
    REFLECTED(Component, Object)
    static void Describe(Fields<Component>& fields);

public:
    using InScene = void;  // its coroutines end with the sequence that awaits them

    SceneObject& GetObject() const { return *_object; }
    Transform& GetTransform() const;
    // An object that gets this component gets a transform of this class, too.
    virtual const Type& GetNeededTransform() const;

    // A component switched off alone has had Construct and OnCreate, but gets no OnEnable, OnStart or updates; its
    // sequences go on.
    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const { return _isRunning; }

    template <class T>
    T* GetComponent() const;  // of the same object (scene_object.h)

    // Returns a mask of the hooks that the class or one of its bases overrides.
    template <class T>
    static consteval uint32_t OverriddenHooks();

protected:
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnFixedUpdate() {}
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    // Called when the world transform has changed. It isn't called again until somebody has read the transform.
    virtual void OnMoved() {}
    virtual void OnAppPause(bool /*isPaused*/) {}
    virtual void OnAppFocus(bool /*hasFocus*/) {}
    virtual void OnAppQuit() {}
    virtual void OnTriggerEnter(Collider& /*other*/) {}
    virtual void OnTriggerExit(Collider& /*other*/) {}
    virtual void OnCollisionEnter(const Collision& /*collision*/) {}

    // A sequence ends when the object becomes inactive or StopSequences is called. See tasks/sequences.h.
    SequenceId StartSequence(Task<> sequence);
    void StopSequence(SequenceId sequence) { _sequences.Stop(sequence); }
    void StopSequences() { _sequences.Stop(); }
    CancelToken UntilDisabled();
    CancelToken UntilDestroyed();

    // Keep a subscription until the component is disabled, or until it is destroyed (hidden elements still listen).
    void WhileEnabled(Subscription subscription) { _whileEnabled.Add(std::move(subscription)); }
    void WhileAlive(Subscription subscription) { _whileAlive.Add(std::move(subscription)); }

private:
    friend class Cloner;
    friend class SceneObject;
    friend class Scenes;
    friend class Transform;
    friend class PhysicsWorld;
    friend struct HookAccess;

    void Create();
    void Enable();
    void Disable();
    void Destroy();

    bool _enabled = true;
    bool _wasCreated = false;
    bool _isRunning = false;  // between OnEnable and OnDisable
    bool _wasStarted = false;
    int _places[HookListCount] = {-1, -1, -1, -1, -1, -1};  // The component's index in each list of hooks.
    // The component's index in the list of those that wait for OnStart.
    int _startPlace = -1;
    SceneObject* _object = nullptr;
    Sequences _sequences;
    std::optional<CancelSource> _disabled, _destroyed;  // Each is created when its token is first requested.
    Subscriptions _whileEnabled, _whileAlive;
};

// This class sees the protected hooks of every reflected class.
struct HookAccess {
    template <class Member>
    static consteval bool IsOverride(Member) {
        return true;
    }
    template <class... A>
    static consteval bool IsOverride(void (Component::*)(A...)) {
        return false;
    }
    template <class T>
    static consteval uint32_t Mask() {
        uint32_t mask = 0;
        if (IsOverride(&T::OnFixedUpdate)) mask |= HookFixedUpdate;
        if (IsOverride(&T::OnUpdate)) mask |= HookUpdate;
        if (IsOverride(&T::OnLateUpdate)) mask |= HookLateUpdate;
        if (IsOverride(&T::OnMoved)) mask |= HookMoved;
        if (IsOverride(&T::OnAppPause)) mask |= HookAppPause;
        if (IsOverride(&T::OnAppFocus)) mask |= HookAppFocus;
        if (IsOverride(&T::OnAppQuit)) mask |= HookAppQuit;
        return mask;
    }
};

template <class T>
consteval uint32_t Component::OverriddenHooks() {
    return HookAccess::Mask<T>();
}

}  // namespace engine
