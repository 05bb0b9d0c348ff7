#pragma once
// The picture of a shape's cells. It changes smoothly where they change at once, and comes with a map of its normals.
#include <memory>
#include <vector>

#include "engine/render/material.h"
#include "engine/render/render_texture.h"
#include "engine/space/color.h"
#include "game/names.h"

namespace game {

class ShapePicture {
public:
    // Copies both materials, because their values are those of this shape. Returns the offset of the normals.
    float Create(const glm::ivec2& size, const Material& morph, const Material& grayscaleToNormal);

    RenderTexture& Result() { return _resultRenderTexture; }
    RenderTexture& Normals() { return _normalsRenderTexture; }

    void SetCells(const std::vector<Color>& cells);
    // Shows the last cells without a transition. The normals stay as they are until the next Redraw or Morph.
    void Jump();
    void Redraw();  // all of it, at once
    void Morph();   // by one frame

private:
    void DrawNormals();

    Texture _shapeTexture;  // the cells
    RenderTexture _resultRenderTexture, _mediatorRenderTexture, _normalsRenderTexture;
    std::unique_ptr<Material> _morphMaterial, _normalMaterial;
};

}  // namespace game
