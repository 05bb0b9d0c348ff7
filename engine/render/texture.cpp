/*
 * Reads, edits and encodes images whose rows run from the bottom upwards, while stb's codecs work
 * from the top downwards, so rows are turned over both on the way in and on the way out. FromFile
 * checks the size of the file and then of the picture before it decodes. Edits through SetPixel,
 * SetPixels and Resize end in Changed, which widens a single range of rows for the GPU, from
 * _changedFrom up to but without _changedTo.
 */
#include "engine/render/texture.h"

#include <algorithm>
#include <cassert>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <stdexcept>

#include "engine/base/register.h"

// Pictures may come from a player. A small file can claim any size, or unpack to far more than it claims.
static constexpr uintmax_t MaxFileBytes = 32 << 20;
// At the 4 bytes a pixel that FromFile asks for, this comes to 200,000,000 bytes, which still fits
// into MaxDecoderBytes (268,435,456).
static constexpr int64_t MaxPixels = 50'000'000;  // This admits the photos of a 48-megapixel camera.
static constexpr size_t MaxDecoderBytes = 256 << 20;

// stb reads these macros while its implementation is compiled, so they must stand before the
// includes. This one limits each side alone: a square of 16384 would still have about 268 million
// pixels, hence MaxPixels.
#define STBI_MAX_DIMENSIONS 16384
// The limit holds for each allocation, not for their sum. stb takes null for a lack of memory and
// fails the load, which FromFile turns into its error.
#define STBI_MALLOC(size) (size_t(size) > MaxDecoderBytes ? nullptr : std::malloc(size))
#define STBI_REALLOC(memory, size) (size_t(size) > MaxDecoderBytes ? nullptr : std::realloc(memory, size))
#define STBI_FREE(memory) std::free(memory)
#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STB_IMAGE_WRITE_STATIC
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_RESIZE_STATIC
#define STB_IMAGE_RESIZE_IMPLEMENTATION
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb_image.h>
#include <stb_image_resize.h>
#include <stb_image_write.h>
#pragma clang diagnostic pop

namespace engine {

REGISTER(Texture)

namespace {

// Takes over the decoder's buffer and frees it. With a height of 3, row 0 of the texture comes
// from row 2 of `pixels`.
std::unique_ptr<Texture> FromRowsDownwards(stbi_uc* pixels, int width, int height) {
    // Resize in the constructor has already marked all rows as changed, so the copying needs no
    // further call of Changed.
    auto texture = std::make_unique<Texture>(width, height);
    const size_t row = size_t(width) * 4;
    for (int y = 0; y < height; ++y)
        std::memcpy(texture->EditPixels().data() + y * row, pixels + (height - 1 - y) * row, row);
    stbi_image_free(pixels);
    return texture;
}

}  // namespace

// The format has to be set before Resize, which computes the number of bytes from it.
Texture::Texture(int width, int height, Format format) : _format(format) { Resize(width, height); }

std::unique_ptr<Texture> Texture::FromFile(const std::filesystem::path& file) {
    const auto failure = [&](const char* reason) {
        return std::runtime_error("can't read the picture " + file.string() + ": " +
                                  (reason ? reason : "it is broken"));
    };
    // With an error code the test gives false instead of throwing, so a path that can't be
    // examined ends in this message too.
    if (std::error_code error; !std::filesystem::is_regular_file(file, error)) throw failure("there is no such file");
    if (std::filesystem::file_size(file) > MaxFileBytes) throw failure("the file is too large");
    int width, height;
    // This reads only the header, so a picture that is too large is refused before memory for its
    // pixels is claimed.
    if (!stbi_info(file.c_str(), &width, &height, nullptr)) throw failure(stbi_failure_reason());
    if (int64_t(width) * height > MaxPixels) throw failure("it has too many pixels");
    // The 4 asks for four channels whatever the file holds, as Format::Color needs.
    stbi_uc* pixels = stbi_load(file.c_str(), &width, &height, nullptr, 4);
    if (!pixels) throw failure(stbi_failure_reason());
    return FromRowsDownwards(pixels, width, height);
}

std::vector<uint8_t> Texture::EncodePng() const {
    const int row = _width * GetPixelSize();
    std::vector<uint8_t> downwards(_pixels.size());
    for (int y = 0; y < _height; ++y)
        std::memcpy(downwards.data() + size_t(_height - 1 - y) * row, _pixels.data() + size_t(y) * row, row);
    std::vector<uint8_t> png;
    // stb takes a plain function pointer, so the lambda can't capture `png` and gets it through
    // `context`.
    const auto append = [](void* context, void* data, int size) {
        auto& bytes = *static_cast<std::vector<uint8_t>*>(context);
        bytes.insert(bytes.end(), static_cast<uint8_t*>(data), static_cast<uint8_t*>(data) + size);
    };
    if (!stbi_write_png_to_func(append, &png, _width, _height, GetPixelSize(), downwards.data(), row))
        throw std::runtime_error("can't encode a picture");
    return png;
}

void Texture::WritePng(const std::filesystem::path& file) const {
    // Encoding comes before the file is opened, so a failure here leaves an existing file as it
    // was.
    const std::vector<uint8_t> png = EncodePng();
    std::ofstream stream(file, std::ios::binary);
    // Without the flush, an error in writing the last buffered bytes would show only in the
    // stream's destructor, where nobody hears of it.
    if (!stream.write(reinterpret_cast<const char*>(png.data()), std::ssize(png)).flush())
        throw std::runtime_error("can't write the picture " + file.string());
}

void Texture::Resize(int width, int height) {
    _width = std::max(width, 0);
    _height = std::max(height, 0);
    _pixels.assign(size_t(_width) * _height * GetPixelSize(), 0);
    _gpu = {};
    Changed();
}

void Texture::ScaleTo(int width, int height) {
    // Resize fills _pixels with zeros, so the old bytes are moved out first, and the old size is
    // noted with them.
    const std::vector<uint8_t> before = std::move(_pixels);
    const int oldWidth = _width, oldHeight = _height;
    Resize(width, height);
    // A stride of 0 tells stb that rows follow each other without gaps.
    stbir_resize_uint8(before.data(), oldWidth, oldHeight, 0, _pixels.data(), _width, _height, 0, GetPixelSize());
}

// Only rows are tracked, so x and width have no effect. Rows 2 to 3 and later row 10 give the
// range 2 to 11, with the untouched rows between them included.
void Texture::Changed(int, int y, int, int height) {
    const int from = std::clamp(y, 0, _height), to = std::clamp(y + height, 0, _height);
    if (from >= to) return;
    const bool pending = _changedFrom < _changedTo;
    _changedFrom = pending ? std::min(_changedFrom, from) : from;
    _changedTo = pending ? std::max(_changedTo, to) : to;
}

ColorBytes Texture::GetPixel(int x, int y) const {
    // Without pixels a side is 0, and clamping would get an upper limit of -1, below its lower
    // one.
    if (_pixels.empty()) return {0, 0, 0, 0};
    x = std::clamp(x, 0, _width - 1);
    y = std::clamp(y, 0, _height - 1);
    const uint8_t* pixel = &_pixels[(size_t(y) * _width + x) * GetPixelSize()];
    return _format == Format::Color ? ColorBytes(pixel[0], pixel[1], pixel[2], pixel[3])
                                    : ColorBytes(255, 255, 255, *pixel);
}

void Texture::SetPixel(int x, int y, ColorBytes color) {
    // Unlike GetPixel, which takes the nearest pixel, writing outside does nothing.
    if (x < 0 || y < 0 || x >= _width || y >= _height) return;
    uint8_t* pixel = &_pixels[(size_t(y) * _width + x) * GetPixelSize()];
    if (_format == Format::Color)
        std::memcpy(pixel, &color, 4);
    else
        *pixel = color.a;
    Changed(x, y, 1, 1);
}

void Texture::SetPixels(int x, int y, int width, int height, std::span<const uint8_t> pixels) {
    assert(x >= 0 && y >= 0 && x + width <= _width && y + height <= _height);
    const size_t size = GetPixelSize(), row = size * width;
    assert(pixels.size() == row * height);
    for (int i = 0; i < height; ++i)
        std::memcpy(&_pixels[((size_t(y) + i) * _width + x) * size], pixels.data() + i * row, row);
    Changed(x, y, width, height);
}

}  // namespace engine
