#pragma once
// A texture is an image that lives in memory and can be read and changed there; it is handed to the GPU when something
// first draws it, so it works without a screen too. Rows run from the bottom upwards: pixel (0, 0) and uv (0, 0) are
// the lower left corner.
#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>
#include <vector>

#include "engine/base/object.h"
#include "engine/render/gpu_handle.h"
#include "engine/space/color.h"

namespace engine {

class Texture : public Object {
    REFLECTED(Texture, Object)

public:
    enum class Format : uint8_t {
        Color,     // red, green, blue and straight alpha, 4 bytes a pixel
        Mask,      // 1 byte a pixel; drawn as white with that alpha (shadows)
        Distance,  // 1 byte a pixel: 128 on the border of a shape, more inside; drawn as white up to the border
                   // (glyphs)
    };
    enum class Filter : uint8_t { Nearest, Linear, Mipmaps };
    enum class Wrap : uint8_t { Clamp, Repeat };

    Texture() = default;
    // All pixels are 0.
    Texture(int width, int height, Format format = Format::Color);

    // Reads a PNG or JPEG; throws an error with the file's name.
    static std::unique_ptr<Texture> FromFile(const std::filesystem::path& file);
    std::vector<uint8_t> EncodePng() const;
    void WritePng(const std::filesystem::path& file) const;

    int GetWidth() const { return _width; }
    int GetHeight() const { return _height; }
    Format GetFormat() const { return _format; }
    int GetPixelSize() const { return _format == Format::Color ? 4 : 1; }

    Filter filter = Filter::Linear;
    Wrap wrap = Wrap::Clamp;

    // Forgets the pixels: all are 0 again.
    virtual void Resize(int width, int height);
    // Resamples the image to the new size.
    void ScaleTo(int width, int height);

    // The bytes of all pixels, row by row. After writing into them call Changed.
    std::span<const uint8_t> GetPixels() const { return _pixels; }
    std::span<uint8_t> EditPixels() { return _pixels; }
    void Changed() { Changed(0, 0, _width, _height); }
    void Changed(int x, int y, int width, int height);

    // Coordinates outside count as the nearest pixel. A mask reads as white with its alpha.
    ColorBytes GetPixel(int x, int y) const;
    void SetPixel(int x, int y, ColorBytes color);
    // Replaces a rectangle that lies inside; `pixels` holds its rows without gaps.
    void SetPixels(int x, int y, int width, int height, std::span<const uint8_t> pixels);

protected:
    friend class Gpu;

    int _width = 0;
    int _height = 0;
    Format _format = Format::Color;
    std::vector<uint8_t> _pixels;
    int _changedFrom = 0;  // rows that the GPU hasn't seen yet
    int _changedTo = 0;
    GpuHandle _gpu;
};

}  // namespace engine
