#pragma once
#include <vector>

#include "engine/space/math.h"

namespace engine {

// A soft curve through points (Catmull-Rom), travelled at an even speed.
class Path {
public:
    // The length between two points is measured in so many straight pieces.
    explicit Path(std::vector<vec3> points, int pieces = 8);

    // From the first point at 0 to the last one at 1.
    vec3 At(float t) const;
    float GetLength() const { return _lengths.empty() ? 0 : _lengths.back(); }

private:
    vec3 Along(float index) const;  // 1.5: half way between the second and the third point

    std::vector<vec3> _points;
    int _pieces;
    std::vector<float> _lengths;  // of the way up to each of the pieces that every part of the curve is cut into
};

}  // namespace engine
