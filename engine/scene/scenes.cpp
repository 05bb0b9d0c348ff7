/*
 * Keeps the loaded scenes and calls the hooks of their components. Join files a component in one
 * list for each hook it overrides and, if it has not started yet, among the newcomers; the frame's
 * methods walk these lists, and Leave takes the component out again. Hooks may change a list while
 * it is walked, so a leaver's entry becomes null instead of being erased, and each component
 * remembers its own places. The scene that the constructor makes is the first in _scenes, so the
 * destructor, which unloads from the back, reaches it last.
 */
#include "engine/scene/scenes.h"

#include <algorithm>
#include <bit>

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/cloner.h"

namespace engine {

REGISTER(Scene)

Scene::~Scene() = default;

Scenes::Scenes(Container& applicationContainer) : _container(applicationContainer) {
    _kept = &Create("Kept");
    // Create has just made the kept scene active because it was the first. Undoing that keeps new
    // objects out of it and lets the next scene created become active.
    _active = nullptr;

    Application& application = Application::Current();
    _appEvents.Add(application.OnPause.Subscribe([this](bool isPaused) {
        Walk(HookAppPause, "OnAppPause", [=](Component& component) { component.OnAppPause(isPaused); });
    }));
    _appEvents.Add(application.OnFocus.Subscribe([this](bool hasFocus) {
        Walk(HookAppFocus, "OnAppFocus", [=](Component& component) { component.OnAppFocus(hasFocus); });
    }));
    _appEvents.Add(application.OnQuit.Subscribe(
        [this] { Walk(HookAppQuit, "OnAppQuit", [](Component& component) { component.OnAppQuit(); }); }));
}

Scenes::~Scenes() {
    while (!_scenes.empty()) Unload(*_scenes.back());
}

Scenes& Scenes::Current() { return *Application::Current().scenes; }

Scene& Scenes::Create(std::string name) {
    Scene& scene = *_scenes.emplace_back(new Scene);
    scene._name = std::move(name);
    scene._container = std::make_unique<Container>(&_container);
    if (!_active) _active = &scene;
    return scene;
}

Scene& Scenes::Load(const SceneObject& content) {
    Scene& scene = Create(content.GetName());
    Add(scene, {&content});
    return scene;
}

// The loop relies on DestroyNow taking the root out of _roots; otherwise it would not end.
void Scenes::Unload(Scene& scene) {
    while (!scene._roots.empty()) scene._roots.front()->DestroyNow();
    // The services go after the objects, so that code run by an object's destruction can still use
    // them.
    scene._container->Dispose();
    scene.Expire();
    // Looked up after the teardown, since an iterator taken before it would not survive a scene
    // being created meanwhile.
    const auto found = std::find_if(_scenes.begin(), _scenes.end(), [&](const auto& s) { return s.get() == &scene; });
    if (_active == &scene) _active = nullptr;
    _scenes.erase(found);
    // The kept scene is the first entry, so the last of several is another one. With the kept
    // scene alone, _active stays null.
    if (!_active && _scenes.size() > 1) _active = _scenes.back().get();
}

Scene* Scenes::Find(std::string_view name) const {
    for (const auto& scene : _scenes)
        if (scene->_name == name) return scene.get();
    return nullptr;
}

// As _active is null here, Create also makes the new scene active, and the next call returns the
// same one.
Scene& Scenes::GetActive() { return _active ? *_active : Create("Scene"); }

void Scenes::Add(Scene& scene, const std::vector<const SceneObject*>& originals) {
    ++_changes;
    // Activation can run component code that changes scene._roots, so the later passes go over
    // this separate list.
    std::vector<SceneObject*> added;
    for (auto& copy : Cloner::Clone(originals)) {
        copy->SetScene(&scene);
        added.push_back(copy.get());
        scene._roots.push_back(std::move(copy));
    }
    for (SceneObject* object : added) object->InjectAll(scene.GetContainer());
    for (SceneObject* object : added) object->RefreshActive();
}

// Searches depth first. For "HomeScreen/Play" it looks for an object named "HomeScreen" and asks
// that one for "Play"; if this fails, the search goes on among the children. With Inactive::Skip,
// an inactive object rules out everything below it.
static SceneObject* FindEndOfPath(SceneObject& object, std::string_view path, Inactive inactive) {
    if (inactive == Inactive::Skip && !object.IsActive()) return nullptr;
    const auto slash = path.find('/');
    if (object.GetName() == path.substr(0, slash)) {
        SceneObject* found = slash == path.npos ? &object : object.Find(path.substr(slash + 1));
        if (found && (inactive == Inactive::Include || found->IsActive())) return found;
    }
    for (const auto& child : object.GetChildren())
        if (SceneObject* found = FindEndOfPath(*child, path, inactive)) return found;
    return nullptr;
}

SceneObject* Scenes::FindObject(std::string_view path, Inactive inactive) const {
    for (const auto& scene : _scenes)
        for (const auto& root : scene->_roots)
            if (SceneObject* found = FindEndOfPath(*root, path, inactive)) return found;
    return nullptr;
}

// ---- the frame

std::string Scenes::RunningHook::ToText() const {
    // A walk sets the name before it has a component, so the component decides whether there is
    // any text.
    if (!component) return {};
    return component->GetObject().GetPath() + ": " + std::string(component->GetType().name) + "::" + name;
}
std::string Scenes::GetRunningHook() const { return _runningHook.ToText(); }

// Call it only inside a catch block: the bare throw raises the current exception again to sort it
// by type, and without one it ends the program. Cancelled is dropped silently.
void Scenes::LogFailure(const RunningHook& hook) {
    try {
        throw;
    } catch (const Cancelled&) {
    } catch (...) {
        Log::Exception(hook.ToText() + " failed");
    }
}

void Scenes::Join(Component& component) {
    for (int i = 0; i < HookListCount; ++i)
        if (component.GetType().hooks & 1u << i) {
            // The place lets Leave find the entry without a search.
            component._places[i] = static_cast<int>(_lists[i].components.size());
            _lists[i].components.push_back(&component);
        }
    if (!component._wasStarted) {
        component._startPlace = static_cast<int>(_newcomers.size());
        _newcomers.push_back(&component);
    }
}

// Entries are only set to null, so the indices of a running walk and the places of other
// components stay right. One that leaves before its start loses its turn, and Join queues it anew
// at the end.
void Scenes::Leave(Component& component) {
    if (component._startPlace >= 0) _newcomers[std::exchange(component._startPlace, -1)] = nullptr;
    for (int i = 0; i < HookListCount; ++i)
        if (component._places[i] >= 0) {
            _lists[i].components[component._places[i]] = nullptr;
            _lists[i].hasHoles = true;
            component._places[i] = -1;
        }
}

template <class Call>
void Scenes::Walk(Hook hook, const char* name, const Call& call) {
    // The hook is a single bit and its position is the list's index: a value of 8 gives 3.
    const int index = std::countr_zero(static_cast<uint32_t>(hook));
    HookList& list = _lists[index];
    // Closing the holes shifts entries, so it must wait until no walk is under way on this list,
    // and every place has to be renumbered afterwards.
    if (list.hasHoles && !list.isWalked) {
        list.hasHoles = false;
        std::erase(list.components, nullptr);
        for (size_t i = 0; i < list.components.size(); ++i) list.components[i]->_places[index] = static_cast<int>(i);
    }
    // A hook can set off another walk, even of the same list. The old values are put back at the
    // end, so that an inner walk neither lifts the outer one's protection nor loses its running
    // hook.
    const bool wasWalked = std::exchange(list.isWalked, true);
    const RunningHook outer = std::exchange(_runningHook, {nullptr, name});
    // The count is fixed here, which leaves those that join meanwhile for the next walk. Access is
    // by index because their joining may reallocate the vector.
    for (size_t i = 0, count = list.components.size(); i < count; ++i) {
        Component* const component = list.components[i];
        if (!component) continue;
        _runningHook.component = component;
        try {
            call(*component);
        } catch (...) {
            LogFailure(_runningHook);
        }
    }
    _runningHook = outer;
    list.isWalked = wasWalked;
}

void Scenes::StartNew() {
    // Those that a start brings into being start in the same frame, after all that were there before.
    for (size_t i = 0; i < _newcomers.size(); ++i) {
        Component* component = _newcomers[i];
        if (!component) continue;
        // Both are set before the call. If OnStart disables its component, Leave finds no place to
        // clear; if it enables it again or throws, it is not queued a second time.
        component->_startPlace = -1;
        component->_wasStarted = true;
        RunHook(*component, "OnStart", [&] { component->OnStart(); });
    }
    _newcomers.clear();
}

void Scenes::FixedUpdate() {
    Walk(HookFixedUpdate, "OnFixedUpdate", [](Component& component) { component.OnFixedUpdate(); });
}
void Scenes::Update() {
    Walk(HookUpdate, "OnUpdate", [](Component& component) { component.OnUpdate(); });
}
void Scenes::LateUpdate() {
    Walk(HookLateUpdate, "OnLateUpdate", [](Component& component) { component.OnLateUpdate(); });
}
void Scenes::TickContainers() {
    _container.Tick();
    // By index, so that a scene created during a tick does not break the loop.
    for (size_t i = 0; i < _scenes.size(); ++i) _scenes[i]->_container->Tick();
}

void Scenes::DestroyMarked() {
    // The size is read anew each time, so objects marked during these destructions still go in
    // this pass. A mark whose object is already gone gives null.
    for (size_t i = 0; i < _marked.size(); ++i)
        if (SceneObject* object = _marked[i].Get()) object->DestroyNow();
    _marked.clear();
    // One on which a coroutine still runs stays whole until that has ended.
    std::erase_if(_graves, [](const auto& grave) { return !grave->HasPins(); });
}

}  // namespace engine
