#include "engine/render/shadow_fit.h"

#include <algorithm>
#include <array>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/frustum.h"
#include "engine/space/rotation.h"

namespace engine {

namespace {

// Casters whose shadows the camera may see, gathered by distance: each step is a sixth farther than the one before.
constexpr int Steps = 44;
constexpr float NearestStep = 0.8f, StepRatio = 1.16f;
// Finer pixels than this make shadows hard.
constexpr float FinestPixel = 0.012f;

struct Step {
    Bounds casters;  // as the sun sees them
    float nearest = std::numeric_limits<float>::infinity(), farthest = 0;

    bool IsEmpty() const { return casters.IsEmpty(); }
    void Include(const Step& other) {
        casters.Include(other.casters);
        nearest = std::min(nearest, other.nearest);
        farthest = std::max(farthest, other.farthest);
    }
};

// The four edges of what the camera sees, as the sun sees them.
class SeenSpace {
public:
    SeenSpace(const ShadowView& view, const mat4& toSun) {
        for (int corner = 0; corner < 4; ++corner) {
            const auto point = [&](float depth) {
                const vec4 world = view.fromClip * vec4(corner % 2 ? 1 : -1, corner / 2 ? 1 : -1, depth, 1);
                return vec3(world) / world.w;
            };
            const vec3 start = point(-1), end = point(1);
            const float distance = glm::dot(start - view.position, view.forward);
            const vec3 step = (end - start) / glm::dot(end - start, view.forward);
            _starts[corner] = vec3(toSun * vec4(start - step * distance, 1));
            _steps[corner] = vec3(toSun * vec4(step, 0));
        }
    }
    // Between two distances from the camera.
    Bounds Part(float nearest, float farthest) const {
        Bounds part;
        for (int corner = 0; corner < 4; ++corner) {
            part.Include(_starts[corner] + _steps[corner] * nearest);
            part.Include(_starts[corner] + _steps[corner] * farthest);
        }
        return part;
    }
    // What a map of this group has to cover from side to side.
    Bounds Area(const Step& group) const {
        const Bounds seen = Part(group.nearest, group.farthest);
        return {glm::max(group.casters.min, seen.min), glm::min(group.casters.max, seen.max)};
    }

private:
    vec3 _starts[4], _steps[4];
};

float SideOf(const Bounds& area) { return std::max(area.max.x - area.min.x, area.max.y - area.min.y); }

}  // namespace

std::vector<ShadowMap> FitShadowMaps(const std::vector<Bounds>& casters, const ShadowView& view, const vec3& towardsSun,
                                     int count, int pixels) {
    const mat4 toSun = glm::mat4_cast(glm::conjugate(LookRotation(-towardsSun)));
    count = std::clamp(count, 1, MaxShadowMaps);
    // How far along the ground shadows fall, for each metre of height.
    const float slope = glm::length(vec2(towardsSun.x, towardsSun.z)) / std::max(towardsSun.y, 0.15f);

    const SeenSpace seenSpace(view, toSun);
    const Frustum frustum(glm::inverse(view.fromClip));
    std::array<Step, Steps> steps;
    std::vector<int> stepOfCaster(casters.size(), -1);
    for (size_t number = 0; number < casters.size(); ++number) {
        const Bounds& caster = casters[number];
        Bounds reach = caster;
        const float height = caster.max.y - caster.min.y;
        const vec3 end = -towardsSun / std::max(glm::length(vec2(towardsSun.x, towardsSun.z)), 1e-3f) * height * slope;
        reach.Include(caster.min + vec3(end.x, 0, end.z));
        reach.Include(caster.max + vec3(end.x, 0, end.z));

        if (!frustum.MayHold(reach)) continue;

        const vec3 half = reach.Size() * 0.5f;
        const float middle = glm::dot(reach.Center() - view.position, view.forward);
        const float radius = glm::dot(half, glm::abs(view.forward));
        if (middle + radius < view.nearPlane || middle - radius > view.farPlane) continue;
        Step step;
        step.casters = caster.Transformed(toSun);
        step.nearest = std::max(middle - radius, view.nearPlane);
        step.farthest = std::min(middle + radius, view.farPlane);
        const float place = std::log(std::max(middle, NearestStep) / NearestStep) / std::log(StepRatio);
        stepOfCaster[number] = std::clamp(int(place), 0, Steps - 1);
        steps[stepOfCaster[number]].Include(step);
    }

    // The best way to cut the row of steps into `count` groups: the worst map is the one whose pixels look largest.
    std::vector<Step> row;
    std::vector<int> stepsOfRow;
    for (int step = 0; step < Steps; ++step) {
        if (steps[step].IsEmpty()) continue;
        row.push_back(steps[step]);
        stepsOfRow.push_back(step);
    }
    const size_t length = row.size();
    if (length == 0) return {};
    struct Cut {
        float cost = std::numeric_limits<float>::infinity();
        size_t start = 0;
    };
    std::array<std::array<Cut, Steps + 1>, MaxShadowMaps + 1> cuts;
    cuts[0][0].cost = 0;
    std::array<std::array<Step, Steps>, Steps> groups;
    for (size_t start = 0; start < length; ++start) {
        Step group;
        for (size_t end = start; end < length; ++end) {
            group.Include(row[end]);
            groups[start][end] = group;
            const float cost =
                std::max(SideOf(seenSpace.Area(group)), FinestPixel * pixels) / std::max(group.nearest, 1.0f);
            for (int maps = 1; maps <= count; ++maps) {
                const float total = std::max(cuts[maps - 1][start].cost, cost);
                if (total < cuts[maps][end + 1].cost) cuts[maps][end + 1] = {total, start};
            }
        }
    }
    int maps = 1;
    for (int i = 2; i <= count; ++i)
        if (cuts[i][length].cost < cuts[maps][length].cost * 0.9f) maps = i;

    std::vector<ShadowMap> result;
    for (size_t end = length; maps > 0; --maps) {
        const size_t start = cuts[maps][end].start;
        const Step& group = groups[start][end - 1];
        const Bounds area = seenSpace.Area(group);
        std::vector<size_t> members;
        for (size_t number = 0; number < casters.size(); ++number)
            if (stepOfCaster[number] >= stepsOfRow[start] && stepOfCaster[number] <= stepsOfRow[end - 1])
                members.push_back(number);
        end = start;

        // Sizes go up in steps and places in whole pixels, so that borders don't crawl while things move.
        float side = std::exp2(std::ceil(std::log2(std::max(SideOf(area) * 1.02f, FinestPixel * pixels)) * 4) / 4);
        const float pixel = side / (pixels - 8);
        side = pixel * pixels;
        const vec2 middle = glm::floor(vec2(area.Center()) / pixel) * pixel;

        // Everything between its first caster and the last place that the camera sees in there.
        const Bounds seen = seenSpace.Part(group.nearest, group.farthest);
        const float first = group.casters.min.z;
        const float last = std::max(std::min(seen.max.z, group.casters.max.z + 60), first + 1);
        const mat4 projection = glm::orthoLH_NO(middle.x - side / 2, middle.x + side / 2, middle.y - side / 2,
                                                middle.y + side / 2, first - 0.1f, last + 0.1f);
        result.push_back({projection * toSun, pixel, std::move(members)});
    }
    std::ranges::sort(result, {}, &ShadowMap::pixelSize);
    return result;
}

}  // namespace engine
