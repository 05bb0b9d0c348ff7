#pragma once
// Shapes that melt into each other, from which content models what has grown rather than been built: bodies, hair,
// clothes. Each is a rod with round ends; those of one layer become one smooth skin that follows the bones.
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
    std::string bone;     // which it follows, and in whose space it is described
    vec3 at{0};           // metres
    vec3 reach{0};        // from there to the other end; none makes a ball
    float radius = 0.1f;  // there
    float endRadius = 0;  // at the other end; 0: the same
    vec3 squash{1};       // of its whole form about `at`
    float soft = 0.02f;   // how wide the seam with the shapes before it is rounded
    bool cuts = false;    // takes its form away from the shapes before it
    bool isPair = false;  // the same on the other side: x turned round, Left and Right exchanged in the bone's name
    Color color = Color::White;  // times that of the layer

    static void Describe(Fields<SoftShape>& fields);
};

struct SoftLayer {
    float step = 0.02f;  // how finely it is cut, metres
    Color color = Color::White;
    std::vector<SoftShape> shapes;

    static void Describe(Fields<SoftLayer>& fields);
};

// A bone as it rests in the model.
struct RestingBone {
    std::string name;
    int parent = -1;  // its index; parents come first
    mat4 place{1};    // from its space into the model's; without a scale
};
// Moves the skin within a ball, most in its middle.
struct SoftPull {
    std::string bone;  // in whose space it is described
    vec3 at{0};
    float radius = 0.03f;
    vec3 move{0};
    bool isPair = false;  // the same on the other side

    static void Describe(Fields<SoftPull>& fields);
};

// A blend shape of the mesh: a frown, a grin.
struct SoftBlend {
    std::string name;
    std::vector<SoftPull> pulls;

    static void Describe(Fields<SoftBlend>& fields);
};

// An object and all below it, seen from where it is itself.
std::vector<RestingBone> GetRestingBones(const SceneObject& skeleton);

// The skins of all layers, with colours and the weights of the bones. Fails for a shape whose bone isn't there.
MeshData BuildSoftMesh(std::span<const SoftLayer> layers, std::span<const RestingBone> bones);

// The same by content.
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
