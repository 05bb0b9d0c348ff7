#pragma once
// Basic shapes, from which content builds its models until real ones replace them:
//
//     "shapes": [ { "kind": "box", "size": [2, 0.2, 0.1], "round": 0.02, "color": [0.8, 0.6, 0.4, 1] },
//                 { "kind": "cylinder", "size": [0.3, 1, 0.3], "position": [0, 0.5, 0] } ]
#include "engine/render/mesh.h"
#include "engine/space/color.h"
#include "engine/space/math.h"

namespace engine {

struct MeshShape {
    // "box", "sphere", "capsule" and "cylinder" (both along y), "plane" (facing up), "ramp" (rising along z).
    std::string kind = "box";
    vec3 size{1};      // metres, over all; the shape's centre is its origin
    float round = 0;   // radius of the rounded edges of a box or a cylinder, metres
    int detail = 0;    // how finely curves are cut, or how many pieces a plane has each way; 0 chooses
    vec2 top{1};       // width and depth of the upper end against the lower one: 0 makes a cone or a pyramid
    vec2 lean{0};      // how far the upper end is moved along x and z, metres
    vec3 position{0};  // of the origin
    vec3 rotation{0};  // Euler angles, degrees
    Color color = Color::White;
    float shade = 0;      // 0 to 1: how much darker the lower end is
    uint8_t submesh = 0;  // which material it is drawn with

    static void Describe(Fields<MeshShape>& fields);

    // The triangles, placed and coloured. Fails for an unknown kind.
    MeshData Build() const;
};

MeshData BuildShapes(const std::vector<MeshShape>& shapes);

// A mesh whose content is a list of such shapes.
class ShapeMesh : public Mesh {
    REFLECTED(ShapeMesh, Mesh)
    static void Describe(Fields<ShapeMesh>& fields);
    void AfterRead() { Edit() = BuildShapes(_shapes); }

    std::vector<MeshShape> _shapes;
};

}  // namespace engine
