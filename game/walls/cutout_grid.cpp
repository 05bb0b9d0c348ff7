/*
 * Keeps a wall as a grid of solid and empty cells, into which round holes are cut, and derives its
 * mesh, its upright edges and its collision from that grid. Smooth rounds the borders by moving
 * corners of the grid, not by changing cells. It reads the cells as they are at that moment, so
 * cuts must come before it and the surface after it. For the mesh, solid cells are gathered into
 * rectangles that share vertices. The collision holds its own copy of the grid and walks rays
 * through it cell by cell.
 */
#include "game/walls/cutout_grid.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/collision_mesh.h"

namespace game {

namespace {

// Rounds to whole cells, so the real density differs a little: a length of 1.04 at a density of 10
// gives 10 cells of 0.104. A count that isn't finite becomes 1, as it can't be converted to an
// integer.
int CountCells(float length, float density) {
    const float count = std::nearbyint(length * density);
    return std::isfinite(count) ? std::max(1, static_cast<int>(count)) : 1;
}

}  // namespace

// The wall is centred on x = 0 and stands on y = 0. Adding _offset to a point measures it from the
// lower left corner.
CutoutGrid::CutoutGrid(const vec2& size, float density)
    : _columns(CountCells(size.x, density)),
      _rows(CountCells(size.y, density)),
      _cell(size / vec2(_columns, _rows)),
      _offset(size.x / 2, 0),
      _solid(_columns * _rows, true) {}

// Empties the cells whose centres lie in the circle, its edge included. The range is limited to
// the grid; for a circle wholly beyond the wall it comes out empty and nothing is cut.
void CutoutGrid::CutCircle(const vec2& center, float radius) {
    const vec2 last = vec2(_columns, _rows) - 1.f;
    const vec2 from = glm::max((center - radius + _offset) / _cell, vec2(0));
    const vec2 to = glm::min((center + radius + _offset) / _cell, last);
    for (int row = static_cast<int>(from.y); row <= to.y; ++row)
        for (int column = static_cast<int>(from.x); column <= to.x; ++column) {
            const vec2 way = GetCellCenter(column, row) - center;
            if (glm::dot(way, way) <= radius * radius) SetSolid(column, row, false);
        }
}

// Pulls corners towards the middle between their two neighbours along the border. None gets
// further than 0.22 of the shorter cell side from its start, so two neighbouring corners stay at
// least 0.56 of that side apart and cells don't turn over.
void CutoutGrid::Smooth(int passes, float strength) {
    constexpr float Farthest = 0.22f;  // of a cell

    // Corners inside the wall through which one border runs.
    struct Corner {
        int node;
        int neighbours[2];
        vec2 start, neighbourStarts[2];
    };
    std::vector<Corner> corners;
    // Starts again from the plain grid, so a second call replaces the first instead of adding to
    // it.
    _places.clear();
    _moved.assign((_columns + 1) * (_rows + 1), 0);
    // Leaves out the corners on the rim, so the wall's outline stays straight.
    for (int y = 1; y < _rows; ++y)
        for (int x = 1; x < _columns; ++x) {
            const uint8_t* below = &_solid[(y - 1) * _columns + x - 1];
            const uint8_t* above = below + _columns;
            const bool isBorder[] = {below[0] != above[0], below[1] != above[1], below[0] != below[1],
                                     above[0] != above[1]};  // to the left, the right, down and up
            // The count is 0, 2 or 4. With 4, two solid cells meet only at their tips and the
            // border has no single course to follow, so the corner stays.
            if (isBorder[0] + isBorder[1] + isBorder[2] + isBorder[3] != 2) continue;
            Corner corner{
                .node = ToNode(x, y), .neighbours = {}, .start = vec2(x, y) * _cell - _offset, .neighbourStarts = {}};
            int count = 0;
            for (int i = 0; i < 4; ++i) {
                if (!isBorder[i]) continue;
                // Turns 0 to 3 into steps to the left, the right, down and up, in the order of
                // isBorder.
                const glm::ivec2 way = i < 2 ? glm::ivec2(i * 2 - 1, 0) : glm::ivec2(0, i * 2 - 5);
                corner.neighbours[count] = ToNode(x + way.x, y + way.y);
                // Needed for neighbours that aren't in the list themselves, such as those on the
                // rim.
                corner.neighbourStarts[count++] = corner.start + vec2(way) * _cell;
            }
            corners.push_back(corner);
            _places.push_back(corner.start);
            // Stores 1 + the index into _places, so that 0 can mean a corner that stays.
            _moved[corner.node] = static_cast<uint32_t>(corners.size());
        }

    const float step = Farthest * std::min(_cell.x, _cell.y);
    // A pass reads the places of the pass before and writes here, so the order of the corners
    // doesn't matter.
    std::vector<vec2> next(corners.size());
    for (int pass = 0; pass < passes; ++pass) {
        for (size_t i = 0; i < corners.size(); ++i) {
            const Corner& corner = corners[i];
            vec2 target(0);
            for (const int n : {0, 1}) {
                const uint32_t place = _moved[corner.neighbours[n]];
                target += 0.5f * (place ? _places[place - 1] : corner.neighbourStarts[n]);
            }
            const vec2 way = glm::mix(_places[i], target, strength) - corner.start;
            const float length = glm::length(way);
            // Shortens the way from the start, not from the last place, so many passes can't add
            // up beyond the limit.
            next[i] = corner.start + way * (length > step ? step / length : 1);
        }
        _places.swap(next);
    }
    // Along a straight border nothing but rounding errors has moved.
    for (size_t i = 0; i < corners.size(); ++i)
        if (glm::distance(_places[i], corners[i].start) < step * 1e-3f) _moved[corners[i].node] = 0;
}

// Covers the solid cells with rectangles. A cell that touches a moved corner stays a piece of its
// own, because a larger rectangle would pass over the bend.
std::vector<CutoutGrid::Piece> CutoutGrid::FindPieces() const {
    // Done must be zero: the loop over the moved corners tests cells as truth values, so that
    // empty ones stay empty.
    enum : uint8_t { Done, Alone, Free };
    std::vector<uint8_t> cells(_solid.size());
    for (size_t i = 0; i < _solid.size(); ++i) cells[i] = _solid[i] ? Free : Done;
    for (int y = 0; y <= _rows; ++y)
        for (int x = 0; x <= _columns; ++x)
            if (IsMoved(ToNode(x, y)))
                for (const int cell : {-_columns - 1, -_columns, -1, 0})
                    if (uint8_t& around = cells[y * _columns + x + cell]) around = Alone;

    std::vector<Piece> pieces;
    for (int row = 0; row < _rows; ++row)
        for (int column = 0; column < _columns; ++column) {
            const uint8_t* const first = &cells[row * _columns + column];
            if (*first == Done) continue;
            int width = 1, height = 1;
            // Grows to the right first and then upward, as long as the whole next row is free. A
            // block of 3 by 2 free cells thus becomes one piece.
            if (*first == Free) {
                const auto isFree = [&](int y) {
                    return std::all_of(first + y * _columns, first + y * _columns + width,
                                       [](uint8_t cell) { return cell == Free; });
                };
                while (column + width < _columns && first[width] == Free) ++width;
                while (row + height < _rows && isFree(height)) ++height;
                // Marks the cells as used, so the scan doesn't start another piece in them.
                for (int y = 0; y < height; ++y) std::fill_n(&cells[(row + y) * _columns + column], width, Done);
            }
            pieces.push_back({column, row, column + width, row + height});
        }
    return pieces;
}

void CutoutGrid::AddSurface(float thickness, MeshData& mesh) const {
    const std::vector<Piece> pieces = FindPieces();
    // For each corner of the grid its vertex on the front; that on the back is the next one.
    constexpr int Unused = -2, NotYet = -1;
    // The corners of all pieces are marked before a triangle is made. A piece can then put a
    // vertex on its border wherever a neighbour has a corner, without which cracks could show
    // between them.
    std::vector<int> vertices((_columns + 1) * (_rows + 1), Unused);
    for (const Piece& piece : pieces)
        for (const int y : {piece.bottom, piece.top})
            for (const int x : {piece.left, piece.right}) vertices[ToNode(x, y)] = NotYet;

    std::vector<uint32_t>& triangles = mesh.submeshes[0];
    const auto addVertex = [&](const vec2& point, float z, const vec3& normal, const vec2& uv) {
        mesh.positions.push_back(vec3(point, z));
        mesh.normals.push_back(normal);
        mesh.uv.push_back(uv);
    };
    const auto addTriangle = [&](uint32_t a, uint32_t b, uint32_t c) {
        triangles.push_back(a);
        triangles.push_back(b);
        triangles.push_back(c);
    };
    const auto addPair = [&](const vec2& point) {
        addVertex(point, thickness / 2, {0, 0, 1}, point + _offset);
        addVertex(point, -thickness / 2, {0, 0, -1}, point + _offset);
        return static_cast<int>(mesh.positions.size() - 2);
    };
    // Expects the solid on the left of the way from one point to the other, as when following a
    // piece counter-clockwise: a way to the right gives a normal that points down. The sides have
    // vertices of their own because their normals differ from those of the faces.
    const auto addSide = [&](const vec2& from, const vec2& to) {
        const vec2 way = to - from, normal = Normalize(vec2(way.y, -way.x));
        const auto first = static_cast<uint32_t>(mesh.positions.size());
        for (const vec2& point : {from, to}) {
            addVertex(point, -thickness / 2, vec3(normal, 0), point + _offset + normal * thickness);
            addVertex(point, thickness / 2, vec3(normal, 0), point + _offset);
        }
        addTriangle(first, first + 2, first + 1);
        addTriangle(first + 2, first + 3, first + 1);
    };

    std::vector<int> ring;  // vertices on the border of a piece, counter-clockwise
    for (const Piece& piece : pieces) {
        ring.clear();
        // From one corner of the piece to the next; (outsideX, outsideY) leads from a corner of the grid to the cell that
        // lies beyond the border there.
        const auto follow = [&](int x, int y, int stepX, int stepY, int outsideX, int outsideY, int steps) {
            vec2 from = GetCorner(x, y);
            while (steps > 0) {
                int& vertex = vertices[ToNode(x, y)];
                // Pairs are made on first use and then shared by the pieces that meet there.
                if (vertex == NotYet) vertex = addPair(from);
                ring.push_back(vertex);
                // One test is enough for the whole stretch. Where the cells beyond change between
                // solid and empty, a piece ends, so its corner is marked and ends the stretch as
                // well.
                const bool isOpen = !IsSolid(x + outsideX, y + outsideY);
                do {
                    x += stepX;
                    y += stepY;
                    --steps;
                } while (vertices[ToNode(x, y)] == Unused);
                const vec2 to = GetCorner(x, y);
                if (isOpen) addSide(from, to);
                from = to;
            }
        };
        const int width = piece.right - piece.left, height = piece.top - piece.bottom;
        // Once around, counter-clockwise. A side leaves out its last corner, which the next side
        // adds as its first.
        follow(piece.left, piece.bottom, 1, 0, 0, -1, width);
        follow(piece.right, piece.bottom, 0, 1, 0, 0, height);
        follow(piece.right, piece.top, -1, 0, -1, 0, width);
        follow(piece.left, piece.top, 0, -1, -1, -1, height);

        // The back uses the partner vertices in reverse order, so that it faces the other way.
        const auto addFaces = [&](int a, int b, int c) {
            addTriangle(a, b, c);
            addTriangle(c + 1, b + 1, a + 1);
        };
        if (ring.size() == 4) {
            addFaces(ring[0], ring[1], ring[3]);
            addFaces(ring[1], ring[2], ring[3]);
            continue;
        }
        // Extra vertices on a straight border would make triangles without area if they were
        // joined corner to corner, so a fan around the middle is used. Single cells have four
        // vertices and don't get here.
        const int middle = addPair((GetCorner(piece.left, piece.bottom) + GetCorner(piece.right, piece.top)) * 0.5f);
        for (size_t i = 0; i < ring.size(); ++i) addFaces(middle, ring[i], ring[(i + 1) % ring.size()]);
    }
}

std::vector<CutoutGrid::Upright> CutoutGrid::FindUprights() const {
    std::vector<Upright> uprights;
    // For each column of corners, 1 + the index of the upright that the row below ended with, or 0. The first list is for
    // walls that end to the left, the second for those that end to the right.
    std::vector<size_t> last[2] = {std::vector<size_t>(_columns + 1), std::vector<size_t>(_columns + 1)};
    for (int row = 0; row < _rows; ++row)
        for (int column = 0; column <= _columns; ++column) {
            const bool stands[] = {IsSolid(column - 1, row), IsSolid(column, row)};
            for (const int side : {0, 1}) {
                size_t& open = last[side][column];
                // Side 0 needs a solid cell to the right of the line and none to the left; side 1
                // is the reverse. Where that fails the upright is closed, so a hole in the middle
                // of an edge leaves two uprights.
                if (!stands[1 - side] || stands[side]) {
                    open = 0;
                    continue;
                }
                if (!open) {
                    uprights.push_back({GetCorner(column, row), {}, side * 2 - 1.f});
                    open = uprights.size();
                }
                // Moves the top up row by row, so an unbroken edge gives one upright.
                uprights[open - 1].top = GetCorner(column, row + 1);
            }
        }
    return uprights;
}

// ---- rays

class CutoutGrid::Collision : public CollisionMesh {
public:
    Collision(const CutoutGrid& grid, float thickness)
        : CollisionMesh({vec3(-grid._offset, -thickness / 2),
                         vec3(grid.GetCellCenter(grid._columns, grid._rows) - grid._cell * 0.5f, thickness / 2)}),
          _grid(grid) {
        // The grid is a copy, so later cuts don't reach it. Forgetting the moved corners here
        // leaves the smoothed grid untouched and fits RayCast, which knows only straight cells.
        _grid._moved.clear();
    }

    // Follows the ray from cell to cell.
    std::optional<ShapeHit> RayCast(const Ray& ray, float maxDistance) const override {
        const Bounds& bounds = GetBounds();
        const vec3 inverse = 1.f / ray.direction;  // endless along the axes that it doesn't follow
        float distance = 0, leave = maxDistance;
        int axis = -1;  // across which the ray last entered a cell; -1 while it is where it started
        for (int i = 0; i < 3; ++i) {
            // A parallel ray is handled apart, because zero times infinity would spoil the
            // distances.
            if (ray.direction[i] == 0) {
                if (ray.origin[i] < bounds.min[i] || ray.origin[i] > bounds.max[i]) return std::nullopt;
                continue;
            }
            const float a = (bounds.min[i] - ray.origin[i]) * inverse[i],
                        b = (bounds.max[i] - ray.origin[i]) * inverse[i];
            // The ray is in the box from the farthest entry to the nearest exit. If it misses,
            // distance ends up beyond leave and the loop below doesn't run.
            if (std::min(a, b) >= distance) {
                distance = std::min(a, b);
                axis = i;
            }
            leave = std::min(leave, std::max(a, b));
        }

        const vec2 start = (vec2(ray.At(distance)) + _grid._offset) / _grid._cell;
        // A ray that enters exactly on the right or upper rim would land one cell past the grid,
        // hence the limits.
        int cell[] = {std::clamp(static_cast<int>(start.x), 0, _grid._columns - 1),
                      std::clamp(static_cast<int>(start.y), 0, _grid._rows - 1)};
        bool isInside = axis < 0;  // A ray that starts inside the wall doesn't hit the cell it is in.
        while (distance <= leave) {
            const bool isSolid = _grid.IsSolid(cell[0], cell[1]);
            if (isSolid && !isInside) {
                vec3 normal(0);
                // Points against the ray. The axis is known here: it was set on entering the box
                // or by the last step between cells.
                normal[axis] = ray.direction[axis] > 0 ? -1 : 1;
                return ShapeHit{distance, normal};
            }
            // Once the ray has come through an empty cell, the next solid one counts as a hit.
            isInside = isSolid;
            float next[2];
            for (const int i : {0, 1}) {
                // The border that the ray meets next in this direction. In cell 3 with a width of
                // 0.1 and an offset of 1, a ray to the right meets it at -0.6.
                const float border = (cell[i] + (ray.direction[i] > 0)) * _grid._cell[i] - _grid._offset[i];
                next[i] = ray.direction[i] == 0 ? std::numeric_limits<float>::infinity()
                                                : (border - ray.origin[i]) * inverse[i];
            }
            // Steps across the nearer border. A ray straight through the thickness has infinity
            // for both, so distance passes leave and the loop ends after its first cell.
            axis = next[0] < next[1] ? 0 : 1;
            // Keeps rounding from moving the ray backwards.
            distance = std::max(distance, next[axis]);
            cell[axis] += ray.direction[axis] > 0 ? 1 : -1;
            if (cell[0] < 0 || cell[1] < 0 || cell[0] >= _grid._columns || cell[1] >= _grid._rows) break;
        }
        return std::nullopt;
    }

protected:
    // Writes out three corners for each triangle instead of indices, from the same surface that is
    // drawn but without the smoothing.
    std::vector<vec3> MakeCorners() const override {
        MeshData mesh;
        _grid.AddSurface(GetBounds().Size().z, mesh);
        std::vector<vec3> corners;
        for (const uint32_t index : mesh.submeshes[0]) corners.push_back(mesh.positions[index]);
        return corners;
    }

private:
    CutoutGrid _grid;
};

std::shared_ptr<const CollisionMesh> CutoutGrid::MakeCollision(float thickness) const {
    return std::make_shared<Collision>(*this, thickness);
}

}  // namespace game
