/*
 * Builds the ground from a list of areas. AfterRead lays a grid of uneven lines, takes each
 * vertex's height from GetHeight, computes normals and then colours; PlaceThings scatters meshes
 * and darkens the ground beneath them, so it must run before the data goes to SetAuthored.
 * GetPieces cuts the stored grid into tiles when first asked and returns them with the things.
 * Vertices stay in rows along x, `_columns` to a row, and the index arithmetic relies on it.
 */
#include "engine/render/land_mesh.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/random.h"
#include "engine/base/register.h"

namespace engine {

namespace {

constexpr size_t TileCells = 8;  // each way

void ConnectGrid(MeshData& grid, uint32_t columns) {
    const uint32_t rows = uint32_t(grid.positions.size()) / columns;
    for (uint32_t z = 0; z + 1 < rows; ++z)
        for (uint32_t x = 0; x + 1 < columns; ++x) {
            // With 3 columns the first cell has a = 0, b = 3, c = 4 and d = 1, giving the
            // triangles 0, 3, 4 and 0, 4, 1. This winding faces up as long as x and z increase.
            const uint32_t a = z * columns + x, b = a + columns, c = b + 1, d = a + 1;
            for (const uint32_t corner : {a, b, c, a, c, d}) grid.submeshes[0].push_back(corner);
        }
}

}  // namespace

void LandArea::Describe(Fields<LandArea>& fields) {
    FIELDS(at, size, soft, ragged, rough, grain, raise, level, color, room);
}
void LandThings::Describe(Fields<LandThings>& fields) {
    FIELDS(mesh, count, at, size, scale, steepest, shade, submesh);
}

REGISTER(LandMesh)
void LandMesh::Describe(Fields<LandMesh>& fields) {
    fields("from", &LandMesh::_from);
    fields("to", &LandMesh::_to);
    fields("fine", &LandMesh::_fine);
    fields("step", &LandMesh::_step);
    fields("steepColor", &LandMesh::_steepColor);
    fields("highColor", &LandMesh::_highColor);
    fields("highFrom", &LandMesh::_highFrom);
    fields("areas", &LandMesh::_areas);
    fields("things", &LandMesh::_things);
}

float LandArea::GetWeight(const vec2& point) const {
    vec2 place = point - at;
    const vec2 beyond = glm::max(glm::abs(place) - ragged, 0.f);  // as near as the ragged border may bring it
    if (glm::length(beyond * 2.f / size) > 1) return 0;
    if (ragged > 0) {
        const vec2 bump = point / (ragged * 3);
        place += ragged * (vec2(GradientNoise(bump.x, bump.y), GradientNoise(bump.y + 7, bump.x)) * 2.f - 1.f);
    }
    // 1 in the centre, 0 on the border, negative outside. With a size of 20, a point 7.5 from the
    // centre gets 0.25; a `soft` of 0.5 turns that into a weight of one half.
    const float inwards = 1 - glm::length(place * 2.f / size);
    return soft > 0 ? SmoothStep(inwards / soft) : inwards >= 0;
}

float LandMesh::GetHeight(const vec2& point) const {
    float height = 0;
    for (const LandArea& area : _areas) {
        const float weight = area.GetWeight(point);
        if (weight <= 0) continue;
        height += area.raise * weight;
        if (area.rough > 0) {
            const vec2 place = point / area.grain;
            const float bumps = GradientNoise(place.x, place.y) - 0.5f +
                                0.4f * (GradientNoise(place.x * 2.7f + 9, place.y * 2.7f) - 0.5f);
            height += area.rough * bumps * weight;
        }
        // The order of the areas matters: this pulls everything gathered so far towards the level,
        // while later areas add on top. A height of 6, a level of 2 and a weight of 0.5 give 4.
        if (area.level) height = Lerp(height, *area.level, weight);
    }
    return height;
}

// Where the ground is cut along x or z: the farther from the fine places, the more coarsely.
std::vector<float> LandMesh::GetLines(int axis) const {
    std::vector<float> lines;
    float place = _from[axis];
    while (place < _to[axis]) {
        lines.push_back(place);
        float distance = std::numeric_limits<float>::infinity();
        for (const vec2& fine : _fine) distance = std::min(distance, std::abs(place - fine[axis]));
        // At 100 m from the nearest fine place the next line is 9 m on. `_step` must be above
        // zero, or the loop would stand still on a fine place. With no fine places just the two
        // ends remain.
        place += std::max(distance * 0.09f, _step);
    }
    lines.push_back(_to[axis]);
    return lines;
}

void LandMesh::AfterRead() {
    const std::vector<float> xs = GetLines(0), zs = GetLines(1);
    MeshData ground;
    for (const float z : zs)
        for (const float x : xs) ground.positions.push_back({x, GetHeight({x, z}), z});
    _columns = xs.size();
    ConnectGrid(ground, uint32_t(_columns));
    ground.RecalculateNormals();

    for (size_t i = 0; i < ground.positions.size(); ++i) {
        const vec2 point(ground.positions[i].x, ground.positions[i].z);
        Color color = Color::White;
        for (const LandArea& area : _areas)
            if (area.color.a > 0) color = Lerp(color, area.color, area.color.a * area.GetWeight(point));
        // 0 up to a slope of about 22 degrees and 1 from about 41. It is blended in last, so the
        // steep colour covers the others.
        const float steepness = InverseLerp(0.93f, 0.75f, ground.normals[i].y);
        const float bumps = 40 * (GradientNoise(point.x / 50, point.y / 50) - 0.5f);
        color = Lerp(color, _highColor, InverseLerp(0, 10, ground.positions[i].y + bumps - _highFrom));
        ground.colors.push_back(Lerp(color, _steepColor, steepness).WithAlpha(1));
    }

    _placedThings.clear();
    _tiles.clear();
    for (size_t i = 0; i < _things.size(); ++i) PlaceThings(_things[i], i, ground);
    SetAuthored(std::move(ground));
}

std::vector<MeshPiece> LandMesh::GetPieces() {
    if (_tiles.empty())
        for (size_t row = 0; row + 1 < GetData().positions.size() / _columns; row += TileCells)
            for (size_t column = 0; column + 1 < _columns; column += TileCells)
                _tiles.emplace_back(std::make_unique<Mesh>(CutTile(column, row)))->AllowLevels();
    std::vector<MeshPiece> pieces = _placedThings;
    for (const auto& tile : _tiles) pieces.push_back({tile.get()});
    return pieces;
}

MeshData LandMesh::CutTile(size_t firstColumn, size_t firstRow) const {
    const MeshData& ground = GetData();
    // One vertex more than cells, so that neighbouring tiles share their edge; the last tile takes
    // what is left. Normals are copied, not computed anew for each tile, so the light shows no
    // seam.
    const size_t columns = std::min(TileCells + 1, _columns - firstColumn);
    const size_t rows = std::min(TileCells + 1, ground.positions.size() / _columns - firstRow);
    MeshData tile;
    for (size_t row = firstRow; row < firstRow + rows; ++row)
        for (size_t column = firstColumn; column < firstColumn + columns; ++column) {
            const size_t vertex = row * _columns + column;
            tile.positions.push_back(ground.positions[vertex]);
            tile.normals.push_back(ground.normals[vertex]);
            tile.colors.push_back(ground.colors[vertex]);
        }
    ConnectGrid(tile, uint32_t(columns));
    return tile;
}

void LandMesh::PlaceThings(const LandThings& things, uint64_t number, MeshData& ground) {
    if (!things.mesh) return;
    RandomStream random(1, number);
    const vec3 size = things.mesh->GetBounds().Size();
    const float radius = glm::length(vec2(size.x, size.z)) * 0.45f;
    for (int i = 0; i < things.count; ++i) {
        // All random numbers are drawn before the place is judged, so a rejected thing doesn't
        // shift those after it. It isn't replaced either, which makes `count` an upper limit.
        const vec2 point = things.at + things.size * vec2(random.Range(-0.5f, 0.5f), random.Range(-0.5f, 0.5f));
        const float scale = random.Range(things.scale.x, things.scale.y), turn = random.Range(0.f, 360.f);
        const float height = GetHeight(point);
        // Height differences over 1 m, so their length compares directly with a tangent: 45
        // degrees allow 1.
        const vec2 slope(GetHeight(point + vec2(1, 0)) - height, GetHeight(point + vec2(0, 1)) - height);
        bool fits = glm::length(slope) <= std::tan(glm::radians(things.steepest));
        for (const LandArea& area : _areas)
            fits &= !area.room || *area.room >= size.y * scale || area.GetWeight(point) <= 0;
        if (!fits) continue;

        mat4 place = glm::translate(mat4(1), {point.x, height, point.y});
        place = glm::rotate(place, glm::radians(turn), WorldUp);
        _placedThings.push_back({things.mesh.Get(), glm::scale(place, vec3(scale)), things.submesh});

        for (size_t v = 0; v < ground.positions.size(); ++v) {
            // A row shares its z, so this skips from a row's first vertex or not at all, and the
            // loop's own increment completes the jump to the next row.
            if (std::abs(ground.positions[v].z - point.y) > radius * scale) {
                v += _columns - 1;  // none of this row
                continue;
            }
            const float distance = glm::distance(point, vec2(ground.positions[v].x, ground.positions[v].z));
            const float dark = things.shade * SmoothStep(1 - distance / (radius * scale));
            if (dark <= 0) continue;
            const Color color = ground.colors[v];
            ground.colors[v] = Color{color.r * (1 - dark), color.g * (1 - dark), color.b * (1 - dark), 1};
        }
    }
}

}  // namespace engine
