#pragma once
// Takes the shots at one face of a block of the older wall. Its object lies below the block, the block below the Wall, and
// that below the WallDamageAllocator.
#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/walls/object_to_hit.h"

namespace game {

class FactoriesManager;
class VFXFactory;

namespace Legacy {

class WallDamageAllocator;

class DestructibleWall : public Component, public IObjectToHit {
    REFLECTED(DestructibleWall, Component, IObjectToHit)
    static void Describe(Fields<DestructibleWall>& fields);

public:
    static constexpr std::string_view BulletHitParticleKey = "Stone Hit";

    void Hit(const RayHit& hit, const vec3& direction, float radius, float impactForce) override;
    HitBodyType BodyType() const override { return _bodyType; }

protected:
    void OnCreate() override;

private:
    void Construct(FactoriesManager* factoriesManager);
    Task<> ShowHit(vec3 point, vec3 direction);

    HitBodyType _bodyType = HitBodyType::Wall;
    Ref<WallDamageAllocator> _wall;
    VFXFactory* _vfxFactory = nullptr;
};

}  // namespace Legacy
}  // namespace game
