#pragma once
// Lets shots cut holes into the barricade on the same object.
#include <string>

#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/walls/object_to_hit.h"

namespace game {

class FactoriesManager;
class ProceduralCutoutWall;
class VFXFactory;

namespace Legacy {

class ProceduralWallHitReceiver : public Component, public IObjectToHit {
    REFLECTED(ProceduralWallHitReceiver, Component, IObjectToHit)
    static void Describe(Fields<ProceduralWallHitReceiver>& fields);

public:
    void Hit(const RayHit& hit, const vec3& direction, float radius, float impactForce) override;
    void ActivateCollider(bool activate) override;
    HitBodyType BodyType() const override { return _bodyType; }

protected:
    void OnCreate() override;

private:
    void Construct(FactoriesManager* factoriesManager);
    Task<> ShowHit(vec3 point, vec3 direction);

    HitBodyType _bodyType = HitBodyType::Wall;  // any other type is cut without debris or sound
    Ref<ProceduralCutoutWall> _wall;
    float cutoutRadiusMultiplier = 1;  // of the weapon's impact
    bool cutOnHit = true;
    std::string bulletHitParticleKey = "Stone Hit";
    VFXFactory* _vfxFactory = nullptr;
};

}  // namespace Legacy
}  // namespace game
