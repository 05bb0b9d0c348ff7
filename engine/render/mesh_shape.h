#pragma once
// Basic shapes, from which content builds its models until real ones replace them:
//
//     "shapes": [ { "kind": "box", "size": [2, 0.2, 0.1], "round": 0.02, "color": [0.8, 0.6, 0.4, 1] },
//                 { "kind": "cylinder", "size": [0.3, 1, 0.3], "position": [0, 0.5, 0] },
//                 { "mesh": "props/fence", "position": [-6, 0, 4], "times": 3, "every": [4, 0, 0] } ]
#include "engine/render/mesh.h"
#include "engine/space/color.h"
#include "engine/space/math.h"

namespace engine {

class RandomStream;

struct MeshShape {
    // "box", "sphere", "capsule" and "cylinder" (both along y), "plane" (facing up), "ramp" (rising along z),
    // "rock" (a lumpy ball of flat faces), "blade" (of grass: one triangle), "flag" (an upright sheet with two sides,
    // which is held at its left edge).
    std::string kind = "box";
    Ref<Mesh> mesh{};  // replaces the basic shape; `size` scales it and `color` tints it
    vec3 size{1};      // in metres; the origin of a shape is its centre
    float round = 0;   // the radius of the edges of a box or a cylinder, in metres
    int detail = 0;    // the number of pieces of a curve, or of a plane each way; 0 chooses it automatically
    vec2 top{1};       // scales the upper end along x and z; 0 makes a cone or a pyramid
    vec2 lean{0};      // moves the upper end along x and z, in metres
    vec3 position{0};  // the place of the shape's origin
    vec3 rotation{0};  // Euler angles, degrees
    Color color = Color::White;
    float shade = 0;           // 0 to 1: how much darker the lower end is
    uint8_t submesh = 0;       // which material it is drawn with
    bool faceted = false;      // Each triangle is flat, as if the shape were cut with a knife.
    Color cap = Color::Clear;  // colours what faces up, like snow or moss; a greater alpha reaches farther down
    float flutter = 0;         // how much it trembles in the wind, such as 1 for leaves and 3 for a flag

    // ---- copies: a row, a ring, or a scattered patch

    int times = 1;
    vec3 every{0};    // metres from one copy to the next
    vec3 turn{0};     // degrees from one copy to the next, about the origin of the whole mesh
    vec3 scatter{0};  // the size of the box within which each copy strays; scattered copies face any way
    float vary = 0;   // 0 to 1: how much the copies differ in size and brightness

    static void Describe(Fields<MeshShape>& fields);

    // Returns the placed and coloured triangles. Throws for an unknown kind. A tolerance, in metres, allows coarser
    // curves, and leaves out a shape that is thinner than that.
    MeshData Build(float tolerance = 0) const;

private:
    MeshData BuildOne(RandomStream& random, float tolerance) const;
    void Paint(MeshData& data, float brightness) const;
};

MeshData BuildShapes(const std::vector<MeshShape>& shapes, float tolerance = 0);

// A mesh whose content is a list of such shapes. Its second uv tells shaders how each vertex follows the wind: x is
// how far it leans, y how much it trembles.
class ShapeMesh : public Mesh {
    REFLECTED(ShapeMesh, Mesh)
    static void Describe(Fields<ShapeMesh>& fields);
    void AfterRead();

public:
    bool HasPieces() const override { return _isInPieces; }
    std::vector<MeshPiece> GetPieces() override;

protected:
    std::vector<MeshLevel> BuildLevels() const override;

private:
    MeshData Build(float tolerance) const;

    std::vector<MeshShape> _shapes;
    float _sway = 0;    // how far its top leans in the wind, while its foot at y = 0 stands still
    float _height = 0;  // the height of the top in metres
    // Each of its shapes is culled and simplified by itself. This is for a large set that never moves.
    bool _isInPieces = false;
    std::vector<std::unique_ptr<ShapeMesh>> _pieces;
};

}  // namespace engine
