/*
 * Turns descriptions of simple shapes into triangles. For each copy, MeshShape::Build lets
 * BuildOne make the form around the origin, Paint colour it and Append put it in its place;
 * BuildShapes joins the shapes, and ShapeMesh adds the sway. A tolerance in metres runs through
 * all of this: at 0 the forms are as fine as they are described, and BuildLevels gets coarser ones
 * by building everything again with a greater tolerance. Random numbers are drawn in the same
 * order at each tolerance, so the copies stay in place from level to level.
 */
#include "engine/render/mesh_shape.h"

#include <algorithm>
#include <array>
#include <glm/gtc/matrix_transform.hpp>
#include <numbers>
#include <stdexcept>

#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/render/mesh_levels.h"
#include "engine/space/rotation.h"

namespace engine {

namespace {

// Two triangles between four neighbours of a grid, clockwise from (0, 0) over (0, 1) and (1, 1).
void AddQuad(std::vector<uint32_t>& triangles, uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
    for (const uint32_t index : {a, b, c, a, c, d}) triangles.push_back(index);
}

// A box whose corners are parts of a sphere: with a radius of half its size it is a sphere or a capsule.
MeshData RoundedBox(const vec3& size, float radius, int steps) {
    const vec3 half = size * 0.5f;
    // A radius beyond half the thinnest side would turn the inner box inside out. A sphere has
    // exactly that half, which leaves an inner box of size 0.
    radius = std::min({radius, half.x, half.y, half.z});
    if (radius <= 0) steps = 0;
    const vec3 inner = half - radius;

    // Along each side of a face: the rounding at its lower end, then that at its upper end.
    struct Step {
        float slope;  // of the normal
        float end;    // -1 or 1
    };
    std::vector<Step> line;
    for (int i = 0; i <= steps; ++i) {
        // Equal angles cut the arc evenly. Two steps give slopes of 1, 0.41 and 0, so the line
        // runs -1, -0.41, 0, 0, 0.41, 1. The slope of 1 is the 45 degrees at which the
        // neighbouring face takes over.
        const float slope = steps ? std::tan(glm::radians(45.0f * (steps - i) / steps)) : 0;
        line.push_back({-slope, -1});
    }
    for (int i = 0; i <= steps; ++i) line.push_back({-line[steps - i].slope, 1});

    MeshData mesh;
    const uint32_t count = uint32_t(line.size());
    for (int face = 0; face < 6; ++face) {
        const int axis = face / 2;
        const float sign = face % 2 ? 1.0f : -1.0f;
        vec3 out(0), across(0), along(0);
        out[axis] = sign;
        along[axis == 1 ? 2 : 1] = 1;
        across = glm::cross(out, along);  // right of one who looks at the face
        const uint32_t first = uint32_t(mesh.positions.size());
        for (const Step& y : line) {
            for (const Step& x : line) {
                const vec3 normal = glm::normalize(out + across * x.slope + along * y.slope);
                // The corner of the inner box from which the rounding starts. The normal is the
                // direction from there, so both ends of a face share one formula.
                const vec3 corner = (out + across * x.end + along * y.end) * inner;
                const vec3 position = corner + (radius > 0 ? normal * radius : vec3(0));
                mesh.positions.push_back(position);
                mesh.normals.push_back(normal);
                mesh.uv.push_back(vec2(glm::dot(position / half, across), glm::dot(position / half, along)) * 0.5f +
                                  0.5f);
            }
        }
        for (uint32_t y = 0; y + 1 < count; ++y) {
            for (uint32_t x = 0; x + 1 < count; ++x) {
                const uint32_t a = first + y * count + x;
                // Where the inner box has no width, as in a sphere, the two middle rows or columns
                // lie on each other and the strip between them has no area.
                const bool isEmpty =
                    mesh.positions[a] == mesh.positions[a + 1] || mesh.positions[a] == mesh.positions[a + count];
                if (!isEmpty) AddQuad(mesh.submeshes[0], a, a + count, a + count + 1, a + 1);
            }
        }
    }
    return mesh;
}

MeshData Cylinder(const vec3& size, float round, int sides, int roundSteps) {
    const vec3 half = size * 0.5f;
    round = std::min({round, half.x, half.y, half.z});

    // The outline from the middle of the bottom to the middle of the top.
    struct Point {
        float inset;  // from the outer radius; negative for the middle
        float y;
        vec2 normal;  // outward, up
    };
    // Can stand for the middle because real insets are 0 or more.
    constexpr float Middle = -1;
    std::vector<Point> outline = {{Middle, -half.y, {0, -1}}};
    const int steps = round > 0 ? roundSteps : 0;
    for (int i = 0; i <= steps; ++i) {
        const float angle = steps ? i * std::numbers::pi_v<float> / 2 / steps : 0;
        const vec2 normal(std::sin(angle), -std::cos(angle));
        // Runs from an angle of 0, where the normal points down and the inset is the whole
        // rounding, to 90 degrees, where it points outward and the inset is 0.
        outline.push_back({round * (1 - normal.x), -half.y + round * (1 + normal.y), normal});
    }
    // A sharp edge needs a second ring at the same place with a sideways normal, or the light
    // would blend around it.
    if (!steps) outline.push_back({0, -half.y, {1, 0}});
    // Mirrors the lower half from its end back to the middle, so the rings run upward without a
    // break.
    for (int i = int(outline.size()) - 1; i >= 0; --i)
        outline.push_back({outline[i].inset, -outline[i].y, {outline[i].normal.x, -outline[i].normal.y}});

    MeshData mesh;
    // The last vertex of a ring lies on the first one, but has a u of 1 instead of 0, so that a
    // texture closes without running backwards.
    const uint32_t ring = uint32_t(sides + 1);
    for (const Point& point : outline) {
        for (int side = 0; side <= sides; ++side) {
            const float angle = side * 2 * std::numbers::pi_v<float> / sides;
            const vec2 direction(std::cos(angle), std::sin(angle));
            const vec2 radius = point.inset == Middle ? vec2(0) : vec2(half.x, half.z) - point.inset;
            mesh.positions.push_back({direction.x * radius.x, point.y, direction.y * radius.y});
            mesh.normals.push_back({direction.x * point.normal.x, point.normal.y, direction.y * point.normal.x});
            mesh.uv.push_back({float(side) / sides, point.y / size.y + 0.5f});
        }
    }
    for (uint32_t row = 0; row + 1 < outline.size(); ++row) {
        // The two rings of a sharp edge differ in their normals alone, so no surface lies between
        // them.
        const bool isSharpEdge = outline[row].inset == outline[row + 1].inset && outline[row].y == outline[row + 1].y;
        if (isSharpEdge) continue;
        for (int side = 0; side < sides; ++side) {
            const uint32_t a = row * ring + side;
            AddQuad(mesh.submeshes[0], a, a + ring, a + ring + 1, a + 1);
        }
    }
    return mesh;
}

// Lies at a height of 0 and faces up; size.y has no effect. It needs at least one piece, as the uv
// is divided by their number.
MeshData PlaneGrid(const vec3& size, int pieces) {
    MeshData mesh;
    for (int z = 0; z <= pieces; ++z) {
        for (int x = 0; x <= pieces; ++x) {
            const vec2 uv = vec2(x, z) / float(pieces);
            mesh.positions.push_back({(uv.x - 0.5f) * size.x, 0, (uv.y - 0.5f) * size.z});
            mesh.normals.push_back({0, 1, 0});
            mesh.uv.push_back(uv);
        }
    }
    const uint32_t row = uint32_t(pieces + 1);
    for (int z = 0; z < pieces; ++z) {
        for (int x = 0; x < pieces; ++x) {
            const uint32_t a = z * row + x;
            AddQuad(mesh.submeshes[0], a, a + row, a + row + 1, a + 1);
        }
    }
    return mesh;
}

// Adds a triangle with vertices of its own.
void AddFace(MeshData& mesh, const std::array<vec3, 3>& corners, const vec3& normal) {
    for (const vec3& corner : corners) {
        mesh.submeshes[0].push_back(uint32_t(mesh.positions.size()));
        mesh.positions.push_back(corner);
        mesh.normals.push_back(normal);
    }
}

void AddFlatFace(MeshData& mesh, const vec3& a, const vec3& b, const vec3& c) {
    const vec3 normal = glm::cross(b - a, c - a);
    // A triangle without area has no direction, and normalizing its normal would divide by zero.
    if (normal != vec3(0)) AddFace(mesh, {a, b, c}, glm::normalize(normal));
}

// Gives triangles vertices of their own, so that light doesn't blend across edges: the 12
// triangles of a box get 36 vertices. Only positions and new normals come over; the uv lists stay
// empty.
MeshData Faceted(const MeshData& smooth) {
    MeshData mesh;
    const std::vector<uint32_t>& triangles = smooth.submeshes[0];
    for (size_t i = 0; i < triangles.size(); i += 3) {
        const auto corner = [&](size_t number) { return smooth.positions[triangles[i + number]]; };
        AddFlatFace(mesh, corner(0), corner(1), corner(2));
    }
    return mesh;
}

// A ball of 8 faces, each cut into cuts * cuts, whose corners lie at uneven distances from its middle.
MeshData Rock(const vec3& size, int cuts, RandomStream& random) {
    // The noise starts at another spot for each rock. The draws don't depend on the cuts, so a
    // coarser level shows the same rock.
    const vec2 seed(random.Range(0.f, 100.f), random.Range(0.f, 100.f));
    MeshData mesh;
    for (int octant = 0; octant < 8; ++octant) {
        const vec3 signs(octant & 1 ? -1 : 1, octant & 2 ? -1 : 1, octant & 4 ? -1 : 1);
        const auto corner = [&](int x, int z) {
            // The three numbers add up to cuts, which is a point on a flat face of an octahedron;
            // normalizing pushes it out to the ball. Faces that meet compute the same direction,
            // hence the same lump, and no gap opens between them.
            const vec3 way = glm::normalize(vec3(x, cuts - x - z, z) * signs);
            const float lump = GradientNoise(seed.x + way.x * 2.3f + way.y, seed.y + way.z * 2.3f - way.y * 1.7f);
            return way * size * (0.38f + 0.3f * lump);
        };
        const auto add = [&](const vec3& a, vec3 b, vec3 c) {
            // An odd number of mirrored axes turns the triangle's front inward, and swapping two
            // corners turns it back.
            if (signs.x * signs.y * signs.z < 0) std::swap(b, c);
            AddFlatFace(mesh, a, b, c);
        };
        for (int x = 0; x < cuts; ++x) {
            for (int z = 0; x + z < cuts; ++z) {
                add(corner(x, z), corner(x, z + 1), corner(x + 1, z));
                // The second triangle is missing along the slanted edge. With 2 cuts, 3 triangles
                // of the first kind and 1 of the second make the 4 of a face.
                if (x + z + 1 < cuts) add(corner(x + 1, z), corner(x, z + 1), corner(x + 1, z + 1));
            }
        }
    }
    return mesh;
}

// Both of its sides are lit like the ground that it grows on.
MeshData Blade(const vec3& size, const vec2& lean) {
    const vec3 left(-size.x / 2, -size.y / 2, 0), right(size.x / 2, -size.y / 2, 0), tip(lean.x, size.y / 2, lean.y);
    MeshData mesh;
    // Two triangles back to back, so that the blade is seen from both sides when back faces aren't
    // drawn.
    AddFace(mesh, {left, tip, right}, WorldUp);
    AddFace(mesh, {right, tip, left}, WorldUp);
    return mesh;
}

// Gives the colour to the vertices that face up.
void PutCap(MeshData& mesh, const Color& cap) {
    for (size_t i = 0; i < mesh.normals.size(); ++i) {
        const Color color = mesh.colors[i];
        // The cap's alpha says how steep a surface it still covers: at 0.3 it begins at a normal.y
        // of 0.6 and is full at 0.7. The vertex keeps its own alpha.
        mesh.colors[i] = Lerp(color, cap.WithAlpha(color.a), InverseLerp(0.9f - cap.a, 1 - cap.a, mesh.normals[i].y));
    }
}

// The coarsest ball, 1 m across. Its corners stick out about as far as its faces lie inside.
MeshData Octahedron() {
    constexpr float Radius = 0.6f;
    MeshData mesh;
    mesh.normals = {{1, 0, 0}, {0, 0, 1}, {-1, 0, 0}, {0, 0, -1}, {0, 1, 0}, {0, -1, 0}};
    for (const vec3& normal : mesh.normals) {
        mesh.positions.push_back(normal * Radius);
        mesh.uv.push_back(vec2(normal) * 0.5f + 0.5f);
    }
    // Vertex 4 is the top and 5 the bottom; the remainder closes the ring from vertex 3 back to 0.
    for (uint32_t side = 0; side < 4; ++side)
        mesh.submeshes[0].insert(mesh.submeshes[0].end(), {side, 4, (side + 1) % 4, side, (side + 1) % 4, 5});
    return mesh;
}

// The second uv's y grows from 0 at the held edge to 1 at the free one.
MeshData Flag(const vec3& size, int pieces) {
    MeshData mesh;
    // Two layers in the same place with opposite normals and winding, one for each side.
    for (const float side : {-1.f, 1.f}) {
        const uint32_t first = uint32_t(mesh.positions.size());
        for (int x = 0; x <= pieces; ++x) {
            for (const float y : {0.f, 1.f}) {
                const vec2 uv(float(x) / pieces, y);
                mesh.positions.push_back({(uv - 0.5f) * vec2(size), 0});
                mesh.normals.push_back({0, 0, side});
                mesh.uv.push_back(uv);
                mesh.uv2.push_back({0, uv.x});
            }
        }
        for (uint32_t a = first; a < first + 2 * pieces; a += 2)
            AddQuad(mesh.submeshes[0], a, side < 0 ? a + 1 : a + 2, a + 3, side < 0 ? a + 2 : a + 1);
    }
    return mesh;
}

// Into how many straight pieces an arc must be cut to stray from its curve by no more than the tolerance.
int CountCuts(float degrees, float radius, float tolerance, int least, int most) {
    if (tolerance <= 0) return most;
    // A chord over an angle w strays from its arc by radius * (1 - cos(w / 2)), which is solved
    // for w here. A circle with a radius of 0.5 and a tolerance of 0.01 allows 0.4 radians, which
    // makes 16 sides. A tolerance beyond the radius ends at half a circle.
    const float widestCut = 2 * std::acos(std::max(1 - tolerance / radius, 0.f));
    // The 1e-3 prevents a division by zero when a tiny tolerance is lost in rounding. The upper
    // limit comes last and wins over the lower one.
    return std::min(std::max(int(std::ceil(glm::radians(degrees) / std::max(widestCut, 1e-3f))), least), most);
}

// The thinnest side doesn't count, because a sheet can still be seen from its front. At a
// tolerance of 0.03, a rod of 5 x 0.02 x 0.02 is left out and a sheet of 5 x 5 x 0.02 stays.
bool IsTooSmall(const vec3& size, float tolerance) {
    float sides[] = {size.x, size.y, size.z};
    std::ranges::sort(sides);
    return sides[1] < tolerance || sides[2] < 2 * tolerance;
}

void LetFlutter(MeshData& mesh, float flutter) {
    // A shape without a second uv flutters as a whole, while a flag keeps its growth from the held
    // edge.
    mesh.uv2.resize(mesh.positions.size(), vec2(0, 1));
    for (vec2& wind : mesh.uv2) wind.y *= flutter;
}

// Narrows the upper end and moves it; normals follow the sides.
void Taper(MeshData& mesh, float height, const vec2& top, const vec2& lean) {
    for (size_t i = 0; i < mesh.positions.size(); ++i) {
        vec3& position = mesh.positions[i];
        vec3& normal = mesh.normals[i];
        const float t = height > 0 ? position.y / height + 0.5f : 0;
        // The lower bound keeps the division of the normal finite where the top is 0.
        const vec2 scale = glm::max(glm::mix(vec2(1), top, t), vec2(1e-3f));
        // How far the side moves outward for each metre upward. It needs the position before
        // tapering, so the normal comes first. On the front of a ramp 1 m in size it is 1, which
        // turns the normal (0, 0, -1) up by 45 degrees.
        const vec2 slope = ((top - 1.0f) * vec2(position.x, position.z) + lean) / std::max(height, 1e-6f);
        const vec2 side = vec2(normal.x, normal.z) / scale;
        normal = Normalize(vec3(side.x, normal.y - glm::dot(slope, side), side.y));
        position.x = position.x * scale.x + lean.x * t;
        position.z = position.z * scale.y + lean.y * t;
    }
}

}  // namespace

void MeshShape::Describe(Fields<MeshShape>& fields) {
    FIELDS(kind, size, round, detail, top, lean, position, rotation, color, shade, submesh);
    FIELDS(mesh, faceted, cap, flutter, times, every, turn, scatter, vary);
}

MeshData MeshShape::Build(float tolerance) const {
    // For a placed mesh, size is a factor rather than metres, so it can't be compared with the
    // tolerance.
    if (!mesh && IsTooSmall(size, tolerance)) return {};
    // The same description always gives the same copies, and shapes at different places get different ones.
    RandomStream random(uint64_t(std::abs(glm::dot(position + size, vec3(7919, 104729, 1299709)))));
    // Each call takes the next number of the stream. A draw that depended on the tolerance would
    // shift all later copies between levels.
    const auto stray = [&] { return random.Range(-0.5f, 0.5f); };

    MeshData all;
    for (int copy = 0; copy < times; ++copy) {
        const vec3 place = position + every * float(copy) + scatter * vec3{stray(), stray(), stray()};
        const float yaw = scatter == vec3(0) ? 0 : 360 * stray();
        // With a vary of 0.4, scales lie between 0.8 and 1.2.
        const float scale = 1 + vary * stray();
        MeshData one = BuildOne(random, tolerance);
        // A flag comes here even without flutter, because its second uv would otherwise keep the
        // full strength.
        if (!mesh && (flutter > 0 || !one.uv2.empty())) LetFlutter(one, flutter);
        Paint(one, 1 + 0.4f * vary * stray());
        // Read from the right: the shape's own rotation, the random yaw, the place, then the turn
        // about the origin of the whole mesh. Four copies at (2, 0, 0) with a turn of 90 degrees
        // around y thus form a ring.
        const mat4 matrix = glm::mat4_cast(Euler(turn * float(copy))) * glm::translate(mat4(1), place) *
                            glm::mat4_cast(Euler(0, yaw, 0) * Euler(rotation));
        all.Append(one, glm::scale(matrix, vec3(scale)), submesh);
    }
    // Waits until the copies are turned, because a normal tells what faces up only in the space of
    // the whole.
    if (cap.a > 0) PutCap(all, cap);
    return all;
}

MeshData MeshShape::BuildOne(RandomStream& random, float tolerance) const {
    constexpr float SharpCorner = 0.45f;  // how far a sharp edge sticks out of a rounded one, in radii
    constexpr float Facet = 0.3f;         // how far an octahedron strays from its ball, in radii
    const float widest = std::max({size.x, size.y, size.z});
    MeshData data;
    if (mesh) {
        // The size magnifies the errors of the placed mesh too: with a tolerance of 0.1 and a size
        // of 5, its level may stray by 0.02. Kind, top, lean and faceted have no effect on it.
        data.Append((tolerance > 0 ? mesh->GetLevel(tolerance / widest) : *mesh).GetData(), glm::scale(mat4(1), size));
        return data;
    }
    const auto cuts = [&](int chosen) { return detail > 0 ? detail : chosen; };
    // 45 degrees, because each of two neighbouring faces makes half of a rounded edge.
    const auto roundCuts = [&](float radius, int chosen) { return CountCuts(45, radius, tolerance, 1, cuts(chosen)); };
    // Drops a rounding that nobody would miss: a radius of 0.02 changes the edge by 0.009, so at a
    // tolerance of 0.01 the edge is sharp.
    const auto noticed = [&](float radius) { return radius * SharpCorner > tolerance ? radius : 0; };

    vec2 upper = top, shift = lean;
    if (kind == "box") {
        data = RoundedBox(size, noticed(round), roundCuts(round, 2));
    } else if (kind == "sphere") {
        // An octahedron does once its error, 0.3 of the radius, is below the tolerance: for a ball
        // of 1 m, beyond 0.15.
        data = widest / 2 * Facet < tolerance ? Octahedron()
                                              : RoundedBox(vec3(1), 0.5f, roundCuts(widest / 2, widest > 0.5f ? 6 : 4));
        // The ball is built 1 m across and stretched, which allows ovals. Normals are divided by
        // the size, so that they stay upright on the stretched surface.
        for (vec3& position : data.positions) position *= size;
        for (vec3& normal : data.normals) normal = Normalize(normal / size);
    } else if (kind == "capsule") {
        const float radius = std::min(size.x, size.z) * 0.5f;
        data = RoundedBox(size, noticed(radius), roundCuts(radius, 4));
    } else if (kind == "cylinder") {
        const int sides = CountCuts(360, std::max(size.x, size.z) / 2, tolerance, 4, cuts(widest > 0.5f ? 24 : 14));
        data = Cylinder(size, noticed(round), sides, CountCuts(90, round, tolerance, 1, 3));
    } else if (kind == "plane") {
        data = PlaneGrid(size, cuts(1));
    } else if (kind == "ramp") {
        data = RoundedBox(size, 0, 0);
        // The upper end has no depth and is moved to the +z side, so the front slopes while the
        // back stays upright.
        upper.y = 0;
        shift.y += size.z * 0.5f;
    } else if (kind == "rock") {
        data = Rock(size, CountCuts(90, widest / 2, tolerance, 1, cuts(2)), random);
    } else if (kind == "flag") {
        data = Flag(size, cuts(8));
    } else if (kind == "blade") {
        // Returns early because the tip has its lean already, and Taper would move it again and
        // tilt the normals.
        return Blade(size, lean);
    } else {
        throw std::runtime_error("no shape is called \"" + kind + "\"");
    }
    if (upper != vec2(1) || shift != vec2(0)) Taper(data, size.y, upper, shift);

    // The points of cones, and the middles of round ends.
    std::vector<uint32_t> triangles;
    for (size_t i = 0; i < data.submeshes[0].size(); i += 3) {
        const uint32_t* corners = &data.submeshes[0][i];
        const vec3 &a = data.positions[corners[0]], &b = data.positions[corners[1]], &c = data.positions[corners[2]];
        // Compares places, not indices, as different vertices may lie in one spot, like those of a
        // ring around the middle.
        if (a != b && b != c && c != a) triangles.insert(triangles.end(), corners, corners + 3);
    }
    data.submeshes[0] = std::move(triangles);
    // Comes after Taper, so that the flat normals fit the final form.
    return faceted ? Faceted(data) : data;
}

void MeshShape::Paint(MeshData& data, float brightness) const {
    data.colors.resize(data.positions.size());
    for (size_t i = 0; i < data.positions.size(); ++i) {
        const float height = size.y > 0 ? Clamp01(data.positions[i].y / size.y + 0.5f) : 1;
        // The darkening fades with the square of the height: a shade of 0.4 leaves 0.6 of the
        // light at the bottom, 0.9 halfway up and all of it at the top. It follows the shape's own
        // y, because the shape isn't turned yet.
        const float light = brightness * (1 - shade * (1 - height) * (1 - height));
        data.colors[i] = Color(data.colors[i]) * color * Color{light, light, light, 1};
    }
}

REGISTER(ShapeMesh)
void ShapeMesh::Describe(Fields<ShapeMesh>& fields) {
    fields("shapes", &ShapeMesh::_shapes);
    fields("sway", &ShapeMesh::_sway);
    fields("inPieces", &ShapeMesh::_isInPieces);
}

void ShapeMesh::AfterRead() {
    // The highest vertex must be known before Build, which measures the sway against it. That
    // takes one more pass over the shapes.
    if (_sway > 0)
        for (const vec3& position : BuildShapes(_shapes).positions) _height = std::max(_height, position.y);
    SetAuthored(Build(0));
}

std::vector<MeshPiece> ShapeMesh::GetPieces() {
    if (!_isInPieces) return Mesh::GetPieces();
    // Builds what is missing, so later calls give the same meshes again. This mesh owns them, and
    // their addresses stay valid while the list grows.
    for (size_t i = _pieces.size(); i < _shapes.size(); ++i) {
        ShapeMesh& piece = *_pieces.emplace_back(std::make_unique<ShapeMesh>());
        piece._shapes = {_shapes[i]};
        piece._sway = _sway;
        // Takes the height of the whole, or a low piece would sway as much at its top as the
        // highest one and come apart from its neighbours.
        piece._height = _height;
        piece.SetAuthored(piece.Build(0));
    }
    std::vector<MeshPiece> pieces;
    for (const auto& piece : _pieces) pieces.push_back({piece.get()});
    return pieces;
}

MeshData ShapeMesh::Build(float tolerance) const {
    MeshData mesh = BuildShapes(_shapes, tolerance);
    if (_height <= 0) return mesh;
    mesh.uv2.resize(mesh.positions.size(), vec2(0));
    for (size_t i = 0; i < mesh.positions.size(); ++i) {
        const float share = Clamp01(mesh.positions[i].y / _height);
        // Grows with the square, so that the foot stands still and half the height gets a quarter
        // of the sway. It is added to what a placed mesh brings along; y, the flutter, is left
        // alone.
        mesh.uv2[i].x += _sway * share * share;
    }
    return mesh;
}

std::vector<MeshLevel> ShapeMesh::BuildLevels() const {
    constexpr float FinestError = 0.001f, CoarsestError = 2, ErrorRatio = 1.6f;  // metres, and from level to level
    std::vector<MeshLevel> levels;
    // The pieces get levels of their own.
    if (_isInPieces) return levels;
    size_t triangles = GetData().CountTriangles();
    for (float error = FinestError; error < CoarsestError && triangles > 0; error *= ErrorRatio) {
        MeshData data = Build(error);
        // Compares with the last level that was kept, so small savings add up: after 1000
        // triangles, 800 are skipped and 700 at a greater error are kept.
        if (data.CountTriangles() > triangles * WorthALevel) continue;
        triangles = data.CountTriangles();
        // Shapes that are too small leave no submesh behind, but a level needs as many lists as
        // the mesh has materials.
        data.submeshes.resize(GetData().submeshes.size());
        levels.push_back({error, std::make_unique<Mesh>(std::move(data))});
    }
    return levels;
}

MeshData BuildShapes(const std::vector<MeshShape>& shapes, float tolerance) {
    MeshData mesh;
    // The shapes are in the mesh's space already and have chosen their submesh, so nothing is
    // moved here. Shapes without a second uv get zeros beside one that has it, and so stand still.
    for (const MeshShape& shape : shapes) mesh.Append(shape.Build(tolerance), mat4(1));
    return mesh;
}

}  // namespace engine
