#pragma once
// Fires the shots of both fighters and moves what flies. The three shooters on the same object, one for each kind of
// rounds, launch them and decide what they do to whatever they hit. shot.h tells what a shot is.
#include <memory>
#include <vector>

#include "engine/space/shapes.h"
#include "engine/tasks/completion.h"
#include "game/combat/attack.h"
#include "game/core/bootable_instance.h"
#include "game/duel/collectable_type.h"
#include "game/duel/shots/b_path.h"

namespace game {
class Device;
}

namespace game::Legacy {

class BulletShot;
class Missile;
class ShotgunShell;

class Bullets : public BootableInstance {
    REFLECTED(Bullets, BootableInstance)
    static void Describe(Fields<Bullets>& fields);

public:
    // (path id, ray, projectile) The round has completed a segment that crosses a collider. The ray runs along it.
    Event<int32_t, const Ray&, Projectile&> OnTargetHitted{Failures::Logged};
    // (path id, position) The round has flown as far as the fighters are from each other.
    Event<int32_t, const vec3&> OnFliesUp{Failures::Logged};

    // The task is done when everything has been launched. Only the opponent has a target, which may move; `deltaTarget`
    // lets him miss it. A type that is no cartridge fires nothing.
    Task<> Fire(Ray ray, CollectableType bulletType, vec2 deltaTarget, Device* device, Transform* target);
    Task<> FireMissiles(Ray ray, vec2 deltaTarget, Device* device, Transform* target);
    // How a shot kicks the aim, in degrees.
    static vec2 Recoil(CollectableType bulletType);
    // Ends all flights of the last turn.
    void RefreshAll();
    // Whether something still flies or burns that may yet decide the turn.
    bool HasPendingMissiles() const;

    // The shooters launch their rounds with this. It returns the id by which the events name the path.
    int32_t AddNewPath(Transform* target, Projectile* projectile, bool stopAfterHit, AmmoType ammoType,
                       const vec3& origin, const vec3& finishPoint, vec2 deltaTarget, float speed);
    void AttachTrail(int32_t id, VFXInstance* trail);

protected:
    void OnCreate() override;
    void OnDisable() override { StopSequence(std::exchange(_moveCor, 0)); }

private:
    Task<> Launch(Ray ray, CollectableType bulletType, vec2 deltaTarget, Device* device, Transform* target,
                  Completion<> launched);
    Task<> MoveAlongPath();
    bool Move(BPath& path);  // false at its end
    static void End(BPath& path);

    // A round is heard when it has flown as far as these are from each other.
    Ref<Transform> _enemyPos, _playerPos;

    SequenceId _moveCor = 0;
    std::vector<std::shared_ptr<BPath>> _currentPaths;
    Ref<BulletShot> _bullet;
    Ref<Missile> _missile;
    Ref<ShotgunShell> _shell;
    int32_t _lastIndex = -1;
    float _sqrThreshold = 0.01f;       // A round has reached a point within this squared distance.
    int32_t _pendingMissileShots = 0;  // volleys that are being launched
};

}  // namespace game::Legacy
