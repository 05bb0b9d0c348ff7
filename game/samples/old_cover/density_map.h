#pragma once
#include <vector>

namespace game {

// How much material there is at each node of a grid: 1 is solid, and cuts lower it as far as -1.
class DensityMap {
public:
    DensityMap() = default;
    DensityMap(int width, int height) : _width(width), _height(height), _values(static_cast<size_t>(width) * height) {}

    int GetWidth() const { return _width; }
    int GetHeight() const { return _height; }
    float& At(int column, int row) { return _values[column * _height + row]; }
    float At(int column, int row) const { return _values[column * _height + row]; }

private:
    int _width = 0, _height = 0;
    std::vector<float> _values;
};

}  // namespace game
