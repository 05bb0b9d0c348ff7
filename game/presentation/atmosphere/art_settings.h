#pragma once
// Settings that artists' tools keep in a scene for making grass and outlines. They do nothing while the game runs.
#include <vector>

#include "engine/render/material.h"
#include "engine/render/render_texture.h"
#include "engine/scene/component.h"
#include "engine/space/curve.h"
#include "engine/space/shapes.h"
#include "game/names.h"

namespace game {

struct GrassParams {
    float radius = 0;
    vec2 heightRange{0}, sizeRange{0};  // metres
    vec2 angleRange{0};                 // degrees

    static void Describe(Fields<GrassParams>& fields);
};

class GrassFieldController : public Component {
    REFLECTED(GrassFieldController, Component)
    static void Describe(Fields<GrassFieldController>& fields);

public:
    // In the object's space.
    struct Area {
        vec3 center{0}, size{0};

        static void Describe(Fields<Area>& fields);
    };

    Area bounds;
    GrassParams grassParams{0.1f, {1, 1}, {0.1f, 0.3f}, {0, 30}};
    Curve curve;
    Ref<Texture> maskTexture;
    Ref<Material> material;
    float density = 0.25f;

    static void ClearRenderTexture(RenderTexture& texture, const Color& color);
};

class GrassGenerator : public Component {
    REFLECTED(GrassGenerator, Component)
    static void Describe(Fields<GrassGenerator>& fields);

public:
    // The blades that a tool has made so far.
    struct MeshData {
        int32_t Count = 0;
        std::vector<vec3> VerticesList, NormalsList;
        std::vector<vec2> UVList;
        std::vector<Color> ColorList;
        std::vector<int32_t> TriangleList;
    };

    Ref<Material> grassMaterial;
    float radius = 0;
    vec2 heightRange{1, 1}, sizeRange{0.1f, 0.3f}, angleRange{0, 30};
};

class OutlineSetup : public Component {
    REFLECTED(OutlineSetup, Component)
    static void Describe(Fields<OutlineSetup>& fields);

public:
    Ref<Material> outlineMaterial;
};

}  // namespace game
