#pragma once
// What a picture costs: every call that asked the GPU to draw, for shadows, effects and screens too.
#include <string>
#include <vector>

#include "engine/base/object.h"

namespace engine {

class Material;
class Renderer;

struct DrawCall {
    Ref<const Renderer> renderer;  // of merged meshes the first; none for the sky, effects and screens
    Ref<Material> material;
    int triangles = 0;
    bool isShadow = false;
};

struct DrawCounts {
    std::vector<DrawCall> calls;

    int CountTriangles() const;
    // One line for each call, for whoever has to find out why a picture is too dear.
    std::string Describe() const;
};

}  // namespace engine
