#pragma once
// The way of one round through the air.
#include <memory>
#include <vector>

#include "engine/base/type.h"
#include "engine/space/math.h"
#include "game/presentation/audio/legacy_audio_player.h"

namespace game {
class Projectile;
class VFXInstance;
}  // namespace game

namespace game::Legacy {

class Shooter;
struct Volley;

struct BPath {
    int32_t Index = 0;  // counts up during a turn
    Ref<game::Projectile> Projectile;
    Ref<VFXInstance> Trail;  // follows it, and stays in the air for a moment when it ends
    Ref<Shooter> Owner;
    std::shared_ptr<Volley> Shot;
    std::vector<vec3> Path;   // the points that it passes; it begins at the first one
    size_t CurrentIndex = 0;  // of the last one that it has passed
    bool StopAfterHit = false;
    // With a target the way leads to it, wherever it goes meanwhile.
    Ref<Transform> Target;
    vec2 DeltaTarget{0};

    float RemainingDistanceToEnemy = 0;  // until it is heard to fly by
    PlayedSound FlySound;
    bool FliedUp = false;
    bool Hitted = false;

    bool IsAtEnd() const { return CurrentIndex + 1 >= Path.size(); }
    void FollowTarget();

    // With a point every 50 m.
    static std::vector<vec3> BuildStraight(const vec3& origin, const vec3& finishPoint);
    // A corkscrew that is wild at first and ends exactly in the last point.
    static std::vector<vec3> BuildWobbleSpiral(const vec3& origin, const vec3& finishPoint);
};

}  // namespace game::Legacy
