#pragma once
// A piece of terrain. A shot into it shows an effect, and does nothing else. It stands beside the piece's collider.
#include "engine/scene/component.h"
#include "game/presentation/effects/vfx_factory.h"
#include "game/walls/object_to_hit.h"

namespace game {

class FactoriesManager;

namespace Legacy {

class Ground : public Component, public IObjectToHit {
    REFLECTED(Ground, Component, IObjectToHit)
    static void Describe(Fields<Ground>& fields);

public:
    void Hit(const RayHit& hit, const vec3& direction, float radius, float impactForce) override;
    HitBodyType BodyType() const override { return _bodyType; }

private:
    void Construct(FactoriesManager* factoriesManager);
    Task<> ShowHit(vec3 point, vec3 direction);

    HitBodyType _bodyType = HitBodyType::Ground;
    VFXFactory::Contract _vfxContract;
    VFXFactory* _vfxFactory = nullptr;
};

}  // namespace Legacy
}  // namespace game
