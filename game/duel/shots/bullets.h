#pragma once
// Fires the shots of both fighters and moves what flies.
#include "engine/space/shapes.h"
#include "game/core/bootable_instance.h"
#include "game/duel/collectable_type.h"

namespace game {
class Device;
}

namespace game::Legacy {

class Bullets : public BootableInstance {
    REFLECTED(Bullets, BootableInstance)
public:
    // Done when everything has been launched. Only the opponent has a target, which may move; `deltaTarget` lets him
    // miss it.
    Task<> Fire(Ray /*ray*/, CollectableType /*bulletType*/, vec2 /*deltaTarget*/, Device* /*device*/,
                Transform* /*target*/) {
        co_return;
    }
    // How a shot kicks the aim, in degrees.
    vec2 Recoil(CollectableType /*bulletType*/) { return vec2(0); }
    // Forgets all shots of the last turn.
    void RefreshAll() {}
    // Something still flies or burns that may yet decide the turn.
    bool HasPendingMissiles() const { return false; }
};

}  // namespace game::Legacy
