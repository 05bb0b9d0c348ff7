/*
 * Checks a triangle mesh by its data alone, without drawing it. IsSound goes through the vertices
 * and then the triangles, and stops at the first fault. ShowsOnlyFronts casts parallel rays: it
 * shears space so that they run along z, which turns each ray into a point in the xy plane and
 * each hit into a test of a point in a triangle. Both read submeshes[0] and report where the fault
 * lies.
 */
#include "tests/game/walls/mesh/mesh_checks.h"

#include <algorithm>
#include <array>

namespace game {

namespace {

// Tests are built without optimisation, where plain numbers are many times faster than vectors.
struct Point {
    double x, y, z;
};

// Gives twice the signed area of the triangle in the xy plane, and ignores z. It is positive when
// the corners run anticlockwise and 0 when they lie on a line: (0, 0), (1, 0), (0, 1) gives 1.
double Turn(const Point& a, const Point& b, const Point& c) {
    return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

std::string Describe(const vec3& point) {
    return "(" + std::to_string(point.x) + ", " + std::to_string(point.y) + ", " + std::to_string(point.z) + ")";
}

}  // namespace

// The lengths are compared first, because the loops below index the other streams by the count of
// positions. An empty mesh passes, provided that it has a submesh.
testing::AssertionResult IsSound(const MeshData& mesh) {
    const size_t count = mesh.positions.size();
    if (mesh.normals.size() != count || mesh.uv.size() != count || mesh.uv2.size() != count ||
        mesh.colors.size() != count)
        return testing::AssertionFailure() << "the streams differ in length";

    const std::vector<uint32_t>& indices = mesh.submeshes[0];
    const vec3 *positions = mesh.positions.data(), *normals = mesh.normals.data();
    for (size_t i = 0; i < count; ++i) {
        const vec2 &uv = mesh.uv[i], &wound = mesh.uv2[i];
        // The condition is written as a negated whole so that NaN, which fails every comparison,
        // is reported. The second wound coordinate is not checked.
        if (!(uv.x >= 0 && uv.x <= 1 && uv.y >= 0 && uv.y <= 1 && wound.x >= 0 && wound.x <= 1.001f))
            return testing::AssertionFailure() << "a UV is out of range at " << Describe(positions[i]);
    }
    for (size_t i = 0; i < indices.size(); i += 3) {
        const vec3 &a = positions[indices[i]], &b = positions[indices[i + 1]], &c = positions[indices[i + 2]];
        const vec3& normal = normals[indices[i]];
        const Point u{b.x - a.x, b.y - a.y, b.z - a.z}, v{c.x - a.x, c.y - a.y, c.z - a.z};
        // This is the normal of the first corner times the cross product of two edges, positive
        // when the winding agrees with the normal.
        const double along = normal.x * (u.y * v.z - u.z * v.y) + normal.y * (u.z * v.x - u.x * v.z) +
                             normal.z * (u.x * v.y - u.y * v.x);
        const double squaredLength = normal.x * normal.x + normal.y * normal.y + normal.z * normal.z;
        // A triangle without area gives 0 and passes, while one of real size that is wound the
        // wrong way is well below the limit. The squared length allows about half a percent of
        // error in the normal.
        if (!(along > -1e-6 && squaredLength > 0.99 && squaredLength < 1.01))  // NaN fails here too.
            return testing::AssertionFailure()
                   << "a triangle at " << Describe(a) << " has the normal " << Describe(normal);
    }
    return testing::AssertionSuccess();
}

testing::AssertionResult ShowsOnlyFronts(const MeshData& mesh, const vec3& direction, std::span<const vec3> targets,
                                         bool mustHit) {
    // The space is sheared so that all rays run along z.
    const double slopeX = direction.x / direction.z, slopeY = direction.y / direction.z,
                 forward = direction.z > 0 ? 1 : -1;
    // The direction needs a z other than 0. Along (1, 0, -1), the points (0, 0, 0) and (1, 0, -1)
    // of one ray both land on x 0, y 0, at depths 0 and 1, so a smaller z is always met earlier.
    const auto shear = [&](const vec3& p) { return Point{p.x - slopeX * p.z, p.y - slopeY * p.z, p.z * forward}; };
    struct Sight {
        Point point;
        vec3 target;
        // The value 1e9 means that nothing was met, and the check at the end compares against
        // exactly this number.
        double front = 1e9, back = 1e9;  // the nearest of each
        size_t backTriangle = 0;
    };
    std::vector<Sight> sights;
    for (const vec3& target : targets) sights.push_back({shear(target), target});
    // With the sights ordered by x, a triangle finds its first candidate by binary search and
    // stops at its right edge, instead of trying every sight.
    std::sort(sights.begin(), sights.end(), [](const Sight& a, const Sight& b) { return a.point.x < b.point.x; });

    const std::vector<uint32_t>& indices = mesh.submeshes[0];
    Sight *const first = sights.data(), *const last = first + sights.size();
    for (size_t i = 0; i < indices.size(); i += 3) {
        const Point a = shear(mesh.positions[indices[i]]), b = shear(mesh.positions[indices[i + 1]]),
                    c = shear(mesh.positions[indices[i + 2]]);
        const double area = Turn(a, b, c), left = std::min(a.x, std::min(b.x, c.x)),
                     right = std::max(a.x, std::max(b.x, c.x));
        const double bottom = std::min(a.y, std::min(b.y, c.y)), top = std::max(a.y, std::max(b.y, c.y));
        // A triangle seen edge-on covers no ray, and would divide by zero below.
        if (area == 0) continue;
        Sight* sight = std::partition_point(first, last, [&](const Sight& s) { return s.point.x < left; });
        for (; sight != last && sight->point.x <= right; ++sight) {
            const Point& p = sight->point;
            if (p.y < bottom || p.y > top) continue;
            // These are the weights of the corners at the point. They add up to 1 and none is
            // negative inside the triangle, whichever way it is wound, since dividing by the area
            // cancels the sign.
            const double u = Turn(p, b, c) / area, v = Turn(a, p, c) / area, w = 1 - u - v;
            // The margin keeps a ray from slipping between two triangles by a rounding error.
            constexpr double Margin = 1e-3;
            // Shearing keeps the winding in x and y, so looking the other way along z swaps front
            // and back. The factor corrects for that.
            const bool isFront = area * forward < 0;
            // Fronts are widened by the margin and backs narrowed, so a ray along a shared edge
            // counts as meeting the front.
            if (std::min(u, std::min(v, w)) < (isFront ? -Margin : Margin)) continue;
            double& nearest = isFront ? sight->front : sight->back;
            const double depth = u * a.z + v * b.z + w * c.z;
            // The triangle is noted before the nearest depth is updated, as the comparison needs
            // the old value.
            if (depth < nearest && !isFront) sight->backTriangle = i;
            nearest = std::min(nearest, depth);
        }
    }

    for (const Sight& sight : sights) {
        // Where a front and a back lie at practically the same depth, the front wins.
        const bool seesBack = sight.back < sight.front - 1e-4;
        if (!seesBack && !(mustHit && sight.front == 1e9)) continue;
        auto failure = testing::AssertionFailure()
                       << "the ray through " << Describe(sight.target) << " along " << Describe(direction) << " meets "
                       << (seesBack ? "the back of" : "nothing");
        for (size_t corner = 0; seesBack && corner < 3; ++corner)
            failure << " " << Describe(mesh.positions[indices[sight.backTriangle + corner]]);
        return failure;
    }
    return testing::AssertionSuccess();
}

}  // namespace game
