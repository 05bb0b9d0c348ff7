#pragma once
// Fires the shots of both fighters and moves what flies. What a shot is, and what it does to whom it hits, is told by
// the shooters on the same object, one for each kind of rounds.
#include <vector>

#include "engine/space/shapes.h"
#include "engine/tasks/completion.h"
#include "game/core/bootable_instance.h"
#include "game/duel/collectable_type.h"
#include "game/duel/shots/b_path.h"

namespace game {
class Device;
}

namespace game::Legacy {

class Bullets : public BootableInstance {
    REFLECTED(Bullets, BootableInstance)
    static void Describe(Fields<Bullets>& fields);

public:
    // Done when everything has been launched. Only the opponent has a target, which may move; `deltaTarget` lets him
    // miss it. What is no cartridge fires nothing.
    Task<> Fire(Ray ray, CollectableType bulletType, vec2 deltaTarget, Device* device, Transform* target);
    // How a shot kicks the aim, in degrees.
    static vec2 Recoil(CollectableType bulletType);
    // Forgets all shots of the last turn.
    void RefreshAll();
    // Something still flies or burns that may yet decide the turn.
    bool HasPendingMissiles() const;

    void AddNewPath(BPath path);  // for the shooters

protected:
    void OnFixedUpdate() override;

private:
    Shooter* GetShooter(CollectableType bulletType) const;
    Task<> Launch(Ray ray, CollectableType bulletType, vec2 deltaTarget, Device* device, Transform* target,
                  Completion<> launched);
    static bool Move(BPath& path);  // false at its end
    static void End(BPath& path);

    // How far they are from each other is how far a round flies before it is heard.
    Ref<Transform> _enemyPos, _playerPos;

    std::vector<std::shared_ptr<BPath>> _currentPaths;
    int32_t _lastIndex = -1;
    int _pendingMissileShots = 0;  // volleys that are being launched
};

}  // namespace game::Legacy
