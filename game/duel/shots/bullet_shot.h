#pragma once
// Fires the rifle's bullet, which goes through any cover and ends in whatever else stands in its way.
#include "game/duel/shots/shooter.h"

namespace game {
class AssetsManager;
}

namespace game::Legacy {

class BulletShot : public Shooter {
    REFLECTED(BulletShot, Shooter)
    static void Describe(Fields<BulletShot>& fields);

public:
    static constexpr float MaxDistance = 1000;  // metres

    Task<> Shoot(Ray ray, vec2 deltaTarget, Device* device, Transform* target);
    static vec2 Recoil();

protected:
    void OnEnable() override;
    void FliesUp(int32_t id, const vec3& position) override;
    void BreakThrough(const std::shared_ptr<Shot>& shot, int32_t id, const Ray& ray,
                      const Projectile& projectile) override;

private:
    void Construct(Needs needs) { needs(_assetsManager); }

    Contract _projectile;
    AssetsManager* _assetsManager = nullptr;
};

}  // namespace game::Legacy
