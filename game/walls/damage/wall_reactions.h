#pragma once
// How the blocks that a hit leaves standing show it: bricks and plates are knocked askew and scarred, and the skin of a
// damaged metal block beside a hole folds open and drops. A change marks its column as dirty only where the mesh draws it.
#include "game/walls/blocks/wall_model.h"
#include "game/walls/damage/wall_impact.h"

namespace game {

class WallReactions {
public:
    struct PopPose {
        float Depth;
        float Angle;  // in degrees
    };

    explicit WallReactions(WallModel& model) : _model(model) {}

    // A bullet has struck a brick or a plate.
    void StartRifleResponse(int32_t struck, const WallImpact& impact);
    // Scars the blocks of this material around the point.
    void StampScopeScar(const vec2& point, float face, WallMaterial material, const vec2& wallScale);

    void TickPoses(float seconds);
    void TickMetalSkins(float unscaledSeconds);

    static PopPose ImpactPose(const WallBlock& block);

private:
    void PopBricks(int32_t struck, const WallImpact& impact);
    void PopPlate(int32_t struck, const WallImpact& impact);
    void SetRiflePose(WallBlock& block, const WallImpact& impact, float pivot, float depth, float degrees);
    bool IsHole(int32_t index) const { return index != NoBlock && _model.IsBroken(index); }

    WallModel& _model;
};

}  // namespace game
