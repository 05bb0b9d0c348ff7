/*
 * Keeps a block's density map and lowers it where something is cut. Each cut is moved from the
 * world into the map's own metres, tested against every node, and followed by one rebuild through
 * the MeshGenerator on the same object. A Stamp picks the kind of cut and passes its own place and
 * size.
 */
#include "game/samples/old_cover/region_generator.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"
#include "game/samples/old_cover/mesh_generator.h"

namespace game::Legacy {

REGISTER(RegionGenerator)

void RegionGenerator::SetBlockMap(DensityMap map, float gridStep) {
    _map = std::move(map);
    _scale = gridStep;
    // Half the way from the first node to the last, as in the mesh: 13 nodes at a step of 0.1 give
    // 0.6.
    _offset = vec2(_map.GetWidth(), _map.GetHeight()) * gridStep / 2.f - gridStep / 2;
    // This already uses SideSize, which must therefore be set before.
    GenerateMesh();
}

vec2 RegionGenerator::ToMap(vec2 worldPosition) const {
    vec2 point = worldPosition + _offset - vec2(GetTransform().GetPosition());
    // With an offset of 0.6, 0.7 becomes 1.2 - 0.7 = 0.5. The half turn about the upright axis
    // leaves y as it is.
    if (IsEnemys) point.x = 2 * _offset.x - point.x;
    return point;
}

void RegionGenerator::Cut(std::span<const CircleToCut> circles, float value) {
    constexpr float CentreValue = -0.2f;  // of a smooth cut, which rises by 1 up to its radius
    for (const CircleToCut& circle : circles) {
        const vec2 centre = ToMap(circle.Position);
        for (int column = 0; column < _map.GetWidth(); ++column) {
            for (int row = 0; row < _map.GetHeight(); ++row) {
                const float distance = glm::distance(centre, vec2(column, row) * _scale);
                // This also skips every node when the radius is 0, so the division below is never
                // by zero.
                if (distance >= circle.Radius) continue;
                float& density = _map.At(column, row);
                // The minimum lets overlapping cuts only deepen each other. In a smooth cut of
                // radius 0.5, a node at 0.25 gets 0.5 - 0.2 = 0.3, which is below the mesh's level
                // of 0.7.
                density = std::min(density, value == Emptied ? Emptied : distance / circle.Radius + CentreValue);
            }
        }
    }
    GenerateMesh();
}

void RegionGenerator::CutRectangle(vec2 worldPosition, float rectWidth, float rectHeight, float rotationZ) {
    const vec2 centre = ToMap(worldPosition), half = (vec2(rectWidth, rectHeight) - _scale) / 2.f;
    const float cosine = std::cos(glm::radians(rotationZ)), sine = std::sin(glm::radians(rotationZ));
    for (int column = 0; column < _map.GetWidth(); ++column) {
        for (int row = 0; row < _map.GetHeight(); ++row) {
            const vec2 way = (vec2(column, row) + 0.5f) * _scale - centre;
            // Turns the way back by the rectangle's angle, into its own axes: at 90 degrees a way
            // of (0, 1) becomes u = 1, v = 0.
            const float u = cosine * way.x + sine * way.y, v = cosine * way.y - sine * way.x;
            if (-half.x <= u && u < half.x && -half.y <= v && v < half.y) _map.At(column, row) = Emptied;
        }
    }
    GenerateMesh();
}

void RegionGenerator::GenerateMesh() { GetComponent<MeshGenerator>()->GenerateMesh(_map, _scale, SideSize); }

REGISTER(Stamp)
void Stamp::Describe(Fields<Stamp>& fields) { FIELDS(cutterType, radius, size); }

void Stamp::CutStamp(RegionGenerator& region) const {
    constexpr float SmoothCut = 0.6f;
    const vec2 position = GetTransform().GetPosition();
    if (cutterType == CutterType::Rectangle)
        region.CutRectangle(position, size.x, size.y, EulerAngles(GetTransform().GetLocalRotation()).z);
    else
        region.Cut(std::array{CircleToCut{position, radius}}, SmoothCut);
}

// The arguments are signs along the stamp's own axes. With a size of (2, 1), (-1, 1) is 1 to the
// left and 0.5 up.
vec3 Stamp::Corner(float right, float up) const {
    const Transform& place = GetTransform();
    return place.GetPosition() + place.GetRight() * (right * size.x / 2) + place.GetUp() * (up * size.y / 2);
}

}  // namespace game::Legacy
