#pragma once
#include "engine/animation/clip.h"
#include "engine/animation/figure_pose.h"

namespace engine {

class SceneObject;
struct Field;

// A figure that stands, hides, aims and runs as the animator's parameters tell it:
//
//     { "type": "FigureAnimation", "skeleton": "figures/skeleton",
//       "lean": { "by": "X" }, "crouch": { "by": "Y", "scale": -1 }, "stride": { "by": "Speed" } }
//
// "moves" adds keys for further fields of the posture, here to wave a hand:
//
//     { "type": "FigureAnimation", "skeleton": "figures/skeleton", "length": 1, "loops": true,
//       "moves": { "rightHand": [[0, 0.2, 0.8, 0.1], [0.5, 0.35, 0.8, 0.1], [1, 0.2, 0.8, 0.1]] } }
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

    Driver crouch, lean, aim, stride, hold;  // for the posture's fields of these names
    float pace = 1.5f;                       // the steps of each leg in a second of running
    Map<std::string, AnimationKeys> moves;   // by the names of Posture's fields

    const std::vector<std::string>& GetTargets() const override { return _targets; }
    void Sample(float time, const AnimatorParameters& parameters, std::span<vec4> values) const override;

private:
    struct Move {
        const Field* field;  // of the posture
        std::vector<Curve> curves;
    };

    Ref<SceneObject> _skeleton;
    std::vector<Move> _moves;
    PerBone<vec3> _joints;
    std::vector<std::string> _targets;
};

// Returns where each bone begins, in the space of its parent. Throws when the skeleton lacks a bone.
PerBone<vec3> GetFigureJoints(const SceneObject& skeleton);

}  // namespace engine
