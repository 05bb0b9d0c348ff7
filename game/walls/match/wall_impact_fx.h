#pragma once
// What the player sees, hears and feels when a shot hits a block wall.
#include "engine/base/event.h"
#include "engine/base/object.h"
#include "engine/space/math.h"
#include "engine/tasks/task.h"
#include "game/names.h"
#include "game/wall_meta/wall_materials.h"

namespace game {

class VFXFactory;

class WallImpactFX : public Object {
    REFLECTED(WallImpactFX, Object)
public:
    // The wall's manager hands the factory over. Without one, an impact is only heard and felt.
    static VFXFactory* Factory() { return Current()._factory; }
    static void SetFactory(VFXFactory* factory) { Current()._factory = factory; }
    static void Preload();

    static void PlayImpact(const vec3& point, WallMaterial material, WallWeapon weapon, int32_t brokenCount,
                           bool playerWall);

    // It is raised when the player's wall takes a rocket or loses several blocks. The duel's camera shakes then.
    static const Event<>& OnHeavyHit() { return Current()._onHeavyHit; }

private:
    static WallImpactFX& Current();
    Task<> SpawnImpact(WallMaterial material, bool hole, vec3 point);
    void Feedback(WallWeapon weapon, int32_t broken, bool playerWall);

    VFXFactory* _factory = nullptr;
    double _lastShakeTime = -1;  // in unscaled seconds
    Event<> _onHeavyHit;
};

}  // namespace game
