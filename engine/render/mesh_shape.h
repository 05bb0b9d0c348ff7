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
    Ref<Mesh> mesh{};  // another mesh in place of a basic shape, which `size` scales and `color` tints
    vec3 size{1};      // metres, over all; the shape's centre is its origin
    float round = 0;   // radius of the rounded edges of a box or a cylinder, metres
    int detail = 0;    // how finely curves are cut, or how many pieces a plane has each way; 0 chooses
    vec2 top{1};       // width and depth of the upper end against the lower one: 0 makes a cone or a pyramid
    vec2 lean{0};      // how far the upper end is moved along x and z, metres
    vec3 position{0};  // of the origin
    vec3 rotation{0};  // Euler angles, degrees
    Color color = Color::White;
    float shade = 0;           // 0 to 1: how much darker the lower end is
    uint8_t submesh = 0;       // which material it is drawn with
    bool faceted = false;      // Each triangle is flat, as if the shape were cut with a knife.
    Color cap = Color::Clear;  // of what faces up, such as snow or moss; its alpha tells how far down it reaches
    float flutter = 0;         // how much it trembles in the wind: 1 for leaves, about 3 for a flag

    // ---- copies: a row, a ring, or a scattered patch

    int times = 1;
    vec3 every{0};    // metres from one copy to the next
    vec3 turn{0};     // degrees from one copy to the next, about the origin of the whole mesh
    vec3 scatter{0};  // the size of the box within which each copy strays; scattered copies face any way
    float vary = 0;   // 0 to 1: how much the copies differ in size and brightness

    static void Describe(Fields<MeshShape>& fields);

    // The triangles, placed and coloured. Fails for an unknown kind. With a tolerance, in metres, curves are cut
    // only as finely as that needs, and a shape that is thinner than that has no triangles.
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
    float _sway = 0;    // how far its top leans in the wind; its foot, at y = 0, stays
    float _height = 0;  // metres, of that top
    // Each of its shapes is culled and simplified by itself. This is for a large set that never moves.
    bool _isInPieces = false;
    std::vector<std::unique_ptr<ShapeMesh>> _pieces;
};

}  // namespace engine
