#pragma once
// Fires many pellets at once. Each of them damages only the first cover on its way, and only a few of them hurt.
#include "game/duel/shots/shooter.h"

namespace game {
class AssetsManager;
}

namespace game::Legacy {

class ShotgunShell : public Shooter {
    REFLECTED(ShotgunShell, Shooter)
    static void Describe(Fields<ShotgunShell>& fields);

public:
    static constexpr float MaxDistance = 700;  // metres

    Task<> Shoot(Ray ray, Device* device);
    static vec2 Recoil();
    // Fills the pool, so that the first blast needs no new pellets.
    Task<> ProjectilesPreSpawn();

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
