#pragma once
#include "engine/render/renderer.h"

namespace engine {

// Projects a texture onto the opaque surfaces inside its box: 1 m each way before the object's scale, along its forward
// direction. Its material has the shader "decal", or another one that reads _CameraDepth and _FromWorld.
class Decal : public Renderer {
    REFLECTED(Decal, Renderer)
    static void Describe(Fields<Decal>& fields);

public:
    Decal() { castsShadow = false; }

    float fade = 1;  // 0 is invisible, 1 is opaque

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;
};

}  // namespace engine
