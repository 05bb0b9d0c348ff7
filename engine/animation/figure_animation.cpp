/*
 * Turns a few animator parameters into a full pose of the figure. AfterRead checks the data and
 * prepares joints and curves. Sample then fills a Posture from the drivers, adds breathing or the
 * moves, and lets PoseFigure compute the hips and rotations. The order of `_targets` set in the
 * constructor must match the order in which Sample writes its values.
 */
#include "engine/animation/figure_animation.h"

#include <numbers>
#include <stdexcept>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(FigureAnimation)
void FigureAnimation::Describe(Fields<FigureAnimation>& fields) {
    fields("skeleton", &FigureAnimation::_skeleton);
    FIELDS(crouch, lean, aim, stride, hold, pace, moves);
}
void FigureAnimation::Driver::Describe(Fields<Driver>& fields) { FIELDS(by, scale, value); }

FigureAnimation::FigureAnimation() {
    loops = true;
    // At the default pace an hour holds 5400 whole steps and 1200 breaths of 3 seconds, so the
    // loop closes without a jump.
    length = 3600;
    _targets.push_back("Hips.position");
    for (int i = 0; i < FigureBones; ++i) _targets.push_back(std::string(engine::GetName(FigureBone(i))) + ".rotation");
}

void FigureAnimation::AfterRead() {
    if (!_skeleton) throw std::runtime_error("a figure's animation needs a skeleton");
    SetSkeleton(*_skeleton);
    _moves.clear();
    const auto& fields = ValueTypeOf<Posture>()->fields().fields;
    for (const auto& [name, keys] : moves) {
        const auto field = std::ranges::find(fields, name, &Field::name);
        if (field == fields.end()) throw std::runtime_error("no posture has a \"" + name + "\"");
        _moves.push_back({&*field, MakeCurves(keys, loops)});
        // Sample writes one float per curve straight into the field, so more curves than it has
        // room for would overwrite its neighbours. "rightHand" is a vec3 and needs three numbers
        // after each time.
        if (_moves.back().curves.size() * sizeof(float) != field->type->size)
            throw std::runtime_error("\"" + name + "\" has keys of a wrong size");
    }
}
// The joints are copied, so later changes to the skeleton have no effect. An animation made in
// code needs this call before Sample.
void FigureAnimation::SetSkeleton(const SceneObject& skeleton) { _joints = GetFigureJoints(skeleton); }

void FigureAnimation::Sample(float time, const AnimatorParameters& parameters, std::span<vec4> values) const {
    // With a scale of -1, a parameter of -0.7 gives 0.7, and one of 1 gives -1, which is raised to
    // `least`. Without a parameter `value` alone counts.
    const auto read = [&](const Driver& driver, float least) {
        const float steered = driver.by.empty() ? 0 : driver.scale * parameters.Get(driver.by);
        return std::clamp(driver.value + steered, least, 1.f);
    };
    Posture posture{.crouch = read(crouch, 0),
                    .lean = read(lean, -1),
                    .aim = read(aim, 0),
                    .stride = read(stride, 0),
                    .phase = time * pace,
                    .hold = read(hold, 0)};
    if (_moves.empty()) {
        // Rises from 0 to 1 and back in 3 seconds. It lowers a standing figure by up to 0.07 of a
        // crouch and fades out as the stride grows.
        const float breath = 0.5f - 0.5f * std::cos(time * 2 * std::numbers::pi_v<float> / 3);
        posture.crouch = std::min(posture.crouch + 0.07f * breath * (1 - posture.stride), 1.f);
    }
    // Moves add to what the drivers gave, and the sum isn't clamped again.
    for (const Move& move : _moves) {
        float* value = static_cast<float*>(move.field->In(&posture));
        for (const Curve& curve : move.curves) *value++ += curve.At(time);
    }

    const FigurePose pose = PoseFigure(_joints, posture);
    values[0] = vec4(pose.hips, 0);
    for (int i = 0; i < FigureBones; ++i) {
        const quat& rotation = pose.rotations[i];
        values[i + 1] = {rotation.x, rotation.y, rotation.z, rotation.w};
    }
}

PerBone<vec3> GetFigureJoints(const SceneObject& skeleton) {
    PerBone<vec3> joints;
    for (int i = 0; i < FigureBones; ++i) {
        const std::string_view name = GetName(FigureBone(i));
        const SceneObject* bone = skeleton.GetName() == name ? &skeleton : skeleton.FindBelow(name);
        if (!bone) throw std::runtime_error("the skeleton has no \"" + std::string(name) + "\"");
        // This is relative to the direct parent, so an object put between two bones would take its
        // offset out of the result.
        joints[i] = bone->GetTransform().GetLocalPosition();
    }
    return joints;
}

}  // namespace engine
