#pragma once
// A texture that is drawn into: by a camera, or by Graphics. Its pixels are empty until Graphics::ReadBack fetches
// them. Colours of what is not opaque are multiplied by their alpha.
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
    // What it shows is lost.
    void Reshape(int width, int height, const Settings& settings);
    // Reshapes it unless it has this size already.
    void Fit(const glm::ivec2& size, const Settings& settings);
    const Settings& GetSettings() const { return _settings; }

private:
    friend class Gpu;

    Settings _settings;
    GpuHandle _frame, _depth;                            // what the texture belongs to
    GpuHandle _smoothFrame, _smoothColor, _smoothDepth;  // with several samples, drawn into instead
};

}  // namespace engine
