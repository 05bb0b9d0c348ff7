/*
 * Turns the two ends of a flight into the points that a round visits in turn. The straight builder
 * spaces them evenly along a line and can swing that line towards a target. The spiral builder
 * walks a similar line but shifts each inner point sideways by two turning offsets.
 */
#include "game/duel/shots/b_path.h"

#include "engine/base/random.h"
#include "engine/scene/transform.h"

namespace game::Legacy {

std::vector<vec3> BuildStraightPath(const vec3& origin, vec3 finishPoint, const Transform* target, vec2 deltaTarget) {
    constexpr float Step = 50, Reach = 500;
    // The offset is added to the target's world x and y. The finish point that was passed in no
    // longer matters then.
    if (target) finishPoint = origin + Normalize(target->GetPosition() + vec3(deltaTarget, 0) - origin) * Reach;
    const float length = glm::distance(origin, finishPoint);
    const vec3 direction = Normalize(finishPoint - origin);
    std::vector<vec3> points{origin};
    // The last step is cut to fit: 120 m gives points at 0, 50, 100 and 120. A length of 0 leaves
    // only the origin, which counts as a finished path.
    for (float way = 0; way < length;) points.push_back(origin + direction * (way = std::min(way + Step, length)));
    return points;
}

std::vector<vec3> BuildWobbleSpiralPath(const vec3& origin, const vec3& finishPoint) {
    constexpr float Step = 25, Turn = glm::two_pi<float>();
    const float length = glm::distance(origin, finishPoint);
    // Keeps the division below from running into a zero length.
    if (length <= 0.001f) return {origin};
    const vec3 direction = (finishPoint - origin) / length;
    // Near the vertical, the cross product with WorldUp would shrink to nothing, so another axis
    // takes over.
    const vec3 side = Normalize(glm::cross(std::abs(direction.y) > 0.9f ? WorldRight : WorldUp, direction));
    const vec3 lift = Normalize(glm::cross(direction, side));
    const float phase = Random::Current().Value() * Turn;
    const float wobblePhase = Random::Current().Value() * Turn;

    std::vector<vec3> points{origin};
    // For 60 m this is 3: the loop adds points at 25 and 50 m, and the finish point closes the
    // path.
    const int count = std::max(static_cast<int>(std::ceil(length / Step)), 1);
    for (int i = 1; i < count; ++i) {
        const float t = static_cast<float>(i) / static_cast<float>(count);
        const float radius = Lerp(0.12f, 0.4f, t), angle = phase + Turn * t;
        // The factor 1 - t lets the wobble die away towards the end, while the radius of the
        // slower turn grows.
        const float wobble = 0.9f * (1 - t) * (1 + 0.8f * (GradientNoise(1.5f * t, 0.123f) - 0.5f));
        const float wobbleAngle = wobblePhase + 2 * Turn * t;
        points.push_back(origin + direction * (Step * static_cast<float>(i)) +
                         (side * std::cos(angle) + lift * std::sin(angle)) * radius +
                         (side * std::sin(wobbleAngle) + lift * std::cos(wobbleAngle)) * wobble);
    }
    points.push_back(finishPoint);
    return points;
}

}  // namespace game::Legacy
