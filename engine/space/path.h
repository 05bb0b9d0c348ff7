#pragma once
#include <vector>

#include "engine/space/math.h"

namespace engine {

// A smooth curve through points (Catmull-Rom), which is travelled at an even speed.
class Path {
public:
    // To measure its length, each part between two points is cut into so many straight pieces.
    explicit Path(std::vector<vec3> points, int pieces = 8);

    // Returns a place on the curve, from the first point at 0 to the last one at 1.
    vec3 At(float t) const;
    float GetLength() const { return _lengths.empty() ? 0 : _lengths.back(); }

private:
    vec3 Along(float index) const;  // 1.5: half way between the second and the third point

    std::vector<vec3> _points;
    int _pieces;
    std::vector<float> _lengths;  // from the start of the curve to the end of each piece
};

}  // namespace engine
