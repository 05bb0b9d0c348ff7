#pragma once
// Shapes that melt into each other, from which content models what has grown rather than been built: bodies, hair,
// clothes. Each is a rod with round ends; together they become one smooth skin that follows the bones.
//
//     "shapes": [ { "bone": "Chest", "from": [0, 0, 0], "to": [0, 0.2, 0], "radius": 0.14, "squash": [1, 1, 0.7] },
//                 { "bone": "LeftUpperArm", "to": [0.2, -0.2, 0], "radius": 0.05, "soft": 0.04 } ]
#include <span>
#include <string>
#include <vector>

#include "engine/render/mesh.h"
#include "engine/space/color.h"
#include "engine/space/math.h"

namespace engine {

struct SoftShape {
    std::string bone;     // which it follows, and from which the two ends are measured
    vec3 from{0};         // metres
    vec3 to{0};           // the same as `from` makes a ball
    float radius = 0.1f;  // at `from`
    float endRadius = 0;  // at `to`; 0: the same
    vec3 squash{1};       // of its whole form about `from`, along the model's axes
    float soft = 0.02f;   // how wide the seam with the shapes before it is rounded
    bool cuts = false;    // takes its form away from the shapes before it
    Color color = Color::White;

    static void Describe(Fields<SoftShape>& fields);
};

// Where a bone is in the model's space while it rests, not turned.
struct BonePlace {
    std::string_view name;
    vec3 position;
};

// The skin around all the shapes, cut into pieces of about `step` metres, with colours and the weights of the bones.
// Fails for a shape whose bone isn't there.
MeshData BuildSoftMesh(std::span<const SoftShape> shapes, std::span<const BonePlace> bones, float step);

}  // namespace engine
