#pragma once
// The way of one round through the air.
#include <vector>

#include "engine/base/type.h"
#include "engine/space/math.h"
#include "game/names.h"

namespace game {
class Projectile;
class VFXInstance;
}  // namespace game

namespace game::Legacy {

struct BPath {
    int32_t Index = 0;         // counts up from 0 during a turn
    int32_t CurrentIndex = 0;  // of the last point that the round has passed
    Ref<game::Projectile> Projectile;
    float Speed = 0;                     // metres a second
    float RemainingDistanceToEnemy = 0;  // until the round is heard to fly by
    vec3 Origin{0}, FinishPoint{0};
    Ref<Transform> Target;  // Only the opponent's shots have one.
    vec2 DeltaTarget{0};    // how far beside and above the target he aims
    bool StopAfterHit = false;
    bool Hitted = false;  // A path hits only once.
    bool FliedUp = false;
    bool CanAutoAim = false;   // The path follows its target in every step.
    std::vector<vec3> Path;    // begins at the origin
    Ref<VFXInstance> Trail{};  // follows the round, and stays in the air for a moment when the path ends

    int32_t LastIndex() const { return static_cast<int32_t>(Path.size()) - 1; }
    bool IsAtEnd() const { return CurrentIndex >= LastIndex(); }
};

// A line with a point every 50 m. With a target it leads 500 m towards the target instead of to the finish point.
std::vector<vec3> BuildStraightPath(const vec3& origin, vec3 finishPoint, const Transform* target, vec2 deltaTarget);
// A corkscrew that is wild at first and ends exactly in the finish point.
std::vector<vec3> BuildWobbleSpiralPath(const vec3& origin, const vec3& finishPoint);

}  // namespace game::Legacy
