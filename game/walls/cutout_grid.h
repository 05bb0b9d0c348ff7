#pragma once
// A wall of square cells, some of which are cut out, and the surface around those that stand. Where the border of a hole
// has been smoothed, cells keep their own corners; all others join in large pieces, so that a long wall has few
// triangles. Neighbouring pieces share their corners: the surface is closed.
//
// Lengths are metres, x from the middle of the wall and y from its foot.
#include <memory>
#include <vector>

#include "engine/render/mesh.h"
#include "game/names.h"

namespace engine {
class CollisionMesh;
}

namespace game {

class CutoutGrid {
public:
    // Where the wall ends to one side, from the bottom up.
    struct Upright {
        vec2 bottom, top;
        float side;  // 1: it ends to the right, -1: to the left
    };

    CutoutGrid() = default;
    // At first all cells stand. The density is the number of cells per metre.
    CutoutGrid(const vec2& size, float density);

    int GetColumns() const { return _columns; }
    int GetRows() const { return _rows; }
    vec2 GetCellCenter(int column, int row) const { return (vec2(column, row) + 0.5f) * _cell - _offset; }
    float GetX(int column) const { return column * _cell.x - _offset.x; }  // of its left border

    // Returns false outside the grid.
    bool IsSolid(int column, int row) const {
        return column >= 0 && row >= 0 && column < _columns && row < _rows && _solid[row * _columns + column];
    }
    void SetSolid(int column, int row, bool isSolid) { _solid[row * _columns + column] = isSolid; }
    // Cuts out the cells whose middle is no farther away than the radius.
    void CutCircle(const vec2& center, float radius);

    // Rounds the holes by moving the corners on their border, each by less than a quarter of a cell. Call it after all cuts.
    void Smooth(int passes, float strength);

    // Adds the surface: the front at z = thickness / 2, looking along z. Texture coordinates are metres from the lower left
    // corner and run on from the front into the sides.
    void AddSurface(float thickness, MeshData& mesh) const;
    std::vector<Upright> FindUprights() const;
    // Makes the shape that rays and bodies meet. It ignores the smoothing, and is cheap enough for every shot.
    std::shared_ptr<const CollisionMesh> MakeCollision(float thickness) const;

private:
    class Collision;
    struct Piece {
        int left, bottom, right, top;  // corners
    };

    int ToNode(int x, int y) const { return y * (_columns + 1) + x; }
    bool IsMoved(int node) const { return !_moved.empty() && _moved[node]; }
    vec2 GetCorner(int x, int y) const {
        const int node = ToNode(x, y);
        return IsMoved(node) ? _places[_moved[node] - 1] : vec2(x, y) * _cell - _offset;
    }
    std::vector<Piece> FindPieces() const;

    int _columns = 0, _rows = 0;
    vec2 _cell{1}, _offset{0};
    std::vector<uint8_t> _solid;
    // Smoothing fills these. For each corner of the grid, _moved holds 1 + its index in _places, or 0 where it hasn't moved.
    std::vector<uint32_t> _moved;
    std::vector<vec2> _places;
};

}  // namespace game
