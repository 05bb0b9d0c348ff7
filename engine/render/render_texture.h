#pragma once
// Cameras and Graphics can draw into a render texture. Its pixels are empty until Graphics::ReadBack fetches them. The
// colours of what isn't opaque are multiplied by their alpha.
#include <glm/vec2.hpp>

#include "engine/render/texture.h"

namespace engine {

class RenderTexture : public Texture {
    REFLECTED(RenderTexture, Texture)
    static void Describe(Fields<RenderTexture>& fields);

public:
    struct Settings {
        Format format = Format::Color;
        bool hasDepth = true;  // needed to draw a scene into it
        int samples = 1;       // 4 smooths the borders of what is drawn
    };

    RenderTexture() = default;
    RenderTexture(int width, int height) : RenderTexture(width, height, Settings()) {}
    RenderTexture(int width, int height, const Settings& settings);

    void Resize(int width, int height) override;
    // The picture is lost.
    void Reshape(int width, int height, const Settings& settings);
    // Reshapes it unless it has this size already.
    void Fit(const glm::ivec2& size, const Settings& settings);
    const Settings& GetSettings() const { return _settings; }

private:
    friend class Gpu;

    Settings _settings;
    GpuHandle _frame, _depth;                            // the framebuffer with the texture, and its depth
    GpuHandle _smoothFrame, _smoothColor, _smoothDepth;  // the one that is drawn into when there are several samples
};

}  // namespace engine
