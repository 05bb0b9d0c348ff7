#pragma once
// Tools that lay out levels use these: a test for polygons, and an asset with grids of numbers.
#include <memory>
#include <span>
#include <vector>

#include "engine/base/fields.h"
#include "engine/content/asset.h"
#include "engine/space/math.h"
#include "game/names.h"

namespace game {

namespace GeometryUtils {
// The test counts crossings, so a point on an edge may fall on either side. Fewer than three vertices hold no point.
bool IsPointInPolygon(const vec2& point, std::span<const vec2> polygon);
}  // namespace GeometryUtils

struct MatrixData {
    float thickness = 1;
    std::vector<float> values;  // The cell (x, y) is at x + y * width.

    static void Describe(Fields<MatrixData>& fields);
};

// All grids of the asset have the same size.
class LevelMatricesSO : public Asset {
    REFLECTED(LevelMatricesSO, Asset)
    static void Describe(Fields<LevelMatricesSO>& fields);

public:
    int width = 16, height = 16;
    std::vector<MatrixData> matrices;

    size_t CellCount() const;
    // The size becomes at least 1 by 1, and a grid with the wrong number of cells is replaced by zeros.
    void EnsureIntegrity();

    bool IsValid(int matrixIndex, int x, int y) const;
    // A cell that isn't valid reads as 0 and can't be written.
    float Get(int matrixIndex, int x, int y) const;
    void Set(int matrixIndex, int x, int y, float value);

    // Each cell that still fits keeps its value, and new cells are 0.
    void ResizeAll(int newWidth, int newHeight);
    void AddMatrix(float thickness);
};

}  // namespace game
