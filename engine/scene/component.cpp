/*
 * Leads a component through Create, Enable, Disable and Destroy and runs the matching hooks
 * through Scenes. _wasCreated and _isRunning record how far it has come.
 */
#include "engine/scene/component.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/scenes.h"

namespace engine {

REGISTER(Component)
void Component::Describe(Fields<Component>& fields) { fields("enabled", &Component::_enabled); }

Transform& Component::GetTransform() const { return _object->GetTransform(); }
const Type& Component::GetNeededTransform() const { return Transform::type; }

void Component::SetEnabled(bool enabled) {
    if (_enabled == enabled) return;
    _enabled = enabled;
    // Before Create, or on an inactive object, only the wish is noted and no hook runs.
    if (!_wasCreated || !_object->IsActive()) return;
    enabled ? Enable() : Disable();
}

SequenceId Component::StartSequence(Task<> sequence) {
    return _sequences.Start(std::move(sequence), _object->IsActive());
}
// The source is made at the first request.
CancelToken Component::UntilDisabled() { return (_disabled ? *_disabled : _disabled.emplace()).GetToken(); }
CancelToken Component::UntilDestroyed() { return (_destroyed ? *_destroyed : _destroyed.emplace()).GetToken(); }

void Component::Create() {
    _wasCreated = true;
    Scenes::Current().RunHook(*this, "OnCreate", [this] { OnCreate(); });
}

void Component::Enable() {
    // Set before the hook, so that Disable takes effect when OnEnable switches the component off.
    _isRunning = true;
    Scenes::Current().RunHook(*this, "OnEnable", [this] { OnEnable(); });
    if (_isRunning) Scenes::Current().Join(*this);  // it may have switched itself off
}

void Component::Disable() {
    if (!_isRunning) return;
    _isRunning = false;
    Scenes::Current().Leave(*this);
    // The source is taken out before it is cancelled, so whoever asks for a token from then on
    // gets a fresh one.
    if (auto disabled = std::exchange(_disabled, std::nullopt)) disabled->Cancel();
    Scenes::Current().RunHook(*this, "OnDisable", [this] { OnDisable(); });
    _whileEnabled.Unsubscribe();
}

void Component::Destroy() {
    if (_destroyed) _destroyed->Cancel();
    // OnDestroy runs only for components that have been through Create.
    if (_wasCreated) Scenes::Current().RunHook(*this, "OnDestroy", [this] { OnDestroy(); });
    _whileAlive.Unsubscribe();
}

}  // namespace engine
