/*
 * Answers ray, moving sphere and resting sphere queries against one box, ball, capsule or scaled
 * triangle mesh. A query is first turned into the shape's own axes, where a box lies around zero
 * and a capsule is a line along y. Turning keeps lengths, so distances hold in the world as they
 * are, and just the normal is turned back. Rays against boxes and round shapes are solved by
 * formula, those against a mesh are handed to it, and moving spheres go forward step by step in
 * `Approach`.
 */
#include "engine/physics/placed_shape.h"

namespace engine {

namespace {

// Dot products tell whether the point is nearest to a corner, an edge or the face. The corners are
// tested along with the edges between them, and the face remains when every other case has been
// ruled out.
vec3 ClosestOnTriangle(const vec3& p, const vec3& a, const vec3& b, const vec3& c) {
    const vec3 ab = b - a, ac = c - a, ap = p - a;
    const float d1 = glm::dot(ab, ap), d2 = glm::dot(ac, ap);
    if (d1 <= 0 && d2 <= 0) return a;
    const vec3 bp = p - b;
    const float d3 = glm::dot(ab, bp), d4 = glm::dot(ac, bp);
    if (d3 >= 0 && d4 <= d3) return b;
    const float vc = d1 * d4 - d3 * d2;
    // `vc` is at most 0 when the point lies beyond edge ab, and d1 - d3 is the squared length of
    // ab, so the quotient is the share of the way from a to b.
    if (vc <= 0 && d1 >= 0 && d3 <= 0) return a + ab * (d1 / (d1 - d3));
    const vec3 cp = p - c;
    const float d5 = glm::dot(ab, cp), d6 = glm::dot(ac, cp);
    if (d6 >= 0 && d5 <= d6) return c;
    const float vb = d5 * d2 - d1 * d6;
    if (vb <= 0 && d2 >= 0 && d6 <= 0) return a + ac * (d2 / (d2 - d6));
    const float va = d3 * d6 - d5 * d4;
    if (va <= 0 && d4 >= d3 && d5 >= d6) return b + (c - b) * ((d4 - d3) / ((d4 - d3) + (d5 - d6)));
    // The three values are the weights of the corners. With a = (0,0,0), b = (4,0,0), c = (0,4,0)
    // and p = (1,1,5), va = 128 and vb = vc = 64, which gives (1,1,0).
    return a + ab * (vb / (va + vb + vc)) + ac * (vc / (va + vb + vc));
}

// How far a point goes before it is within `reach` of a convex thing. The thing lies behind the plane through its
// closest point, so going to that plane never goes too far.
template <class Closest>
std::optional<ShapeHit> Approach(const Ray& ray, float reach, float maxDistance, const Closest& closest) {
    float distance = 0;
    // A flat face is reached in one step, while edges and corners take several. A point that
    // hasn't arrived after 48 steps counts as a miss.
    for (int step = 0; step < 48; ++step) {
        const vec3 point = ray.At(distance), gap = point - closest(point);
        const float length = glm::length(gap);
        // A point exactly on the thing has no gap to take a normal from, so it gives no hit.
        if (length - reach < 1e-4f) return length > 0 ? std::optional(ShapeHit{distance, gap / length}) : std::nullopt;
        // The share of each metre travelled that closes the gap; the direction must have length 1.
        // With a gap of 5, a reach of 1 and a ray at 45 degrees to the plane, the step is 4 /
        // 0.707 = 5.66.
        const float approach = -glm::dot(gap, ray.direction) / length;
        // Moving along the plane or away from it can't bring the point nearer to a convex thing.
        if (approach <= 0) return std::nullopt;
        distance += (length - reach) / approach;
        if (distance > maxDistance) return std::nullopt;
    }
    return std::nullopt;
}

}  // namespace

PlacedShape::PlacedShape(Kind kind, const vec3& center, const quat& rotation, const vec3& half, float radius)
    : _kind(kind), _radius(radius), _half(half), _center(center), _axes(glm::mat3_cast(rotation)) {}

PlacedShape PlacedShape::Box(const vec3& center, const quat& rotation, const vec3& size) {
    return {Kind::Box, center, rotation, glm::abs(size) * 0.5f, 0};
}

PlacedShape PlacedShape::Sphere(const vec3& center, float radius) {
    return {Kind::Round, center, NoRotation, vec3(0), std::abs(radius)};
}

PlacedShape PlacedShape::Capsule(const vec3& center, const quat& rotation, float radius, float height) {
    // Half the distance between the centres of the two end balls. Radius 0.5 and height 2 give
    // 0.5; a height below twice the radius gives 0, and so a ball.
    const float stretch = std::max(std::abs(height) * 0.5f - std::abs(radius), 0.f);
    return {Kind::Round, center, rotation, vec3(0, stretch, 0), std::abs(radius)};
}

PlacedShape PlacedShape::Mesh(std::shared_ptr<const CollisionMesh> mesh, const vec3& position, const quat& rotation,
                              const vec3& scale) {
    // Something squashed flat has no surface left to hit.
    if (!mesh || mesh->IsEmpty() || scale.x * scale.y * scale.z == 0)
        return {Kind::None, position, rotation, vec3(0), 0};
    // `_half` holds the scale here, with its sign, because a mirrored mesh needs it.
    PlacedShape shape(Kind::Mesh, position, rotation, scale, 0);
    shape._mesh = std::move(mesh);
    return shape;
}

Bounds PlacedShape::GetBounds() const {
    vec3 center = _center, half = _half;
    if (_kind == Kind::Mesh) {
        // The bounds of a mesh needn't lie around its origin, so their scaled centre moves the
        // box.
        center += _axes * (_half * _mesh->GetBounds().Center());
        half = glm::abs(_half) * _mesh->GetBounds().Size() * 0.5f;
    }
    // A little wider, so that rounding errors hide nothing from the exact tests.
    const vec3 reach =
        glm::abs(_axes[0]) * half.x + glm::abs(_axes[1]) * half.y + glm::abs(_axes[2]) * half.z + _radius + 1e-3f;
    return {center - reach, center + reach};
}

// Meshes are compared by pointer, so equal triangles in two separate meshes count as different
// forms.
bool PlacedShape::HasFormOf(const PlacedShape& other, float tolerance) const {
    return _kind == other._kind && _mesh == other._mesh && std::abs(_radius - other._radius) <= tolerance &&
           glm::all(glm::lessThanEqual(glm::abs(_half - other._half), vec3(tolerance)));
}

// Multiplies by the transpose of the axes, which is the inverse of a rotation. It doesn't shift,
// so a position needs `_center` subtracted first.
vec3 PlacedShape::ToLocal(const vec3& direction) const {
    return {glm::dot(_axes[0], direction), glm::dot(_axes[1], direction), glm::dot(_axes[2], direction)};
}

std::optional<ShapeHit> PlacedShape::RayCast(const Ray& ray, float maxDistance) const {
    const vec3 origin = ToLocal(ray.origin - _center), direction = ToLocal(ray.direction);
    std::optional<ShapeHit> hit;
    switch (_kind) {
        case Kind::None:
            return hit;
        case Kind::Box:
            hit = RayCastBox(origin, direction);
            break;
        case Kind::Round:
            hit = RayCastRound(origin, direction);
            break;
        case Kind::Mesh:
            hit = RayCastMesh(origin, direction, maxDistance);
            break;
    }
    // The box and round formulas treat the ray as an endless line. A negative entry means that the
    // shape is behind the start or around it, and neither is a hit.
    if (hit && (hit->distance < 0 || hit->distance > maxDistance)) return std::nullopt;
    if (hit) hit->normal = _axes * hit->normal;
    return hit;
}

// Cuts the line with the three pairs of faces and keeps the last entry and the first exit. For
// half = (1,1,1), origin (-5,0,0) and direction (1,0,0), it enters at 4, leaves at 6 and the
// normal is (-1,0,0).
std::optional<ShapeHit> PlacedShape::RayCastBox(const vec3& origin, const vec3& direction) const {
    float enter = -std::numeric_limits<float>::infinity(), leave = std::numeric_limits<float>::infinity();
    int entered = 0;
    for (int axis = 0; axis < 3; ++axis) {
        // A ray parallel to a pair of faces would divide by almost 0. It is either outside them
        // for its whole length or not limited by them.
        if (std::abs(direction[axis]) < 1e-12f) {
            if (std::abs(origin[axis]) > _half[axis]) return std::nullopt;
            continue;
        }
        const float toward = std::copysign(_half[axis], direction[axis]), inverse = 1 / direction[axis];
        const float in = (-toward - origin[axis]) * inverse;
        if (in > enter) {
            enter = in;
            entered = axis;
        }
        leave = std::min(leave, (toward - origin[axis]) * inverse);
    }
    if (enter > leave) return std::nullopt;
    vec3 normal(0);
    normal[entered] = direction[entered] > 0 ? -1 : 1;
    return ShapeHit{enter, normal};
}

std::optional<ShapeHit> PlacedShape::RayCastRound(const vec3& origin, const vec3& direction) const {
    // Counted from the point of the ray that is closest to the centre: far shots stay exact.
    const float start = -glm::dot(origin, direction);
    const vec3 point = origin + direction * start;

    const float stretch = _half.y;
    float capHeight = direction.y > 0 ? -stretch : stretch;  // of the end that a ray along the capsule meets
    const float a = direction.x * direction.x + direction.z * direction.z;
    if (stretch > 0 && a > 1e-12f) {
        const float b = point.x * direction.x + point.z * direction.z;
        const float c = point.x * point.x + point.z * point.z - _radius * _radius;
        const float root = b * b - a * c;
        // The end balls lie within the endless cylinder, so missing the cylinder means missing the
        // capsule.
        if (root < 0) return std::nullopt;
        const float distance = (-b - std::sqrt(root)) / a;
        const vec3 at = point + direction * distance;
        if (std::abs(at.y) <= stretch) return ShapeHit{start + distance, Normalize(vec3(at.x, 0, at.z))};
        // The ray enters the cylinder beyond one end, so the ball at that end is the first part it
        // can meet.
        capHeight = std::copysign(stretch, at.y);
    }
    const vec3 fromCap = point - vec3(0, capHeight, 0);
    const float along = glm::dot(fromCap, direction);
    // The part of the way to the ball's centre that is square to the ray. If it is longer than the
    // radius, the ray passes by.
    const vec3 offset = fromCap - direction * along;
    const float root = _radius * _radius - glm::dot(offset, offset);
    if (root < 0) return std::nullopt;
    const float distance = -along - std::sqrt(root);
    return ShapeHit{start + distance, Normalize(fromCap + direction * distance)};
}

std::optional<ShapeHit> PlacedShape::RayCastMesh(const vec3& origin, const vec3& direction, float maxDistance) const {
    // The mesh keeps its own space and the ray is brought there; it starts near the mesh, so that far shots stay exact.
    const vec3 center = _half * _mesh->GetBounds().Center();
    const float reach = glm::length(_half * _mesh->GetBounds().Size());
    // Skips the empty way up to a whole diagonal before the mesh's centre, and nothing when the
    // ray starts nearer than that.
    const float start = std::max(glm::dot(center - origin, direction) - reach, 0.f);
    // The direction is divided by the scale but not brought back to length 1, so distances stay
    // those of the world. At scale 2, going 6 along z from -4 to 2 is going from -2 to 1 in the
    // mesh at 0.5 per unit.
    auto hit = _mesh->RayCast({(origin + direction * start) / _half, direction / _half}, maxDistance - start);
    // Normals are divided by the scale, not multiplied, to stay square to a surface that is
    // stretched unevenly.
    if (hit) *hit = {hit->distance + start, Normalize(hit->normal / _half)};
    return hit;
}

std::optional<ShapeHit> PlacedShape::SphereCast(const Ray& ray, float radius, float maxDistance) const {
    if (_kind == Kind::None || TouchesSphere(ray.origin, radius)) return std::nullopt;
    const Ray local{ToLocal(ray.origin - _center), ToLocal(ray.direction)};
    std::optional<ShapeHit> hit;
    if (_kind == Kind::Mesh) {
        const auto corners = _mesh->GetCorners();
        for (size_t i = 0; i < corners.size(); i += 3) {
            const vec3 a = corners[i] * _half, b = corners[i + 1] * _half, c = corners[i + 2] * _half;
            // A mirroring scale turns the cross product to the back side, and the product of the
            // scales, then negative, turns it to the front again.
            const vec3 front = glm::cross(b - a, c - a) * (_half.x * _half.y * _half.z);
            // Skips triangles met from behind, and also those without area, whose cross product is
            // 0.
            if (glm::dot(front, local.direction) >= 0) continue;
            // The nearest hit so far limits the way, so later triangles can't replace it with a
            // farther one.
            const auto found = Approach(local, radius, hit ? hit->distance : maxDistance,
                                        [&](const vec3& point) { return ClosestOnTriangle(point, a, b, c); });
            if (found) hit = found;
        }
    } else {
        // The sphere becomes a point, and the shape's core grows by both radii. Clamping finds the
        // closest point of a box, a line or, with `_half` at 0, a centre.
        hit = Approach(local, radius + _radius, maxDistance,
                       [&](const vec3& point) { return glm::clamp(point, -_half, _half); });
    }
    if (hit) hit->normal = _axes * hit->normal;
    return hit;
}

bool PlacedShape::TouchesSphere(const vec3& center, float radius) const {
    if (_kind == Kind::None) return false;
    const vec3 point = ToLocal(center - _center);
    const auto isWithin = [&](const vec3& closest, float reach) {
        const vec3 gap = point - closest;
        return glm::dot(gap, gap) <= reach * reach;
    };
    if (_kind != Kind::Mesh) return isWithin(glm::clamp(point, -_half, _half), radius + _radius);
    // A sphere wholly inside a closed mesh may touch none of its triangles.
    if (_mesh->Contains(point / _half)) return true;
    // In the mesh's space the sphere is stretched, so its box gets a reach for each axis. The
    // exact test then uses scaled corners, where it is a sphere again.
    const vec3 reach = glm::abs(radius / _half);
    bool touches = false;
    _mesh->GetTree().Touching({point / _half - reach, point / _half + reach}, [&](int triangle) {
        const auto corners = _mesh->GetCorners().subspan(triangle * 3, 3);
        touches |=
            isWithin(ClosestOnTriangle(point, corners[0] * _half, corners[1] * _half, corners[2] * _half), radius);
    });
    return touches;
}

}  // namespace engine
