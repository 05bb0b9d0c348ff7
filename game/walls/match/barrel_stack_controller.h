#pragma once
// A stack of barrels that stands, by chance, beside a block wall. The first hit on any barrel brings all of them down.
// There are none in the first arena, and none while the wall feature is off.
#include <optional>
#include <vector>

#include "engine/scene/component.h"
#include "engine/space/rotation.h"
#include "engine/space/shapes.h"
#include "game/names.h"

namespace engine {
class Rigidbody;
}

namespace game {

class BlockWall;
namespace Legacy {
class PhysObj;
}

// Left and right are those of the world. A stack without a side stays where it is, unless the wall is in its way.
enum class BarrelStackSide : int32_t { None, Left, Right };
enum class BarrelStackWall : int32_t { Player, Enemy };

class BarrelStackController : public Component {
    REFLECTED(BarrelStackController, Component)
    static void Describe(Fields<BarrelStackController>& fields);

public:
    // The match tells the stacks which wall stands on which side.
    static void SetWall(BarrelStackWall wall, BlockWall* blockWall);
    static const Event<BarrelStackWall>& WallChanged();

    bool IsActive() const { return _isActive; }  // The stack is shown in this match.
    std::optional<Bounds> TryGetBarrelsWorldBounds() const;

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    // A barrel as it was authored.
    struct Start {
        vec3 LocalPosition{0};
        quat LocalRotation = NoRotation;
        Ref<Rigidbody> Body;
    };

    void SetBarrelsActive(bool active);
    void ResetBarrels();
    void AlignToWall(BarrelStackWall wall);
    void OnBarrelHit();

    std::vector<Ref<SceneObject>> _barrels;
    float _spawnChance = 0.25f;
    BarrelStackWall _wall = BarrelStackWall::Player;
    BarrelStackSide _side = BarrelStackSide::None;
    float _gap = 0.1f;  // between the wall and the stack, in metres
    float _overlapTolerance = 0.05f;

    std::vector<Start> _starts;  // one for each barrel
    std::vector<Ref<Legacy::PhysObj>> _hitTargets;
    bool _released = false;
    bool _isActive = false;
};

}  // namespace game
