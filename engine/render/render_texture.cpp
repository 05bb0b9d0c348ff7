#include "engine/render/render_texture.h"

#include <algorithm>

#include "engine/base/register.h"

namespace engine {

REGISTER(RenderTexture)

RenderTexture::RenderTexture(int width, int height, const Settings& settings) { Reshape(width, height, settings); }

void RenderTexture::Reshape(int width, int height, const Settings& settings) {
    _settings = settings;
    _format = settings.format;
    RenderTexture::Resize(width, height);
}

void RenderTexture::Resize(int width, int height) {
    _width = std::max(width, 1);
    _height = std::max(height, 1);
    _pixels.clear();
    _gpu = {};
    _frame = {};
}

}  // namespace engine
