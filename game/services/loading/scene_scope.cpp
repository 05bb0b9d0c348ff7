/*
 * Leads the parts of a scene through their life: it registers them in the container, starts them
 * one after another in the order of the list, and releases them when the scope is disabled. A
 * standard exception from one part is logged, and the others still get their turn.
 */
#include "game/services/loading/scene_scope.h"

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"

namespace game {

REGISTER(SceneScope)
void SceneScope::Describe(Fields<SceneScope>& fields) { fields("_bootableInstances", &SceneScope::_bootableInstances); }

void SceneScope::Construct(Container& container) {
    for (const auto& bootable : _bootableInstances)
        if (bootable) container.RegisterComponent(*bootable.GetObject());
}

Task<> SceneScope::StartAll() {
    for (size_t i = 0; i < _bootableInstances.size(); ++i) try {
            // Asked again before each part, because the scope may have been disabled during the
            // previous await.
            if (!IsActiveAndEnabled()) co_return;
            if (_bootableInstances[i]) co_await _bootableInstances[i]->Startup();
        } catch (const std::exception&) {
            Log::Exception("a part of the scene can't start");
        }
}

void SceneScope::OnDisable() {
    // Parts that were never started are released too, so Release must cope with that.
    for (const auto& bootable : _bootableInstances) try {
            if (bootable) bootable->Release();
        } catch (const std::exception&) {
            Log::Exception("a part of the scene can't be released");
        }
}

}  // namespace game
