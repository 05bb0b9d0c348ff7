/*
 * Places a stack of barrels beside a block wall and lets it fall at the first hit. SetWall stores
 * a wall in a registry shared by the stacks and raises an event, on which the stacks of that wall
 * align themselves. Enabling a stack puts its barrels back, decides by chance whether they show,
 * and aligns them with a wall that is already known. Until a hit the bodies are kinematic;
 * afterwards physics moves them and alignment leaves them alone.
 */
#include "game/walls/match/barrel_stack_controller.h"

#include "engine/application.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/physics/rigidbody.h"
#include "engine/render/renderer.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "game/wall_meta/wall_feature.h"
#include "game/walls/blocks/block_wall.h"
#include "game/walls/match/wall_match.h"
#include "game/walls/phys_obj.h"

namespace game {

namespace {

// The walls that all stacks of a run line up with.
class BarrelStackWalls : public Object {
    REFLECTED(BarrelStackWalls, Object)
public:
    // The registry is created on first use, so a wall may be set before there is any stack, or the
    // other way round.
    static BarrelStackWalls& Current() { return Application::Current().container->GetOrRegister<BarrelStackWalls>(); }
    Ref<BlockWall>& operator[](BarrelStackWall wall) { return wall == BarrelStackWall::Player ? _player : _enemy; }

    Event<BarrelStackWall> WallChanged;

private:
    Ref<BlockWall> _player, _enemy;
};

// Trims only the width, by the tolerance at both ends: 0.05 takes 0.1 off. The width stops at 0,
// so a narrow stack doesn't turn inside out.
Bounds Shrink(const Bounds& bounds, float tolerance) {
    vec3 size = bounds.Size();
    size.x = std::max(size.x - 2 * tolerance, 0.f);
    return Bounds::Around(bounds.Center(), size);
}

}  // namespace

REGISTER(BarrelStackWalls)
REGISTER(BarrelStackController)
void BarrelStackController::Describe(Fields<BarrelStackController>& fields) {
    FIELDS(_barrels, _spawnChance, _wall, _side, _gap, _overlapTolerance);
}

const Event<BarrelStackWall>& BarrelStackController::WallChanged() { return BarrelStackWalls::Current().WallChanged; }

// The wall is stored before the event is raised, because the listeners read it from the registry.
void BarrelStackController::SetWall(BarrelStackWall wall, BlockWall* blockWall) {
    BarrelStackWalls::Current()[wall] = blockWall;
    WallChanged().Raise(wall);
}

void BarrelStackController::OnCreate() {
    for (const Ref<SceneObject>& barrel : _barrels) {
        // A missing barrel gets an entry too, since ResetBarrels pairs barrels and starts by
        // index.
        Start& start = _starts.emplace_back();
        if (!barrel) continue;
        const Transform& transform = barrel->GetTransform();
        start = {transform.GetLocalPosition(), transform.GetLocalRotation(), barrel->GetComponent<Rigidbody>()};
    }
    for (Legacy::PhysObj* target : GetObject().GetComponentsInChildren<Legacy::PhysObj>(Inactive::Include))
        _hitTargets.emplace_back(target);
}

void BarrelStackController::OnEnable() {
    if (!WallFeature::IsEnabled() || WallMatch::PlayerLeague() == 0) return SetBarrelsActive(false);

    ResetBarrels();
    WhileEnabled(WallChanged().Subscribe([this](BarrelStackWall wall) { AlignToWall(wall); }));
    for (const Ref<Legacy::PhysObj>& target : _hitTargets)
        if (target) WhileEnabled(target->OnHit.Subscribe([this](Legacy::PhysObj&) { OnBarrelHit(); }));
    // This has to come before the alignment, which skips a hidden stack.
    SetBarrelsActive(Random::Current().Value() < _spawnChance);
    AlignToWall(_wall);
}

// The controller's own object is not switched even if it is listed as a barrel, because this
// component lives on it.
void BarrelStackController::SetBarrelsActive(bool active) {
    _isActive = active;
    for (const Ref<SceneObject>& barrel : _barrels)
        if (barrel && barrel != &GetObject()) barrel->SetActive(active);
}

void BarrelStackController::ResetBarrels() {
    _released = false;
    for (size_t i = 0; i < _barrels.size(); ++i) {
        const Start& start = _starts[i];
        if (start.Body) start.Body->SetKinematic(true);  // It starts at rest when it is released again.
        if (!_barrels[i]) continue;
        _barrels[i]->GetTransform().SetLocalPosition(start.LocalPosition);
        _barrels[i]->GetTransform().SetLocalRotation(start.LocalRotation);
    }
}

// The event reaches the stacks of both walls, so a stack first checks that its own wall is meant.
// A released stack is not moved, or barrels that are falling or lying about would jump.
void BarrelStackController::AlignToWall(BarrelStackWall wall) {
    const BlockWall* blockWall = BarrelStackWalls::Current()[_wall].Get();
    if (wall != _wall || !_isActive || _released || !blockWall) return;
    const std::optional<Bounds> barrels = TryGetBarrelsWorldBounds();
    if (!barrels) return;

    // Without a side the stack gives way by hiding. It then stays hidden until it is enabled
    // again, even if the wall changes.
    if (_side == BarrelStackSide::None) {
        if (blockWall->OverlapsIntactBlock(Shrink(*barrels, _overlapTolerance))) SetBarrelsActive(false);
    } else if (const std::optional<Bounds> blocks = blockWall->TryGetIntactWorldBounds()) {
        // Moves the stack along x only, until the gap is exact. On the left, with the blocks
        // starting at 5, a gap of 0.1 and the barrels ending at 4, it moves by 0.9 and ends at
        // 4.9. Aligning again then moves it by 0.
        const float way = _side == BarrelStackSide::Left ? blocks->min.x - _gap - barrels->max.x
                                                         : blocks->max.x + _gap - barrels->min.x;
        GetTransform().SetPosition(GetTransform().GetPosition() + WorldRight * way);
    }
}

// Later hits return at once. The bodies are woken as well, since a sleeping body would not begin
// to fall by itself.
void BarrelStackController::OnBarrelHit() {
    if (std::exchange(_released, true)) return;
    for (const Start& start : _starts) {
        if (!start.Body) continue;
        start.Body->SetKinematic(false);
        start.Body->WakeUp();
    }
}

// Measures the meshes as they stand now, hidden ones included, and returns nothing when no barrel
// has a mesh. The box of a turned mesh can be larger than the mesh itself.
std::optional<Bounds> BarrelStackController::TryGetBarrelsWorldBounds() const {
    Bounds bounds;
    for (const Ref<SceneObject>& barrel : _barrels) {
        if (!barrel) continue;
        for (const MeshRenderer* renderer : barrel->GetComponentsInChildren<MeshRenderer>(Inactive::Include))
            if (const Mesh* mesh = renderer->GetMesh())
                bounds.Include(mesh->GetBounds().Transformed(renderer->GetTransform().GetMatrix()));
    }
    return bounds.IsEmpty() ? std::nullopt : std::optional(bounds);
}

}  // namespace game
