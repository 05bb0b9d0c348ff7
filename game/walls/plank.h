#pragma once
// A board of a barricade. The first shot that crosses it splinters it: its mesh goes, while its collider stays.
#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/walls/object_to_hit.h"

namespace engine {
class Collider;
class MeshRenderer;
}  // namespace engine

namespace game {

class FactoriesManager;
class VFXFactory;
class VFXInstance;

namespace Legacy {

class GameManager;

class Plank : public Component, public IObjectToHit {
    REFLECTED(Plank, Component, IObjectToHit)
    static void Describe(Fields<Plank>& fields);

public:
    void Hit(const RayHit& hit, const vec3& direction, float radius, float impactForce) override;
    void ActivateCollider(bool activate) override;
    HitBodyType BodyType() const override { return _bodyType; }

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    void Construct(Needs needs, FactoriesManager* factoriesManager);
    Task<> Splinter(vec3 point, vec3 direction);
    Task<> ClearSplinters();

    HitBodyType _bodyType = HitBodyType::Wood;
    std::string _woodVFXKey = "Wood Fracture";

    Ref<Collider> _collider;
    Ref<MeshRenderer> _meshRenderer;
    VFXFactory* _vfxFactory = nullptr;
    GameManager* _gameManager = nullptr;
    Ref<VFXInstance> _vfxInstance;  // until it ends
    Subscription _onVFXReleased;
    bool _fractured = false;
};

}  // namespace Legacy
}  // namespace game
