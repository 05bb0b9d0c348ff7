#include "engine/render/mesh_levels.h"

#include <algorithm>
#include <numeric>

namespace engine {

namespace {

constexpr float FinestError = 0.001f, CoarsestError = 0.08f, ErrorRatio = 1.8f;  // metres, and from level to level
constexpr float FigureSize = 2;  // metres; the errors of a larger mesh grow with it
// The farthest point of a simplified surface strays about three times as far as its points do on average.
constexpr float WorstToMean = 3;
// What a colour border or a joint costs, for each metre by which a vertex moves.
constexpr float ColorWeight = 0.8f, BoneWeight = 0.25f;

// Sums up planes, and tells how far a point is from them on average.
class Planes {
public:
    void Add(const vec3& normal, const vec3& point, float area) {
        const glm::dvec4 plane(normal, -glm::dot(normal, point));
        _squares += glm::outerProduct(plane, plane) * double(area);
        _area += area;
    }
    void Add(const Planes& other) {
        _squares += other._squares;
        _area += other._area;
    }
    float DistanceTo(const vec3& point) const {
        const glm::dvec4 place(point, 1);
        return _area > 0 ? float(std::sqrt(std::abs(glm::dot(place, _squares * place)) / _area)) : 0;
    }

private:
    glm::dmat4 _squares{0};
    double _area = 0;
};

// Both are 0 for equal values and 1 for values that have nothing in common.
float Difference(ColorBytes a, ColorBytes b) {
    return std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b), std::abs(a.a - b.a)}) / 255.f;
}
float Difference(const BoneWeights& a, const BoneWeights& b) {
    int shared = 0;
    for (int i = 0; i < 4; ++i)
        for (int j = 0; j < 4; ++j)
            if (a.bones[i] == b.bones[j]) shared += std::min(a.weights[i], b.weights[j]);
    return 1 - shared / 255.f;
}

class Simplifier {
public:
    explicit Simplifier(const MeshData& mesh)
        : _mesh(mesh), _corners(mesh.submeshes[0]), _planes(mesh.positions.size()) {
        RemoveEmptyTriangles();
        for (size_t i = 0; i < _corners.size(); i += 3) {
            const vec3 &a = Position(i), normal = glm::cross(Position(i + 1) - a, Position(i + 2) - a);
            const float area = glm::length(normal);
            if (area == 0) continue;
            for (size_t corner = i; corner < i + 3; ++corner) _planes[_corners[corner]].Add(normal / area, a, area);
        }
    }

    size_t CountTriangles() const { return _corners.size() / 3; }

    // The rounds end when one of them removes less than a twentieth of the triangles.
    void Reduce(float error) {
        for (size_t before = SIZE_MAX; _corners.size() < before - before / 20;) {
            before = _corners.size();
            MeltOnce(error / WorstToMean);
        }
    }

    // The triangles that are left, with only the vertices that they use.
    MeshData GetResult() const {
        MeshData result;
        constexpr uint32_t Unused = ~0u;
        std::vector<uint32_t> numbers(_mesh.positions.size(), Unused), kept;
        for (const uint32_t vertex : _corners) {
            if (numbers[vertex] == Unused) {
                numbers[vertex] = uint32_t(kept.size());
                kept.push_back(vertex);
            }
            result.submeshes[0].push_back(numbers[vertex]);
        }
        const auto pick = [&]<class E>(const std::vector<E>& all) {
            std::vector<E> picked;
            if (!all.empty())
                for (const uint32_t vertex : kept) picked.push_back(all[vertex]);
            return picked;
        };
        result.positions = pick(_mesh.positions);
        result.normals = pick(_mesh.normals);
        result.uv = pick(_mesh.uv);
        result.uv2 = pick(_mesh.uv2);
        result.colors = pick(_mesh.colors);
        result.weights = pick(_mesh.weights);
        result.bindPoses = _mesh.bindPoses;
        for (const BlendShape& shape : _mesh.blendShapes)
            result.blendShapes.push_back({shape.name, pick(shape.positions), pick(shape.normals)});
        return result;
    }

private:
    struct Move {
        float cost = std::numeric_limits<float>::infinity();
        uint32_t from = 0, to = 0;
    };

    const vec3& Position(size_t corner) const { return _mesh.positions[_corners[corner]]; }
    static size_t Next(size_t corner) { return corner % 3 == 2 ? corner - 2 : corner + 1; }

    // The corners at which a vertex is used.
    std::span<const uint32_t> CornersOf(uint32_t vertex) const {
        return {_uses.data() + _firstUse[vertex], _uses.data() + _firstUse[vertex + 1]};
    }
    void ListUses() {
        _firstUse.assign(_mesh.positions.size() + 1, 0);
        for (const uint32_t vertex : _corners) ++_firstUse[vertex];
        std::partial_sum(_firstUse.begin(), _firstUse.end(), _firstUse.begin());
        _uses.resize(_corners.size());
        for (uint32_t corner = 0; corner < _corners.size(); ++corner) _uses[--_firstUse[_corners[corner]]] = corner;
    }

    // Inside a surface, every neighbour comes once after the vertex in a triangle and once before it.
    bool IsOnBorder(uint32_t vertex) const {
        uint32_t balance = 0;
        for (const uint32_t corner : CornersOf(vertex))
            balance += _corners[Next(corner)] - _corners[Next(Next(corner))];
        return balance != 0;
    }

    Move FindCheapestMove(uint32_t from) const {
        if (IsOnBorder(from)) return {};
        float contrast = 0, blending = 0;
        for (const uint32_t corner : CornersOf(from)) {
            const uint32_t other = _corners[Next(corner)];
            if (!_mesh.colors.empty())
                contrast = std::max(contrast, Difference(_mesh.colors[from], _mesh.colors[other]));
            for (const BlendShape& shape : _mesh.blendShapes)
                blending = std::max(blending, glm::distance(shape.positions[from], shape.positions[other]));
        }
        Move best;
        for (const uint32_t corner : CornersOf(from)) {
            const uint32_t to = _corners[Next(corner)];
            const float bending = _mesh.weights.empty() ? 0 : Difference(_mesh.weights[from], _mesh.weights[to]);
            const float length = glm::distance(_mesh.positions[from], _mesh.positions[to]);
            const float cost = std::max({_planes[from].DistanceTo(_mesh.positions[to]), blending,
                                         length * (contrast * ColorWeight + bending * BoneWeight) / WorstToMean});
            if (cost < best.cost) best = {cost, from, to};
        }
        return best;
    }

    bool TurnsATriangleOver(const Move& move) const {
        constexpr float LeastCosine = 0.3f;
        for (const uint32_t corner : CornersOf(move.from)) {
            const size_t second = Next(corner), third = Next(second);
            if (_corners[second] == move.to || _corners[third] == move.to) continue;
            const vec3 side = Position(third) - Position(second);
            const vec3 before = glm::cross(side, _mesh.positions[move.from] - Position(second));
            const vec3 after = glm::cross(side, _mesh.positions[move.to] - Position(second));
            if (glm::dot(before, after) < LeastCosine * glm::length(before) * glm::length(after)) return true;
        }
        return false;
    }

    // Makes the cheapest moves. A vertex takes part in one move at most, because its costs are out of date afterwards.
    void MeltOnce(float limit) {
        ListUses();
        std::vector<Move> moves;
        for (uint32_t vertex = 0; vertex < _mesh.positions.size(); ++vertex)
            if (const Move move = FindCheapestMove(vertex); move.cost <= limit) moves.push_back(move);
        std::ranges::sort(moves, {}, [](const Move& move) { return std::pair(move.cost, move.from); });

        std::vector<bool> isTouched(_mesh.positions.size());
        for (const Move& move : moves) {
            if (isTouched[move.from] || isTouched[move.to] || TurnsATriangleOver(move)) continue;
            isTouched[move.from] = isTouched[move.to] = true;
            for (const uint32_t corner : CornersOf(move.from)) _corners[corner] = move.to;
            _planes[move.to].Add(_planes[move.from]);
        }
        RemoveEmptyTriangles();
    }

    void RemoveEmptyTriangles() {
        size_t kept = 0;
        for (size_t i = 0; i < _corners.size(); i += 3) {
            const uint32_t a = _corners[i], b = _corners[i + 1], c = _corners[i + 2];
            if (a == b || b == c || c == a) continue;
            for (const uint32_t vertex : {a, b, c}) _corners[kept++] = vertex;
        }
        _corners.resize(kept);
    }

    const MeshData& _mesh;
    std::vector<uint32_t> _corners;  // three vertices for each triangle that is left
    std::vector<Planes> _planes;     // of the original triangles that each vertex stands for
    std::vector<uint32_t> _uses, _firstUse;
};

}  // namespace

std::vector<MeshLevel> SimplifySmoothMesh(const Mesh& mesh) {
    std::vector<MeshLevel> levels;
    if (mesh.GetData().submeshes.size() != 1) return levels;
    const float scale = std::max(glm::length(mesh.GetBounds().Size()) / FigureSize, 1.f);
    Simplifier simplifier(mesh.GetData());
    size_t triangles = mesh.GetData().CountTriangles();
    for (float error = FinestError * scale; error < CoarsestError * scale && triangles > 0; error *= ErrorRatio) {
        simplifier.Reduce(error);
        if (simplifier.CountTriangles() > triangles * WorthALevel) continue;
        triangles = simplifier.CountTriangles();
        levels.push_back({error, std::make_unique<Mesh>(simplifier.GetResult())});
    }
    return levels;
}

}  // namespace engine
