/*
 * A polygon test stands beside a store of layered grids. All layers share one width and height,
 * and each keeps its cells row by row in a single vector, so a change of size has to rebuild every
 * layer.
 */
#include "game/samples/gadgets/level_tools.h"

#include "engine/base/register.h"

namespace game {

bool GeometryUtils::IsPointInPolygon(const vec2& point, std::span<const vec2> polygon) {
    if (polygon.size() < 3) return false;
    bool isInside = false;
    vec2 previous = polygon.back();
    for (const vec2& vertex : polygon) {
        // A ray from the point towards greater x crosses this edge if its ends lie on different
        // sides of point.y and the crossing lies farther along x. An odd number of crossings means
        // inside. The first condition also skips horizontal edges, which would divide by 0.
        if ((point.y < previous.y) != (point.y < vertex.y) &&
            point.x < (previous.x - vertex.x) * (point.y - vertex.y) / (previous.y - vertex.y) + vertex.x)
            isInside = !isInside;
        previous = vertex;
    }
    return isInside;
}

void MatrixData::Describe(Fields<MatrixData>& fields) { FIELDS(thickness, values); }

REGISTER(LevelMatricesSO)
void LevelMatricesSO::Describe(Fields<LevelMatricesSO>& fields) { FIELDS(width, height, matrices); }

size_t LevelMatricesSO::CellCount() const { return static_cast<size_t>(std::max(1, width)) * std::max(1, height); }

void LevelMatricesSO::EnsureIntegrity() {
    width = std::max(1, width);
    height = std::max(1, height);
    // A layer with the wrong number of cells loses its values and is filled with 0.
    for (MatrixData& matrix : matrices)
        if (matrix.values.size() != CellCount()) matrix.values.assign(CellCount(), 0);
}

bool LevelMatricesSO::IsValid(int matrixIndex, int x, int y) const {
    return matrixIndex >= 0 && matrixIndex < std::ssize(matrices) && x >= 0 && x < width && y >= 0 && y < height &&
           matrices[matrixIndex].values.size() == CellCount();
}

float LevelMatricesSO::Get(int matrixIndex, int x, int y) const {
    // In a grid 4 cells wide, cell (1, 2) has the index 1 + 2 * 4 = 9.
    return IsValid(matrixIndex, x, y) ? matrices[matrixIndex].values[x + y * width] : 0;
}

void LevelMatricesSO::Set(int matrixIndex, int x, int y, float value) {
    if (IsValid(matrixIndex, x, y)) matrices[matrixIndex].values[x + y * width] = value;
}

void LevelMatricesSO::ResizeAll(int newWidth, int newHeight) {
    // The new size must be set before CellCount is called below, while the old width is still
    // needed to find the old values.
    const int oldWidth = std::exchange(width, std::max(1, newWidth));
    const int oldHeight = std::exchange(height, std::max(1, newHeight));
    for (MatrixData& matrix : matrices) {
        const std::vector<float> old = std::exchange(matrix.values, std::vector<float>(CellCount()));
        // The cells that both sizes share keep their x and y. When the width grows from 3 to 5,
        // cell (1, 2) moves from index 7 to 11.
        for (int y = 0; y < std::min(oldHeight, height); ++y)
            for (int x = 0; x < std::min(oldWidth, width); ++x)
                if (x + y * oldWidth < std::ssize(old)) matrix.values[x + y * width] = old[x + y * oldWidth];
    }
}

void LevelMatricesSO::AddMatrix(float thickness) {
    EnsureIntegrity();
    matrices.push_back({thickness, std::vector<float>(CellCount())});
}

}  // namespace game
