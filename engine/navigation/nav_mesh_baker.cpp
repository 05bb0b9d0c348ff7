/*
 * Turns colliders into a Detour navigation mesh by way of Recast. Geometry gathers their triangles
 * in world space, and upright boxes also as solids. Baker then runs three stages, each fed by the
 * one before: FindWalkableCells rasterises the triangles and fills `_cells`, MakePolygons makes
 * `_polygons` and `_heights` of them, and MakeMesh packs both for Detour. A failed step throws,
 * while geometry without walkable ground gives a null mesh.
 */
#include "engine/navigation/nav_mesh_baker.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>

#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh.h"
#include "engine/scene/scene_object.h"

namespace engine {

void NavMeshSettings::Describe(Fields<NavMeshSettings>& fields) {
    FIELDS(agentRadius, agentHeight, stepHeight, steepestSlope, cellSize, smallestArea);
}

void BakedNavMeshDeleter::operator()(dtNavMesh* mesh) const { dtFreeNavMesh(mesh); }

namespace {

constexpr float CellHeight = 0.02f;  // metres; the mesh lies at most two cells above the ground
constexpr int CornersPerPolygon = DT_VERTS_PER_POLYGON;

// Recast's objects must go back through their matching free function, also when Require throws
// halfway.
template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

void Require(bool hasWorked, const char* step) {
    if (!hasWorked) throw std::runtime_error(std::string("the navigation mesh can't be baked: ") + step + " failed");
}

// The surfaces of the colliders, in the world.
struct Geometry {
    // The baker sees only surfaces, so it would take the ground inside an upright box for a room.
    struct Solid {
        // The lower corners in order around the box; the height of the first counts as the bottom.
        std::array<vec3, 4> footprint;
        float top;
    };

    std::vector<vec3> vertices;
    std::vector<int> indices;  // three for each triangle
    std::vector<Solid> solids;
    Bounds bounds;

    void AddTriangles(std::span<const vec3> points, std::span<const uint32_t> corners, const mat4& toWorld) {
        // The offset is taken before the new points are added: after 8 vertices, corner 2 becomes
        // index 10.
        for (const uint32_t corner : corners) indices.push_back(static_cast<int>(vertices.size() + corner));
        for (const vec3& point : points) bounds.Include(vertices.emplace_back(toWorld * vec4(point, 1)));
    }

    // The triangles are wound to face outward. Recast knows ground by a normal that points up, so
    // with the other winding the top, which starts with 2, 6, 7, would not be walkable.
    void AddBox(const Bounds& box, const mat4& toWorld) {
        // The bits 0, 1 and 2 of a corner's number say whether it has the greater x, y and z.
        static constexpr uint32_t Faces[] = {2, 6, 7, 2, 7, 3, 0, 1, 5, 0, 5, 4, 0, 2, 3, 0, 3, 1,
                                             4, 5, 7, 4, 7, 6, 0, 4, 6, 0, 6, 2, 1, 3, 7, 1, 7, 5};
        std::array<vec3, 8> corners;
        for (int i = 0; i < 8; ++i) corners[i] = glm::mix(box.min, box.max, glm::bvec3(i & 1, i & 2, i & 4));
        AddTriangles(corners, Faces, toWorld);

        const vec3* placed = &vertices[vertices.size() - corners.size()];
        // Corners 0 and 2 differ only in the box's own y. The limit allows a tilt of about 2.5
        // degrees, and any turn about the vertical; a box that leans more gets no solid.
        const bool isUpright = Normalize(placed[2] - placed[0]).y > 0.999f;
        if (isUpright) solids.push_back({{placed[0], placed[1], placed[5], placed[4]}, placed[2].y});
    }

    // Boxes keep their rotation and meshes their triangles. Any other collider, and a mesh
    // collider without a mesh, is taken for its bounding box; an empty one adds nothing.
    void Add(const Collider& collider) {
        const mat4& toWorld = collider.GetTransform().GetMatrix();
        if (const auto* box = Cast<BoxCollider>(&collider)) {
            AddBox(Bounds::Around(box->GetCenter(), box->GetSize()), toWorld);
        } else if (const auto* surface = Cast<MeshCollider>(&collider); surface && surface->GetMesh()) {
            const MeshData& data = surface->GetMesh()->GetData();
            for (const auto& submesh : data.submeshes) AddTriangles(data.positions, submesh, toWorld);
        } else if (const Bounds around = collider.GetBounds(); !around.IsEmpty()) {
            AddBox(around, mat4(1));
        }
    }
};

class Baker {
public:
    Baker(const Geometry& geometry, const NavMeshSettings& settings) : _geometry(geometry), _settings(settings) {}

    BakedNavMesh Bake() {
        FindWalkableCells();
        MakePolygons();
        return _polygons->npolys > 0 ? MakeMesh() : nullptr;
    }

private:
    int ToCellsUp(float metres) const { return static_cast<int>(std::round(metres / CellHeight)); }
    // Rounds up, so that no less than the asked distance is kept: 0.4 m are 2 cells of 0.25 m.
    int ToCellsAcross(float metres) const { return static_cast<int>(std::ceil(metres / _settings.cellSize)); }

    void FindWalkableCells() {
        const int height = ToCellsUp(_settings.agentHeight), step = ToCellsUp(_settings.stepHeight);
        // Flat ground has bounds without height, so the field gets room below and above.
        const vec3 min = _geometry.bounds.min - WorldUp * CellHeight, max = _geometry.bounds.max + WorldUp;
        int columns = 0, rows = 0;
        rcCalcGridSize(&min.x, &max.x, _settings.cellSize, &columns, &rows);
        const Owned<rcHeightfield> field(rcAllocHeightfield(), rcFreeHeightField);
        Require(rcCreateHeightfield(&_context, *field, columns, rows, &min.x, &max.x, _settings.cellSize, CellHeight),
                "the height field");

        const float* vertices = &_geometry.vertices[0].x;
        const int vertexCount = static_cast<int>(_geometry.vertices.size());
        const int triangleCount = static_cast<int>(_geometry.indices.size() / 3);
        // Starts at 0, which means not walkable, and only triangles that aren't too steep are
        // marked. The steep ones are still rasterised, so they stand in the way.
        std::vector<unsigned char> areas(triangleCount);
        rcMarkWalkableTriangles(&_context, _settings.steepestSlope, vertices, vertexCount, _geometry.indices.data(),
                                triangleCount, areas.data());
        Require(rcRasterizeTriangles(&_context, vertices, vertexCount, _geometry.indices.data(), areas.data(),
                                     triangleCount, *field, step),
                "rasterising");
        // The order matters: this filter makes low obstacles on walkable ground walkable, such as
        // kerbs, and the next two take away ledges and places without headroom. Run after them, it
        // could bring back what they removed.
        rcFilterLowHangingWalkableObstacles(&_context, step, *field);
        rcFilterLedgeSpans(&_context, height, step, *field);
        rcFilterWalkableLowHeightSpans(&_context, height, *field);

        Require(rcBuildCompactHeightfield(&_context, height, step, *field, *_cells), "compacting");
        // Closes the ground inside the boxes but not their tops. With a step of 0.4 m, a box from
        // 0 to 2 m closes the heights from -0.4 to 1.6 m. This comes before eroding, so that the
        // agent's radius is kept from these places too.
        for (const auto& [footprint, top] : _geometry.solids)
            rcMarkConvexPolyArea(&_context, &footprint[0].x, static_cast<int>(footprint.size()),
                                 footprint[0].y - _settings.stepHeight, top - _settings.stepHeight, RC_NULL_AREA,
                                 *_cells);
        Require(rcErodeWalkableArea(&_context, ToCellsAcross(_settings.agentRadius), *_cells), "eroding");
    }

    void MakePolygons() {
        constexpr float OutlineError = 1.1f;  // cells
        constexpr float LongestEdge = 8;      // metres
        constexpr int MergedRegionCells = 400;
        constexpr float HeightSampleDistance = 1.5f, HeightError = 0.05f;  // metres
        // Turns square metres into cells: 2 square metres are 32 cells of 0.25 m.
        const int smallestRegion = static_cast<int>(_settings.smallestArea / (_settings.cellSize * _settings.cellSize));

        Require(rcBuildDistanceField(&_context, *_cells), "the distance field");
        Require(rcBuildRegions(&_context, *_cells, 0, smallestRegion, MergedRegionCells), "the regions");
        const Owned<rcContourSet> outlines(rcAllocContourSet(), rcFreeContourSet);
        Require(rcBuildContours(&_context, *_cells, OutlineError, ToCellsAcross(LongestEdge), *outlines),
                "the outlines");
        // Nothing walkable is left. The polygon count stays 0, and Bake returns no mesh.
        if (outlines->nconts == 0) return;
        Require(rcBuildPolyMesh(&_context, *outlines, CornersPerPolygon, *_polygons), "the polygons");
        // Adds height points where the flat polygons would be more than `HeightError` off the
        // surface.
        Require(rcBuildPolyMeshDetail(&_context, *_polygons, *_cells, HeightSampleDistance, HeightError, *_heights),
                "the heights");
    }

    BakedNavMesh MakeMesh() {
        std::fill_n(_polygons->flags, _polygons->npolys, 1);  // Searches pass over polygons without a flag.
        dtNavMeshCreateParams parameters{};
        parameters.verts = _polygons->verts;
        parameters.vertCount = _polygons->nverts;
        parameters.polys = _polygons->polys;
        parameters.polyFlags = _polygons->flags;
        parameters.polyAreas = _polygons->areas;
        parameters.polyCount = _polygons->npolys;
        parameters.nvp = _polygons->nvp;
        parameters.detailMeshes = _heights->meshes;
        parameters.detailVerts = _heights->verts;
        parameters.detailVertsCount = _heights->nverts;
        parameters.detailTris = _heights->tris;
        parameters.detailTriCount = _heights->ntris;
        rcVcopy(parameters.bmin, _polygons->bmin);
        rcVcopy(parameters.bmax, _polygons->bmax);
        // Detour takes the agent's sizes in metres, while Recast got them in cells. The vertices
        // are counted in cells, so `cs` and `ch` must be those of the height field.
        parameters.walkableHeight = _settings.agentHeight;
        parameters.walkableRadius = _settings.agentRadius;
        parameters.walkableClimb = _settings.stepHeight;
        parameters.cs = _settings.cellSize;
        parameters.ch = CellHeight;
        parameters.buildBvTree = true;

        unsigned char* data = nullptr;
        int size = 0;
        Require(dtCreateNavMeshData(&parameters, &data, &size), "packing");
        BakedNavMesh mesh(dtAllocNavMesh());
        // With this flag the mesh frees the data, but only once it has taken it over. After a
        // failure the data is freed here, before Require throws.
        const bool ownsData = dtStatusSucceed(mesh->init(data, size, DT_TILE_FREE_DATA));
        if (!ownsData) dtFree(data);
        Require(ownsData, "loading");
        return mesh;
    }

    const Geometry& _geometry;
    const NavMeshSettings& _settings;
    rcContext _context{false};
    const Owned<rcCompactHeightfield> _cells{rcAllocCompactHeightfield(), rcFreeCompactHeightfield};
    const Owned<rcPolyMesh> _polygons{rcAllocPolyMesh(), rcFreePolyMesh};
    const Owned<rcPolyMeshDetail> _heights{rcAllocPolyMeshDetail(), rcFreePolyMeshDetail};
};

}  // namespace

// Without triangles it returns before a Baker exists, because FindWalkableCells reads the first
// vertex unchecked.
BakedNavMesh BakeNavMesh(std::span<Collider* const> colliders, const NavMeshSettings& settings) {
    Geometry geometry;
    for (const Collider* collider : colliders) geometry.Add(*collider);
    return geometry.indices.empty() ? nullptr : Baker(geometry, settings).Bake();
}

}  // namespace engine
