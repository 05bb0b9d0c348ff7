/*
 * Keeps the tree of scene objects and runs the hooks of their components when the tree or its
 * active flags change. New objects and clones enter through Attach, which links them, injects
 * their components and then calls RefreshActive. That call first settles the flags of the whole
 * subtree, then walks it to create and enable, or to disable, the components. As hooks may alter
 * the tree during a walk, changes to its structure raise a counter shared through Scenes, and a
 * walk that sees it move starts again. DestroyNow uses the same path to disable a subtree before
 * it is detached and put aside.
 */
#include "engine/scene/scene_object.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/scene/cloner.h"
#include "engine/scene/scenes.h"

namespace engine {

REGISTER(SceneObject)
void SceneObject::Describe(Fields<SceneObject>& fields) {
    // The parent, the scene and _isActive aren't described: they follow from where the object is
    // attached.
    fields("name", &SceneObject::_name);
    fields("layer", &SceneObject::_layer);
    fields("active", &SceneObject::_activeSelf);
}

SceneObject::SceneObject(const Type& transformType) : _transform(static_cast<Transform*>(transformType.create())) {
    // The transform exists from construction on, so the other methods use it without a null check.
    _transform->_object = this;
}

SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
    Owner<SceneObject> object(new SceneObject);
    object->_name = std::move(name);
    return Attach(std::move(object), parent, parent ? parent->_scene : &Scenes::Current().GetActive());
}

SceneObject& SceneObject::Create(std::string name, Scene& scene) {
    Owner<SceneObject> object(new SceneObject);
    object->_name = std::move(name);
    return Attach(std::move(object), nullptr, &scene);
}

SceneObject& SceneObject::Instantiate(const SceneObject& original, SceneObject* parent) {
    return Attach(std::move(Cloner::Clone({&original}).front()), parent,
                  parent ? parent->_scene : &Scenes::Current().GetActive());
}

SceneObject& SceneObject::Instantiate(const SceneObject& original, Scene& scene) {
    return Attach(std::move(Cloner::Clone({&original}).front()), nullptr, &scene);
}

SceneObject& SceneObject::InstantiateInactive(const SceneObject& original, SceneObject* parent) {
    Owner<SceneObject> copy = std::move(Cloner::Clone({&original}).front());
    // Cleared before Attach, so RefreshActive finds nothing to change and no OnCreate or OnEnable
    // runs. Construct does run when there is a scene.
    copy->_activeSelf = false;
    return Attach(std::move(copy), parent, parent ? parent->_scene : &Scenes::Current().GetActive());
}

// Links an object that has no place yet. Parent and scene are set first because GetSiblings picks
// the list from them. Injection comes before RefreshActive, so that Construct precedes OnCreate.
// Without a scene, as for a template, neither happens.
SceneObject& SceneObject::Attach(Owner<SceneObject> owner, SceneObject* parent, Scene* scene) {
    SceneObject& object = *owner;
    object._parent = parent;
    object.SetScene(scene);
    object.GetSiblings()->push_back(std::move(owner));
    object._transform->OnParentChanged();
    object.TellParent();
    if (scene) {
        ++Scenes::Current()._changes;
        object.InjectAll(scene->GetContainer());
        object.RefreshActive();
    }
    return object;
}

std::string SceneObject::GetPath() const { return _parent ? _parent->GetPath() + "/" + _name : _name; }

void SceneObject::SetLayerOfAll(int layer) {
    _layer = layer;
    for (const auto& child : _children) child->SetLayerOfAll(layer);
}

Transform& SceneObject::ReplaceTransform(const Type& type) {
    // The old transform is held until its local values are copied. The children's transforms are
    // marked as moved because the one above them is now another.
    Owner<Transform> replaced = std::exchange(_transform, Owner<Transform>(static_cast<Transform*>(type.create())));
    _transform->_object = this;
    _transform->_localPosition = replaced->_localPosition;
    _transform->_localRotation = replaced->_localRotation;
    _transform->_localScale = replaced->_localScale;
    for (const auto& child : _children) child->_transform->MarkMoved();
    return *_transform;
}

// ---- family

std::vector<SceneObject::Owner<SceneObject>>* SceneObject::GetSiblings() const {
    if (_parent) return &_parent->_children;
    return _scene ? &_scene->_roots : nullptr;
}

int SceneObject::GetSiblingIndex() const {
    const auto* siblings = GetSiblings();
    if (!siblings) return 0;
    const auto self =
        std::find_if(siblings->begin(), siblings->end(), [this](const auto& o) { return o.get() == this; });
    // The distance from the start is the index; an object without a list of siblings gets 0 above.
    return static_cast<int>(self - siblings->begin());
}

void SceneObject::SetSiblingIndex(int index) {
    auto* siblings = GetSiblings();
    if (!siblings) return;
    ++Scenes::Current()._changes;
    const auto from = siblings->begin() + GetSiblingIndex();
    // Clamped to the last place: with four siblings, index 9 becomes 3.
    const auto to = siblings->begin() + std::clamp(index, 0, static_cast<int>(siblings->size()) - 1);
    // Rotating shifts those between by one and keeps their order. In A B C D, moving A to 2 gives
    // B C A D, and moving D to 1 gives A D B C.
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
    TellParent();
}

void SceneObject::TellParent() const {
    if (_parent && _scene) _parent->_transform->OnChildrenChanged();
}

// Takes the object out of its list and hands over ownership. The object must be in a list, and the
// caller must keep the result, or the object goes. The scene stays set, so a caller that changes
// it does so afterwards, as GetSiblings still needs the old one here.
SceneObject::Owner<SceneObject> SceneObject::Detach() {
    auto& siblings = *GetSiblings();
    const auto self = siblings.begin() + GetSiblingIndex();
    Owner<SceneObject> owner = std::move(*self);
    siblings.erase(self);
    _parent = nullptr;
    return owner;
}

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
    // IsBelow counts an object as below itself, so this refuses both the object and its
    // descendants as the new parent, which would close a loop.
    if (parent == _parent || _isDying || (parent && parent->IsBelow(*this))) return;
    // The world placement is read while the old parent still applies.
    const glm::vec3 position = _transform->GetPosition(), scale = _transform->GetScale();
    const glm::quat rotation = _transform->GetRotation();
    Scene* scene = parent ? parent->_scene : _scene;
    ++Scenes::Current()._changes;
    SceneObject* before = _parent;
    Owner<SceneObject> owner = Detach();
    if (before) before->_transform->OnChildrenChanged();
    _parent = parent;
    SetScene(scene);
    GetSiblings()->push_back(std::move(owner));
    _transform->MarkMoved();
    if (keep == Keep::World) {
        // The local scale is the world scale divided by the new parent's: 6 below a parent of 2
        // becomes 3. Where the parent's scale is 0 on an axis, the world value is taken as it is,
        // to avoid the division.
        const glm::vec3 above = parent ? parent->GetTransform().GetScale() : glm::vec3(1);
        for (int axis = 0; axis < 3; ++axis)
            _transform->_localScale[axis] = above[axis] != 0 ? scale[axis] / above[axis] : scale[axis];
        _transform->SetRotation(rotation);
        _transform->SetPosition(position);
    }
    _transform->OnParentChanged();
    TellParent();
    // The new parent may differ from the old one in being active, so hooks may run inside this
    // call.
    RefreshActive();
}

bool SceneObject::IsBelow(const SceneObject& ancestor) const {
    for (const SceneObject* object = this; object; object = object->_parent)
        if (object == &ancestor) return true;
    return false;
}

// Each call matches one part of the path and passes the rest down. For "A/B", a child A without a
// B doesn't end the search: a later sibling that is also called A is tried. Inactive objects are
// found, too.
SceneObject* SceneObject::Find(std::string_view path) const {
    const auto slash = path.find('/');
    for (const auto& child : _children)
        if (child->_name == path.substr(0, slash)) {
            if (slash == path.npos) return child.get();
            if (SceneObject* found = child->Find(path.substr(slash + 1))) return found;
        }
    return nullptr;
}

// A child is tested before what is below it, and its whole subtree before the next child. The
// object itself isn't tested.
SceneObject* SceneObject::FindBelow(std::string_view name) const {
    for (const auto& child : _children) {
        if (child->_name == name) return child.get();
        if (SceneObject* found = child->FindBelow(name)) return found;
    }
    return nullptr;
}

void SceneObject::KeepAcrossScenes() {
    Scene& kept = Scenes::Current().GetKept();
    // An object with a parent stays where it is, since its parent owns it.
    if (_parent || _scene == &kept) return;
    Owner<SceneObject> owner = Detach();
    SetScene(&kept);
    kept._roots.push_back(std::move(owner));
}

void SceneObject::SetScene(Scene* scene) {
    // Stopping here relies on descendants having the same scene as the object above them.
    if (_scene == scene) return;
    _scene = scene;
    for (const auto& child : _children) child->SetScene(scene);
}

// ---- components

Component& SceneObject::AddComponent(const Type& type) {
    // The list holds owners, so this reference stays valid when Construct or OnCreate adds further
    // components.
    Component& component = *_components.emplace_back(static_cast<Component*>(type.create()));
    component._object = this;
    // Done before Construct and OnCreate, so these already meet the transform that the class
    // needs.
    if (const Type& needed = component.GetNeededTransform(); !_transform->GetType().IsA(needed))
        ReplaceTransform(needed);
    _hasMovedHook |= (type.hooks & HookMoved) != 0;
    // Without a scene there is no container yet; Attach injects the components later.
    if (_scene) _scene->GetContainer().Inject(component);
    if (_isActive) {
        component.Create();
        // Checked anew, because OnCreate may have switched the object or the component off, or may
        // have led to its being enabled already.
        if (_isActive && component._enabled && !component._isRunning) component.Enable();
    }
    return component;
}

void SceneObject::InjectAll(Container& container) {
    for (const auto& component : _components) container.Inject(*component);
    for (const auto& child : _children) child->InjectAll(container);
}

// ---- active

void SceneObject::SetActive(bool active) {
    if (_activeSelf == active) return;
    _activeSelf = active;
    // Without a scene just the flag is kept, and Attach applies it later.
    if (!_scene) return;
    RefreshActive();
    TellParent();
}

// Brings _isActive in line with the parent, the object's own flag and _isDying, and returns at
// once if it already is. Each round creates the whole subtree before it enables anything, so an
// OnEnable can count on the OnCreate of the others, unless a hook moves objects meanwhile.
void SceneObject::RefreshActive() {
    const bool isParentActive = !_parent || _parent->_isActive;
    if (_isActive == (isParentActive && _activeSelf && !_isDying)) return;
    // All flags are settled before the first hook, so a hook that asks a descendant or ancestor
    // sees the new state.
    RefreshFlags(isParentActive);
    // A hook may change the tree, or switch things on and off again: each step looks at the present flags, and a walk
    // over a tree that changed meanwhile starts again (what had its hooks doesn't get them twice).
    const uint64_t& changes = Scenes::Current()._changes;
    uint64_t before;
    do {
        before = changes;
        if (!_isActive) {
            DisableComponents();
        } else {
            CreateComponents();
            if (before == changes) EnableComponents();
        }
    } while (before != changes);
}

void SceneObject::RefreshFlags(bool isParentActive) {
    const bool active = isParentActive && _activeSelf && !_isDying;
    // The walk can stop here, as the flags below depend on this one. A child switched off by
    // itself stays inactive when its parent becomes active, and its subtree isn't visited.
    if (_isActive == active) return;
    _isActive = active;
    for (const auto& child : _children) child->RefreshFlags(active);
}

void SceneObject::DisableComponents() {
    // By index, since a hook may add components. The loop ends when a hook makes the object active
    // again.
    for (size_t i = 0; i < _components.size() && !_isActive; ++i) {
        Component& component = *_components[i];
        // Stopped for components that are switched off, too, because their sequences go on until
        // the object becomes inactive.
        component._sequences.Stop();
        component.Disable();
    }
    // Not tied to this object's flag: each child checks its own.
    for (size_t i = 0; i < _children.size(); ++i) _children[i]->DisableComponents();
}

void SceneObject::CreateComponents() {
    for (size_t i = 0; i < _components.size() && _isActive; ++i)
        if (!_components[i]->_wasCreated) _components[i]->Create();
    for (size_t i = 0; i < _children.size() && _isActive; ++i) {
        // The reference outlasts a move or a DestroyNow in a hook, since the object then has
        // another owner or lies among the graves.
        SceneObject& child = *_children[i];
        child.CreateComponents();
        if (child._parent != this) child.EnableComponents();  // it has moved away, where this walk may not come
    }
}

void SceneObject::EnableComponents() {
    for (size_t i = 0; i < _components.size() && _isActive; ++i) {
        Component& component = *_components[i];
        // One without OnCreate, such as a component added during the walk, is left to the next
        // creating pass.
        if (component._wasCreated && component._enabled && !component._isRunning) component.Enable();
    }
    for (size_t i = 0; i < _children.size() && _isActive; ++i) _children[i]->EnableComponents();
}

// ---- end

void SceneObject::Destroy() { Scenes::Current()._marked.emplace_back(this); }

void SceneObject::DestroyNow() {
    // The root of a template is in no list and is left alone.
    if (!GetSiblings()) return;
    for (const SceneObject* object = this; object; object = object->_parent)
        if (object->_isDying) return;  // It takes all that is below it along.
    // Set before any hook runs: it makes RefreshActive switch the subtree off, and it turns a
    // DestroyNow or SetParent called on this object from a hook into nothing.
    _isDying = true;
    RefreshActive();
    RunDestroyHooks();
    // After the hooks of the whole subtree, so that a Ref to any part of it still works in
    // OnDisable and OnDestroy.
    ExpireAll();
    Scenes& scenes = Scenes::Current();
    ++scenes._changes;
    // Read before Detach clears it.
    SceneObject* parent = _parent;
    // Kept rather than freed, because callers and hooks further up the stack may still hold
    // references to the object.
    scenes._graves.push_back(Detach());
    if (parent) parent->_transform->OnChildrenChanged();
}

// Descendants get theirs before the object's own components, so a parent's OnDestroy still finds
// its children in place, though their hooks have run.
void SceneObject::RunDestroyHooks() {
    for (size_t i = 0; i < _children.size(); ++i) _children[i]->RunDestroyHooks();
    for (size_t i = 0; i < _components.size(); ++i) _components[i]->Destroy();
}

void SceneObject::ExpireAll() {
    for (const auto& child : _children) child->ExpireAll();
    for (const auto& component : _components)
        if (component->HasAnchor()) component->Expire();
    if (_transform->HasAnchor()) _transform->Expire();
    if (HasAnchor()) Expire();
}

// One pin anywhere counts for the whole subtree, because its parts are owned from the top and
// would be freed together.
bool SceneObject::HasPins() const {
    return IsPinned() || _transform->IsPinned() ||
           std::any_of(_components.begin(), _components.end(), [](const auto& c) { return c->IsPinned(); }) ||
           std::any_of(_children.begin(), _children.end(), [](const auto& c) { return c->HasPins(); });
}

}  // namespace engine
