// How a cut-out wall makes its mesh: cell by cell, without common vertices.
#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/walls/procedural_cutout_wall.h"

namespace game {

// The cells of the wall and the vertices between them. Both count from the lower left.
struct ProceduralCutoutWall::Grid {
    int segX, segY;              // cells along the wall and upwards
    std::vector<vec3> vertices;  // (segX + 1) * (segY + 1), row by row
    std::vector<vec2> uvs;       // of the vertices
    std::vector<uint8_t> solid;  // segX * segY, row by row: 1 for a cell that stands

    int GetIndex(int x, int y) const { return y * (segX + 1) + x; }
    const vec3& GetVertex(int x, int y) const { return vertices[GetIndex(x, y)]; }
    bool IsInside(int x, int y) const { return x >= 0 && y >= 0 && x < segX && y < segY; }
    // A cell outside the grid counts as not standing, so the outermost cells get sides and shadow
    // padding without a case of their own. IsInside has to come first, as x = -1 would otherwise
    // read the last cell of the row below.
    bool IsSolid(int x, int y) const { return IsInside(x, y) && solid[y * segX + x]; }
};

namespace {

// Rounds to whole cells and gives at least one, also for a length or density of zero or a product
// that isn't finite: 10 m at 4 per metre make 40 cells, 0.1 m makes 1.
int CountCells(float length, float density) {
    const float count = std::nearbyint(length * density);
    return std::isfinite(count) ? std::max(1, static_cast<int>(count)) : 1;
}

// The corners run as in the letter Z, from whichever side: the quad is seen from where its normal points.
void AddQuad(MeshData& mesh, std::vector<uint32_t>& triangles, const vec3 (&corners)[4], const vec3& normal,
             const vec2 (&uvs)[4]) {
    const auto first = static_cast<uint32_t>(mesh.positions.size());
    mesh.positions.insert(mesh.positions.end(), std::begin(corners), std::end(corners));
    mesh.uv.insert(mesh.uv.end(), std::begin(uvs), std::end(uvs));
    // This is the normal of the triangle 0, 2, 1. If it points against the wanted normal, corners
    // 1 and 2 swap places in both triangles, so callers need not care about winding. For corners
    // (0,0), (1,0), (0,1), (1,1) and the normal +z it is -z, so the indices run 0, 1, 2 and 2, 1,
    // 3.
    const vec3 front = glm::cross(corners[2] - corners[0], corners[1] - corners[0]);
    const bool isFront = glm::dot(front, normal) >= 0;
    const uint32_t a = first + (isFront ? 2 : 1), b = first + (isFront ? 1 : 2);
    triangles.insert(triangles.end(), {first, a, b, b, a, first + 3});
}

void BuildBoxSegment(MeshData& mesh, std::vector<uint32_t>& triangles, const vec3& min, const vec3& max) {
    struct Face {
        int corners[4];  // the sum of 1 for the greater x, 2 for the greater y, and 4 for the greater z
        vec3 normal;
        int across, up;  // the axes of the texture
    };
    static constexpr Face Faces[] = {
        {{4, 5, 6, 7}, {0, 0, 1}, 0, 1},  {{1, 0, 3, 2}, {0, 0, -1}, 0, 1}, {{6, 7, 2, 3}, {0, 1, 0}, 0, 2},
        {{0, 1, 4, 5}, {0, -1, 0}, 0, 2}, {{0, 4, 2, 6}, {-1, 0, 0}, 2, 1}, {{5, 1, 7, 3}, {1, 0, 0}, 2, 1},
    };
    const auto getCorner = [&](int corner) {
        return vec3(corner & 1 ? max.x : min.x, corner & 2 ? max.y : min.y, corner & 4 ? max.z : min.z);
    };
    for (const auto& [c, normal, across, up] : Faces) {
        const vec2 size((max - min)[across], (max - min)[up]);
        AddQuad(mesh, triangles, {getCorner(c[0]), getCorner(c[1]), getCorner(c[2]), getCorner(c[3])}, normal,
                {{0, 0}, {size.x, 0}, {0, size.y}, size});
    }
}

}  // namespace

void ProceduralCutoutWall::GenerateWall() {
    ClearDecorators(GetObject());
    MeshData& mesh = _mesh.Edit();
    mesh.Clear();
    Grid grid = MakeGrid();
    if (smoothEdges) SmoothHoleBoundaries(grid);

    // Trims and shadow are gathered apart, while AddCells and AddSides fill submeshes[0]. An empty
    // list gets no submesh, and the order below, trims before shadow, has to match that of
    // UpdateMaterialsList, or the pieces would show the wrong material.
    Triangles trims, shadow;
    const std::vector<Edge> edges = AddCells(grid, mesh);
    AddSides(edges, mesh);
    AddTrims(grid, mesh, trims);
    if (enableFakeShadow) AddShadow(grid, mesh, shadow);
    const bool hasTrim = !trims.empty(), hasShadow = !shadow.empty();
    if (hasTrim) mesh.submeshes.push_back(std::move(trims));
    if (hasShadow) mesh.submeshes.push_back(std::move(shadow));
    UpdateMaterialsList(hasTrim, hasShadow);
    mesh.RecalculateNormals();

    if (_meshRenderer) _meshRenderer->SetMesh(&_mesh);
    // The renderer is looked up in OnCreate alone, the collider again here, so one that was added
    // later still gets the mesh.
    if (!_meshCollider) _meshCollider = GetComponent<MeshCollider>();
    if (_meshCollider) _meshCollider->SetMesh(&_mesh);
    SpawnEdgeDecorators(GetObject(), edgeMeshSlots, edges, density);
    // Counted last, so that whoever sees the new number finds the mesh, collider and decorators
    // already replaced.
    ++_meshGenerationVersion;
}

ProceduralCutoutWall::Grid ProceduralCutoutWall::MakeGrid() const {
    Grid grid{CountCells(width, density), CountCells(height, density), {}, {}, {}};
    // The cells are stretched to fill the wall exactly: 1.1 m at 4 per metre rounds to 4 cells of
    // 0.275 m.
    const vec2 cell = vec2(width, height) / vec2(grid.segX, grid.segY), middle(width / 2, 0);
    for (int y = 0; y <= grid.segY; ++y)
        for (int x = 0; x <= grid.segX; ++x) {
            grid.uvs.push_back(vec2(x, y) * cell);
            grid.vertices.emplace_back(grid.uvs.back() - middle, 0);
        }
    // The middle of a cell decides for the whole of it. In a wall 10 m wide with cells of 0.25 m,
    // the first one is tested at (-4.875, 0.125).
    for (int y = 0; y < grid.segY; ++y)
        for (int x = 0; x < grid.segX; ++x) grid.solid.push_back(!IsPointMasked((vec2(x, y) + 0.5f) * cell - middle));
    return grid;
}

// Only holes are rounded: the outline of the whole wall stays.
void ProceduralCutoutWall::SmoothHoleBoundaries(Grid& grid) const {
    std::map<int, std::set<int>> links;  // from each vertex on the border of a hole to the next ones
    const auto addBoundaryLink = [&](int a, int b) {
        links[a].insert(b);
        links[b].insert(a);
    };
    for (int y = 0; y < grid.segY; ++y)
        for (int x = 0; x < grid.segX; ++x) {
            if (!grid.IsSolid(x, y)) continue;
            const auto isHole = [&](int nextX, int nextY) {
                return grid.IsInside(nextX, nextY) && !grid.IsSolid(nextX, nextY);
            };
            const int a = grid.GetIndex(x, y), b = a + 1, c = grid.GetIndex(x, y + 1), d = c + 1;
            if (isHole(x, y - 1)) addBoundaryLink(a, b);
            if (isHole(x + 1, y)) addBoundaryLink(b, d);
            if (isHole(x, y + 1)) addBoundaryLink(d, c);
            if (isHole(x - 1, y)) addBoundaryLink(c, a);
        }

    // No vertex leaves its place by more than 0.22 of the shorter cell side, all passes together,
    // so neighbouring vertices can't pass each other. With cells of 0.25 m that is 0.055 m.
    const float farthest = 0.22f * std::min(width / grid.segX, height / grid.segY);
    const float strength = Clamp01(smoothingStrength);
    const std::vector<vec3> start = grid.vertices;
    for (int pass = 0; pass < std::clamp(smoothingIterations, 1, 4); ++pass) {
        // Each pass reads the positions of the last one and writes to a copy, so the order of the
        // vertices doesn't matter.
        std::vector<vec3> moved = grid.vertices;
        for (const auto& [vertex, neighbours] : links) {
            const int x = vertex % (grid.segX + 1), y = vertex / (grid.segX + 1);
            const bool isAtBorder = x == 0 || y == 0 || x == grid.segX || y == grid.segY;
            // Where two holes touch only at a corner, the vertex has four neighbours and no single
            // line to follow, so it stays.
            if (isAtBorder || neighbours.size() != 2) continue;
            const vec3 target = (grid.vertices[*neighbours.begin()] + grid.vertices[*neighbours.rbegin()]) * 0.5f;
            // The offset counts from the place before the first pass. A corner with neighbours
            // 0.25 m to the right and 0.25 m above aims at (0.125, 0.125); strength 0.65 gives
            // (0.081, 0.081), 0.115 m long, which is cut to 0.055 m.
            const vec3 offset = glm::mix(grid.vertices[vertex], target, strength) - start[vertex];
            const float length = glm::length(offset);
            moved[vertex] = start[vertex] + (length > farthest ? offset * (farthest / length) : offset);
        }
        grid.vertices = std::move(moved);
    }
}

// Adds the front and the back, and returns where they need a side between them.
std::vector<Edge> ProceduralCutoutWall::AddCells(const Grid& grid, MeshData& mesh) const {
    const vec3 half(0, 0, thickness / 2);
    std::vector<Edge> edges;
    for (int y = 0; y < grid.segY; ++y)
        for (int x = 0; x < grid.segX; ++x) {
            if (!grid.IsSolid(x, y)) continue;
            const int lower = grid.GetIndex(x, y), upper = grid.GetIndex(x, y + 1);
            const vec3 &a = grid.vertices[lower], &b = grid.vertices[lower + 1], &c = grid.vertices[upper],
                       &d = grid.vertices[upper + 1];
            const vec2 &uvA = grid.uvs[lower], &uvB = grid.uvs[lower + 1], &uvC = grid.uvs[upper],
                       &uvD = grid.uvs[upper + 1];
            AddQuad(mesh, mesh.submeshes[0], {a + half, b + half, c + half, d + half}, WorldForward,
                    {uvA, uvB, uvC, uvD});
            // The back starts at b, so that its corners keep the Z order as seen from behind; each
            // uv stays with its vertex.
            AddQuad(mesh, mesh.submeshes[0], {b - half, a - half, d - half, c - half}, -WorldForward,
                    {uvB, uvA, uvD, uvC});

            // With x to the right and y up, the four edges run counterclockwise round the cell,
            // which lies to their left. Keep that direction: AddSides gets nothing but the edge to
            // take the normal from.
            const auto checkAndAddEdge = [&](int nextX, int nextY, const vec3& from, const vec3& to) {
                if (!grid.IsSolid(nextX, nextY)) edges.push_back({from, to});
            };
            checkAndAddEdge(x, y - 1, a, b);
            checkAndAddEdge(x + 1, y, b, d);
            checkAndAddEdge(x, y + 1, d, c);
            checkAndAddEdge(x - 1, y, c, a);
        }
    return edges;
}

void ProceduralCutoutWall::AddSides(const std::vector<Edge>& edges, MeshData& mesh) const {
    const vec3 half(0, 0, thickness / 2);
    for (const Edge& edge : edges) {
        const float length = glm::distance(edge.v0, edge.v1);
        AddQuad(mesh, mesh.submeshes[0], {edge.v0 - half, edge.v1 - half, edge.v0 + half, edge.v1 + half},
                edge.GetNormal(), {{0, 0}, {length, 0}, {0, thickness}, {length, thickness}});
    }
}

void ProceduralCutoutWall::AddTrims(const Grid& grid, MeshData& mesh, Triangles& triangles) const {
    constexpr float Overlap = 0.002f;  // metres, so that the surfaces of wall and trim don't fight
    const float depth = thickness / 2 + trimDepthOutset;
    const auto addBox = [&](float left, float right, float bottom, float top) {
        BuildBoxSegment(mesh, triangles, {left - trimWidthPadding, bottom, -depth},
                        {right + trimWidthPadding, top, depth});
    };

    if (trimMode == TrimMode::BottomOnly || trimMode == TrimMode::Both) {
        // The foot has to start below the shadow strip where that lies under the ground: with the
        // defaults at -0.01 - 0.01 = -0.02.
        const float ground = enableFakeShadow ? std::min(shadowYOffset, 0.f) : 0;
        for (int x = 0; x < grid.segX; ++x)
            if (grid.IsSolid(x, 0))
                addBox(grid.GetVertex(x, 0).x, grid.GetVertex(x + 1, 0).x, ground - std::max(bottomTrimSink, Overlap),
                       std::min(bottomTrimHeight, height));
    }
    if (trimMode == TrimMode::TopOnly || trimMode == TrimMode::Both) {
        // Only columns that reach the top row get a beam. At 4 m with 16 rows the limit is 3.875
        // m, and a column one cell short ends at 3.75 m, or at most 0.055 m higher after
        // smoothing.
        const float lowest = height - 0.5f * height / grid.segY;
        for (int x = 0; x < grid.segX; ++x) {
            int y = grid.segY;  // above the highest cell that stands
            while (y > 0 && !grid.IsSolid(x, y - 1)) --y;
            const vec3 &left = grid.GetVertex(x, y), &right = grid.GetVertex(x + 1, y);
            if (y > 0 && std::max(left.y, right.y) >= lowest)
                addBox(left.x, right.x, left.y - topTrimHeight, left.y + Overlap);
        }
    }
}

void ProceduralCutoutWall::AddShadow(const Grid& grid, MeshData& mesh, Triangles& triangles) const {
    const float depth = thickness / 2 + shadowPadding;
    for (int x = 0; x < grid.segX; ++x) {
        if (!grid.IsSolid(x, 0)) continue;
        // The padding goes only where the next cell doesn't stand, so the strips of neighbouring
        // cells meet edge to edge.
        const float left = grid.GetVertex(x, 0).x - (grid.IsSolid(x - 1, 0) ? 0 : shadowPaddingX);
        const float right = grid.GetVertex(x + 1, 0).x + (grid.IsSolid(x + 1, 0) ? 0 : shadowPaddingX);
        // u runs over the whole wall, so the strips continue one picture: from -5.5 to 5.5 m on a
        // wall of 10 m it goes from -0.05 to 1.05.
        const float u0 = left / width + 0.5f, u1 = right / width + 0.5f;
        AddQuad(mesh, triangles,
                {{left, shadowYOffset, -depth},
                 {right, shadowYOffset, -depth},
                 {left, shadowYOffset, depth},
                 {right, shadowYOffset, depth}},
                WorldUp, {{u0, 0}, {u1, 0}, {u0, 1}, {u1, 1}});
    }
}

void ProceduralCutoutWall::UpdateMaterialsList(bool hasTrim, bool hasShadow) {
    if (!_meshRenderer) return;
    // The first material belongs to submeshes[0]. It is read back from the renderer, since the
    // list is replaced as a whole.
    std::vector<Ref<Material>> materials{_meshRenderer->GetSharedMaterial()};
    if (hasTrim) materials.push_back(trimMaterial);
    if (hasShadow) materials.push_back(shadowMaterial);
    _meshRenderer->SetSharedMaterials(std::move(materials));
}

}  // namespace game
