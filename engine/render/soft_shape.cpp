/*
 * Builds one skin from rods on bones that aren't turned. Shapes become rods in the model's space,
 * whose distances are joined in list order on a grid; cells that the surface crosses then get
 * vertices, and crossed edges get quads. Colours and weights are added right after each position,
 * so that these lists stay in step. The rods point at the caller's shapes, and bone indices follow
 * the order of `bones`.
 */
#include "engine/render/soft_shape.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/fields.h"

namespace engine {

void SoftShape::Describe(Fields<SoftShape>& fields) {
    fields("bone", &SoftShape::bone)("from", &SoftShape::from)("to", &SoftShape::to);
    fields("radius", &SoftShape::radius)("endRadius", &SoftShape::endRadius)("squash", &SoftShape::squash);
    fields("soft", &SoftShape::soft)("cuts", &SoftShape::cuts)("color", &SoftShape::color);
}

namespace {

// A shape in the model's space.
struct Rod {
    const SoftShape* shape;
    uint8_t bone;
    vec3 from, way;
    float radius, growth;
    vec3 stretch;  // undoes the squash
    // The smallest squash, so that distances aren't overrated along the thin side: with a squash
    // of [1, 1, 0.7], 0.1 counts as 0.07.
    float scale;   // of distances
    Bounds bounds;

    // Placing a shape only adds `origin`, as the bones have no turn. `way` is divided by the
    // squash because distances are measured in a space without it.
    Rod(const SoftShape& shape, uint8_t bone, const vec3& origin)
        : shape(&shape),
          bone(bone),
          from(origin + shape.from),
          way((shape.to - shape.from) / shape.squash),
          radius(shape.radius),
          growth(shape.endRadius > 0 ? shape.endRadius - shape.radius : 0),
          stretch(1.f / shape.squash),
          scale(std::min({shape.squash.x, shape.squash.y, shape.squash.z})) {
        bounds.Include(Bounds::Around(from, 2 * radius * shape.squash));
        bounds.Include(Bounds::Around(origin + shape.to, 2 * (radius + growth) * shape.squash));
    }

    // To its surface, negative inside.
    float DistanceTo(const vec3& point) const {
        const vec3 offset = (point - from) * stretch;
        const float length = glm::dot(way, way);
        // Limiting this to 0 and 1 makes the ends round. A ball has no length, and stays at 0.
        const float t = length > 0 ? Clamp01(glm::dot(offset, way) / length) : 0;
        return (glm::distance(offset, way * t) - radius - growth * t) * scale;
    }
    // Adds itself to the distance of the shapes before it.
    float Join(float before, float own) const {
        const float soft = std::max(shape->soft, 1e-4f);
        // For a cut, -min(-before, own) is max(before, -own), so what is inside the cut ends up
        // outside.
        if (shape->cuts) return -Join(-before, own, soft);
        return Join(before, own, soft);
    }

private:
    // The seam lowers the minimum most where both distances are equal, by soft / 4, which is 0.005
    // for 0.02. It ends where they differ by `soft`.
    static float Join(float a, float b, float soft) {
        const float seam = std::max(soft - std::abs(a - b), 0.f);
        return std::min(a, b) - seam * seam / (4 * soft);
    }
};

// The distance of empty space, before the first shape is joined.
constexpr float Far = 10;

float DistanceTo(const std::vector<Rod>& rods, const vec3& point) {
    float distance = Far;
    for (const Rod& rod : rods) distance = rod.Join(distance, rod.DistanceTo(point));
    return distance;
}

// Each axis adds two samples and subtracts two that lie 2 * Step away along it, hence the division
// by 4 * Step.
vec3 SlopeAt(const std::vector<Rod>& rods, const vec3& point) {
    constexpr float Step = 1e-3f;
    constexpr vec3 Corners[] = {{1, -1, -1}, {-1, -1, 1}, {-1, 1, -1}, {1, 1, 1}};
    vec3 slope(0);
    for (const vec3& corner : Corners) slope += corner * DistanceTo(rods, point + corner * Step);
    return slope / (4 * Step);
}

// The nearest shape gives the colour; every shape close by pulls at the skin.
void Dress(const std::vector<Rod>& rods, const vec3& point, MeshData& mesh) {
    constexpr float Reach = 0.07f;
    struct Pull {
        float strength = 0;
        uint8_t bone = 0;
    };
    std::vector<Pull> pulls;
    float nearest = Far;
    Color color;
    for (const Rod& rod : rods) {
        if (rod.shape->cuts) continue;
        // Inside counts as 0 and the comparison below is strict, so where shapes overlap, the
        // first in the list gives the colour.
        const float distance = std::max(rod.DistanceTo(point), 0.f);
        if (distance < nearest) {
            nearest = distance;
            color = rod.shape->color;
        }
        // The floor keeps each strength above 0, and so `total` too, even where all shapes are
        // beyond `Reach`. Beside a close shape it rounds down to a weight of 0.
        const float strength = std::pow(std::max(1 - distance / Reach, 1e-4f), 3.f);
        // Each bone has one entry with the strength of its closest shape, so that many shapes on
        // one bone don't add up.
        const auto same = std::find_if(pulls.begin(), pulls.end(), [&](const Pull& p) { return p.bone == rod.bone; });
        if (same == pulls.end())
            pulls.push_back({strength, rod.bone});
        else
            same->strength = std::max(same->strength, strength);
    }
    std::sort(pulls.begin(), pulls.end(), [](const Pull& a, const Pull& b) { return a.strength > b.strength; });
    // After sorting, this drops the weakest; places left over get strength 0 and bone 0.
    pulls.resize(4);
    const float total = pulls[0].strength + pulls[1].strength + pulls[2].strength + pulls[3].strength;
    BoneWeights weights;
    int left = 255;
    // The strongest comes last and takes the remainder, so that the bytes add up to 255. Strengths
    // of 1 and 0.512 give 86 for the second and 169 for the first.
    for (int i = 3; i >= 0; --i) {
        weights.bones[i] = pulls[i].bone;
        weights.weights[i] = uint8_t(i ? pulls[i].strength / total * 255 : left);
        left -= weights.weights[i];
    }
    mesh.colors.push_back(color);
    mesh.weights.push_back(weights);
}

}  // namespace

MeshData BuildSoftMesh(std::span<const SoftShape> shapes, std::span<const BonePlace> bones, float step) {
    std::vector<Rod> rods;
    Bounds bounds;
    for (const SoftShape& shape : shapes) {
        const auto bone = std::find_if(bones.begin(), bones.end(), [&](auto& b) { return b.name == shape.bone; });
        if (bone == bones.end()) throw std::runtime_error("no bone is called \"" + shape.bone + "\"");
        rods.emplace_back(shape, uint8_t(bone - bones.begin()), bone->position);
        // Cuts add no skin, so they don't widen the grid.
        if (!shape.cuts) bounds.Include(rods.back().bounds);
    }
    MeshData mesh;
    for (const BonePlace& bone : bones) {
        mat4 pose(1);
        // Without a turn, the inverse of a bone's place is just the opposite shift.
        pose[3] = vec4(-bone.position, 1);
        mesh.bindPoses.push_back(pose);
    }
    // Without a shape that adds skin, the mesh has bind poses but no vertices.
    if (bounds.IsEmpty()) return mesh;

    // The distances at the points of a grid around everything.
    const vec3 origin = bounds.min - 2 * step;
    // The 5 extra points leave two steps before the box and more than one after it, as room for
    // the surface to close.
    const glm::ivec3 count = glm::ivec3(bounds.Size() / step) + 5;
    const glm::ivec3 next(1, count.x, count.x * count.y);
    std::vector<float> grid(size_t(next.z) * count.z, Far);
    for (const Rod& rod : rods) {
        const float reach = rod.shape->soft + 2 * step;
        // With `step` and `soft` at 0.02, `reach` is three steps, but the grid begins two before
        // the box. A rod at its edge would start at -1 without the limit.
        const glm::ivec3 low = glm::max(glm::ivec3((rod.bounds.min - reach - origin) / step), glm::ivec3(0));
        const glm::ivec3 high = glm::min(glm::ivec3((rod.bounds.max + reach - origin) / step) + 1, count - 1);
        for (int z = low.z; z <= high.z; ++z)
            for (int y = low.y; y <= high.y; ++y)
                for (int x = low.x; x <= high.x; ++x) {
                    float& value = grid[x + y * next.y + z * next.z];
                    value = rod.Join(value, rod.DistanceTo(origin + vec3(x, y, z) * step));
                }
    }

    // One vertex in each cell that the surface crosses, put onto the surface; then a quad around each edge that does.
    constexpr uint32_t None = ~0u;
    std::vector<uint32_t> vertices(grid.size(), None);
    for (int z = 0; z + 1 < count.z; ++z)
        for (int y = 0; y + 1 < count.y; ++y)
            for (int x = 0; x + 1 < count.x; ++x) {
                const int cell = x + y * next.y + z * next.z;
                int inside = 0;
                for (int corner = 0; corner < 8; ++corner)
                    inside += grid[cell + (corner & 1) + (corner >> 1 & 1) * next.y + (corner >> 2) * next.z] < 0;
                if (inside == 0 || inside == 8) continue;

                vec3 point = origin + (vec3(x, y, z) + 0.5f) * step;
                const vec3 middle = point;
                for (int i = 0; i < 4; ++i) {
                    const vec3 slope = SlopeAt(rods, point);
                    // Goes toward distance 0. Where the slope nearly vanishes, as midway between
                    // two shapes, the floor of 0.1 prevents a huge stride.
                    point -= slope * (DistanceTo(rods, point) / std::max(glm::dot(slope, slope), 0.1f));
                    // Keeps the vertex near its own cell, whose walls are half a step from the
                    // middle.
                    point = glm::clamp(point, middle - step * 0.75f, middle + step * 0.75f);
                }
                vertices[cell] = uint32_t(mesh.positions.size());
                mesh.positions.push_back(point);
                mesh.normals.push_back(Normalize(SlopeAt(rods, point)));
                Dress(rods, point, mesh);
            }

    // Index 0 is left out, because quads reach back by `u` and `v`.
    for (int z = 1; z + 1 < count.z; ++z)
        for (int y = 1; y + 1 < count.y; ++y)
            for (int x = 1; x + 1 < count.x; ++x) {
                const int cell = x + y * next.y + z * next.z;
                for (int axis = 0; axis < 3; ++axis) {
                    const bool isInside = grid[cell] < 0;
                    if (isInside == (grid[cell + next[axis]] < 0)) continue;
                    const int u = next[(axis + 1) % 3], v = next[(axis + 2) % 3];
                    // These four cells share the edge. Its ends are on different sides of the
                    // surface, so each of the cells has a vertex.
                    uint32_t quad[] = {vertices[cell], vertices[cell - u], vertices[cell - u - v], vertices[cell - v]};
                    // The order of the corners depends on which end is inside, so that the
                    // triangles face outward either way.
                    if (!isInside) std::swap(quad[1], quad[3]);
                    for (const int corner : {0, 1, 2, 0, 2, 3}) mesh.submeshes[0].push_back(quad[corner]);
                }
            }
    return mesh;
}

}  // namespace engine
