/*
 * Registers the listed bootables in the container, starts them in list order when the scope is
 * enabled, and releases them in the same order when it is disabled. Each Startup is awaited before
 * the next begins, and one that fails is logged without holding up the rest.
 */
#include "game/startup/scene_scope.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/scene/scenes.h"

namespace game {

REGISTER(SceneScope)
void SceneScope::Describe(Fields<SceneScope>& fields) { FIELDS(_bootableInstances); }

void SceneScope::Construct(Container& container) {
    for (const auto& bootable : _bootableInstances)
        if (bootable) container.RegisterComponent(*bootable.GetObject());
}

void SceneScope::CollectSceneInstances() {
    for (BootableInstance* found : Scenes::Current().FindComponents<BootableInstance>(Inactive::Include))
        if (std::ranges::none_of(_bootableInstances, [&](const auto& known) { return known.GetObject() == found; }))
            _bootableInstances.emplace_back(found);
}

Task<> SceneScope::StartAll() {
    // Goes by index and reads the size anew each time, because CollectSceneInstances may append to
    // the list while a Startup is awaited, which would invalidate an iterator.
    for (size_t i = 0; i < _bootableInstances.size(); ++i) try {
            // The scope may have been disabled during the last Startup. OnDisable has then
            // released the whole list, so no further part is started.
            if (!IsActiveAndEnabled()) co_return;
            if (_bootableInstances[i]) co_await _bootableInstances[i]->Startup();
        } catch (const Cancelled&) {
            Log::Warning("a part of the scene was cancelled in its start");
        } catch (const std::exception&) {
            Log::Exception("a part of the scene can't start");
        }
}

void SceneScope::OnDisable() {
    // This also reaches parts whose Startup failed, is still running or never began, so Release
    // has to cope with that.
    for (const auto& bootable : _bootableInstances) try {
            if (bootable) bootable->Release();
        } catch (const std::exception&) {
            Log::Exception("a part of the scene can't be released");
        }
}

}  // namespace game
