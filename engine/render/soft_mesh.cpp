/*
 * Turns layers of rounded rods into a skinned mesh with blend shapes. Once the fields are read,
 * the skeleton is flattened into a list of bones, and each layer's shapes, with their mirrored
 * copies, are placed on them as rods. The rods' distances are joined in order on a grid, from
 * which the vertices and quads of the surface are taken. Weights need the rods of all layers, and
 * blend shapes need the finished positions, so these come last. Bone indices in rods, weights and
 * bind poses refer to the same list.
 */
#include "engine/render/soft_mesh.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(SoftMesh)
void SoftMesh::Describe(Fields<SoftMesh>& fields) {
    fields("skeleton", &SoftMesh::_skeleton);
    fields("layers", &SoftMesh::_layers);
    fields("blendShapes", &SoftMesh::_blendShapes);
}
void SoftPull::Describe(Fields<SoftPull>& fields) {
    FIELDS(bone, at, radius, move);
    // Content writes `pair` for this field, so its name is given by hand.
    fields("pair", &SoftPull::isPair);
}
void SoftBlend::Describe(Fields<SoftBlend>& fields) { FIELDS(name, pulls); }
void SoftShape::Describe(Fields<SoftShape>& fields) {
    FIELDS(bone, at, reach, radius, endRadius, squash, soft, cuts);
    fields("pair", &SoftShape::isPair);
    FIELDS(color);
}

void SoftLayer::Describe(Fields<SoftLayer>& fields) { FIELDS(step, color, shapes); }

namespace {

// A shape at its place in the model.
class Rod {
public:
    // Refers into the list that the rod was made from, which has to outlive the rod.
    const SoftShape& shape;
    const uint8_t bone;
    Bounds bounds;  // in the model's space

    // The transpose replaces the inverse of the bone's turn, which holds only while `place` has no
    // scale. `reach` is given as it is after squashing, so `_way` divides it by the squash. An
    // `endRadius` of 0 leaves `_growth` at 0.
    Rod(const SoftShape& shape, uint8_t bone, const mat4& place)
        : shape(shape),
          bone(bone),
          _way(shape.reach / shape.squash),
          _growth(shape.endRadius > 0 ? shape.endRadius - shape.radius : 0),
          _scale(std::min({shape.squash.x, shape.squash.y, shape.squash.z})) {
        // `_turn` and `_origin` lead to a space in which the first end is the origin and the rod isn't squashed.
        const glm::mat3 turn = glm::transpose(glm::mat3(place));
        const glm::mat3 stretch(vec3(1 / shape.squash.x, 0, 0), vec3(0, 1 / shape.squash.y, 0),
                                vec3(0, 0, 1 / shape.squash.z));
        // The turn is undone first, because the squash lies along the bone's axes and not the
        // model's.
        _turn = stretch * turn;
        _origin = vec3(place * vec4(shape.at, 1));
        Bounds own = Bounds::Around(shape.at, 2 * shape.radius * shape.squash);
        own.Include(Bounds::Around(shape.at + shape.reach, 2 * (shape.radius + _growth) * shape.squash));
        bounds = own.Transformed(place);
    }

    // Returns the distance to the surface, which is negative inside.
    float DistanceTo(const vec3& point) const {
        const vec3 offset = _turn * (point - _origin);
        const float length = glm::dot(_way, _way);
        // The nearest place along the rod, from 0 to 1; a ball has no length to divide by. Halfway
        // from a radius of 0.1 to one of 0.06, the growth of -0.04 counts half and the radius is
        // 0.08.
        const float t = length > 0 ? Clamp01(glm::dot(offset, _way) / length) : 0;
        return (glm::distance(offset, _way * t) - shape.radius - _growth * t) * _scale;
    }
    // Combines this shape's distance with that of the shapes before it, by a smooth minimum.
    float Join(float before, float own) const {
        // A `soft` of 0 would divide by zero in the seam.
        const float soft = std::max(shape.soft, 1e-4f);
        // Negating swaps inside and outside, so this is the larger of `before` and `-own`,
        // rounded. A point at -0.05 in the body and -0.02 in a cut with a `soft` of 0.02 comes out
        // at 0.02, which is outside.
        if (shape.cuts) return -Join(-before, own, soft);
        return Join(before, own, soft);
    }

private:
    // This is the plain minimum where the distances differ by `soft` or more, and lower by a
    // quarter of `soft` where they are equal. A point 0.01 away from two shapes, with a `soft` of
    // 0.04, gets 0, so the skin fills the groove between them.
    static float Join(float a, float b, float soft) {
        const float seam = std::max(soft - std::abs(a - b), 0.f);
        return std::min(a, b) - seam * seam / (4 * soft);
    }

    vec3 _way;  // from the first end to the other one
    float _growth;
    float _scale;  // turns squashed distances into real ones, or less
    glm::mat3 _turn;
    vec3 _origin;
};

// `x` is negated in the bone's space, not the model's. A name with neither prefix stays as it is,
// so a pair on `Chest` has both copies on that bone.
SoftShape Mirrored(SoftShape shape) {
    for (const auto& [side, other] : {std::pair("Left", "Right"), std::pair("Right", "Left")}) {
        if (!shape.bone.starts_with(side)) continue;
        shape.bone = other + shape.bone.substr(std::string_view(side).size());
        // Without this, a name just changed from Left to Right would be changed back in the second
        // round.
        break;
    }
    shape.at.x = -shape.at.x;
    shape.reach.x = -shape.reach.x;
    return shape;
}

// Stands for empty space. Joins start from it, and it is the limit for finding the nearest colour.
constexpr float Far = 10;

// The order of the rods matters, since a cut removes only what was joined before it.
float DistanceTo(const std::vector<Rod>& rods, const vec3& point) {
    float distance = Far;
    for (const Rod& rod : rods) distance = rod.Join(distance, rod.DistanceTo(point));
    return distance;
}

// Samples four corners of a tetrahedron instead of two points on each axis. On each axis two
// corners are at 1 and two at -1, so the common part of the distances cancels out and a slope of 1
// adds up to 4 * Step.
vec3 SlopeAt(const std::vector<Rod>& rods, const vec3& point) {
    constexpr float Step = 1e-3f;
    constexpr vec3 Corners[] = {{1, -1, -1}, {-1, -1, 1}, {-1, 1, -1}, {1, 1, 1}};
    vec3 slope(0);
    for (const vec3& corner : Corners) slope += corner * DistanceTo(rods, point + corner * Step);
    return slope / (4 * Step);
}

// The skin follows the bones of all near shapes. Only the nearest bone and its neighbours count, so that one leg
// doesn't pull at the other.
BoneWeights WeighBones(const std::vector<Rod>& rods, std::span<const RestingBone> bones, const vec3& point) {
    constexpr float Reach = 0.07f;
    std::array<float, 256> distances;
    distances.fill(Far);
    int nearest = 0;
    for (const Rod& rod : rods) {
        // Cuts carry no weight, so the skin in a hole follows the shapes around it.
        if (rod.shape.cuts) continue;
        // Being inside a rod counts as 0, however deep. On a tie the bone found first stays the
        // nearest.
        distances[rod.bone] = std::min(distances[rod.bone], std::max(rod.DistanceTo(point), 0.f));
        if (distances[rod.bone] < distances[nearest]) nearest = rod.bone;
    }
    struct Pull {
        float strength = 0;
        uint8_t bone = 0;
    };
    std::vector<Pull> pulls;
    for (int bone = 0; bone < int(bones.size()); ++bone) {
        // Keeps the nearest bone, its children and its parent. The root's parent, -1, matches no
        // index.
        if (bone != nearest && bones[bone].parent != nearest && bones[nearest].parent != bone) continue;
        // Falls from 1 at the rod to 0 at `Reach`, and is then cubed: 0.035 away gives 0.5 and a
        // strength of 0.125.
        const float closeness = 1 - distances[bone] / Reach;
        if (closeness > 0) pulls.push_back({closeness * closeness * closeness, uint8_t(bone)});
    }
    // When even the nearest bone is beyond `Reach`, it takes the whole vertex, which also keeps
    // `total` above 0.
    if (pulls.empty()) pulls.push_back({1, uint8_t(nearest)});
    std::sort(pulls.begin(), pulls.end(), [](const Pull& a, const Pull& b) { return a.strength > b.strength; });
    // Keeps the four strongest, or fills up with pulls of strength 0.
    pulls.resize(4);

    const float total = pulls[0].strength + pulls[1].strength + pulls[2].strength + pulls[3].strength;
    BoneWeights weights;
    int left = 255;
    // The strongest pull comes last and takes what rounding down leaves, so that the sum is
    // exactly 255. Strengths of 1 and 0.125 give 28 for the second and 227 for the first.
    for (int i = 3; i >= 0; --i) {
        weights.bones[i] = pulls[i].bone;
        weights.weights[i] = uint8_t(i ? pulls[i].strength / total * 255 : left);
        left -= weights.weights[i];
    }
    return weights;
}

// Unlike the weights, this also compares distances below 0, so where shapes overlap, the one with
// the lowest distance gives the colour.
Color ColorAt(const std::vector<Rod>& rods, const vec3& point) {
    const Rod* nearest = nullptr;
    float distance = Far;
    for (const Rod& rod : rods) {
        if (rod.shape.cuts) continue;
        if (const float own = rod.DistanceTo(point); own < distance) {
            distance = own;
            nearest = &rod;
        }
    }
    return nearest ? nearest->shape.color : Color::White;
}

// A copy directly follows its original, so that later shapes, cuts included, act on both.
std::vector<SoftShape> WithPairs(const SoftLayer& layer) {
    std::vector<SoftShape> all;
    for (const SoftShape& shape : layer.shapes) {
        all.push_back(shape);
        if (shape.isPair) all.push_back(Mirrored(shape));
    }
    return all;
}

std::vector<Rod> PlaceRods(const std::vector<SoftShape>& shapes, std::span<const RestingBone> bones) {
    std::vector<Rod> rods;
    for (const SoftShape& shape : shapes) {
        const auto bone = std::find_if(bones.begin(), bones.end(), [&](auto& b) { return b.name == shape.bone; });
        if (bone == bones.end()) throw std::runtime_error("no bone is called \"" + shape.bone + "\"");
        rods.emplace_back(shape, uint8_t(bone - bones.begin()), bone->place);
    }
    return rods;
}

// Builds the skin around the rods, without bone weights, by the method of surface nets.
MeshData Wrap(const std::vector<Rod>& rods, float step, const Color& color) {
    MeshData mesh;
    Bounds bounds;
    for (const Rod& rod : rods)
        if (!rod.shape.cuts) bounds.Include(rod.bounds);
    // A layer without shapes, or with cuts alone, has no skin.
    if (bounds.IsEmpty()) return mesh;

    // Measure the distance at each point of a grid around all rods.
    const vec3 origin = bounds.min - 2 * step;
    // Leaves two steps of room before the box and more than one after it. A size of 0.25 with a
    // step of 0.02 gives 12 + 5 = 17 points.
    const glm::ivec3 count = glm::ivec3(bounds.Size() / step) + 5;
    // Adding `next[axis]` to an index moves one point along that axis.
    const glm::ivec3 next(1, count.x, count.x * count.y);
    std::vector<float> grid(size_t(next.z) * count.z, Far);
    for (const Rod& rod : rods) {
        // Only points near the rod are measured: `soft` covers the seam, and two steps cover the
        // cells beside the surface.
        const float reach = rod.shape.soft + 2 * step;
        // Cuts don't count in `bounds` and may stick out of the grid, so both ends are limited to
        // it.
        const glm::ivec3 low = glm::max(glm::ivec3((rod.bounds.min - reach - origin) / step), glm::ivec3(0));
        const glm::ivec3 high = glm::min(glm::ivec3((rod.bounds.max + reach - origin) / step) + 1, count - 1);
        for (int z = low.z; z <= high.z; ++z)
            for (int y = low.y; y <= high.y; ++y)
                for (int x = low.x; x <= high.x; ++x) {
                    float& value = grid[x + y * next.y + z * next.z];
                    value = rod.Join(value, rod.DistanceTo(origin + vec3(x, y, z) * step));
                }
    }

    // Each cell that the surface crosses gets a vertex on the surface. Then each edge that the surface crosses gets a
    // quad.
    constexpr uint32_t None = ~0u;
    std::vector<uint32_t> vertices(grid.size(), None);
    std::vector<Rod> close;
    for (int z = 0; z + 1 < count.z; ++z)
        for (int y = 0; y + 1 < count.y; ++y)
            for (int x = 0; x + 1 < count.x; ++x) {
                const int cell = x + y * next.y + z * next.z;
                int inside = 0;
                // Bits 0, 1 and 2 of the corner step along x, y and z, so corner 5 is one step
                // along x and z.
                for (int corner = 0; corner < 8; ++corner)
                    inside += grid[cell + (corner & 1) + (corner >> 1 & 1) * next.y + (corner >> 2) * next.z] < 0;
                if (inside == 0 || inside == 8) continue;

                vec3 point = origin + (vec3(x, y, z) + 0.5f) * step;
                const vec3 middle = point;
                close.clear();  // Rods that are farther away have no effect here.
                for (const Rod& rod : rods)
                    if (rod.DistanceTo(middle) < rod.shape.soft + 4 * step) close.push_back(rod);
                // Each round moves along the slope toward distance 0, and is repeated because
                // distances aren't linear at seams. The floor of 0.1 limits the stride where the
                // slope nearly vanishes. The clamp lets the vertex leave its cell by at most a
                // quarter of a step on each axis.
                for (int i = 0; i < 4; ++i) {
                    const vec3 slope = SlopeAt(close, point);
                    point -= slope * (DistanceTo(close, point) / std::max(glm::dot(slope, slope), 0.1f));
                    point = glm::clamp(point, middle - step * 0.75f, middle + step * 0.75f);
                }
                vertices[cell] = uint32_t(mesh.positions.size());
                mesh.positions.push_back(point);
                mesh.normals.push_back(Normalize(SlopeAt(close, point)));
                mesh.colors.push_back(color * ColorAt(close, point));
            }

    // Starts at 1, since a quad reaches back to the cells before this one.
    for (int z = 1; z + 1 < count.z; ++z)
        for (int y = 1; y + 1 < count.y; ++y)
            for (int x = 1; x + 1 < count.x; ++x) {
                const int cell = x + y * next.y + z * next.z;
                for (int axis = 0; axis < 3; ++axis) {
                    const bool isInside = grid[cell] < 0;
                    // If the ends differ, all four cells around the edge have corners on both
                    // sides of the surface, so none of their entries is `None`.
                    if (isInside == (grid[cell + next[axis]] < 0)) continue;
                    const int u = next[(axis + 1) % 3], v = next[(axis + 2) % 3];
                    uint32_t quad[] = {vertices[cell], vertices[cell - u], vertices[cell - u - v], vertices[cell - v]};
                    // Reverses the corners, so that they run the same way round when seen from
                    // outside, whichever end is inside.
                    if (!isInside) std::swap(quad[1], quad[3]);
                    for (const int corner : {0, 1, 2, 0, 2, 3}) mesh.submeshes[0].push_back(quad[corner]);
                }
            }
    return mesh;
}

}  // namespace

MeshData BuildSoftMesh(std::span<const SoftLayer> layers, std::span<const RestingBone> bones) {
    // Filled completely before any rod is made, and kept to the end, because the rods in
    // `everything` refer to these shapes.
    std::vector<std::vector<SoftShape>> shapes;
    for (const SoftLayer& layer : layers) shapes.push_back(WithPairs(layer));
    // All layers share the bone weights, so that clothes stay on the body.
    std::vector<Rod> everything;
    MeshData mesh;
    for (size_t i = 0; i < layers.size(); ++i) {
        const std::vector<Rod> rods = PlaceRods(shapes[i], bones);
        for (const Rod& rod : rods) everything.push_back(rod);
        mesh.Append(Wrap(rods, layers[i].step, layers[i].color), mat4(1));
    }
    for (const vec3& point : mesh.positions) mesh.weights.push_back(WeighBones(everything, bones, point));
    for (const RestingBone& bone : bones) {
        // Leads from the model's space into the bone's. The order has to be that of `bones`, which
        // the weights count by.
        mesh.bindPoses.push_back(glm::inverse(bone.place));
        mesh.boneNames.push_back(bone.name);
    }
    return mesh;
}

std::vector<RestingBone> GetRestingBones(const SceneObject& skeleton) {
    std::vector<RestingBone> bones;
    // The lambda is passed to itself so that it can recurse. An object is added before its
    // children, so a parent's index is always the lower one.
    const auto add = [&](const auto& self, const SceneObject& object, int parent) -> void {
        const int index = int(bones.size());
        bones.push_back({object.GetName(), parent, object.GetTransform().GetMatrix()});
        for (const auto& child : object.GetChildren()) self(self, *child, index);
    };
    add(add, skeleton, -1);
    return bones;
}

static BlendShape BuildBlendShape(const SoftBlend& blend, std::span<const RestingBone> bones, const MeshData& mesh) {
    // Holds an offset for each vertex, starting at 0; pulls that overlap add up.
    BlendShape shape{blend.name, std::vector<vec3>(mesh.positions.size(), vec3(0)), {}};
    for (const SoftPull& pull : blend.pulls) {
        const auto bone = std::ranges::find(bones, pull.bone, &RestingBone::name);
        if (bone == bones.end()) throw std::runtime_error("there is no bone " + pull.bone);
        for (const float side : {1.f, -1.f}) {
            if (side < 0 && !pull.isPair) continue;
            // The second side is mirrored across the model's x = 0 and still uses the same bone,
            // whereas a paired shape exchanges the bone.
            const vec3 mirror(side, 1, 1);
            const vec3 center = mirror * vec3(bone->place * vec4(pull.at, 1));
            // The 0 turns the move with the bone but leaves the bone's position out.
            const vec3 move = mirror * vec3(bone->place * vec4(pull.move, 0));
            for (size_t i = 0; i < shape.positions.size(); ++i)
                shape.positions[i] += move * SmoothStep(1 - glm::distance(mesh.positions[i], center) / pull.radius);
        }
    }
    return shape;
}

void SoftMesh::AfterRead() {
    if (!_skeleton) throw std::runtime_error("a soft mesh needs a skeleton");
    const std::vector<RestingBone> bones = GetRestingBones(*_skeleton);
    MeshData mesh = BuildSoftMesh(_layers, bones);
    for (const SoftBlend& blend : _blendShapes) mesh.blendShapes.push_back(BuildBlendShape(blend, bones, mesh));
    SetAuthored(std::move(mesh));
}

}  // namespace engine
