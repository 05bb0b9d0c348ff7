/*
 * Measures a curve as a sum of straight pieces, so that At() can turn an even share of its length
 * into a place on it.
 */
#include "engine/space/path.h"

namespace engine {

Path::Path(std::vector<vec3> points, int pieces) : _points(std::move(points)), _pieces(pieces) {
    if (_points.empty()) return;
    const int count = (int(_points.size()) - 1) * _pieces;
    _lengths.push_back(0);
    for (int i = 0; i < count; ++i)
        _lengths.push_back(_lengths.back() + glm::distance(Along(float(i) / _pieces), Along(float(i + 1) / _pieces)));
}

vec3 Path::At(float t) const {
    if (_points.empty()) return vec3(0);
    if (t <= 0) return _points.front();
    if (t >= 1 || GetLength() == 0) return _points.back();
    const float way = t * GetLength();
    // The last entry is left out of the search, so that rounding can't push next past the end; way
    // > 0 keeps it at 1 or more.
    const size_t next = std::upper_bound(_lengths.begin(), _lengths.end() - 1, way) - _lengths.begin();
    // With 8 pieces to a part, the end of piece 12 gives 12 / 8 = 1.5.
    return Along((next - 1 + InverseLerp(_lengths[next - 1], _lengths[next], way)) / _pieces);
}

vec3 Path::Along(float index) const {
    const int last = int(_points.size()) - 1;
    const int from = std::clamp(int(index), 0, std::max(last - 1, 0));
    const float t = index - from;
    const vec3 &b = _points[from], &c = _points[std::min(from + 1, last)];
    // The ends lack a neighbour, so one is mirrored: b = 0 and c = 2 give a = -2.
    const vec3 a = from > 0 ? _points[from - 1] : 2.f * b - c;
    const vec3 d = from + 2 <= last ? _points[from + 2] : 2.f * c - b;
    return 0.5f * (2.f * b + t * (c - a + t * (2.f * a - 5.f * b + 4.f * c - d + t * (3.f * (b - c) + d - a))));
}

}  // namespace engine
