#pragma once
// Lists the draw calls of a picture, those for shadows, effects and screens included.
#include <string>
#include <vector>

#include "engine/base/object.h"

namespace engine {

class Material;
class Renderer;

struct DrawCall {
    Ref<const Renderer> renderer;  // the first of merged ones; empty for the sky, effects and screens
    Ref<Material> material;
    int triangles = 0;
    bool isShadow = false;
};

struct DrawCounts {
    std::vector<DrawCall> calls;

    // Returns a line for each call, with its triangles, its shader and its object. This helps to find out why a picture
    // is slow.
    std::string Describe() const;
};

}  // namespace engine
