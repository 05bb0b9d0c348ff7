#pragma once
// Shows the player where his bullet has gone when it flew past the opponent: it raises dust on what lies behind him. No
// arena has colliders there, so the dust rises on an upright plane. In the scope nobody can tell the difference.
//
// A bullet that has hit him flies on and raises dust, too. By then the camera looks at him from that side, so nobody sees it.
#include <string>

#include "engine/scene/component.h"
#include "engine/space/math.h"
#include "game/names.h"

namespace game {
class FactoriesManager;
class VFXFactory;
}  // namespace game

namespace game::Legacy {

// Stands on the bullet.
class BackdropHit : public Component {
    REFLECTED(BackdropHit, Component)
    static void Describe(Fields<BackdropHit>& fields);

protected:
    void OnEnable() override;
    void OnFixedUpdate() override;

private:
    void Construct(FactoriesManager& factoriesManager);

    VFXFactory* _vfxFactory = nullptr;
    std::string _vfxKey;
    float _depth = 0;       // the plane's z, metres
    float _horizon = 0;     // The scope shows the sky above this height, in metres.
    vec3 _lastPosition{0};  // a fixed step ago
};

}  // namespace game::Legacy
