/*
 * Keeps the cells in one texture and the visible picture in another, which is moved towards the
 * cells by a shader. Create must come first, since it sizes the textures and makes the materials
 * that the drawing uses. After SetCells, the owner calls Morph for a gradual change or Redraw for
 * an immediate one, and both renew the normals from the picture.
 */
#include "game/samples/framework/shapes/shape_picture.h"

#include <algorithm>

#include "engine/render/graphics.h"

namespace game {

float ShapePicture::Create(const glm::ivec2& size, const Material& morph, const Material& grayscaleToNormal) {
    for (RenderTexture* texture : {&_resultRenderTexture, &_mediatorRenderTexture, &_normalsRenderTexture}) {
        texture->Fit(size, {.hasDepth = false});
        Graphics::Current().Clear(*texture, Color::Clear);
    }
    _shapeTexture.Resize(size.x, size.y);
    _morphMaterial = std::make_unique<Material>(morph);
    // The material refers to the cell texture itself, so later calls of SetCells need not set it
    // again.
    _morphMaterial->SetTexture("_TargetTex", &_shapeTexture);

    constexpr float UsualOffset = 0.02f, UsualSize = 240;  // The normals look this far aside on a grid of this size.
    // The offset shrinks as the grid grows: a longer side of 480 cells gives 0.02 / 2 = 0.01.
    const float offset = UsualOffset / (static_cast<float>(std::max(size.x, size.y)) / UsualSize);
    _normalMaterial = std::make_unique<Material>(grayscaleToNormal);
    _normalMaterial->SetFloat("_Offset", offset);
    return offset;
}

// There must be as many cells as the size given to Create has pixels.
void ShapePicture::SetCells(const std::vector<Color>& cells) {
    auto byte = _shapeTexture.EditPixels().begin();
    for (const ColorBytes cell : cells)
        for (const uint8_t channel : {cell.r, cell.g, cell.b, cell.a}) *byte++ = channel;
    _shapeTexture.Changed();
}

void ShapePicture::Jump() { Graphics::Current().Copy(_shapeTexture, _resultRenderTexture); }

void ShapePicture::Redraw() {
    Graphics::Current().Clear(_resultRenderTexture, Color::Clear);
    Jump();
    DrawNormals();
}

void ShapePicture::Morph() {
    Graphics& graphics = Graphics::Current();
    // The result is both the input and the goal of this step, so it is drawn into the mediator
    // first and then copied back.
    graphics.Blit(&_resultRenderTexture, &_mediatorRenderTexture, *_morphMaterial);
    graphics.Copy(_mediatorRenderTexture, _resultRenderTexture);
    DrawNormals();
}

void ShapePicture::DrawNormals() {
    Graphics::Current().Blit(&_resultRenderTexture, &_normalsRenderTexture, *_normalMaterial);
}

}  // namespace game
