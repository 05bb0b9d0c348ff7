/*
 * Replaces its own scene with the bootstrap scene: after one frame it loads that scene, makes it
 * active and unloads the first.
 */
#include "game/startup/loader.h"

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/scenes.h"
#include "engine/tasks/waits.h"

namespace game {

REGISTER(Loader)
void Loader::Describe(Fields<Loader>& fields) { FIELDS(_bootstrapScene); }

void Loader::OnStart() { LoadBootstrap().Forget(); }

Task<> Loader::LoadBootstrap() {
    Log::Info("[Start] " + GetObject().GetScene()->GetName());
    co_await NextFrame();  // the player has seen the first picture
    Scenes& scenes = Scenes::Current();
    Scene& first = *GetObject().GetScene();
    scenes.SetActive(scenes.Load(_bootstrapScene.Load()));
    // Comes last because it takes away the scene this component stands in, so no member may be
    // used after it.
    scenes.Unload(first);
}

}  // namespace game
