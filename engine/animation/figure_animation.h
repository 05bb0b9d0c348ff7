#pragma once
#include "engine/animation/animation.h"
#include "engine/animation/figure_pose.h"

namespace engine {

class SceneObject;

// A figure that stands, hides, aims and runs as the animator's parameters tell it:
//
//     { "type": "FigureAnimation", "skeleton": "figures/skeleton",
//       "lean": { "by": "X" }, "crouch": { "by": "Y", "scale": -1 }, "stride": { "by": "Speed" } }
class FigureAnimation : public Animation {
    REFLECTED(FigureAnimation, Animation)
    static void Describe(Fields<FigureAnimation>& fields);
    void AfterRead();

public:
    // value + scale * parameter
    struct Driver {
        std::string by;  // the parameter
        float scale = 1;
        float value = 0;

        static void Describe(Fields<Driver>& fields);
    };

    FigureAnimation();
    void SetSkeleton(const SceneObject& skeleton);

    Driver crouch, lean, aim, stride;  // of the posture
    float pace = 1.5f;                 // steps with each leg in a second, of one who runs

    const std::vector<std::string>& GetTargets() const override { return _targets; }
    void Sample(float time, const AnimatorParameters& parameters, std::span<vec4> values) const override;

private:
    Ref<SceneObject> _skeleton;
    PerBone<vec3> _joints;
    std::vector<std::string> _targets;
};

// Where the bones of a skeleton begin, each in its parent's space. Fails when one isn't there.
PerBone<vec3> GetFigureJoints(const SceneObject& skeleton);

}  // namespace engine
