#pragma once
// All loaded scenes, and the lists of components that want a call each frame.
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"

namespace engine {

class Scene : public Object {
    REFLECTED(Scene, Object)
public:
    const std::string& GetName() const { return _name; }
    const std::vector<SceneObject::Owner<SceneObject>>& GetRoots() const { return _roots; }
    // Its services, below those of the application. Components of the scene are injected from here.
    Container& GetContainer() { return *_container; }

    ~Scene() override;

private:
    friend class Scenes;
    friend class SceneObject;

    std::string _name;
    std::unique_ptr<Container> _container;
    std::vector<SceneObject::Owner<SceneObject>> _roots;
};

class Scenes {
public:
    explicit Scenes(Container& applicationContainer);
    ~Scenes();

    static Scenes& Current();

    // Makes an empty scene. The first one becomes the active scene.
    Scene& Create(std::string name);
    // Makes a scene with a copy of the authored object as its only root. The scene takes the object's name.
    Scene& Load(const SceneObject& content);
    // Destroys all objects of the scene before it returns. If the scene was active, another one becomes active.
    void Unload(Scene& scene);
    Scene* Find(std::string_view name) const;
    const std::vector<std::unique_ptr<Scene, Retirer>>& GetAll() const { return _scenes; }

    // New objects without a parent go into the active scene. There always is one.
    Scene& GetActive();
    void SetActive(Scene& scene) { _active = &scene; }
    Scene& GetKept() { return *_kept; }  // holds what stays when scenes are replaced

    // Adds copies of several trees, which may refer to each other, as roots of the scene. All of them get their
    // services before any is activated.
    void Add(Scene& scene, const std::vector<const SceneObject*>& originals);

    // Searches all scenes in the order in which they were loaded.
    template <class T>
    std::vector<T*> FindComponents(Inactive inactive = Inactive::Skip) const {
        std::vector<T*> found;
        for (const auto& scene : _scenes)
            for (const auto& root : scene->_roots) root->CollectComponents(found, inactive);
        return found;
    }
    // Finds an object by its name or the end of its path, such as "HomeScreen/Play".
    SceneObject* FindObject(std::string_view path, Inactive inactive = Inactive::Skip) const;

    // Returns the hook that runs now, such as "Path/Of/Object: Class::OnUpdate", or an empty text. For crash reports.
    std::string GetRunningHook() const;

    // ---- called by the application's frame

    void StartNew();
    void FixedUpdate();
    void Update();
    void TickContainers();  // the per-frame services
    void LateUpdate();
    void DestroyMarked();  // at the end of the frame

private:
    friend class SceneObject;
    friend class Component;

    // The enabled components that override one hook, in the order in which they joined. A component that leaves is
    // replaced by null until the next walk. One that joins during a walk is first called in the next one.
    struct HookList {
        std::vector<Component*> components;
        bool hasHoles = false;
        bool isWalked = false;
    };

    struct RunningHook {
        const Component* component = nullptr;
        const char* name = nullptr;
        std::string ToText() const;
    };

    // Calls a hook. An exception is logged with the object's path.
    template <class Call>
    void RunHook(const Component& component, const char* name, const Call& call) {
        const RunningHook outer = _runningHook;
        _runningHook = {&component, name};
        try {
            call();
        } catch (...) {
            LogFailure({&component, name});
        }
        _runningHook = outer;
    }
    static void LogFailure(const RunningHook& hook);  // the exception that is being handled

    void Join(Component& component);
    void Leave(Component& component);
    template <class Call>
    void Walk(Hook hook, const char* name, const Call& call);

    Container& _container;
    Subscriptions _appEvents;
    std::vector<std::unique_ptr<Scene, Retirer>> _scenes;
    Scene* _active = nullptr;
    Scene* _kept = nullptr;
    HookList _lists[HookListCount];  // by the hook's bit
    RunningHook _runningHook;
    std::vector<Component*> _newcomers;  // They have had OnEnable and wait for OnStart; null where one has left.
    std::vector<Ref<SceneObject>> _marked;
    std::vector<SceneObject::Owner<SceneObject>> _graves;  // destroyed; raw pointers to them hold until the frame ends
    uint64_t _changes = 0;                                 // of the tree: a walk over it that sees one starts again
};

}  // namespace engine
