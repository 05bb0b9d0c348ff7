/*
 * Keeps the size and settings of a texture that is drawn into. Every change of shape ends in
 * Resize, which resets the handles made for the old one.
 */
#include "engine/render/render_texture.h"

#include <algorithm>

#include "engine/base/register.h"

namespace engine {

REGISTER(RenderTexture)
void RenderTexture::Describe(Fields<RenderTexture>& fields) {
    fields("width", &RenderTexture::_width);
    fields("height", &RenderTexture::_height);
}

RenderTexture::RenderTexture(int width, int height, const Settings& settings) { Reshape(width, height, settings); }

void RenderTexture::Reshape(int width, int height, const Settings& settings) {
    _settings = settings;
    _format = settings.format;
    RenderTexture::Resize(width, height);
}

void RenderTexture::Fit(const glm::ivec2& size, const Settings& settings) {
    // Settings are ignored when the size matches, so changing only the format or samples takes
    // Reshape.
    if (size != glm::ivec2(_width, _height)) Reshape(size.x, size.y, settings);
}

void RenderTexture::Resize(int width, int height) {
    // Neither side can be 0 or negative: 0 by 50 becomes 1 by 50.
    _width = std::max(width, 1);
    _height = std::max(height, 1);
    _pixels.clear();
    _gpu = {};
    _frame = {};
}

}  // namespace engine
