/*
 * Turns the holes of a wall into a flat mesh and keeps the list of enabled sources. ApertureMesh
 * compares the wall's version and cell counts with those of the last build, and calls Rebuild when
 * they differ. Rebuild samples the wall into an ApertureGrid, which sorts out holes open to the
 * edge, and then emits a square for each cell that counts as aperture.
 */
#include "game/samples/light_through_wall/wall_god_rays_source.h"

#include <algorithm>
#include <cmath>

#include "engine/base/register.h"
#include "engine/scene/scenes.h"
#include "game/walls/procedural_cutout_wall.h"

namespace game {

namespace {

// A wall cut into cells. As in the wall's own space, x runs from its middle and y up from its foot.
class ApertureGrid {
public:
    ApertureGrid(const ProceduralCutoutWall& wall, int columns, int rows)
        : _size(wall.GetSize()), _count(columns, rows), _cells(size_t(columns) * rows, Cell::Solid) {
        // Each cell is tested at its centre, hence the 0.5. Every hole counts as enclosed at
        // first, until OpenFromTheEdge removes those that reach the border.
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < columns; ++column)
                if (wall.IsPointMasked(ToWall(vec2(column, row) + 0.5f))) _cells[Index({column, row})] = Cell::Enclosed;
        OpenFromTheEdge();
    }

    // For a wall 4 by 3 metres in 40 by 30 cells, corner (0, 0) maps to (-2, 0) and corner (40,
    // 30) to (2, 3).
    vec2 ToWall(const vec2& corner) const { return (corner / vec2(_count) - vec2(0.5f, 0)) * _size; }

    bool IsAperture(const glm::ivec2& cell) const {
        if (_cells[Index(cell)] != Cell::Solid) return IsEnclosed(cell);
        // A solid cell counts if one of its four neighbours is enclosed, which forms the rim. A
        // diagonal neighbour isn't enough.
        return std::ranges::any_of(Neighbours, [&](const glm::ivec2& step) { return IsEnclosed(cell + step); });
    }

private:
    enum class Cell : uint8_t { Solid, Enclosed, Open };
    static constexpr glm::ivec2 Neighbours[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};

    size_t Index(const glm::ivec2& cell) const { return size_t(cell.y) * _count.x + cell.x; }
    bool IsEnclosed(const glm::ivec2& cell) const {
        // Callers pass neighbours of border cells, so a cell outside the grid must answer false
        // before it is indexed.
        const bool isInside = cell.x >= 0 && cell.y >= 0 && cell.x < _count.x && cell.y < _count.y;
        return isInside && _cells[Index(cell)] == Cell::Enclosed;
    }

    // This flood fill starts from the enclosed cells on the four borders. A cell is marked as it
    // enters the queue, so it enters only once and the loop ends. The queue grows during the walk,
    // so it is read by index and not by iterator.
    void OpenFromTheEdge() {
        std::vector<glm::ivec2> queue;
        const auto open = [&](const glm::ivec2& cell) {
            if (!IsEnclosed(cell)) return;
            _cells[Index(cell)] = Cell::Open;
            queue.push_back(cell);
        };
        for (int column = 0; column < _count.x; ++column)
            for (const int row : {0, _count.y - 1}) open({column, row});
        for (int row = 0; row < _count.y; ++row)
            for (const int column : {0, _count.x - 1}) open({column, row});
        for (size_t next = 0; next < queue.size(); ++next)
            for (const glm::ivec2& step : Neighbours) open(queue[next] + step);
    }

    vec2 _size;
    glm::ivec2 _count;
    std::vector<Cell> _cells;
};

}  // namespace

REGISTER(WallGodRaysSource)
void WallGodRaysSource::Describe(Fields<WallGodRaysSource>& fields) { FIELDS(wall, meshFilter); }

std::vector<WallGodRaysSource*> WallGodRaysSource::Active() {
    std::vector<WallGodRaysSource*> sources = Scenes::Current().FindComponents<WallGodRaysSource>();
    std::erase_if(sources, [](const WallGodRaysSource* source) { return source->_placeInActive == 0; });
    std::ranges::sort(sources, {}, &WallGodRaysSource::_placeInActive);
    return sources;
}

void WallGodRaysSource::OnEnable() {
    if (!wall) wall = GetComponent<ProceduralCutoutWall>();
    if (!meshFilter) meshFilter = GetComponent<MeshRenderer>();
    // The source's own place is still 0 here, so Active leaves it out. After places 1 and 3 comes
    // 4: a gap isn't filled, which keeps the order of enabling.
    const std::vector<WallGodRaysSource*> earlier = Active();
    _placeInActive = earlier.empty() ? 1 : earlier.back()->_placeInActive + 1;
}

void WallGodRaysSource::OnDisable() {
    _placeInActive = 0;
    apertureMesh.reset();
    // With the mesh gone, the version must stop matching too, or ApertureMesh would return null
    // instead of building again.
    version = -1;
}

Mesh* WallGodRaysSource::ApertureMesh() {
    if (!wall) return nullptr;
    // The count is rounded and is at least 1: 3.3 metres at density 4 give 13 cells.
    const auto cells = [this](float metres) { return std::max(1, int(std::nearbyint(metres * wall->GetDensity()))); };
    const int columns = cells(wall->GetSize().x), rows = cells(wall->GetSize().y);
    if (wall->MeshGenerationVersion() != version || columns != cachedX || rows != cachedY) Rebuild(columns, rows);
    return apertureMesh.get();
}

void WallGodRaysSource::Rebuild(int columns, int rows) {
    cachedX = columns;
    cachedY = rows;
    version = wall->MeshGenerationVersion();
    const ApertureGrid grid(*wall, columns, rows);

    if (!apertureMesh) apertureMesh = std::make_unique<Mesh>();
    MeshData& mesh = apertureMesh->Edit();
    mesh.Clear();
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            if (!grid.IsAperture({column, row})) continue;
            const uint32_t first = uint32_t(mesh.positions.size());
            for (const vec2 corner : {vec2(0, 0), vec2(1, 0), vec2(0, 1), vec2(1, 1)})
                mesh.positions.emplace_back(grid.ToWall(vec2(column, row) + corner), 0);
            // Cells share no vertices, so the second square starts at index 4. The two triangles
            // meet along the diagonal between corners 1 and 2.
            for (const uint32_t corner : {0, 2, 1, 1, 2, 3}) mesh.submeshes[0].push_back(first + corner);
        }
}

}  // namespace game
