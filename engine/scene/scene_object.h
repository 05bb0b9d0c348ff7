#pragma once
// A thing in a scene: a name, a layer, a place, components and children. Its parent owns it, the root is owned by its
// scene. Keep hold of one with Ref<SceneObject>; pointers and references are for the duration of a call.
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/type.h"
#include "engine/scene/component.h"
#include "engine/scene/transform.h"

namespace engine {

class Scene;

enum class Keep { World, Local };  // which placement stays when an object gets another parent
enum class Inactive { Skip, Include };

class SceneObject final : public Object {
    REFLECTED(SceneObject, Object)
    static void Describe(Fields<SceneObject>& fields);

public:
    using InScene = void;  // its coroutines end with the sequence that awaits them

    template <class T>
    using Owner = std::unique_ptr<T, Retirer>;

    // A new object without components below `parent`; without a parent, a root of the active scene.
    static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
    static SceneObject& Create(std::string name, Scene& scene);
    // Clones a template or any other object with all its descendants. Components are created anew with their described
    // fields, and references inside the tree point to the clones. Data objects are copied, while assets are shared.
    static SceneObject& Instantiate(const SceneObject& original, SceneObject* parent = nullptr);
    static SceneObject& Instantiate(const SceneObject& original, Scene& scene);
    // The clone is always inactive, so that the caller can set it up before activating it.
    static SceneObject& InstantiateInactive(const SceneObject& original, SceneObject* parent = nullptr);

    SceneObject() : SceneObject(Transform::type) {}
    explicit SceneObject(const Type& transformType);

    const std::string& GetName() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    int GetLayer() const { return _layer; }
    void SetLayer(int layer) { _layer = layer; }
    void SetLayerOfAll(int layer);  // Sets the layer of this object and of all its descendants.
    // Returns "Root/Child/Name", for messages and searches.
    std::string GetPath() const;

    Transform& GetTransform() const { return *_transform; }
    // Replaces the transform with one of another class, such as a rectangle, and keeps the placement. Call it only
    // while the object is being set up.
    template <class T>
    T& ReplaceTransform() {
        return static_cast<T&>(ReplaceTransform(TypeOf<T>()));
    }
    Transform& ReplaceTransform(const Type& type);

    // ---- active

    bool IsActiveSelf() const { return _activeSelf; }
    bool IsActive() const { return _isActive; }  // True when this object and all its ancestors are active.
    // Runs the hooks of everything below inside the call.
    void SetActive(bool active);

    // ---- family

    SceneObject* GetParent() const { return _parent; }
    Scene* GetScene() const { return _scene; }  // none for a template
    const std::vector<Owner<SceneObject>>& GetChildren() const { return _children; }
    void SetParent(SceneObject* parent, Keep keep = Keep::World);  // none: a root of the same scene
    int GetSiblingIndex() const;
    void SetSiblingIndex(int index);  // clamped; siblings with a higher index are drawn later on a canvas
    bool IsBelow(const SceneObject& ancestor) const;  // An object counts as below itself.
    // A child by name, or one further down by "Child/Grandchild"; none when there is none.
    SceneObject* Find(std::string_view path) const;
    // The first object of that name in the whole tree below, depth first.
    SceneObject* FindBelow(std::string_view name) const;
    // Keeps a root object alive when scenes are replaced.
    void KeepAcrossScenes();

    // ---- components

    template <class T>
    T& AddComponent() {
        return static_cast<T&>(AddComponent(TypeOf<T>()));
    }
    Component& AddComponent(const Type& type);
    const std::vector<Owner<Component>>& GetComponents() const { return _components; }

    // T is a class or an interface. Returns none when there is no such component.
    template <class T>
    T* GetComponent() const {
        for (const auto& component : _components)
            if (T* found = Cast<T>(component.get())) return found;
        return nullptr;
    }
    template <class T>
    T* GetComponentInParents() const {  // starts with this object
        for (const SceneObject* object = this; object; object = object->_parent)
            if (T* found = object->GetComponent<T>()) return found;
        return nullptr;
    }
    template <class T>
    T* GetComponentInChildren(Inactive inactive = Inactive::Skip) const {  // starts with this object, depth first
        if (inactive == Inactive::Skip && !_isActive) return nullptr;
        if (T* found = GetComponent<T>()) return found;
        for (const auto& child : _children)
            if (T* found = child->GetComponentInChildren<T>(inactive)) return found;
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetComponentsInChildren(Inactive inactive = Inactive::Skip) const {
        std::vector<T*> found;
        CollectComponents(found, inactive);
        return found;
    }

    // ---- end

    // Destroys the object and its descendants at the end of the frame. OnDisable and OnDestroy run first, and then
    // every Ref reads as empty.
    void Destroy();
    // Destroys the object inside the call. The memory stays until the end of the frame. While an ancestor is being
    // destroyed, it does nothing: the object goes together with that one.
    void DestroyNow();

private:
    friend class Scene;
    friend class Scenes;
    friend class Transform;
    friend class Component;
    friend class Cloner;

    template <class T>
    void CollectComponents(std::vector<T*>& found, Inactive inactive) const {
        if (inactive == Inactive::Skip && !_isActive) return;
        for (const auto& component : _components)
            if (T* match = Cast<T>(component.get())) found.push_back(match);
        for (const auto& child : _children) child->CollectComponents(found, inactive);
    }

    static SceneObject& Attach(Owner<SceneObject> object, SceneObject* parent, Scene* scene);
    void TellParent() const;                               // that its children changed
    std::vector<Owner<SceneObject>>* GetSiblings() const;  // none for a template's root
    Owner<SceneObject> Detach();
    void SetScene(Scene* scene);
    void InjectAll(Container& container);

    // Applies the active flags to this object and its descendants, and runs their hooks.
    void RefreshActive();
    void RefreshFlags(bool isParentActive);
    void CreateComponents();
    void EnableComponents();
    void DisableComponents();

    void RunDestroyHooks();
    void ExpireAll();
    bool HasPins() const;  // coroutines still run on something in here

    std::string _name;
    int _layer = 0;
    bool _activeSelf = true;
    bool _isActive = false;
    bool _isDying = false;
    bool _hasMovedHook = false;  // some component overrides OnMoved
    SceneObject* _parent = nullptr;
    Scene* _scene = nullptr;
    Owner<Transform> _transform;
    std::vector<Owner<Component>> _components;
    std::vector<Owner<SceneObject>> _children;
};

template <class T>
T* Component::GetComponent() const {
    return _object->GetComponent<T>();
}

}  // namespace engine
