/*
 * Rebuilds a block's three meshes from its density map. A SquareGrid first places the nodes and
 * fills each square with triangles, whose vertices are shared between squares. Both faces copy
 * that flat net. The side walls come from its outlines, which are the edges that belong to a
 * single triangle. Tracing them marks vertices in the grid, so each rebuild makes a new grid and
 * traces it once.
 */
#include "game/samples/old_cover/mesh_generator.h"

#include <algorithm>
#include <array>
#include <span>

#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"

namespace game {

namespace {

constexpr int NoVertex = -1;

struct Node {
    vec3 position{0};
    int vertexIndex = NoVertex;  // until a triangle uses it
};

// A node of the map, with the points at which the surface crosses the edges to its upper and right neighbours.
struct ControlNode : Node {
    bool active = false;
    // They belong to the lower or left node of the edge, so two squares that share an edge also
    // share its crossing and the vertex made from it.
    Node above, right;
};

// Clockwise from the top left. The array `nodes` in TriangulateSquare must keep the same order,
// since these values index it.
enum SquareNode { TopLeft, CentreTop, TopRight, CentreRight, BottomRight, CentreBottom, BottomLeft, CentreLeft };

// A convex outline of `count` corners, cut into count - 2 triangles that all start at the first
// corner.
struct Fan {
    size_t count;
    std::array<SquareNode, 6> nodes;
};

// The index is the sum of 8 for an active top left corner, 4 for top right, 2 for bottom right and 1 for bottom left.
constexpr Fan Fans[] = {
    {0, {}},
    {3, {CentreBottom, BottomLeft, CentreLeft}},
    {3, {CentreRight, BottomRight, CentreBottom}},
    {4, {CentreRight, BottomRight, BottomLeft, CentreLeft}},
    {3, {CentreTop, TopRight, CentreRight}},
    {6, {CentreTop, TopRight, CentreRight, CentreBottom, BottomLeft, CentreLeft}},
    {4, {CentreTop, TopRight, BottomRight, CentreBottom}},
    {5, {CentreTop, TopRight, BottomRight, BottomLeft, CentreLeft}},
    {3, {TopLeft, CentreTop, CentreLeft}},
    {4, {TopLeft, CentreTop, CentreBottom, BottomLeft}},
    {6, {TopLeft, CentreTop, CentreRight, BottomRight, CentreBottom, CentreLeft}},
    {5, {TopLeft, CentreTop, CentreRight, BottomRight, BottomLeft}},
    {4, {TopLeft, TopRight, CentreRight, CentreLeft}},
    {5, {TopLeft, TopRight, CentreRight, CentreBottom, BottomLeft}},
    {5, {TopLeft, TopRight, BottomRight, CentreBottom, CentreLeft}},
    {4, {TopLeft, TopRight, BottomRight, BottomLeft}},
};
// All four corners are active: 8 + 4 + 2 + 1.
constexpr int FullSquare = 15;

using Triangle = std::array<int, 3>;
using Outline = std::vector<int>;

// Gives the part of a step from a node to the surface, by linear interpolation. From 1 to 0 it is
// (0.7 - 1) / (0 - 1) = 0.3, and from 1 to -1 it is 0.15. Equal values would divide by zero, but
// then both nodes are on the same side and no triangle uses the point.
float CrossingPoint(float own, float neighbour) {
    return Clamp01((MeshGenerator::isoLevel - own) / (neighbour == own ? 1 : neighbour - own));
}

// The triangles of a map's material, which run clockwise as seen from -z.
class SquareGrid {
public:
    SquareGrid(const DensityMap& map, float step) : _height(map.GetHeight()) {
        // This centres the nodes on the origin: 13 nodes at a step of 0.1 run from -0.6 to 0.6.
        const vec2 first = (1.f - vec2(map.GetWidth(), _height)) * step / 2.f;
        for (int x = 0; x < map.GetWidth(); ++x) {
            for (int y = 0; y < _height; ++y) {
                const float surface = map.At(x, y);
                ControlNode& node = _nodes.emplace_back();
                node.position = vec3(first + vec2(x, y) * step, 0);
                node.active = surface >= MeshGenerator::isoLevel;
                // The 0 beyond the edge only avoids a read outside the map. No square reaches past
                // the last row or column, so those crossings are not used.
                const float above = y + 1 < _height ? map.At(x, y + 1) : 0;
                const float right = x + 1 < map.GetWidth() ? map.At(x + 1, y) : 0;
                node.above.position = node.position + WorldUp * step * CrossingPoint(surface, above);
                node.right.position = node.position + WorldRight * step * CrossingPoint(surface, right);
            }
        }
        // The squares need their upper and right nodes, so this waits until all nodes are there.
        // Adding nodes later could also move those that a square refers to.
        for (int x = 0; x + 1 < map.GetWidth(); ++x)
            for (int y = 0; y + 1 < _height; ++y) TriangulateSquare(x, y);
    }

    // Each outline ends with the vertex that it begins with.
    std::vector<Outline> CalculateMeshOutlines() {
        // Works only once for a grid, because every vertex that it walks over stays checked.
        std::vector<Outline> outlines;
        for (int start = 0; start < std::ssize(vertices); ++start) {
            // An unchecked vertex without an outline edge to another unchecked one is no start. So
            // each outline found has at least two different vertices.
            if (_checkedVertices[start] || GetConnectedOutlineVertex(start) == NoVertex) continue;
            Outline& outline = outlines.emplace_back();
            for (int vertex = start; vertex != NoVertex; vertex = GetConnectedOutlineVertex(vertex)) {
                outline.push_back(vertex);
                // Checking the vertex before the next step keeps the walk from turning back. It
                // ends when no unchecked neighbour is left, and the start is then added again to
                // close the ring.
                _checkedVertices[vertex] = true;
            }
            outline.push_back(start);
        }
        return outlines;
    }

    // Tells whether the material lies to the right of this edge of an outline, as seen from -z.
    bool HasMaterialOnRight(int from, int to) const {
        // Triangles run clockwise, so their inside is to the right of each edge taken in their own
        // order. The test is whether `to` comes straight after `from`: in {4, 7, 9} the edge from
        // 9 to 4 counts, as (2 + 1) % 3 leads back to the first corner.
        return std::ranges::any_of(_triangleDictionary[from], [&](const Triangle& triangle) {
            return triangle[(std::ranges::find(triangle, from) - triangle.begin() + 1) % 3] == to;
        });
    }

    std::vector<vec3> vertices;
    std::vector<Triangle> triangles;

private:
    // The nodes are stored column by column, in the order in which the constructor adds them.
    ControlNode& NodeAt(int x, int y) { return _nodes[x * _height + y]; }

    void TriangulateSquare(int x, int y) {
        ControlNode &topLeft = NodeAt(x, y + 1), &topRight = NodeAt(x + 1, y + 1);
        ControlNode &bottomLeft = NodeAt(x, y), &bottomRight = NodeAt(x + 1, y);
        Node* const nodes[] = {&topLeft,     &topLeft.right,    &topRight,   &bottomRight.above,
                               &bottomRight, &bottomLeft.right, &bottomLeft, &bottomLeft.above};
        // With only the two left corners active this is 8 + 1 = 9, the fan of the left part of the
        // square, between its top and bottom crossings.
        const int configuration = 8 * topLeft.active + 4 * topRight.active + 2 * bottomRight.active + bottomLeft.active;

        const Fan& fan = Fans[configuration];
        std::array<int, 6> points{};
        for (size_t i = 0; i < fan.count; ++i) {
            points[i] = AssignVertex(*nodes[fan.nodes[i]]);
            // A fan of four corners gives the triangles 0, 1, 2 and 0, 2, 3.
            if (i >= 2) CreateTriangle({points[0], points[i - 1], points[i]});
            // Such a corner lies inside the material, so no outline needs to visit it. This relies
            // on the map's outermost nodes being empty, as Wall leaves them.
            if (configuration == FullSquare) _checkedVertices[points[i]] = true;
        }
    }

    // The first square to use a node makes its vertex, and later ones get the same index. Without
    // this sharing every square would look like an island to IsOutlineEdge. The three lists are
    // indexed by vertex and must grow together.
    int AssignVertex(Node& node) {
        if (node.vertexIndex == NoVertex) {
            node.vertexIndex = static_cast<int>(vertices.size());
            vertices.push_back(node.position);
            _triangleDictionary.emplace_back();
            _checkedVertices.push_back(false);
        }
        return node.vertexIndex;
    }

    void CreateTriangle(const Triangle& triangle) {
        triangles.push_back(triangle);
        for (const int vertex : triangle) _triangleDictionary[vertex].push_back(triangle);
    }

    int GetConnectedOutlineVertex(int vertex) const {
        for (const Triangle& triangle : _triangleDictionary[vertex])
            for (const int other : triangle)
                if (other != vertex && !_checkedVertices[other] && IsOutlineEdge(vertex, other)) return other;
        return NoVertex;
    }

    // An edge inside the material is shared by two triangles, one at the rim belongs to just one.
    // The triangles of `from` are enough to look through, as any triangle with both ends is among
    // them.
    bool IsOutlineEdge(int from, int to) const {
        const auto hasBoth = [&](const Triangle& triangle) { return std::ranges::count(triangle, to) > 0; };
        return std::ranges::count_if(_triangleDictionary[from], hasBoth) == 1;
    }

    const int _height;
    std::vector<ControlNode> _nodes;
    std::vector<std::vector<Triangle>> _triangleDictionary;  // for each vertex, the triangles that use it
    std::vector<bool> _checkedVertices;                      // These lie inside, or on an outline that is known.
};

void AddTriangle(MeshData& mesh, const Triangle& triangle, bool reversed) {
    for (const int corner : {0, reversed ? 2 : 1, reversed ? 1 : 2}) mesh.submeshes[0].push_back(triangle[corner]);
}

// The vertices keep their order, so the grid's indices fit both faces. The front one has its
// triangles reversed, because the grid's run clockwise as seen from -z and it is seen from the
// other side.
void CreateFaceMesh(const SquareGrid& grid, float z, bool isFront, MeshData& mesh) {
    mesh.Clear();
    for (const vec3& vertex : grid.vertices) mesh.positions.emplace_back(vertex.x, vertex.y, z);
    for (const Triangle& triangle : grid.triangles) AddTriangle(mesh, triangle, isFront);
    mesh.RecalculateNormals();
}

// The side on which the material lies decides where a wall faces. That is right for holes, and for islands in holes too.
void CreateWallMesh(SquareGrid& grid, float sideSize, MeshData& mesh) {
    mesh.Clear();
    const vec3 toBack = WorldForward * -sideSize;
    for (const Outline& outline : grid.CalculateMeshOutlines()) {
        // One edge decides for the whole outline, since the walk keeps the material on the same
        // side all the way round.
        const bool reversed = grid.HasMaterialOnRight(outline[0], outline[1]);
        for (size_t i = 0; i + 1 < outline.size(); ++i) {
            const vec3 &from = grid.vertices[outline[i]], &to = grid.vertices[outline[i + 1]];
            // Every edge gets four vertices of its own: both ends at the back, then both at the
            // front. Shared ones would have their normals averaged over neighbouring edges, which
            // would round off the corners.
            const int first = static_cast<int>(mesh.positions.size());
            mesh.positions.insert(mesh.positions.end(), {from + toBack, to + toBack, from, to});
            AddTriangle(mesh, {first, first + 1, first + 3}, reversed);
            AddTriangle(mesh, {first + 3, first + 2, first}, reversed);
        }
    }
    mesh.RecalculateNormals();
}

std::shared_ptr<Mesh> GiveNewMesh(MeshRenderer& renderer) {
    auto mesh = Make<Mesh>();
    renderer.SetMesh(mesh.get());
    renderer.GetValues().SetColor("_InstanceColor", Color::White);
    return mesh;
}

}  // namespace

REGISTER(MeshGenerator)
void MeshGenerator::Describe(Fields<MeshGenerator>& fields) {
    FIELDS(meshCollider, backMeshCollider, _frontMeshObj, _backMeshObj, _sideMeshObj);
}

void MeshGenerator::OnCreate() {
    // GenerateMesh edits these meshes in place, so they must exist before its first call.
    _frontMeshInstance = GiveNewMesh(*_frontMeshObj);
    _backMeshInstance = GiveNewMesh(*_backMeshObj);
    _wallMeshInstance = GiveNewMesh(*_sideMeshObj);
}

void MeshGenerator::GenerateMesh(const DensityMap& map, float squareSize, float sideSize) {
    SquareGrid grid(map, squareSize);
    CreateFaceMesh(grid, 0, true, _frontMeshInstance->Edit());
    CreateFaceMesh(grid, -sideSize, false, _backMeshInstance->Edit());
    // The faces only read the grid, but this call marks its vertices.
    CreateWallMesh(grid, sideSize, _wallMeshInstance->Edit());
    // When the cuts have left no material, the colliders get no mesh instead of an empty one.
    meshCollider->SetMesh(grid.vertices.empty() ? nullptr : _frontMeshInstance.get());
    backMeshCollider->SetMesh(grid.vertices.empty() ? nullptr : _backMeshInstance.get());
}

void MeshGenerator::SetMaterial(Material* material) {
    _frontMeshObj->SetSharedMaterial(material);
    _backMeshObj->SetSharedMaterial(material);
}

}  // namespace game
