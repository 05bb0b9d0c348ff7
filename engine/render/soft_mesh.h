#pragma once
// Content models bodies, hair and clothes with shapes that melt into each other. Each shape is a rod with round ends.
// The shapes of one layer become one smooth skin, which follows the bones.
//
//     { "type": "SoftMesh", "skeleton": "figures/skeleton", "layers": [ { "color": [0.9, 0.4, 0.1, 1], "shapes": [
//         { "bone": "Chest", "reach": [0, 0.2, 0], "radius": 0.14, "squash": [1, 1, 0.7] },
//         { "bone": "LeftUpperArm", "reach": [0, -0.26, 0], "radius": 0.05, "soft": 0.04, "pair": true } ] } ] }
#include <span>
#include <string>
#include <vector>

#include "engine/render/mesh.h"
#include "engine/space/color.h"
#include "engine/space/math.h"

namespace engine {

class SceneObject;

struct SoftShape {
    std::string bone;            // The shape follows this bone, and is described in its space.
    vec3 at{0};                  // the first end, in metres
    vec3 reach{0};               // from the first end to the other one; 0 makes a ball
    float radius = 0.1f;         // at the first end
    float endRadius = 0;         // at the other end; 0 stands for `radius`
    vec3 squash{1};              // scales the whole form about `at`
    float soft = 0.02f;          // the width of the rounded seam with the shapes before it
    bool cuts = false;           // It is cut out of the shapes before it.
    bool isPair = false;         // Adds a mirrored copy, with Left and Right exchanged in the bone's name.
    Color color = Color::White;  // multiplied with the layer's colour

    static void Describe(Fields<SoftShape>& fields);
};

struct SoftLayer {
    float step = 0.02f;  // about the size of the skin's triangles, in metres
    Color color = Color::White;
    std::vector<SoftShape> shapes;

    static void Describe(Fields<SoftLayer>& fields);
};

// A bone in the pose in which the model was made.
struct RestingBone {
    std::string name;
    int parent = -1;  // the parent's index; parents come first
    mat4 place{1};    // from the bone's space into the model's, without a scale
};

// Moves the skin within a ball, and most strongly in its middle.
struct SoftPull {
    std::string bone;  // in whose space it is described
    vec3 at{0};
    float radius = 0.03f;
    vec3 move{0};
    bool isPair = false;  // as for SoftShape

    static void Describe(Fields<SoftPull>& fields);
};

// A blend shape of the mesh: a frown, a grin.
struct SoftBlend {
    std::string name;
    std::vector<SoftPull> pulls;

    static void Describe(Fields<SoftBlend>& fields);
};

// Returns the object and all objects below it as bones, in the object's space.
std::vector<RestingBone> GetRestingBones(const SceneObject& skeleton);

// Builds the skins of all layers, with colours and bone weights. Throws when a shape names an unknown bone.
MeshData BuildSoftMesh(std::span<const SoftLayer> layers, std::span<const RestingBone> bones);

// The mesh that content describes in this way.
class SoftMesh : public Mesh {
    REFLECTED(SoftMesh, Mesh)
    static void Describe(Fields<SoftMesh>& fields);
    void AfterRead();

private:
    Ref<SceneObject> _skeleton;
    std::vector<SoftLayer> _layers;
    std::vector<SoftBlend> _blendShapes;
};

}  // namespace engine
